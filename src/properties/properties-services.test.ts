/*
 * Runs the properties service against a faked HTTP backend and in-memory stores, first as a
 * browser and then as the installed app. The test variables are replaced by `start`, which has to
 * run before each test because the helpers and tests read them. Browser tests subscribe and then
 * look at or answer the request that went out. App tests put records straight into a store's map,
 * call the service, answer a request if one is due, and compare the record that is left. After
 * each test, a request that nobody picked up makes it fail.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { firstValueFrom, type Observable, of } from 'rxjs';
import { PlatformService } from '#core/environment/platform.service';
import type { CustomField } from '#core/fields/custom-field';
import { withRefusedEdits } from '#core/offline/changed-parts';
import { DeviceDatabases } from '#core/offline/device-databases.service';
import type { OfflineDocument } from '#core/offline/offline-document';
import { SyncService } from '#core/offline/sync.service';
import { ApiUrlService } from '#core/requests/api-url.service';
import { fillProperty } from './property';
import { PropertyCalendarService } from './property-calendar.service';
import { PropertiesService } from './properties.service';
import { type LocalPropertyDoc, PropertiesDevice } from './device/properties-device.service';

/** Replaces the device's store, which needs a browser. */
class MemoryStore {
  /**
   * Tests fill and read this map directly, so a seeded record keeps exactly the `_id` and `_rev`
   * that the test gave it. The map lists records in the order they were added, which the test of
   * old copies relies on when it compares keys.
   */
  readonly records = new Map<string, OfflineDocument>();
  readonly all = async (): Promise<OfflineDocument[]> => [...this.records.values()];
  readonly get = async (id: string): Promise<OfflineDocument | undefined> => this.records.get(id);
  /**
   * Records that wait to be created share the key "0", so looking for it finds nothing instead of
   * whichever of them comes first. The comparison is strict: a numeric 12 doesn't match a stored
   * "12".
   */
  readonly find = async (by: 'db_id' | 'code', value: string): Promise<OfflineDocument | undefined> =>
    value === '0' ? undefined : [...this.records.values()].find((one) => one[by] === value);
  readonly insert = async (record: OfflineDocument): Promise<OfflineDocument> => {
    // An empty or absent `_id` is made from the size before the record is added, so the first
    // record of an empty store becomes "local-1". The revision starts at 1, whatever the record
    // brings.
    const stored = { ...record, _id: record._id || `local-${this.records.size + 1}`, _rev: 1 };
    this.records.set(stored._id, stored);
    return stored;
  };
  /**
   * What `edit` returns replaces the whole record, and undefined deletes it. For an unknown id
   * `edit` isn't called and the result is undefined, which `PropertiesDevice.update` turns into
   * "not_found".
   */
  readonly change = async (
    id: string,
    edit: (record: OfflineDocument) => OfflineDocument | undefined,
  ): Promise<OfflineDocument | undefined> => {
    const before = this.records.get(id);
    const after = before && edit(before);
    // Key and revision come after the spread, so `edit` can't alter them. The step from revision 1
    // to 2 is what lets `PropertiesDevice.keep` notice that a record was changed while the server
    // was answering.
    if (after) this.records.set(id, { ...after, _id: id, _rev: before._rev + 1 });
    else this.records.delete(id);
    return this.records.get(id);
  };
}

let http: HttpTestingController;
let properties: PropertiesService;
let stores: Record<string, MemoryStore>;
/**
 * Read at each call of `hasConnection`, so a test can go offline after `start` has run. An
 * observable that was obtained earlier keeps the old value.
 */
let connected: boolean;

function start(isInstalledApp: boolean): void {
  // Some tests end offline; without this reset the next one would start that way.
  connected = true;
  // The stores are looked up by these names; another name would give undefined. The owner's
  // database below, "here", is the one that tests pass when they open a property of the agency
  // itself.
  stores = { properties: new MemoryStore(), property_photos: new MemoryStore() };
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      provideHttpClientTesting(),
      { provide: PlatformService, useValue: { isInstalledApp, hasConnection: () => of(connected) } },
      { provide: SyncService, useValue: { uploadNow: async () => undefined } },
      {
        provide: DeviceDatabases,
        useValue: { store: (name: string) => stores[name], owner: () => ({ uid: 'ana', database: 'here' }) },
      },
    ],
  });
  // Injecting creates the testing module, after which it can't be configured any more, so this has
  // to follow the providers.
  http = TestBed.inject(HttpTestingController);
  properties = TestBed.inject(PropertiesService);
}
// This also proves silence: a test that reads from the device would fail here if a request had
// been sent as well.
afterEach(() => http.verify());

/**
 * Takes all open requests off the list, but answers and describes just the first, as method and
 * path without the API's base URL. Gives an empty text if nothing was sent.
 */
const request = (): string => {
  const [sent] = http.match(() => true);
  sent?.flush('{"db_id": 12}');
  return sent
    ? `${sent.request.method} ${sent.request.urlWithParams.replace(TestBed.inject(ApiUrlService).apiUrl(), '')}`
    : '';
};
/**
 * Throws unless exactly one request is open, so the request must have gone out before this is
 * called. The status text is given because the testing backend demands one for statuses other than
 * 200.
 */
const answer = (body: object, status = 200): void =>
  http.expectOne(() => true).flush(JSON.stringify(body), { status, statusText: String(status) });
/**
 * A timer fires after the promise callbacks that are already queued and those they queue in turn.
 * The memory store uses nothing but promises, so its reads and writes are done by then.
 */
const settled = (): Promise<void> => new Promise((resolve) => setTimeout(resolve));
/**
 * `more` comes last and overrides any default, keys included. The time of 1 makes a copy count as
 * old in the test that drops copies up to a limit of 10.
 */
const document = (more: Partial<LocalPropertyDoc>): LocalPropertyDoc =>
  ({ ...fillProperty(), _id: 'a', _rev: 1, last_updated_at: 1, db_id: '12', code: '7', ...more }) as LocalPropertyDoc;
const field = (field_id: string, value: unknown): CustomField => ({
  field_id,
  value,
  name: field_id,
  configuration: { type: 'Input', typevalue: field_id },
});

describe('in a browser', () => {
  beforeEach(() => start(false));

  // Each call is wrapped in a function because the table is built before `beforeEach` has set
  // `properties`. The rows also pin down choices: the key 12 wins over the code 7, and the plus
  // sign of a cursor is sent as %2B, since a bare one may be read as a space.
  it.each<[string, () => Observable<unknown>]>([
    ['GET /properties', () => properties.getProperties()],
    [
      'GET /properties?smart_list=pending&cursor=a%2Bb',
      () => properties.getProperties({ smart_list: 'pending', cursor: 'a+b' }),
    ],
    ['GET /property/12?namespace=rede', () => properties.getProperty(null, '7', 12, 'rede')],
    ['GET /property/code/7?namespace=rede&member_database=x', () => properties.getProperty('', '7', '', 'rede', 'x')],
    [
      'POST /properties/search?show_network_properties=true',
      () => properties.getPropertiesFromSearch({}, null, 'show_network_properties=true'),
    ],
    ['POST /properties', () => properties.insertProperty({})],
    ['POST /property/12', () => properties.updateProperty({ db_id: '12', active: false })],
    ['POST /property/12', () => properties.updatePropertyMultimidias({ db_id: '12' }, [])],
    [
      'GET /reports/properties?report_name=properties_catched&all_brokers=true',
      () => properties.getListingPropertyCount(true),
    ],
    [
      'GET /building/sales-mirror?building_name=Torre%20A%26B&building_id=7',
      () => properties.getSalesMirrorDetails('Torre A&B', '7'),
    ],
    [
      'GET /property/12/calendar-items?only_futures=false',
      () => TestBed.inject(PropertyCalendarService).getPropertyCalendarItems(12),
    ],
  ])('sends %s', (expected, ask) => {
    // Nothing is awaited before the check, so in a browser the request has to leave during the
    // subscription itself.
    ask().subscribe();
    expect(request()).toBe(expected);
  });

  it('turns refusals into translation keys, and a failed count into a value', () => {
    // Values and errors land in one list, in the order they arrive. Each request is answered
    // before the next is made, since `answer` accepts just one open request.
    const heard: unknown[] = [];
    const hear = { next: (value: unknown) => heard.push(value), error: (error: unknown) => heard.push(error) };
    properties.insertProperty({}).subscribe(hear);
    answer({ message: 'Property code already exists' }, 409);
    // A building and a single property are deleted with different outcomes: this success is
    // reported as a key of its own.
    properties.deleteProperty({ db_id: '12', building: true }).subscribe(hear);
    answer({});
    properties.deleteProperty({ db_id: '12' }).subscribe(hear);
    answer({ message: 'Property has invoice' }, 400);
    expect(heard).toEqual(['property_code_exists', 'building_deleted', 'property_has_invoice_error']);
    properties.getListingPropertyCount().subscribe(hear);
    answer({ message: 'Not Permitted!' }, 403);
    expect(heard.at(-1)).toMatchObject({ status: 403 });
  });
});

describe('in the installed app', () => {
  beforeEach(() => start(true));

  it('writes new properties to the device, with and without a connection', async () => {
    const made = await firstValueFrom(properties.insertProperty({ address: 'Rua Harmonia, 77' }));
    expect(stores['properties']!.records.get(made._id!)).toMatchObject({
      action: 'POST',
      db_id: '0',
      code: '0',
      address: 'Rua Harmonia, 77',
    });
    // No answer is given here, so the record must come from the device, with full access although
    // no server has stated a level.
    expect(await firstValueFrom(properties.getProperty(made._id))).toMatchObject({
      accessLevel: 'read_write_delete',
      property: { db_id: '0' },
    });
    // With `true` as second argument the app sends the new property to the server at once instead
    // of storing it.
    properties.insertProperty({}, true).subscribe();
    expect(request()).toBe('POST /properties');
  });

  // The columns are the name, the stored record, the change and the fields expected afterwards;
  // fields that aren't listed aren't compared. In the row saved whole, the city equals the stored
  // one, so just "bedroom" joins "active", which was already waiting. In the row that waits to be
  // created, the code "5" is ignored and the action stays POST.
  it.each<[string, Partial<LocalPropertyDoc>, object, object]>([
    [
      'a known one',
      { status: 'rented' },
      { active: false, db_id: '12' },
      { action: 'PUT', active: false, status: 'rented', code: '7', changed: ['active'] },
    ],
    [
      'one of whose fields comes alone',
      {
        fields: {
          costs: [[field('iptu', 900)]],
          Outros: [[field('with_plaque', false)], [field('exclusivity', true)]],
        },
      },
      { db_id: '12', fields: { Outros: [[{ field_id: 'with_plaque', value: true }]] } },
      {
        fields: { costs: [[field('iptu', 900)]], Outros: [[field('with_plaque', true)], [field('exclusivity', true)]] },
        field_values: [{ field_id: 'with_plaque', value: true }],
        changed: ['field_values'],
      },
    ],
    [
      'one that is saved whole',
      { action: 'PUT', changed: ['active'], city: 'Santos' },
      document({ changed: [], city: 'Santos', bedroom: 3 }),
      { changed: ['active', 'bedroom'] },
    ],
    [
      'one that waits to be created',
      { db_id: '0', code: '0', action: 'POST' },
      { _id: 'a', code: '5', active: false },
      { action: 'POST', code: '0', active: false },
    ],
    [
      'one with new photos',
      { status: 'rented' },
      { _id: 'a', photos: { photos: [{ action: 'POST' }] } },
      { action: 'PUT', changed: ['photos'] },
    ],
    [
      'one without photos',
      { status: 'rented' },
      { _id: 'a', photos: { photos: [] } },
      { action: 'PUT', status: 'rented' },
    ],
  ])('merges a change into %s', async (_name, before, change, after) => {
    stores['properties']!.records.set('a', document(before));
    // The answer carries the stored code, not the one in the change: "0" for the record that waits
    // to be created, and the default "7" for the others.
    expect(await firstValueFrom(properties.updateProperty(change))).toEqual({ code: before.code ?? '7', _id: 'a' });
    expect(stores['properties']!.records.get('a')).toMatchObject(after);
  });

  it('merges changes of photos with those that are still to be uploaded', async () => {
    const save = (told: object): Promise<unknown> =>
      firstValueFrom(properties.updatePropertyPhotos({ _id: 'a', photos: { photos: [] }, photos_count: 9 }, told));
    const stored = (): Partial<LocalPropertyDoc> => stores['properties']!.records.get('a') as LocalPropertyDoc;
    stores['properties']!.records.set('a', document({}));
    await save({ photos: { all: [{ db_id: 1, private: true }] }, cover_photo: { db_id: 2, url: '/2' } });
    // The second save names its photos under another group, yet they end up in `all`, matched by
    // key: photo 1 gains a position and stays private, photo 3 is added, and the cover of the
    // first save remains.
    await save({
      photos: {
        Sala: [
          { db_id: 1, position: 2 },
          { db_id: 3, action: 'DELETE' },
        ],
      },
    });
    // Edits of photos are kept in `told`, so they don't count among the changed fields.
    expect(stored()).toMatchObject({ action: 'PUT', changed: [], photos_count: 9 });
    expect(stored().told).toEqual({
      photos: {
        all: [
          { db_id: 1, private: true, position: 2 },
          { db_id: 3, action: 'DELETE' },
        ],
      },
      cover_photo: { db_id: 2, url: '/2' },
    });
    // The photos of a copy get new keys from the server.
    stores['properties']!.records.set('a', document({ db_id: '0', code: '0', action: 'POST', sent: 1 }));
    const named = { db_id: 2, upload_id: 'b', position: 1 };
    // Photo 1 is known just by its old key, so its deletion and its use as cover are dropped. The
    // photo with an `upload_id` can still be recognised and stays.
    await save({ photos: { all: [{ db_id: 1, action: 'DELETE' }, named] }, cover_photo: { db_id: 1, url: '/1' } });
    expect(stored()).toMatchObject({ changed: [] });
    expect(stored().told).toEqual({ photos: { all: [named] } });
  });

  it('deletes old copies, except for those with changes or photos to upload', async () => {
    const kept = {
      waiting: { action: 'PUT' },
      refused: { action: 'ERROR' },
      recent: { last_updated_at: 11 },
      pictured: {},
    } as const;
    // "old" and "pictured" both have the default time of 1, below the limit of 10. The first is
    // dropped, while the second survives because its key is in the given set; "recent", with 11,
    // is past the limit.
    for (const [_id, more] of Object.entries({ old: {}, ...kept }))
      stores['properties']!.records.set(_id, document({ _id, ...more }));
    await TestBed.inject(PropertiesDevice).dropOld(10, new Set(['pictured']));
    expect([...stores['properties']!.records.keys()]).toEqual(Object.keys(kept));
  });

  it('reads unknown properties from the server, and stores them', async () => {
    const opened = firstValueFrom(properties.getProperty(null, '7', 12));
    // The device is searched first, so the request exists only after this wait. The second wait
    // lets the copy be written once the answer is in.
    await settled();
    answer({ ...fillProperty({ code: '7' }), db_id: 12 });
    expect((await opened).property.db_id).toBe('12');
    await settled();
    expect([...stores['properties']!.records.values()]).toMatchObject([{ db_id: '12', code: '7' }]);
    // A copy with an action would count as a change to upload, so one that merely mirrors the
    // server has none.
    expect([...stores['properties']!.records.values()][0]!.action).toBeUndefined();
  });

  it('refreshes its copies, but keeps changes and photos that are still to be uploaded', async () => {
    // The server's answer has neither this cover nor this count, so finding them in the result
    // shows that they come from the copy, while the neighborhood comes from the server.
    const own = { cover_photo: { url: '/files/a' }, photos_count: 5 };
    stores['properties']!.records.set('a', document({ ...own, action: 'OK' }));
    const opened = firstValueFrom(properties.getProperty('a'));
    await settled();
    answer({ ...fillProperty({ code: '7', neighborhood: 'Lapa' }), db_id: 12 });
    expect((await opened).property).toMatchObject({ ...own, _id: 'a', neighborhood: 'Lapa' });
    await settled();
    expect(stores['properties']!.records.get('a')).toMatchObject({ neighborhood: 'Lapa' });

    // With a change waiting, the copy is returned without asking the server, whose answer would
    // hide the edit.
    stores['properties']!.records.set('a', document({ action: 'PUT', neighborhood: 'Moema' }));
    expect((await firstValueFrom(properties.getProperty('a'))).property.neighborhood).toBe('Moema');
  });

  it('keeps refused edits beside what the server has, until they are corrected or discarded', async () => {
    // `changed` names the edited fields and `before` holds their values from before the edit.
    const edits = { changed: ['neighborhood'], before: { neighborhood: 'Lapa' } };
    stores['properties']!.records.set('a', document({ action: 'ERROR', neighborhood: 'Moema', ...edits }));
    const opened = firstValueFrom(properties.getProperty('a'));
    await settled();
    answer({ ...fillProperty({ code: '7', neighborhood: 'Lapa', city: 'Santos' }), db_id: 12 });
    const { property } = await opened;
    // The server's value is shown and the refused one is set aside. `withRefusedEdits` lays it
    // over the fresh data again, so the city from the server isn't lost.
    expect(property).toMatchObject({ neighborhood: 'Lapa', refused: { neighborhood: 'Moema' } });
    expect(withRefusedEdits(property)).toMatchObject({ neighborhood: 'Moema', city: 'Santos', refused: null });
    await settled();
    await firstValueFrom(properties.updateProperty({ _id: 'a', neighborhood: 'Mooca', refused: null }));
    expect(stores['properties']!.records.get('a')).toMatchObject({ neighborhood: 'Mooca', refused: null });
  });

  it('opens its copy by the code in an address, unless another property has the code now', async () => {
    stores['properties']!.records.set('a', document({ action: 'OK', database: 'here', neighborhood: 'Moema' }));
    const opened = firstValueFrom(properties.getProperty(null, '7', '', 'here'));
    await settled();
    // The copy's property now has the code "8", so the code "7" in the address must mean another
    // one. That takes a second request, which finds property 13.
    answer({ ...fillProperty({ code: '8' }), db_id: 12 });
    await settled();
    answer({ ...fillProperty({ code: '7', neighborhood: 'Lapa' }), db_id: 13 });
    expect((await opened).property).toMatchObject({ db_id: '13', neighborhood: 'Lapa' });

    // Offline the code can't be checked against the server, so the copy that has it is opened.
    connected = false;
    stores['properties']!.records.set('a', document({ action: 'OK', database: 'here', neighborhood: 'Moema' }));
    const kept = await firstValueFrom(properties.getProperty(null, '7', '', 'here'));
    expect(kept.property).toMatchObject({ _id: 'a', neighborhood: 'Moema' });
  });

  it('reads from the device when offline, and refuses to delete', async () => {
    connected = false;
    stores['properties']!.records.set('a', document({ neighborhood: 'Santa Cecília' }));
    const found = async (value: string): Promise<number> =>
      (await firstValueFrom(properties.getPropertiesFromSearch({ search_value: value }))).count;
    // Accents are folded on both sides and a search word has to begin a stored word, so "cecilia"
    // finds "Santa Cecília".
    expect([await found('cecilia'), await found('moema')]).toEqual([1, 0]);
    expect(await firstValueFrom(properties.getPropertyImageUrl(12))).toBe('./assets/images/image-not-found.png');
    // These reject with plain keys rather than error objects, hence `toBe`, and neither may send a
    // request first.
    await expect(firstValueFrom(properties.deleteProperty({ db_id: '12' }))).rejects.toBe('error_on_delete');
    await expect(firstValueFrom(properties.getBuildingData('12'))).rejects.toBe('without_connection');
  });
});
