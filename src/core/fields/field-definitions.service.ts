import { inject, Injectable } from '@angular/core';
import { from, type Observable, switchMap, tap } from 'rxjs';
import { PlatformService } from '#core/environment/platform.service';
import { DeviceDatabases } from '#core/offline/device-databases.service';
import type { OfflineDocument } from '#core/offline/offline-document';
import { ApiUrlService } from '#core/requests/api-url.service';
import { RequestService } from '#core/requests/request.service';
import type { FieldGroups } from './custom-field';

/** The stored definitions of one kind of record, under the kind's own name. */
interface StoredFields extends OfflineDocument {
  fields_json: FieldGroups;
}

/**
 * The field definitions of every kind of record. The installed app answers from the device, and
 * keeps its copy fresh whenever there is a connection.
 */
@Injectable({ providedIn: 'root' })
export class FieldDefinitions {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);
  readonly #platform = inject(PlatformService);
  readonly #stores = inject(DeviceDatabases);

  /** The path asks the server ("/person-fields"), the document is the device's copy ("person-field"). */
  get(path: string, document: string, withInactives?: boolean): Observable<FieldGroups> {
    if (!this.#platform.isInstalledApp) return this.#read(path, withInactives);
    return from(this.#platform.ready().then(() => this.#stores.store<StoredFields>('fields').get(document))).pipe(
      switchMap((stored) => {
        if (!stored) return this.#refresh(path, document);
        this.#refresh(path, document).subscribe({ error: () => undefined });
        return [stored.fields_json];
      }),
    );
  }

  /** The next form on this device shall have the change already. */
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
          // Another reading may have stored the first copy in between.
          .catch(() => undefined);
      }),
    );
  }
}
