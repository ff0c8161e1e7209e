import { HttpClient, HttpErrorResponse } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { firstValueFrom, ReplaySubject } from 'rxjs';
import { ConnectionStatusService } from '#core/environment/connection-status.service';
import { PlatformService } from '#core/environment/platform.service';
import { ApiUrlService } from '#core/requests/api-url.service';
import { CurrentUserService } from '#core/user/current-user.service';
import { DeviceDatabases, type StoreOwner } from './device-databases.service';
import type { OfflineDocument } from './offline-document';
import { settleUpload, type UploadReply, verdictOf } from './settle-upload';
import { type SyncKind, syncKinds } from './sync-kinds';

type Stored = OfflineDocument & { type?: string; details?: unknown };

/** A record that the server has taken, with the keys that it gave. */
export interface UploadedRecord {
  kind: string;
  owner: StoreOwner;
  _id: string;
  db_id: string;
  code: string;
}

/** A record that the server has refused; it stays on the device. */
export interface RefusedRecord {
  kind: string;
  owner: StoreOwner;
  record: OfflineDocument & Record<string, unknown>;
  message: string;
}

const FIRST_PAUSE = 5_000;
const LONGEST_PAUSE = 300_000;

/**
 * Takes what was written on the installed app up to the server: in order, one after the other, each
 * for its own user and agency. What can't go now goes by itself later.
 */
@Injectable({ providedIn: 'root' })
export class SyncService {
  readonly #http = inject(HttpClient);
  readonly #api = inject(ApiUrlService);
  readonly #platform = inject(PlatformService);
  readonly #stores = inject(DeviceDatabases);
  readonly #users = inject(CurrentUserService);
  /** For those who show or complete an upload; what happened before they listen reaches them as well. */
  readonly uploaded = new ReplaySubject<UploadedRecord>(50, 60_000);
  readonly refused = new ReplaySubject<RefusedRecord>(50, 60_000);
  #active = false;
  #again = false;
  #pause = FIRST_PAUSE;
  #timer?: ReturnType<typeof setTimeout>;

  constructor() {
    toObservable(inject(ConnectionStatusService).online).subscribe((online) => {
      if (online) this.dataSync();
    });
  }

  /** Starts the upload of whatever waits; returns at once. */
  dataSync(): void {
    if (!this.#platform.isInstalledApp || !this.#users.user()) return;
    if (this.#active) this.#again = true;
    else void this.#run();
  }

  async #run(): Promise<void> {
    clearTimeout(this.#timer);
    this.#active = true;
    let complete = false;
    try {
      const owner = this.#stores.owner();
      // A second window of the app leaves the work to the first.
      complete = await navigator.locks.request(`upload:${owner.uid}:${owner.database}`, () => this.#uploadAll(owner));
    } catch {
      complete = false;
    } finally {
      this.#active = false;
    }
    if (complete) this.#pause = FIRST_PAUSE;
    if (this.#again) {
      this.#again = false;
      this.dataSync();
    } else if (!complete) {
      this.#timer = setTimeout(() => this.dataSync(), this.#pause);
      this.#pause = Math.min(this.#pause * 2, LONGEST_PAUSE);
    }
  }

  /** False when something has to wait. */
  async #uploadAll(owner: StoreOwner): Promise<boolean> {
    let complete = true;
    for (const kind of syncKinds) {
      const waiting = (await this.#stores.store<Stored>(kind.store, owner).all())
        .filter((document) => ['POST', 'PUT', 'DELETE'].includes(document.action ?? '') && isOfKind(document, kind))
        .sort((a, b) => a.last_updated_at - b.last_updated_at);
      for (const { _id } of waiting) {
        if (!this.#isSignedIn(owner)) return true;
        const status = await this.#upload(_id, kind, owner);
        // Without a connection the others would fare no better.
        if (status === 0) return false;
        complete &&= status < 500;
      }
    }
    return complete;
  }

  async #upload(id: string, kind: SyncKind, owner: StoreOwner): Promise<number> {
    const store = this.#stores.store<Stored>(kind.store, owner);
    const document = await store.change(id, (stored) => (stored.action === 'POST' ? { ...stored, sent: true } : stored));
    if (!document?.action) return 200;
    const reply = await this.#send(document, kind, owner);
    const settled = await store.change(id, (stored) => settleUpload(stored, document, reply, Date.now()));
    const verdict = verdictOf(reply, document.action);
    if (verdict === 'taken' && settled) this.uploaded.next({ kind: kind.kind, owner, _id: id, db_id: settled.db_id, code: settled.code });
    if (verdict === 'refused' && kind.tells) this.refused.next({ kind: kind.kind, owner, record: { ...document }, message: reply.message ?? '' });
    // An edit that was made meanwhile follows at once.
    if (verdict === 'taken' && settled && settled.action !== 'OK') this.#again = true;
    return reply.status;
  }

  /** The document's own key goes along, so that a record whose reply was lost isn't made twice. */
  async #send(document: Stored, { kind, create, change }: SyncKind, { database }: StoreOwner): Promise<UploadReply> {
    const body = JSON.stringify({ [kind]: kind === 'timeline' ? document.details : document });
    const path = (id: string): string => `${change}/${encodeURIComponent(id)}`;
    const known = document.db_id !== '0';
    if (document.action !== 'DELETE') return this.#request('POST', known ? path(document.db_id) : create, database, body);
    if (known) return this.#request('DELETE', path(document.db_id), database);
    if (!document.sent) return { status: 204 };
    const { status, db_id } = await this.#request('POST', create, database, body);
    return db_id ? this.#request('DELETE', path(String(db_id)), database) : { status };
  }

  async #request(method: 'POST' | 'DELETE', path: string, database: string, body?: string): Promise<UploadReply> {
    const headers = { 'content-type': 'application/json', 'x-http-method-override': method, 'X-Current-Database': database };
    try {
      const reply = await firstValueFrom(
        this.#http.request(method, `${this.#api.apiUrl()}/${path}`, { headers, body, observe: 'response', responseType: 'text' }),
      );
      return { ...parse(reply.body), status: reply.status };
    } catch (error) {
      if (!(error instanceof HttpErrorResponse)) return { status: 0 };
      return { ...parse(error.error), status: error.status };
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

function parse(text: unknown): object {
  try {
    return (JSON.parse(String(text || '{}')) ?? {}) as object;
  } catch {
    return {}; // an error page of a proxy, say
  }
}
