/*
 * Checks which requests the property rows send and what they keep in local storage. The service is
 * replaced by two mocks that answer at once with numbered pages, so the tests can compare right
 * after a call without waiting. Local storage lasts through a test, and calling `begin` a second
 * time therefore acts like opening the page again.
 */
import { TestBed } from '@angular/core/testing';
import { type Observable, of, throwError } from 'rxjs';
import { NoticeService } from '#core/notices/notice.service';
import { SyncService } from '#core/offline/sync.service';
import { fillProperty } from '../property';
import type { PropertyListResult } from '../property-answers';
import { PropertiesService } from '../properties.service';
import { PropertyRows } from './property-rows';

/**
 * Numbers the pages of a test. It is reset before each one, so the first cursor is "c1".
 */
let next = 0;
function page(): Observable<PropertyListResult> {
  // Used for the own database and for the network, so both have the same cursor and id and differ
  // in `database`. The first call gives "c1" and id "1" for each.
  const some = { cursor: `c${++next}`, count: 9, properties: [fillProperty({ db_id: String(next) })] };
  return of({ ...some, database: 'own', networks: [{ ...some, name: 'Rede', database: 'net' }] });
}
/**
 * The function is passed to `vi.fn` itself, so clearing the mocks drops the recorded calls but
 * keeps the answers.
 */
const getProperties = vi.fn(page);
const getPropertiesFromSearch = vi.fn<(search: object) => Observable<PropertyListResult>>(page);

/**
 * Stores the given choices first, because `begin` of the rows reads them.
 */
function begin(stored: Record<string, string> = {}): PropertyRows {
  for (const [key, text] of Object.entries(stored)) localStorage.setItem(key, text);
  // The injection context lets the class use `inject` although it is built with `new`.
  const rows = TestBed.runInInjectionContext(() => new PropertyRows());
  rows.begin();
  return rows;
}

beforeEach(() => {
  next = 0;
  localStorage.clear();
  vi.clearAllMocks();
  TestBed.configureTestingModule({
    providers: [
      { provide: PropertiesService, useValue: { getProperties, getPropertiesFromSearch } },
      { provide: SyncService, useValue: { dataSync: () => undefined } },
    ],
  });
});

it("limits all pages to the user's own properties, until the page opens again", () => {
  // Reading the stored question also removes `all_brokers` from storage. The second `begin` thus
  // finds the smart list alone, as the third request shows.
  begin({ property_smart_filter: 'new_properties', all_brokers: 'false' }).list.more();
  begin();
  const asked = { smart_list: 'new_properties', all_brokers: 'false' };
  expect(getProperties.mock.calls.flat()).toEqual([
    asked,
    { ...asked, namespace: 'own', cursor: 'c1', cursor_current_page: 1 },
    { smart_list: 'new_properties' },
  ]);
});

it('names the list of all properties in its first request only', () => {
  // A request with a cursor turns "all" into empty text, while the first request sends the name as
  // it is.
  begin({ property_smart_filter: 'all' }).list.more();
  expect(getProperties.mock.calls.flat()).toEqual([
    { smart_list: 'all' },
    { smart_list: '', namespace: 'own', cursor: 'c1', cursor_current_page: 1 },
  ]);
});

it('keeps a search when it is read again or reopened, and opens its first result once', () => {
  const rows = begin({ property_smart_filter: 'my_properties' });
  const opened = vi.fn();
  rows.firstFound.subscribe(opened);
  rows.filterProperties({ search_value: 'moema' });
  rows.refresh();
  expect(begin().question()).toEqual({ search: { search_value: 'moema' } });
  // One list request comes from the start. The three searches are the filter, the refresh and the
  // reopening, but only the first of them reports a first result.
  expect([getProperties, getPropertiesFromSearch, opened].map(({ mock }) => mock.calls.length)).toEqual([1, 3, 1]);
});

it('keeps the list and its question when another one cannot be read', () => {
  const rows = begin();
  const shown = rows.list.rows();
  // Fails just the next search; later ones get pages again.
  getPropertiesFromSearch.mockReturnValueOnce(throwError(() => new Error()));
  rows.filterProperties({ search_value: 'moema' });
  expect([rows.list.rows(), rows.question(), rows.list.failed()]).toEqual([shown, {}, undefined]);
  expect(TestBed.inject(NoticeService).notices()).toMatchObject([{ text: 'error_load_properties' }]);
  // Reading on must continue the old list from "c1", not the search that failed.
  rows.list.more();
  expect(getProperties.mock.lastCall).toEqual([expect.objectContaining({ cursor: 'c1' })]);
  expect(localStorage.getItem('property_filter')).toBeNull();
});

it("reads a network's next page only from that network", () => {
  const rows = begin({ property_filter: '{"search_value":"moema"}' });
  rows.found.networks()[0]!.list.more();
  rows.list.more();
  rows.refresh();
  // The databases asked, in order: none for the first search, "net" for the network's next page,
  // "own" for the main list's next page, and none again for the refresh.
  const asked = getPropertiesFromSearch.mock.calls.map(([search]) => (search as { database?: string }).database);
  expect(asked).toEqual([undefined, 'net', 'own', undefined]);
  expect(
    rows.found
      .networks()[0]!
      .list.rows()
      .map(({ database }) => database),
  ).toEqual(['net', 'net']);
});

// Each pair holds the stored smart list and the one expected after the reset.
it.each([
  ['buildings', 'buildings'],
  ['inactives', 'all'],
])('a reset leads from the list %s to %s', (property_smart_filter, after) => {
  const rows = begin({ property_smart_filter });
  rows.resetFilter();
  // The second `begin` reads from storage, so this also proves that the result of the reset was
  // stored.
  expect([rows.smartList(), begin().smartList()]).toEqual([after, after]);
});
