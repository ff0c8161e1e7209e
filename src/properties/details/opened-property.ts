import { computed, DestroyRef, EnvironmentInjector, inject, type Signal, signal, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import {
  catchError,
  firstValueFrom,
  forkJoin,
  map,
  type Observable,
  of,
  type Subscription,
  switchMap,
  tap,
} from 'rxjs';
import { type FieldGroups, withFieldValue } from '#core/fields/custom-field';
import type { RecordKey } from '#core/navigation/names';
import { NoticeService } from '#core/notices/notice.service';
import { SyncService } from '#core/offline/sync.service';
import type { PermissionEntry } from '#core/permissions/permission-store.service';
import { inSameAgency } from '#core/requests/keep-agency';
import { RequestError } from '#core/requests/request-error';
import type { AccessLevel } from '#core/user/user-rules';
import type { DetailsFailure } from '#widgets/details/details-placeholder.component';
import { openedRecord, type OpenedRecord, type ReadRecord } from '#widgets/details/opened-record';
import { PropertyChanges } from '../list/property-changes.service';
import { fillProperty, isValidDbId, type Property, type PropertyKeys } from '../property';
import { PropertiesService } from '../properties.service';

export interface ChosenProperty {
  /** A row of a list, or only keys. */
  property: Property | PropertyKeys;
  /** The record is whole and read-only, such as a revision. */
  given: boolean;
}

/** A single value to save without the form. */
export type QuickUpdate =
  | { field: 'status'; value: Property['status'] }
  | {
      field:
        | 'active'
        | 'send_owner_property_review'
        | 'site_publish'
        | 'site_publish_price'
        | 'available_digital_real_estate';
      value: boolean;
    }
  | { field: string; value: boolean; flexible: true };

const FINAL: Partial<Record<number, DetailsFailure>> = {
  403: { text: 'property_not_permitted', icon: 'lock_outline', final: true },
  404: { text: 'property_not_found', icon: 'search_off', final: true },
};
const FAILED: DetailsFailure = { text: 'property_get_error', icon: 'cloud_off', final: false };

export const failureOf = (error: unknown): DetailsFailure | undefined =>
  error ? (FINAL[statusOf(error)] ?? FAILED) : undefined;

export function keysOf(code: RecordKey | undefined, database = '', member_database = ''): PropertyKeys {
  return { code: String(code ?? ''), db_id: '', database, member_database };
}

export const mayWrite = (level: string | null | undefined): boolean => level === 'read_write' || mayDelete(level);
export const mayDelete = (level: string | null | undefined): boolean =>
  level === 'read_write_delete' || level === 'admin';

/** The property that a screen shows. It is read again after changes elsewhere, and announces its own to open lists. */
export class OpenedProperty {
  readonly #properties = inject(PropertiesService);
  readonly #changes = inject(PropertyChanges);
  readonly #sync = inject(SyncService);
  readonly #notices = inject(NoticeService);
  readonly #injector = inject(EnvironmentInjector);
  readonly #choice: Signal<ChosenProperty>;
  readonly #opened: OpenedRecord<Property>;
  readonly #saves = signal(0);
  #refreshing?: Subscription;
  /** The choice that was left because its property was deleted. */
  #gone?: ChosenProperty;

  readonly record: Signal<Property | undefined>;
  /** The record; undefined until all of it has been read. */
  readonly whole = computed(() => (this.#opened.whole() ? this.record() : undefined));
  readonly saving = computed(() => this.#saves() > 0);
  readonly accessLevel = computed((): PermissionEntry | undefined => {
    const level = this.#opened.accessLevel();
    return level === undefined ? undefined : { at: 'property', access_level: level as AccessLevel };
  });
  /** Uses this property's access level. `PermissionStoreService` has that of the last opened one. */
  readonly canWrite = computed(() => mayWrite(this.#opened.accessLevel()) && !this.record()?.network);
  /** The server's key. Undefined for partners' properties, revisions and those that haven't been uploaded. */
  readonly ownDbId = computed(() => {
    const { db_id, network } = this.whole() ?? {};
    return isValidDbId(db_id) && !network && !this.#choice().given ? db_id : undefined;
  });
  readonly error: Signal<unknown>;
  readonly failure = computed(() => failureOf(this.error()));

  constructor(choice: Signal<ChosenProperty>) {
    this.#choice = choice;
    this.#opened = openedRecord({
      choice,
      known: ({ property }) => ('property_type' in property ? fillProperty(property) : undefined),
      read: ({ property, given }) => (given ? of({ record: fillProperty(property) }) : this.#read(property)),
    });
    this.record = this.#opened.record;
    this.error = this.#opened.failure;
    this.#changes.changes.pipe(takeUntilDestroyed()).subscribe((shownBy) => shownBy !== this && this.refresh());
    inject(DestroyRef).onDestroy(() => this.leave());
  }

  readAgain(): void {
    this.#opened.readAgain();
  }

  /** Reads the record again. The shown one stays until the reply arrives, and if the request fails. */
  refresh(): void {
    const [chosen, shown] = untracked(() => [this.#choice(), this.whole()]);
    this.#refreshing?.unsubscribe();
    if (chosen.given || chosen === this.#gone) return;
    if (!shown) return untracked(this.failure) === FAILED ? this.readAgain() : undefined;
    const isShown = (): boolean => this.#choice() === chosen;
    this.#refreshing = this.#read(shown).subscribe({
      next: ({ record, accessLevel }) => isShown() && this.#opened.replace(record, accessLevel),
      error: (error: unknown) => isShown() && FINAL[statusOf(error)] && this.readAgain(),
    });
  }

  /** Shows the record that a form has saved. */
  replace(saved: Property): void {
    this.#refreshing?.unsubscribe();
    this.#opened.replace(fillProperty(saved));
  }

  /** Stops reading, because the property was deleted or the screen is closing. */
  leave(): void {
    this.#gone = untracked(this.#choice);
    this.#refreshing?.unsubscribe();
  }

  /** Saves only this value, so that changes by other users stay. Reverts it when the server refuses. */
  async updateProperty(update: QuickUpdate): Promise<boolean> {
    return untracked(this.canWrite) && this.#save(untracked(this.record)!, update);
  }

  /**
   * Approves a pending property. It reads the status first, because a colleague may have approved it and a deal may hold
   * it by now. The save goes on when the user opens another property.
   */
  async review(): Promise<boolean> {
    if (!untracked(this.canWrite)) return false;
    const [chosen, reviewed] = untracked(() => [this.#choice(), this.whole()!]);
    const isShown = (): boolean => this.#choice() === chosen && chosen !== this.#gone;
    const read = await firstValueFrom(this.#read(reviewed)).catch(() => undefined);
    if (read && isShown()) this.#opened.replace(read.record, read.accessLevel);
    const latest = isShown() ? this.record()! : (read?.record ?? reviewed);
    return latest.status === 'pending' && this.#save(latest, { field: 'status', value: 'available' }, isShown());
  }

  /** Forgets the edits that the server has refused. */
  async discardRefused(): Promise<void> {
    const { refused: _, ...kept } = untracked(this.whole)!;
    try {
      await firstValueFrom(this.#properties.discardRefused(kept._id ?? ''));
      this.#opened.replace(kept);
    } catch {
      this.#notices.error('property_update_error');
    }
  }

  async #save(property: Property, update: QuickUpdate, isShown = true): Promise<boolean> {
    const { _id, code, db_id, fields } = property;
    const { field, value } = update;
    const flexible = 'flexible' in update;
    const shown = flexible ? { fields: withFieldValue(fields ?? {}, field, value) } : { [field]: value };
    const changed = flexible ? { fields: { Outros: [[{ field_id: field, value }]] } as unknown as FieldGroups } : shown;
    const sent = { ...(_id && { _id }), code, db_id, ...changed };
    const send = (): Observable<unknown> =>
      field === 'site_publish_price' ? this.#showPrice(property, sent) : this.#properties.updateProperty(sent);
    this.#saves.update((count) => count + 1);
    try {
      if (isShown) await this.#opened.change({ ...shown, updated_at: Date.now() }, send);
      else await firstValueFrom(send(), { defaultValue: undefined });
      // A reply to an earlier request would bring back the old value.
      this.#refreshing?.unsubscribe();
      this.#sync.dataSync();
      return true;
    } catch {
      this.#notices.error('property_update_error');
      return false;
    } finally {
      this.#saves.update((count) => count - 1);
    }
  }

  /** Shows or hides the price on the site, also in its texts, which a colleague may have changed since. */
  #showPrice(property: Property, sent: Partial<Property>): Observable<unknown> {
    const latest = this.#read(property).pipe(
      map(({ record }) => record),
      catchError(() => of(property)),
    );
    return inSameAgency(forkJoin([import('../form/site-texts/site-words.service'), latest])).pipe(
      switchMap(([{ SiteWords }, record]) => {
        const now = { ...record, ...sent };
        const before = { ...now, site_publish_price: !now.site_publish_price };
        const texts = this.#injector.get(SiteWords).followPrice(before, now);
        const keep = (): void => {
          const shown = untracked(this.record);
          if (shown?.db_id === property.db_id) this.#opened.replace({ ...shown, ...texts });
        };
        return this.#properties.updateProperty({ ...sent, ...texts }).pipe(tap(keep));
      }),
    );
  }

  #read({ _id, code, db_id, database, member_database }: PropertyKeys): Observable<ReadRecord<Property>> {
    return this.#properties
      .getProperty(_id, code, isValidDbId(db_id) ? db_id : '', database, member_database ?? '')
      .pipe(map(({ property, accessLevel }) => ({ record: fillProperty(property), accessLevel })));
  }
}

const statusOf = (error: unknown): number => (error instanceof RequestError ? error.status : 0);
