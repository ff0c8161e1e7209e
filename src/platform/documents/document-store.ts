import type { Observable } from 'rxjs';

/** A document that has entered a query or changed in it; without data it has left. */
export interface DocumentChange<T> {
  id: string;
  data: T | null;
}

/** The server puts its own time in this value's place. */
export const SERVER_TIME = { $now: true } as const;

/** The hosted document store: collections of documents with live queries. */
export abstract class DocumentStore {
  abstract newId(): string;
  /** The document now and after every change; null while there is none. */
  abstract document<T>(collection: string, id: string): Observable<T | null>;
  /** The documents whose fields equal the given ones; a dotted name reaches into a map. */
  abstract query<T>(collection: string, where?: Record<string, unknown>): Observable<{ id: string; data: T }[]>;
  /** The same, told as what has changed since the last time; first all that fit. */
  abstract changes<T>(collection: string, where?: Record<string, unknown>): Observable<DocumentChange<T>[]>;
  /** The latest documents by their date, as a page behind the given one; the whole page again after every change in it. */
  abstract latest<T>(collection: string, count: number, before?: string | null): Observable<{ id: string; data: T }[]>;
  abstract set(collection: string, id: string, data: object): Promise<void>;
  /** Changes the named fields and leaves the others; a dotted name changes one entry of a map. */
  abstract update(collection: string, id: string, changes: object): Promise<void>;
  abstract delete(collection: string, id: string): Promise<void>;
}
