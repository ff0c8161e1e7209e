import { inject, Injectable } from '@angular/core';
import {
  catchError,
  concatMap,
  EMPTY,
  filter,
  first,
  firstValueFrom,
  forkJoin,
  from,
  map,
  type Observable,
  switchMap,
} from 'rxjs';
import { ConnectionStatusService } from '#core/environment/connection-status.service';
import { PlatformService } from '#core/environment/platform.service';
import { FieldDefinitions } from '#core/fields/field-definitions.service';
import type { BackgroundWork } from '#core/navigation/area';
import { CopyCheck } from '#core/offline/copy-check.service';
import { SyncService, type UploadedRecord } from '#core/offline/sync.service';
import { housekeeping, KEPT_FOR } from '#core/offline/upkeep';
import { listen } from '#core/utils/listen';
import type { ContactKind } from './contact-enums';
import { ContactsDevice, type LocalContactDoc } from './contacts-device.service';
import { ContactsService } from './contacts.service';
import { ContactChanges } from './list/contact-changes.service';
import { toRow } from './list/contact-key';

const KINDS: readonly string[] = ['person', 'organization', 'lead'] satisfies ContactKind[];
/** One kind for each store on the device: persons and organizations share one. */
const STORES: readonly ContactKind[] = ['person', 'lead'];

/**
 * Background work of the installed app: uploads waiting changes, reads uploaded contacts back, and deletes old copies and
 * those that the user may no longer see.
 */
@Injectable({ providedIn: 'root' })
export class ContactsUpkeep implements BackgroundWork {
  readonly #contacts = inject(ContactsService);
  readonly #device = inject(ContactsDevice);
  readonly #changes = inject(ContactChanges);
  readonly #checks = inject(CopyCheck);
  readonly #sync = inject(SyncService);
  readonly #platform = inject(PlatformService);
  readonly #connection = inject(ConnectionStatusService);
  readonly #fields = inject(FieldDefinitions);

  start(): () => void {
    if (!this.#platform.isInstalledApp) return () => undefined;
    this.#sync.dataSync();
    const uploads = this.#sync.uploaded.pipe(
      filter(({ kind, deleted }) => !deleted && KINDS.includes(kind)),
      concatMap((record) => this.#readBack(record)),
    );
    return listen(
      uploads,
      ...['contacts', 'leads'].map((store) =>
        this.#checks.follow(store, (copy: LocalContactDoc) => this.#refresh(copy)),
      ),
      housekeeping(this.#platform, () => this.#makeRoom()),
      // An app that starts without a connection downloads them later.
      this.#connection.isConnected().pipe(
        first(Boolean),
        switchMap(() => this.#fields.download()),
      ),
    );
  }

  /**
   * Reads an uploaded contact back to get the server's keys of its accounts and links. Without them the next edit would
   * add them again.
   */
  #readBack({ _id, db_id, kind }: UploadedRecord): Observable<void> {
    return this.#contacts.getContact(_id, '', db_id, kind as ContactKind).pipe(
      map(({ contact }) => this.#changes.uploaded(toRow(contact))),
      catchError(() => EMPTY),
    );
  }

  async #refresh({ code, db_id, type }: LocalContactDoc): Promise<void> {
    const { contact } = await firstValueFrom(this.#contacts.getContactWs(code, db_id, type as ContactKind));
    await this.#device.refresh(contact, type as ContactKind).catch(() => undefined);
  }

  #makeRoom(): Observable<unknown> {
    const old = forkJoin(STORES.map((kind) => this.#contacts.getContactsToDelete(kind, Date.now() - KEPT_FOR)));
    return old.pipe(switchMap((copies) => from(Promise.all(copies.flat().map((copy) => this.#device.drop(copy))))));
  }
}
