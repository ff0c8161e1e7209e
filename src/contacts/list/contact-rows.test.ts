/*
 * Checks how ContactRows goes back after a failed load: first in the filter that is shown, then in
 * the smart list that is stored on the device. The stubbed replies come synchronously, so nothing
 * has to be awaited.
 */
import { TestBed } from '@angular/core/testing';
import { of, throwError } from 'rxjs';
import { MenuCounters } from '#core/counters/menu-counters.service';
import { SyncService } from '#core/offline/sync.service';
import type { ContactFilters } from '../contact';
import { ContactsService } from '../contacts.service';
import { contactsKind } from './contacts-kind';
import { ContactRows } from './contact-rows';

it('goes back to the former list with its rows if another one cannot be loaded', () => {
  // Fails for the inactives alone, so the first begin gets one row and the later apply has rows to
  // go back to.
  const getContacts = (_order: string, _at: unknown, { smart_list }: ContactFilters): unknown =>
    smart_list === 'inactives'
      ? throwError(() => new Error('offline'))
      : of({ contacts: [{ db_id: '1', code: '7', type: 'person' }], count: 1 });
  TestBed.configureTestingModule({
    providers: [
      { provide: ContactsService, useValue: { getContacts, getContactsUnknownToServer: () => of([]) } },
      { provide: MenuCounters, useValue: { set: () => undefined } },
      { provide: SyncService, useValue: { dataSync: () => undefined } },
    ],
  });
  const rows = TestBed.runInInjectionContext(() => new ContactRows(contactsKind));
  rows.begin();
  rows.apply({ ...rows.filter(), smart_list: 'inactives' });
  expect([rows.list.rows().length, rows.filter().smart_list]).toEqual([1, undefined]);
  // Reads the stored smart list again. The failed load had written 'inactives' there, and going
  // back has overwritten it.
  rows.begin();
  expect(rows.filter().smart_list).toBeUndefined();
});
