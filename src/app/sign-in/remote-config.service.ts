import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { DocumentStore } from '#platform/documents/document-store';

/** A picture that the sign-in page shows for a limited time. */
export interface LoginAdvert {
  startAt: string;
  endAt: string;
  image?: string;
  title?: string;
  url?: string;
}

export interface LastVersionInfo {
  version: string;
  [more: string]: unknown;
}

/** Settings that Kavori publishes for all clients: the advert on the sign-in page, and the latest version. */
@Injectable({ providedIn: 'root' })
export class RemoteConfigService {
  readonly #documents = inject(DocumentStore);
  /** The advert is chosen by this time, so that it doesn't change while the page is open. */
  readonly #startedAt = Date.now();

  get getAdvertLogin(): Observable<LoginAdvert | null> {
    return this.#documents
      .document<LoginAdvert>('_config', 'advert')
      .pipe(map((advert) => (advert && isRunning(advert, this.#startedAt) ? advert : null)));
  }

  get getLastVersion(): Observable<LastVersionInfo | null> {
    return this.#documents
      .document<LastVersionInfo>('_config', 'lastVersion')
      .pipe(map((info) => (info?.version ? info : null)));
  }
}

function isRunning({ startAt, endAt }: LoginAdvert, now: number): boolean {
  return Date.parse(startAt) < now && now < Date.parse(endAt);
}
