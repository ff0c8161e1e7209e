import type { Observable } from 'rxjs';

/** A document that was added to a query's result or changed in it; `data` is null when it was removed. */
export interface DocumentChange<T> {
  id: string;
  data: T | null;
}

/** The server replaces this value with its own time. */
export const SERVER_TIME = { $now: true } as const;

/** The hosted document store: collections of documents with live queries. */
export abstract class DocumentStore {
  abstract newId(): string;
  /** Emits the document now and after every change; null while it doesn't exist. */
  abstract document<T>(collection: string, id: string): Observable<T | null>;
  /** Emits all documents whose fields equal the given ones; "a.b" names an entry of a map. */
  abstract query<T>(collection: string, where?: Record<string, unknown>): Observable<{ id: string; data: T }[]>;
  /** As `query`, but emits only what changed since the last emission. The first one holds all documents. */
  abstract changes<T>(collection: string, where?: Record<string, unknown>): Observable<DocumentChange<T>[]>;
  /**
   * Emits the newest documents by date, or the page before the date `before`; emits the whole page again after each
   * change.
   */
  abstract latest<T>(collection: string, count: number, before?: string | null): Observable<{ id: string; data: T }[]>;
  abstract set(collection: string, id: string, data: object): Promise<void>;
  /** Changes only the named fields; "a.b" names an entry of a map. */
  abstract update(collection: string, id: string, changes: object): Promise<void>;
  abstract delete(collection: string, id: string): Promise<void>;
}
