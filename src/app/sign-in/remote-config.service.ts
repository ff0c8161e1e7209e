import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { DocumentStore } from '#platform/documents/document-store';

/** A picture that the sign-in page carries for a while. */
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

/** What Kavori tells all its clients: the advert of the sign-in page and the last published version. */
@Injectable({ providedIn: 'root' })
export class RemoteConfigService {
  readonly #documents = inject(DocumentStore);
  /** The advert is chosen for the whole run, so that the page doesn't change under the reader. */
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
