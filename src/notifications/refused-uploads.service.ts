import { inject, Injectable } from '@angular/core';
import { firstValueFrom, merge, tap } from 'rxjs';
import { ConnectionStatusService } from '#core/environment/connection-status.service';
import { PlatformService } from '#core/environment/platform.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { escapeHtml } from '#core/markup/escape-html';
import type { BackgroundWork } from '#core/navigation/area';
import { DeviceDatabases, type StoreOwner } from '#core/offline/device-databases.service';
import type { OfflineDocument } from '#core/offline/offline-document';
import { syncKinds } from '#core/offline/sync-kinds';
import { SyncService } from '#core/offline/sync.service';
import { keepAgency } from '#core/requests/keep-agency';
import { listen } from '#core/utils/listen';
import type { NewNotification } from './notification';
import { NotificationsService } from './notifications.service';
import { refusalWords } from './refusal-words';

type Refused = OfflineDocument & Partial<Record<'type' | 'fullname' | 'name' | 'address' | 'neighborhood', string>>;

const TOLD = syncKinds.filter(({ tells }) => tells);
const STORES = [...new Set(TOLD.map(({ store }) => store))];

/**
 * Creates a notification for each upload that the server has refused. The record keeps the reason until the
 * notification is stored, so that it isn't lost when the app closes or goes offline.
 */
@Injectable({ providedIn: 'root' })
export class RefusedUploads implements BackgroundWork {
  readonly #sync = inject(SyncService);
  readonly #stores = inject(DeviceDatabases);
  readonly #notifications = inject(NotificationsService);
  readonly #connection = inject(ConnectionStatusService);
  readonly #platform = inject(PlatformService);
  readonly #texts = inject(TranslateUtils);
  /** Runs are queued, also across a change of agency, so that no notification is created twice. */
  #last: Promise<void> = Promise.resolve();

  start(): () => void {
    if (!this.#platform.isInstalledApp) return () => undefined;
    const [owner, here] = [this.#stores.owner(), keepAgency()];
    const occasions = merge(this.#sync.refused, this.#connection.isConnected());
    return listen(
      occasions.pipe(
        tap(() => (this.#last = this.#last.then(() => here(() => this.#tellAll(owner))).catch(() => undefined))),
      ),
    );
  }

  /** The notification must belong to the agency of the record. */
  async #tellAll(owner: StoreOwner): Promise<void> {
    const here = keepAgency();
    for (const name of STORES) {
      const store = this.#stores.store<Refused>(name, owner);
      for (const record of (await store.all()).filter(({ refusal }) => refusal !== undefined)) {
        const notification = this.createSyncNotificationError(record, kindOf(record, name));
        await here(() => firstValueFrom(this.#notifications.createNotification(notification)));
        await store.change(record._id, ({ refusal: _, ...told }) => told);
      }
    }
  }

  createSyncNotificationError(record: Refused, kind: string): NewNotification {
    const text = (key: string): string => this.#texts.getTranslation(key);
    const name =
      kind === 'property'
        ? `${record.address} - ${record.neighborhood}`
        : kind === 'organization'
          ? record.name
          : record.fullname;
    const words = record.refusal && refusalWords(kind, record.refusal, record.db_id === '0');
    const reason = words && `${text('error')}: ${escapeHtml(text(words))}`;
    return {
      type: `sync_${kind}`,
      title: `${text(`sync_${kind}_error`)} ${name}`,
      description: [text(`sync_${kind}_error_description`), reason, text('sync_error_deletion_notification')]
        .filter(Boolean)
        .join('\n'),
      action: `open_${kind}`,
      app_client_database_id: record._id,
    };
  }
}

/** Persons and organizations share a store. */
function kindOf({ type }: Refused, store: string): string {
  const kinds = TOLD.filter((kind) => kind.store === store);
  return (kinds.find(({ kind }) => kind === type) ?? kinds.at(-1)!).kind;
}
