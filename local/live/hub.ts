import type { WebSocket } from 'ws';
import type { Account, Accounts } from '#local/identity/accounts';
import { Refusal, refuse } from '#local/refusal';
import { type Conditions, type Data, type DocumentChange, type Documents, matches, merge } from './documents.ts';
import type { LiveValue, LiveValues } from './live-values.ts';
import { mayReadValue, mayWriteValue, rightsOn } from './rights.ts';

interface Message {
  id: number;
  do: string;
  token?: string | null;
  collection?: string;
  document?: string;
  path?: string;
  where?: Conditions;
  count?: number;
  before?: string;
  data?: Data;
  of?: number;
}

interface Watch {
  document?: (change: DocumentChange) => void;
  value?: (path: string) => void;
  start: () => void;
}

const LONGEST_PAGE = 500;
const PLACE = /^[\w@.:+-]+(\/[\w@.:+-]+)*$/;

/** One open client: what it watches, and what happens to its values when it is gone. */
export class HubClient {
  readonly #socket: WebSocket;
  readonly #accounts: Accounts;
  readonly #documents: Documents;
  readonly #values: LiveValues;
  readonly #watches = new Map<number, Watch>();
  readonly #whenGone = new Map<string, Record<string, LiveValue>>();
  #user: Account | undefined;
  readonly #silence: (() => void)[];

  constructor(socket: WebSocket, accounts: Accounts, documents: Documents, values: LiveValues) {
    this.#socket = socket;
    this.#accounts = accounts;
    this.#documents = documents;
    this.#values = values;
    this.#silence = [
      documents.listen((change) => this.#watches.forEach((watch) => watch.document?.(change))),
      values.listen((path) => this.#watches.forEach((watch) => watch.value?.(path))),
    ];
    socket.on('message', (raw) => this.#receive(String(raw)));
    socket.on('close', () => this.leave());
  }

  /** The client is gone, or the services are about to end. */
  leave(): void {
    this.#silence.splice(0).forEach((stop) => stop());
    for (const [path, update] of this.#whenGone)
      this.#values.update(path, resolveNow(update, Date.now()) as Record<string, LiveValue>);
    this.#whenGone.clear();
  }

  #receive(raw: string): void {
    let message: Message | undefined;
    try {
      message = JSON.parse(raw) as Message;
      this.#handle(message);
    } catch (error) {
      const text = error instanceof Refusal ? error.message : 'bad-request';
      if (!(error instanceof Refusal) && !(error instanceof SyntaxError)) console.error(error);
      this.#send({ id: message?.id, error: text });
    }
  }

  #handle(message: Message): void {
    const { id, collection = '', document = '', path = '', data = {} } = message;
    if ((path && !safePlace(path)) || (document && !safePlace(document))) refuse(400, 'bad-path');
    switch (message.do) {
      case 'sign-in': {
        this.#user = message.token ? (this.#accounts.verify(message.token) ?? refuse(401, 'token-expired')) : undefined;
        // Someone else's presence is not ours to end.
        this.#whenGone.clear();
        this.#watches.forEach((watch) => watch.start());
        break;
      }
      case 'watch-document':
        return this.#watchDocument(id, collection, document);
      case 'watch-query':
        return this.#watchQuery(id, collection, message.where ?? {});
      case 'watch-latest':
        return this.#watchLatest(
          id,
          collection,
          Math.min(Math.max(Math.trunc(message.count ?? 0), 1), LONGEST_PAGE),
          message.before,
        );
      case 'watch-value':
        return this.#watchValue(id, path);
      case 'stop':
        this.#watches.delete(message.of ?? -1);
        break;
      case 'set-document':
        this.#writeDocument(collection, document, () => data);
        break;
      case 'update-document':
        this.#writeDocument(collection, document, (before) => merge(before ?? refuse(404, 'not-found'), data));
        break;
      case 'delete-document':
        this.#writeDocument(collection, document, () => undefined);
        break;
      case 'update-value':
        if (!mayWriteValue(this.#user, path)) refuse(403, 'no-permission');
        this.#values.update(path, resolveNow(data, Date.now()) as Record<string, LiveValue>);
        break;
      case 'update-value-when-gone':
        if (!mayWriteValue(this.#user, path)) refuse(403, 'no-permission');
        this.#whenGone.set(path, data as Record<string, LiveValue>);
        break;
      default:
        refuse(400, 'bad-request');
    }
    this.#send({ id, done: true });
  }

  #watchDocument(id: number, collection: string, document: string): void {
    const send = (data: Data | undefined): void =>
      this.#send({ id, data: data && this.#mayRead(collection, document, data) ? data : null });
    const start = (): void => send(this.#documents.get(collection, document));
    this.#watches.set(id, {
      start,
      document: (change) => {
        if (change.collection === collection && change.id === document) send(change.after);
      },
    });
    start();
  }

  /** First the documents that fit, then each one that changes, enters or leaves. */
  #watchQuery(id: number, collection: string, where: Conditions): void {
    const start = (): void => {
      const found = this.#documents
        .find(collection, where)
        .filter((document) => this.#mayRead(collection, document.id, document.data));
      this.#send({ id, start: true, changes: found });
    };
    this.#watches.set(id, {
      start,
      document: (change) => {
        if (change.collection !== collection) return;
        const fits = matches(change.after, where) && this.#mayRead(collection, change.id, change.after!);
        if (fits) this.#send({ id, changes: [{ id: change.id, data: change.after }] });
        else if (matches(change.before, where) && this.#mayRead(collection, change.id, change.before!))
          this.#send({ id, changes: [{ id: change.id, data: null }] });
      },
    });
    start();
  }

  /** The whole page again after every change in it. */
  #watchLatest(id: number, collection: string, count: number, before?: string): void {
    const start = (): void => {
      const found = this.#documents
        .latest(collection, count, before)
        .filter((document) => this.#mayRead(collection, document.id, document.data));
      this.#send({ id, start: true, changes: found });
    };
    const belongs = (data: Data | undefined): boolean => !!data && (!before || String(data['date']) < before);
    this.#watches.set(id, {
      start,
      document: (change) => {
        if (change.collection === collection && (belongs(change.before) || belongs(change.after))) start();
      },
    });
    start();
  }

  #watchValue(id: number, path: string): void {
    const start = (): void => this.#send({ id, data: mayReadValue(this.#user, path) ? this.#values.get(path) : null });
    this.#watches.set(id, {
      start,
      value: (changed) => {
        if (`${changed}/`.startsWith(`${path}/`) || `${path}/`.startsWith(`${changed}/`)) start();
      },
    });
    start();
  }

  #writeDocument(collection: string, id: string, change: (before: Data | undefined) => Data | undefined): void {
    const before = this.#documents.get(collection, id);
    const after = resolveNow(change(before), new Date().toISOString()) as Data | undefined;
    if (!this.#user || !rightsOn(collection)?.write(this.#user, id, before, after)) refuse(403, 'no-permission');
    if (after) this.#documents.set(collection, id, after);
    else this.#documents.delete(collection, id);
  }

  #mayRead(collection: string, id: string, data: Data): boolean {
    return rightsOn(collection)?.read(this.#user, id, data, this.#documents) ?? false;
  }

  #send(message: object): void {
    if (this.#socket.readyState === this.#socket.OPEN) this.#socket.send(JSON.stringify(message));
  }
}

function safePlace(path: string): boolean {
  return PLACE.test(path) && !path.split('/').some((key) => key === '__proto__' || key === 'constructor');
}

/** Puts the server's time wherever the client asked for it. */
function resolveNow(value: unknown, now: string | number): unknown {
  if (Array.isArray(value)) return value.map((entry) => resolveNow(entry, now));
  if (value === null || typeof value !== 'object') return value;
  if ('$now' in value) return now;
  return Object.fromEntries(Object.entries(value).map(([key, entry]) => [key, resolveNow(entry, now)]));
}
