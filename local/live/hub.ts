/*
 * Serves one live connection: it checks each JSON message from a WebSocket, handles it in a
 * database transaction and answers under the message's id. A watch sends its current state at once
 * and stays registered, so that later writes by any client reach it through the listeners on the
 * document and value stores. What a client may see or write depends on the user signed in at that
 * moment, so a sign-in starts the watches again. `leave` ends the listening and writes the values
 * that the client left for its disconnect.
 */
import type { WebSocket } from 'ws';
import type { UserPresence } from '#core/user/user-profile';
import type { Account } from '#local/identity/accounts';
import { Refusal, refuse } from '#local/refusal';
import { reachesPrototype, readJson } from '#local/rest/json';
import { refuseField, shapeOf } from '#local/rest/shapes';
import type { Services } from '#local/services';
import { logFault } from '#local/store/log-fault';
import { type DocumentConditions, type Data, type DocumentWrite, matches, merge } from './documents.ts';
import type { LiveValue } from './live-values.ts';
import { mayReadValue, mayWriteValue, rightsOn } from './rights.ts';

interface Message {
  /**
   * Chosen by the client and repeated in the answers. A watch is also stored under it, so a later
   * watch with the same id replaces the earlier one.
   */
  id: number;
  do: string;
  token?: string | null;
  collection?: string;
  document?: string;
  path?: string;
  where?: DocumentConditions;
  count?: number;
  before?: string;
  data?: Data;
  /**
   * For `stop`: the id with which the watch was opened, not that of this message.
   */
  of?: number;
}

/**
 * Has a handler only for the kind of change it follows. `start` sends the full current state, when
 * the watch opens and again after a sign-in.
 */
interface Watch {
  document?: (change: DocumentWrite) => void;
  value?: (path: string) => void;
  start: () => void;
}

const messageShape = shapeOf<Message>('message');
const presenceShape = shapeOf<UserPresence>('presence');
const LONGEST_PAGE = 500;
/**
 * Keys joined by single slashes: `usersProfile/ana` fits, but `/ana`, `a//b` and `a/` don't.
 */
const PLACE = /^[\w@.:+-]+(\/[\w@.:+-]+)*$/;

/** A connected client, with its watches and the values to write when it disconnects. */
export class HubClient {
  readonly #socket: WebSocket;
  readonly #services: Services;
  readonly #watches = new Map<number, Watch>();
  readonly #whenGone = new Map<string, Data>();
  #user: Account | undefined;
  readonly #silence: (() => void)[];

  constructor(socket: WebSocket, services: Services) {
    this.#socket = socket;
    this.#services = services;
    // The stores call their listeners during the write, so the delivery is handed to
    // `afterCommit`, and each watch runs in its own `alone`.
    const tell = (show: (watch: Watch) => void): void =>
      services.db.afterCommit(() => this.#watches.forEach((watch) => alone(() => show(watch))));
    // Web servers in between, such as nginx, close a connection after 60 seconds without a message.
    const pings = setInterval(() => socket.ping(), 30_000);
    this.#silence = [
      () => clearInterval(pings),
      services.documents.listen((change) => tell((watch) => watch.document?.(change))),
      services.values.listen((path) => tell((watch) => watch.value?.(path))),
    ];
    socket.on('message', (raw) => this.#receive(String(raw)));
    socket.on('close', () => this.leave());
  }

  /** Call this when the client has disconnected, or before the database closes. */
  leave(): void {
    // `splice(0)` empties the list, so a second call finds nothing to stop. Listening ends before
    // the last writes, which therefore reach the watches of other clients but not this one's.
    this.#silence.splice(0).forEach((stop) => stop());
    this.#userIsGone();
  }

  #userIsGone(): void {
    // Time placeholders are resolved here, so they give the moment of leaving. One failing update
    // is logged and the others still run.
    for (const [path, update] of this.#whenGone) alone(() => this.#services.values.update(path, presenceOf(update)));
    this.#whenGone.clear();
  }

  #receive(raw: string): void {
    // Stays undefined if the text isn't JSON, and the answer then has no id. Texts such as `null`
    // or `7` parse but carry no id, and are answered with 0.
    let id: number | undefined;
    try {
      // Read the id first, so that the client also gets an answer to an invalid message.
      id = Number((JSON.parse(raw) as Message | null)?.id) || 0;
      const message = messageShape.check(readJson(raw));
      this.#services.db.transaction(() => this.#handle(message));
    } catch (error) {
      const text = error instanceof Refusal ? error.message : 'bad-request';
      // Refusals and broken JSON are the client's mistakes, so only other errors go to the log.
      if (!(error instanceof Refusal) && !(error instanceof SyntaxError)) logFault(error);
      this.#send({ id, error: text });
    }
  }

  #handle(message: Message): void {
    const { id, collection = '', document = '', path = '', data = {} } = message;
    if ((path && !safePlace(path)) || (document && !safePlace(document))) refuse(400, 'bad-path');
    switch (message.do) {
      case 'sign-in': {
        // A token that fails is refused before `#user` changes, so the earlier user stays signed
        // in. No token means a sign-out.
        const user = message.token
          ? (this.#services.accounts.verify(message.token) ?? refuse(401, 'token-expired'))
          : undefined;
        // After a sign-out, write the user's presence now, so that it isn't written for the next user.
        if (user?.uid !== this.#user?.uid) this.#userIsGone();
        this.#user = user;
        // Must follow the change of `#user`, which each `start` uses to decide what to show.
        this.#watches.forEach((watch) => watch.start());
        break;
      }
      // The watch cases return without `done`, because their first `start` is already the answer.
      case 'watch-document':
        return this.#watchDocument(id, collection, document);
      case 'watch-query':
        return this.#watchQuery(id, collection, message.where ?? {});
      case 'watch-latest':
        // Keeps the page between 1 and 500 documents: a missing count gives 1, 20.9 gives 20 and
        // 9000 gives 500.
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
        // Needs an existing document, unlike `set-document`, which puts the sent data in place of
        // whatever was there.
        this.#writeDocument(collection, document, (before) => merge(before ?? refuse(404, 'not-found'), data));
        break;
      case 'delete-document':
        this.#writeDocument(collection, document, () => undefined);
        break;
      case 'update-value':
        if (!mayWriteValue(this.#user, path)) refuse(403, 'no-permission');
        this.#services.values.update(path, presenceOf(data));
        break;
      case 'update-value-when-gone':
        if (!mayWriteValue(this.#user, path)) refuse(403, 'no-permission');
        // Check the value now, while the client can still get the refusal.
        presenceOf(data);
        // Keeps the data as sent, because a time placeholder must not be resolved before the
        // disconnect. A second message for the same path replaces the first.
        this.#whenGone.set(path, data);
        break;
      default:
        refuse(400, 'bad-request');
    }
    this.#send({ id, done: true });
  }

  #watchDocument(id: number, collection: string, document: string): void {
    const send = (data: Data | undefined): void =>
      this.#send({ id, data: this.#shown(collection, document, data) ?? null });
    const start = (): void => send(this.#services.documents.get(collection, document));
    this.#watches.set(id, {
      start,
      document: (change) => {
        // After a delete, `change.after` is undefined and the client gets null, the same as for a
        // document it may not see.
        if (change.collection === collection && change.id === document) send(change.after);
      },
    });
    start();
  }

  /** Sends the matching documents, and then each one that changes or starts or stops matching. */
  #watchQuery(id: number, collection: string, where: DocumentConditions): void {
    // Match the conditions again on the visible part, so that users can't search hidden fields.
    const fitting = (document: string, data: Data | undefined): Data | undefined => {
      const shown = matches(data, where) ? this.#shown(collection, document, data) : undefined;
      return matches(shown, where) ? shown : undefined;
    };
    const start = (): void => {
      const found = this.#services.documents.find(collection).map(({ id, data }) => ({ id, data: fitting(id, data) }));
      this.#send({ id, start: true, changes: found.filter(({ data }) => data) });
    };
    this.#watches.set(id, {
      start,
      document: (change) => {
        if (change.collection !== collection) return;
        const data = fitting(change.id, change.after) ?? null;
        // Null data tells the client to drop a document that fitted before. With the condition `{
        // room: 1 }`, a change from room 1 to 2 sends null, and one from 2 to 3 sends nothing.
        if (data || fitting(change.id, change.before)) this.#send({ id, changes: [{ id: change.id, data }] });
      },
    });
    start();
  }

  /** Sends the whole page again after every change in it. */
  #watchLatest(id: number, collection: string, count: number, before?: string): void {
    const start = (): void => {
      const found = this.#services.documents
        .latest(collection, count, before)
        .map(({ id, data }) => ({ id, data: this.#shown(collection, id, data) }));
      this.#send({ id, start: true, changes: found.filter(({ data }) => data) });
    };
    // Compares as text, which puts ISO dates in order of time; a date equal to `before` is
    // outside. Without `before`, every existing document belongs.
    const belongs = (data: Data | undefined): boolean => !!data && (!before || String(data['date']) < before);
    this.#watches.set(id, {
      start,
      document: (change) => {
        // The old version counts too, so that a deleted document also leaves the page.
        if (change.collection === collection && (belongs(change.before) || belongs(change.after))) start();
      },
    });
    start();
  }

  #watchValue(id: number, path: string): void {
    const start = (): void =>
      this.#send({ id, data: mayReadValue(this.#user, path, this.#services) ? this.#services.values.get(path) : null });
    this.#watches.set(id, {
      start,
      value: (changed) => {
        // Reacts to changes at, below or above the path. The added slashes compare whole keys:
        // `usersProfile/ana/status` concerns `usersProfile/ana`, but `usersProfile/anabel`
        // doesn't.
        if (`${changed}/`.startsWith(`${path}/`) || `${path}/`.startsWith(`${changed}/`)) start();
      },
    });
    start();
  }

  #writeDocument(collection: string, id: string, change: (before: Data | undefined) => Data | undefined): void {
    const before = this.#services.documents.get(collection, id);
    // Resolved before the checks, so that shape and rights judge exactly what will be stored. For
    // a delete this is undefined, which skips the shape but not the rights.
    const after = resolveNow(change(before), new Date().toISOString()) as Data | undefined;
    const rights = rightsOn(collection);
    if (after) rights?.shape?.check(after);
    if (!this.#user || !rights?.write(this.#user, id, before, after, this.#services)) refuse(403, 'no-permission');
    if (after) this.#services.documents.set(collection, id, after);
    else this.#services.documents.delete(collection, id);
  }

  #shown(collection: string, id: string, data: Data | undefined): Data | undefined {
    // `read` gives true for the whole document, an object for its visible part, or false.
    const seen = data && rightsOn(collection)?.read(this.#user, id, data, this.#services);
    return seen === true ? data : (seen as Data | false) || undefined;
  }

  #send(message: object): void {
    this.#services.db.afterCommit(() => {
      // The client may have left before the commit.
      if (this.#socket.readyState === this.#socket.OPEN) this.#socket.send(JSON.stringify(message));
    });
  }
}

function safePlace(path: string): boolean {
  // `__proto__` consists of word characters and fits the pattern, hence the second test.
  return PLACE.test(path) && !reachesPrototype(path);
}

/** Logs errors, so that one client's watch can't break the write of another. */
function alone(work: () => void): void {
  try {
    work();
  } catch (error) {
    logFault(error);
  }
}

/** Presence is the only live value that clients write. */
function presenceOf(data: Data): Record<string, LiveValue> {
  // `{ status: 'online' }` at time 1000 becomes `{ status: 'online', last_changed: 1000 }`. Other
  // fields aren't passed on, and a missing status is refused.
  const { status, last_changed = Date.now() } = presenceShape.check(resolveNow(data, Date.now()));
  return { status: status ?? refuseField('presence.status'), last_changed };
}

/** Replaces the client's placeholders for the server's time. */
function resolveNow(value: unknown, now: string | number): unknown {
  if (Array.isArray(value)) return value.map((entry) => resolveNow(entry, now));
  if (value === null || typeof value !== 'object') return value;
  // The whole object gives way to the time: `{ at: { $now: true } }` becomes `{ at: now }`, an ISO
  // text for documents and milliseconds for presence.
  if ('$now' in value) return now;
  return Object.fromEntries(Object.entries(value).map(([key, entry]) => [key, resolveNow(entry, now)]));
}
