import { HttpClient, HttpErrorResponse } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { filter, firstValueFrom, type Observable, ReplaySubject, Subject, timeout } from 'rxjs';
import { ConnectionStatusService } from '#core/environment/connection-status.service';
import { PlatformService } from '#core/environment/platform.service';
import { Merging } from '#core/notices/merging.service';
import { ApiUrlService } from '#core/requests/api-url.service';
import { parseReply } from '#core/requests/parse-reply';
import { RequestError } from '#core/requests/request-error';
import { CurrentUserService } from '#core/user/current-user.service';
import type { Clash } from '#core/utils/merged-lines';
import { withoutFileHost } from '#platform/files/file-addresses';
import { mergeableEdits, mergedOver, sentPart } from './changed-parts';
import { DeviceDatabases, type StoreOwner } from './device-databases.service';
import { keepReserve } from './device-room';
import { RetryTimer } from './retry-timer';
import { isWaiting, type OfflineDocument } from './offline-document';
import { settleUpload, type UploadReply, type UploadVerdict, verdictOf } from './settle-upload';
import { type SyncKind, syncKinds } from './sync-kinds';

type Stored = OfflineDocument & { details?: unknown } & Partial<
    Record<'type' | 'fullname' | 'name' | 'address', string>
  >;

/** An uploaded record with the keys that the server gave it. */
export interface UploadedRecord {
  kind: string;
  owner: StoreOwner;
  _id: string;
  db_id: string;
  code: string;
  reply: UploadReply;
  /** The record was deleted, on the device and the server. */
  deleted?: true;
}

/** A change that a form has saved. The form is open until the server has decided about it. */
interface AwaitedChange {
  /** The record before the change. Undefined for a new record. */
  before: OfflineDocument | undefined;
  decided: (refusal?: RequestError) => void;
}

/** After this time without a reply, a request counts as failed, so that the next record gets its turn. */
const PATIENCE = 120_000;
/** Forms wait no longer than this. The change is then uploaded in the background. */
const FORM_PATIENCE = 10_000;

/**
 * Uploads the records that the installed app has stored on the device, one after the other, each for its own user and
 * agency. Failed uploads are tried again later.
 */
@Injectable({ providedIn: 'root' })
export class SyncService {
  readonly #http = inject(HttpClient);
  readonly #api = inject(ApiUrlService);
  readonly #platform = inject(PlatformService);
  readonly #stores = inject(DeviceDatabases);
  readonly #users = inject(CurrentUserService);
  readonly #merging = inject(Merging);
  readonly #connection = inject(ConnectionStatusService);
  readonly #uploaded = new ReplaySubject<UploadedRecord>(50, 60_000);
  /** The uploaded records of the current agency. Late subscribers also get those of the last minute. */
  readonly uploaded: Observable<UploadedRecord> = this.#uploaded.pipe(
    filter(({ owner }) => this.#stores.isInUse(owner)),
  );
  /** The server refused a record. It stays on the device with the reason. */
  readonly refused = new Subject<void>();
  /** By the device's key. */
  readonly #awaited = new Map<string, AwaitedChange>();
  #active = false;
  #again = false;
  readonly #retry = new RetryTimer(() => this.dataSync());

  constructor() {
    toObservable(this.#connection.online).subscribe((online) => {
      this.#retry.reset();
      if (online) this.dataSync();
    });
  }

  /** Starts the upload of all waiting records and returns at once. */
  dataSync(): void {
    if (!this.#platform.isInstalledApp || !this.#users.user()) return;
    if (this.#active) this.#again = true;
    else void this.#run();
  }

  /**
   * Uploads a change that a form has just stored on the device, and waits for the server's decision. If the server
   * refuses the change, the device takes it back: it stores the record `before` the change, or deletes a new one. Then
   * the promise rejects with the `RequestError`. Without a reply the change stays, and is uploaded later.
   */
  async uploadNow(id: string, before?: OfflineDocument): Promise<void> {
    if (!this.#connection.online()) return this.dataSync();
    let waiting: ReturnType<typeof setTimeout> | undefined;
    const decision = new Promise<void>((resolve, reject) => {
      this.#awaited.set(id, { before, decided: (refusal) => (refusal ? reject(refusal) : resolve()) });
      waiting = setTimeout(resolve, FORM_PATIENCE);
    });
    this.dataSync();
    try {
      await decision;
    } finally {
      clearTimeout(waiting);
      this.#awaited.delete(id);
    }
  }

  async #run(): Promise<void> {
    this.#retry.stop();
    this.#active = true;
    let complete = false;
    try {
      const owners = await this.#stores.owners();
      // Only one window of the app uploads at a time.
      complete = await navigator.locks.request(`upload:${owners[0]!.uid}`, () => this.#uploadFor(owners));
    } catch {
      complete = false;
    }
    await keepReserve().catch(() => undefined);
    this.#active = false;
    if (complete) this.#retry.reset();
    if (this.#again) {
      this.#again = false;
      this.dataSync();
      return;
    }
    if (!complete) this.#retry.schedule();
    for (const { decided } of this.#awaited.values()) decided();
  }

  async #uploadFor(owners: readonly StoreOwner[]): Promise<boolean> {
    let complete = true;
    for (const owner of owners) complete = (await this.#uploadAll(owner)) && complete;
    return complete;
  }

  /** False if a record has to wait for the next attempt. */
  async #uploadAll(owner: StoreOwner): Promise<boolean> {
    let complete = true;
    for (const kind of syncKinds) {
      const waiting = (await this.#stores.store<Stored>(kind.store, owner).all())
        .filter((document) => isWaiting(document) && isOfKind(document, kind))
        .sort((a, b) => a.last_updated_at - b.last_updated_at);
      for (const { _id } of waiting) {
        if (!this.#isSignedIn(owner)) return true;
        const { status, verdict } = await this.#upload(_id, kind, owner);
        // No connection: stop here.
        if (status === 0) return false;
        complete &&= verdict !== 'later';
      }
    }
    return complete;
  }

  async #upload(id: string, kind: SyncKind, owner: StoreOwner): Promise<{ status: number; verdict: UploadVerdict }> {
    const store = this.#stores.store<Stored>(kind.store, owner);
    const document = await store.change(
      id,
      (stored) => (stored.action === 'POST' && !stored.sent ? { ...stored, sent: stored._rev + 1 } : stored),
      true,
    );
    if (!document || !isWaiting(document)) return { status: 200, verdict: 'taken' };
    const clashes: Clash[] = [];
    const reply = await this.#merge(document, kind, owner, clashes);
    const verdict = verdictOf(reply, document.action);
    const awaited = this.#awaited.get(id);
    const takesBack = awaited && verdict === 'refused';
    const settled = await store.change(
      id,
      (stored) =>
        takesBack && stored._rev === document._rev
          ? (awaited.before as Stored | undefined)
          : settleUpload(stored, document, reply, Date.now()),
      true,
    );
    const { db_id, code } = settled ?? document;
    if (verdict === 'taken')
      this.#uploaded.next({
        kind: kind.kind,
        owner,
        _id: id,
        db_id,
        code,
        reply,
        ...(!settled && { deleted: true }),
      });
    if (verdict === 'taken') this.#merging.tell(clashes, nameOf(document));
    if (takesBack) awaited.decided(RequestError.from(new HttpErrorResponse({ status: reply.status, error: reply })));
    else if (verdict === 'refused') this.refused.next();
    else awaited?.decided();
    // The record was edited during the upload: start again after this run.
    if (verdict !== 'later' && settled && isWaiting(settled)) this.#again = true;
    return { status: reply.status, verdict };
  }

  /** Sends a change after merging its lists into those of the server, which others may have changed since. */
  async #merge(document: Stored, kind: SyncKind, owner: StoreOwner, clashes: Clash[]): Promise<UploadReply> {
    if (document.action !== 'PUT' || !Object.keys(mergeableEdits(document)).length)
      return this.#send(document, kind, owner);
    const path = `${kind.change}/${encodeURIComponent(document.db_id)}`;
    const latest = await this.#request('GET', path, owner, undefined, 'db_id');
    const verdict = verdictOf(latest, document.action);
    if (verdict === 'later') return latest;
    return this.#send(latest.record ? mergedOver(document, latest.record, clashes) : document, kind, owner);
  }

  /** The body contains the device's key, by which the server recognises a record that it already has. */
  async #send(document: Stored, { kind, create, change }: SyncKind, owner: StoreOwner): Promise<UploadReply> {
    const record = kind === 'timeline' ? (document.told ?? document.details) : sentPart(document);
    const body = withoutFileHost(JSON.stringify({ [kind]: record }));
    const path = (id: string): string => `${change}/${encodeURIComponent(id)}`;
    // Later changes of a record need its key. Notes are read again instead.
    const makeIt = (): Promise<UploadReply> =>
      this.#request('POST', create, owner, body, kind === 'timeline' ? undefined : 'db_id');
    const known = document.db_id !== '0';
    if (document.action !== 'DELETE')
      return known ? this.#request('POST', path(document.db_id), owner, body) : makeIt();
    if (known) return this.#request('DELETE', path(document.db_id), owner);
    if (!document.sent) return { status: 204 };
    // The reply to its creation was lost, so the server may have the record. Create it again to get its key, then
    // delete it.
    const made = await makeIt();
    if (made.db_id) return { ...made, ...(await this.#request('DELETE', path(String(made.db_id)), owner)) };
    return verdictOf(made, 'POST') === 'refused' ? { status: 204 } : made;
  }

  async #request(
    method: 'GET' | 'POST' | 'DELETE',
    path: string,
    owner: StoreOwner,
    body?: string,
    key?: string,
  ): Promise<UploadReply> {
    if (!this.#isSignedIn(owner)) return { status: 0 };
    const headers = {
      'content-type': 'application/json',
      'x-http-method-override': method,
      'X-Current-Database': owner.database,
    };
    try {
      const reply = await firstValueFrom(
        this.#http
          .request(method, `${this.#api.apiUrl()}/${path}`, {
            headers,
            body,
            observe: 'response',
            responseType: 'text',
          })
          .pipe(timeout(PATIENCE)),
      );
      const answer = parseReply<object>(reply.body, key);
      // A property has a `status` of its own.
      return { ...(method === 'GET' ? { record: answer } : answer), status: reply.status };
    } catch (error) {
      if (!(error instanceof HttpErrorResponse)) return { status: error instanceof RequestError ? error.status : 0 };
      const reply = parse(error.error);
      // A page with status 404 comes from a proxy that doesn't find the services, so it says nothing about the record.
      return { ...reply, status: !reply && error.status === 404 ? 502 : error.status };
    }
  }

  #isSignedIn({ uid }: StoreOwner): boolean {
    return this.#users.authUser?.uid === uid;
  }
}

/** Persons and organizations share a store. */
function isOfKind({ type }: Stored, { kind, store }: SyncKind): boolean {
  return store !== 'contacts' || (type ?? 'person') === kind;
}

/** What the notice about a merge calls the record. */
function nameOf({ fullname, name, address, code }: Stored): string {
  return fullname || name || address || code;
}

/** Undefined for a page of a proxy. */
function parse(text: unknown): object | undefined {
  try {
    return parseReply<object>(String(text || ''));
  } catch {
    return undefined;
  }
}
