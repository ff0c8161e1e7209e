/*
 * Turns reads and writes of documents into requests on the injected live connection. A read opens
 * a watch and unwraps each answer for the subscriber; a write is a single request. Query answers
 * hold differences, which are either gathered into the full result or handed on as they come.
 */
import { inject, Injectable } from '@angular/core';
import { map, type Observable, scan } from 'rxjs';
import { LiveConnection } from '../service/live-connection';
import { type DocumentChange, DocumentStore } from './document-store';

interface Changes<T> {
  /**
   * Set when the answer holds the whole result anew, so that whatever was gathered before it no
   * longer counts.
   */
  start?: true;
  changes: DocumentChange<T>[];
}

@Injectable()
export class ServiceDocumentStore extends DocumentStore {
  readonly #connection = inject(LiveConnection);

  override newId(): string {
    return crypto.randomUUID();
  }

  override document<T>(collection: string, id: string): Observable<T | null> {
    return this.#connection
      .watch<{ data: T | null }>({ do: 'watch-document', collection, document: id })
      .pipe(map((answer) => answer.data));
  }

  override query<T>(collection: string, where: Record<string, unknown> = {}): Observable<{ id: string; data: T }[]> {
    return this.#connection.watch<Changes<T>>({ do: 'watch-query', collection, where }).pipe(
      scan((found, { start, changes }) => {
        // Copies the map, because earlier emissions and the seed, which all subscriptions share,
        // must stay as they are. With a and b held, a change of b to null leaves a.
        const next = new Map(start ? [] : found);
        for (const { id, data } of changes)
          if (data) next.set(id, data);
          else next.delete(id);
        return next;
      }, new Map<string, T>()),
      map((found) => [...found].map(([id, data]) => ({ id, data }))),
    );
  }

  override changes<T>(collection: string, where: Record<string, unknown> = {}): Observable<DocumentChange<T>[]> {
    // The same request as in `query`, but nothing is gathered here: a removal reaches the caller
    // as null data.
    return this.#connection
      .watch<Changes<T>>({ do: 'watch-query', collection, where })
      .pipe(map((answer) => answer.changes));
  }

  override latest<T>(collection: string, count: number, before?: string | null): Observable<{ id: string; data: T }[]> {
    // Without a date, `before` is left out of the request entirely.
    const request = { do: 'watch-latest', collection, count, ...(before && { before }) };
    return this.#connection
      .watch<{ changes: { id: string; data: T }[] }>(request)
      .pipe(map((answer) => answer.changes));
  }

  override set(collection: string, id: string, data: object): Promise<void> {
    return this.#connection.ask({ do: 'set-document', collection, document: id, data });
  }

  override update(collection: string, id: string, changes: object): Promise<void> {
    return this.#connection.ask({ do: 'update-document', collection, document: id, data: changes });
  }

  override delete(collection: string, id: string): Promise<void> {
    return this.#connection.ask({ do: 'delete-document', collection, document: id });
  }
}
