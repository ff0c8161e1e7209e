import { inject, signal } from '@angular/core';
import { catchError, map, type Observable, of, switchMap, tap } from 'rxjs';
import { readChoice, writeChoice } from '#core/choices/local-choices';
import { MenuCounters } from '#core/counters/menu-counters.service';
import { NoticeService } from '#core/notices/notice.service';
import { SyncService } from '#core/offline/sync.service';
import type { ListPlace } from '#widgets/lists/rows/list-view';
import { PagedList, type RowsPage } from '#widgets/lists/paged-list';
import type { ContactFilters, ContactSummary } from '../contact';
import { ContactsService } from '../contacts.service';
import { contactKey, toRow } from './contact-key';
import type { CheckedContacts } from './contact-list.component';
import { isFiltered, isFromDevice, type ListKind, NO_FILTER, orderOf, sortStored } from './list-kind';
import { nextPageCursor, readPageCursor } from '#widgets/lists/page-cursor';

/** The state of a contact list: rows, filter, scroll position and checked contacts. */
export class ContactRows {
  readonly kind: ListKind;
  readonly #contacts = inject(ContactsService);
  readonly #counters = inject(MenuCounters);
  readonly #sync = inject(SyncService);
  readonly #notices = inject(NoticeService);

  readonly #filter = signal<ContactFilters>(NO_FILTER);
  readonly filter = this.#filter.asReadonly();
  readonly place = signal<ListPlace | undefined>(undefined);
  readonly checked = signal<CheckedContacts>(undefined);
  /** Whether the rows come from the device, because there was no connection. */
  readonly fromDevice = signal(false);
  /** The contact that was just added. It stays below the favorites until its own page has been read. */
  created: ContactSummary | undefined;
  readonly list = new PagedList<ContactSummary>({
    key: contactKey,
    keepsRows: true,
    load: (cursor) => this.#load(cursor),
  });
  /** Goes back to the filter whose rows return if those of a new one can't be loaded. */
  #goBack?: (() => void) | undefined;

  constructor(kind: ListKind) {
    this.kind = kind;
  }

  /**
   * Shows the known rows while they are read again. If another smart list was chosen since, starts with an empty list.
   */
  begin(): void {
    this.created = undefined;
    const smart_list = readChoice(this.kind.smartList);
    if (smart_list === this.#filter().smart_list && this.list.rows().length) this.list.restart();
    else this.apply({ ...NO_FILTER, ...(smart_list && { smart_list }) });
  }

  isNarrowed(): boolean {
    const filter = this.#filter();
    return isFiltered(filter) || orderOf(filter) !== orderOf({ smart_list: filter.smart_list });
  }

  uncheck(): void {
    this.checked.set(undefined);
  }

  apply(filter: ContactFilters): void {
    if (this.list.rows().length) this.#goBack = this.#wayBack();
    if (filter.smart_list) writeChoice(this.kind.smartList, filter.smart_list);
    this.created = undefined;
    // The filter of contacts shows the order of its smart list; that of leads keeps the user's.
    this.#filter.set(this.kind.contactType ? filter : { ...filter, order: orderOf(filter) });
    this.place.set(undefined);
    this.list.restart(true);
  }

  /** Clears all filters except the smart list, which the user chooses elsewhere. */
  resetFilter(): void {
    const { smart_list } = this.#filter();
    this.apply({ ...NO_FILTER, ...(smart_list && { smart_list }) });
  }

  #wayBack(): () => void {
    const [filter, place] = [this.#filter(), this.place()];
    return () => {
      writeChoice(this.kind.smartList, filter.smart_list ?? '');
      this.#filter.set(filter);
      this.place.set(place);
    };
  }

  /** Inserts the added contact, and those that only this device has, below the favorites. */
  #withOwn(rows: readonly ContactSummary[], own: readonly ContactSummary[]): readonly ContactSummary[] {
    const known = new Set(rows.map(contactKey));
    const first = new Map([...(this.created ? [this.created] : []), ...own].map((row) => [contactKey(row), row]));
    const added = [...first].flatMap(([key, row]) => (known.has(key) ? [] : row));
    const place = orderOf(this.#filter()) === 'asc' ? rows.findIndex(({ favorite }) => !favorite) : 0;
    return rows.toSpliced(place < 0 ? rows.length : place, 0, ...added);
  }

  /** The server's list lacks contacts that it has refused, and those that wait for their upload. */
  #unknownToServer(filter: ContactFilters): Observable<ContactSummary[]> {
    if (isFiltered(filter) || (filter.smart_list ?? 'all') !== 'all') return of([]);
    return this.#contacts.getContactsUnknownToServer(this.kind.contactType).pipe(catchError(() => of([])));
  }

  /** Another window may have uploaded the contact that was added here. */
  #learnKeys(): Observable<unknown> {
    const { created } = this;
    if (!created?._id || created.db_id !== '0' || created.type === 'user') return of(undefined);
    return this.#contacts.getContactLocal(created._id, created.type).pipe(
      map((stored) => {
        if (stored && this.created === created) this.created = toRow(stored);
      }),
    );
  }

  #load(cursor: string): Observable<RowsPage<ContactSummary>> {
    this.#sync.dataSync();
    const { contactType, source } = this.kind;
    const filter = this.#filter();
    const at = readPageCursor(cursor);
    return this.#contacts
      .getContacts(orderOf(filter), at, { ...(contactType && { contact_type: contactType }), ...filter })
      .pipe(
        switchMap((reply) => this.#learnKeys().pipe(map(() => reply))),
        switchMap((reply) => (cursor ? of([]) : this.#unknownToServer(filter)).pipe(map((own) => ({ reply, own })))),
        map(({ reply, own }) => {
          const fromDevice = isFromDevice(reply);
          this.fromDevice.set(fromDevice);
          if (!fromDevice) this.#counters.set(source, reply.pending_count ?? 0);
          return {
            rows: fromDevice
              ? sortStored(reply.contacts)
              : cursor
                ? reply.contacts
                : this.#withOwn(reply.contacts, own),
            cursor: nextPageCursor(at, reply.cursor),
            count: reply.search_count ?? reply.count,
          };
        }),
        tap({
          next: () => (this.#goBack = undefined),
          error: () => {
            this.#notices.error(this.kind.failed);
            this.#goBack?.();
            this.#goBack = undefined;
          },
        }),
      );
  }
}
