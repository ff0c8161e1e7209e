import { inject, Injectable } from '@angular/core';
import { catchError, forkJoin, from, type Observable, of, switchMap, tap } from 'rxjs';
import { PlatformService } from '#core/environment/platform.service';
import { DeviceDatabases } from '#core/offline/device-databases.service';
import type { OfflineDocument } from '#core/offline/offline-document';
import { ApiUrlService } from '#core/requests/api-url.service';
import { RequestService } from '#core/requests/request.service';
import type { FieldGroups } from './custom-field';

/** The definitions of one kind of record, stored under the name of the kind. */
interface StoredFields extends OfflineDocument {
  fields_json: FieldGroups;
}

/** The copies on the device, with the server's path of each. */
const COPIES = [
  ['/person-fields', 'person-field'],
  ['/organization-fields', 'organization-field'],
  ['/property-fields', 'property-fields'],
  ['/deal-fields', 'deal-fields'],
] as const;

/**
 * The field definitions of every kind of record. The installed app downloads them at its start, and reads them from the
 * device.
 */
@Injectable({ providedIn: 'root' })
export class FieldDefinitions {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);
  readonly #platform = inject(PlatformService);
  readonly #stores = inject(DeviceDatabases);

  /** `path` is the server's ("/person-fields"), `document` the key of the copy on the device ("person-field"). */
  get(path: string, document: string, withInactives?: boolean): Observable<FieldGroups> {
    if (!this.#platform.isInstalledApp) return this.#read(path, withInactives);
    return from(this.#platform.ready().then(() => this.#stores.store<StoredFields>('fields').get(document))).pipe(
      // Until the download has ended there is no copy.
      switchMap((stored) => (stored ? of(stored.fields_json) : this.#refresh(path, document))),
    );
  }

  /** Copies all definitions to the device, so that forms open without a connection even the first time. */
  download(): Observable<unknown> {
    return forkJoin(
      COPIES.map(([path, document]) => this.#refresh(path, document).pipe(catchError(() => of(undefined)))),
    );
  }

  /** Call this after a definition was changed, to update the copy on the device. */
  changed(path: string, document: string): void {
    if (this.#platform.isInstalledApp) this.#refresh(path, document).subscribe({ error: () => undefined });
  }

  #read(path: string, withInactives?: boolean): Observable<FieldGroups> {
    return this.#requests.read<FieldGroups>(this.#api.apiUrl() + path, withInactives ? 'with_inactives=true' : '');
  }

  #refresh(path: string, document: string): Observable<FieldGroups> {
    const store = this.#stores.store<StoredFields>('fields');
    return this.#read(path).pipe(
      tap((fields_json) => {
        const record = { _id: document, db_id: document, code: '0', last_updated_at: Date.now(), fields_json };
        void store
          .change(document, (before) => ({ ...before, ...record }))
          .then((known) => known ?? store.insert(record))
          // Another request may have inserted the record first.
          .catch(() => undefined);
      }),
    );
  }
}
