/*
 * Tests the properties through HTTP requests to one test server, and reads or changes its records
 * directly where a request would not do. The server and its demo data are shared by all tests and
 * not reset between them, so changes to properties, rules and hooks stay in place unless a test
 * undoes them. Most tests find a property by its address, act as a certain user and read the
 * result again. Search, user rules, saving, photos, buildings, prices and links to other areas are
 * covered in this order.
 */
import { contactRecords } from '#local/contacts/contact-records';
import { fillDealSearchProfile } from '#deals/deal-search-profile';
import type { Advert, AdvertList } from '#integrations/advert';
import { dealRecords } from '#local/deals/deal-records';
import { pipelineStages } from '#local/deals/pipelines/pipeline-records';
import { addDays } from '#core/dates/day';
import { sumMoney } from '#core/money/money';
import { reserveRecords } from '#local/deals/reserves/reserve-records';
import { placeInAdvert } from '#local/integrations/advert-records';
import type { Services } from '#local/services';
import { type Answer, startTestServer, type TestClient, type TestServer } from '#local/test-client';
import { propertyFeatures } from '#local/settings/property-catalogue';
import { registerDeletionGuard } from '#local/store/deletion-guards';
import { historyOf } from '#local/timeline/history';
import type { Property } from '#properties/property';
import type {
  PropertyAtAddress,
  PropertyListResult,
  PropertySuggestions,
  SalesMirror,
} from '#properties/property-answers';
import type { SentPropertySearch } from '#properties/property-search';
import type { NeighborhoodPage } from '#settings/neighborhood';
import { dealsOfProperty } from './property-hooks.ts';
import { propertyRecords, type StoredProperty, usersOf } from './property-records.ts';
import { unitNumbers } from './unit-numbers.ts';

let server: TestServer;
let services: Services;
let ana: TestClient;
let bruno: TestClient;
beforeAll(async () => {
  server = await startTestServer();
  services = server.services;
  // Ana is the default user of the helpers below. Bruno has narrower rights: he may only read
  // properties such as the one in Avenida Jurema.
  [ana, bruno] = [server.as('ana'), server.as('bruno')];
});
afterAll(() => server.close());

/**
 * Returns only the first page, since it sends no cursor.
 */
const find = async (search: SentPropertySearch, as = ana): Promise<PropertyListResult> =>
  (await as.post<PropertyListResult>('/properties/search', { search })).body;
/**
 * Takes the first hit, so the text must be specific enough to put the wanted property first.
 * Without a hit it gives undefined despite its type.
 */
const one = async (text: string): Promise<Property> => (await find({ search_value: text })).properties[0]!;
const read = async (id: string, as = ana): Promise<Property> => (await as.get<Property>(`/property/${id}`)).body;
/**
 * Returns the whole answer instead of failing on an error status. Tests of refusals rely on this,
 * and others must check the status themselves.
 */
const change = (id: string, property: object, as = ana): Promise<Answer<unknown>> =>
  as.post(`/property/${id}`, { property });

describe('a search', () => {
  // Each row holds a name, a search and a condition that each property found must meet.
  it.each<[string, SentPropertySearch, (property: Property) => boolean]>([
    [
      'a neighborhood with its city',
      { search_field: 'neighborhood', search_value: 'vila madalena, sao paulo' },
      (p) => p.neighborhood === 'Vila Madalena',
    ],
    ['a code alone', { search_field: 'code', search_value: '51' }, (p) => p.code === '51'],
    [
      'an owner by name',
      { search_field: 'owner', search_value: 'Helena Prado' },
      (p) => p.owners.some((owner) => owner.name === 'Helena Prado'),
    ],
    [
      'rents up to a limit',
      { interest: 'rent', fields: { rental_value: { min: 0, max: 4000 } } },
      (p) => p.building || (p.rental_value! > 0 && p.rental_value! <= 4000),
    ],
    [
      'three bedrooms or more',
      { fields: { bedroom: 3, status: 'available' } },
      (p) => p.bedroom! >= 3 && p.status === 'available' && p.active,
    ],
    ['inactive ones', { fields: { status: 'inactive' } }, (p) => !p.active],
    [
      'two neighborhoods',
      { fields: { neighborhood: ['Moema', 'Lapa'], city: ['São Paulo'] } },
      (p) => ['Moema', 'Lapa'].includes(p.neighborhood),
    ],
    ['buildings', { search_type: 'buildings' }, (p) => p.building],
    [
      'what a broker has listed',
      { link: { contact_id: 'sofia-camargo', link_type: 'listing broker' } },
      (p) => p.listing_brokers[0]!.db_id === 'sofia-camargo',
    ],
  ])('finds %s', async (_name, search, fits) => {
    const { properties, count } = await find(search);
    // The condition below would also hold for an empty result, so there must be at least one hit.
    expect(count).toBeGreaterThan(0);
    // Comparing the misfits with an empty list makes a failure print the wrong properties.
    expect(properties.filter((property) => !fits(property))).toEqual([]);
    const all = propertyRecords(services).count('serra-azul');
    // A search that ignored its filter would return everything, and this catches it.
    expect(count).toBeLessThan(all);
  });

  it('requires every chosen feature, and free days', async () => {
    const pool = propertyFeatures(services).all('serra-azul', { name: 'piscina' })[0]!;
    const lift = propertyFeatures(services).all('serra-azul', { name: 'elevador' })[0]!;
    const [both, single] = [await find({ features: [pool, lift] }), await find({ features: [pool] })];
    expect(both.count).toBeGreaterThan(0);
    // Fewer hits for two features than for one show that both are required. If either were enough,
    // the count could not go down.
    expect(both.count).toBeLessThan(single.count);

    // The first vacation rental must have an entry in its calendar, as its taken days are the
    // basis of the checks below.
    const [guest] = (await find({ interest: 'vacation_rental' })).properties;
    const { property_calendar } = await read(guest!.db_id);
    const free = async (days: { initial_date: string; final_date: string }): Promise<boolean> =>
      (await find({ interest: 'vacation_rental', vacation_rental_dates: days })).properties.some(
        (property) => property.db_id === guest!.db_id,
      );
    expect(await free(property_calendar[0]!)).toBe(false);
    const { final_date } = property_calendar[0]!;
    // Asks for a single night, counted from the last day of the stay in the calendar. If that stay
    // ends on the 10th, -1 asks for the 9th to the 10th, and 0 for the 10th to the 11th.
    const nightAfter = (days: number): ReturnType<typeof free> => {
      const at = (more: number): string => `${addDays(final_date.slice(0, 10), days + more)}T03:00:00.000Z`;
      return free({ initial_date: at(0), final_date: at(1) });
    };
    // The last night is taken, but the day of departure is free for the next guest.
    expect([await nightAfter(-1), await nightAfter(0)]).toEqual([false, true]);
    // Plain dates without a time work as well.
    expect(await free({ initial_date: '2020-01-01', final_date: '2020-01-05' })).toBe(true);
  });

  it('finds a neighborhood only in its own city', async () => {
    const moved = await one('Avenida Jurema');
    // Creates a Moema in Santos, a pair that isn't among the wanted ones although both its
    // neighborhood and its city are.
    propertyRecords(services).update('serra-azul', moved.db_id, { city: 'Santos' });
    const neighborhoods = [
      { name: 'Moema', city: 'São Paulo' },
      { name: 'Gonzaga', city: 'Santos' },
    ];
    // These two lists alone would accept each combination. Only `neighborhoods` says which name
    // belongs to which city.
    const fields = { neighborhood: ['Moema', 'Gonzaga'], city: ['São Paulo', 'Santos'] };
    const { properties } = await find({ neighborhoods, fields });
    // Restored before the expectations, so that a failure doesn't leave the wrong city behind for
    // later tests.
    propertyRecords(services).update('serra-azul', moved.db_id, { city: moved.city });
    // Makes sure that the moved property really tested the pair. In another neighborhood it would
    // be left out anyway.
    expect(moved.neighborhood).toBe('Moema');
    expect([...new Set(properties.map(({ city }) => city))]).toEqual(['São Paulo']);
  });

  it('reads all pages in the order of prices, each property once', async () => {
    const seen: Property[] = [];
    let cursor = '';
    // The empty cursor asks for the first page, and an empty one in the answer ends the loop.
    do {
      const page = (
        await ana.post<PropertyListResult>('/properties/search', {
          search: { interest: 'buy', search_type: 'properties', order: 'max_value' },
          cursor,
        })
      ).body;
      seen.push(...page.properties);
      cursor = page.cursor;
    } while (cursor);
    const prices = seen.map((property) => property.sale_value!);
    // Sorts a copy, because `sort` changes its array and would make the comparison pass for any
    // order.
    expect(prices).toEqual([...prices].sort((a, b) => b - a));
    // A property repeated on two pages would make the set smaller than the list.
    expect(new Set(seen.map((property) => property.db_id)).size).toBe(seen.length);
  });
});

describe("the user's rules", () => {
  it('send the access level, and hide what the rules hide', async () => {
    const moema = await one('Avenida Jurema');
    expect((await bruno.get(`/property/${moema.db_id}`)).headers['x-access-level']).toBe('read');
    // The same property read by both users shows that the owner exists and is only hidden from
    // Bruno.
    expect((await read(moema.db_id, bruno)).owners).toEqual([]);
    expect((await read(moema.db_id)).owners).toMatchObject([{ name: 'Helena Prado', percentage: 100 }]);
    expect((await change(moema.db_id, { active: false }, bruno)).status).toBe(403);
    // Bruno may search by owner only among his own listings. Other hits would tell him who owns a
    // property whose owner is hidden from him.
    const own = await find({ search_field: 'owner', search_value: 'Helena Prado' }, bruno);
    expect(
      own.properties.every((property) => property.listing_brokers.some((broker) => broker.db_id === 'bruno-nakamura')),
    ).toBe(true);
  });

  it('keep hidden fields when the user saves the property', async () => {
    // The key joins the database and the user. These rules stay after the test, so later tests
    // with Sofia set the rules that they need.
    services.documents.update('rules', 'serra-azul:sofia-camargo', {
      property: { own: 'read_write', other: 'read_write', hide_property_address: true, hide_property_owner: true },
    });
    const sofia = server.as('sofia');
    const { db_id } = await one('Avenida Jurema');
    const { address, zipcode, latitude, owners } = await read(db_id);
    // `withheld` tells the client that the empty values are hidden and not really empty.
    const seen = await read(db_id, sofia);
    expect(seen).toMatchObject({ address: '', owners: [], withheld: { address: true, owners: true } });
    const search = { search_value: 'Avenida Jur' };
    const suggested = async (as: TestClient): Promise<string[]> =>
      (await as.post<PropertySuggestions>('/property/search-suggestion', { search })).body.address;
    // Suggestions must not reveal a hidden address either, so Sofia gets none for the text that
    // finds it for Ana.
    expect([await suggested(ana), await suggested(sofia)]).toEqual([[address], []]);
    // Sends back everything that Sofia received, blanks included, as a form would. Saving must not
    // take those blanks for new values.
    expect((await change(db_id, { ...seen, alternative_code: 'J-1' }, sofia)).status).toBe(200);
    expect(await read(db_id)).toMatchObject({ address, zipcode, latitude, owners, alternative_code: 'J-1' });
  });

  it('apply to adverts, except for users who manage them', async () => {
    const { db_id, code, address } = await one('Avenida Jurema');
    placeInAdvert(services, 'serra-azul', 'ZAP', 'Padrão', [Number(db_id)]);
    const sofia = server.as('sofia');
    const zap = async (as: TestClient): Promise<Advert> =>
      (await as.get<AdvertList>('/adverts')).body.adverts.find(({ name }) => name === 'ZAP')!;
    // Collects the address from the list of adverts and from the opened advert, as both must
    // follow the same rules. An empty string means a hidden address, and undefined a missing
    // property.
    const told = async (as: TestClient): Promise<unknown[]> => {
      const listed = await zap(as);
      const opened = (await as.get<Advert>(`/advert/${listed.db_key}`)).body;
      return [listed, opened].map(
        ({ advert_plans }) =>
          advert_plans.flatMap((plan) => plan.properties).find((place) => place.code === code)?.address,
      );
    };
    // The address stays hidden in each case. Only the right to manage adverts and the access to
    // other users' properties vary.
    const allow = (adverts: boolean, other: string): void =>
      services.documents.update('rules', 'serra-azul:sofia-camargo', {
        adverts,
        property: { own: 'read', other, hide_property_address: true },
      });
    allow(false, 'read');
    expect(await told(sofia)).toEqual(['', '']);
    allow(false, 'without_permission');
    expect(await told(sofia)).toEqual([undefined, undefined]);
    allow(true, 'without_permission');
    // Managing adverts brings the property back into the list, but not its address.
    expect(await told(sofia)).toEqual(['', '']);
    const advert = await zap(sofia);
    // Saves the advert with the blank address in it. Ana must still see the real one afterwards,
    // in both places.
    expect((await sofia.post(`/advert/${advert.db_key}`, { advert })).status).toBe(200);
    expect(await told(ana)).toEqual([address, address]);
    allow(false, 'read');
  });

  it('refuse users without any access', async () => {
    services.documents.update('rules', 'serra-azul:sofia-camargo', {
      property: { own: 'read', other: 'without_permission', without_link: 'read', pending: true },
    });
    const sofia = server.as('sofia');
    // Asks for up to 500 properties at once, so that the check below covers more than a short
    // first page.
    const { properties, count } = (await sofia.get<PropertyListResult>('/properties?limit=500')).body;
    expect(count).toBeGreaterThan(0);
    expect(properties.every((property) => property.listing_brokers[0]!.db_id === 'sofia-camargo')).toBe(true);
    const moema = await one('Avenida Jurema');
    expect(await sofia.get(`/property/${moema.db_id}`)).toMatchObject({
      status: 403,
      body: { message: 'Not Permitted!' },
    });
    // Paths below the property are refused too, not only the property itself.
    expect((await sofia.get(`/property/${moema.db_id}/adverts`)).status).toBe(403);
    // Their new properties await a review. The menu of users who may review them shows the count.
    const waiting = (uid: string): number => Number(services.values.get(`properties_pending/${uid}/serra-azul`));
    // The demo data may already hold pending properties, so the test compares with this number
    // instead of a fixed one.
    const before = waiting('ana-martins');
    const made = await sofia.post<{ db_id: string }>('/properties', { property: { address: 'Rua Nova, 1' } });
    // The rule `pending` sets this status, as Sofia sent none.
    expect((await read(made.body.db_id)).status).toBe('pending');
    // Sofia may not review properties, so her own count stays 0 while Ana's grows by one.
    expect([waiting('ana-martins'), waiting('sofia-camargo')]).toEqual([before + 1, 0]);
    const { body: rules } = await ana.get<object>('/user/sofia-camargo/rules');
    // A change of rules must update the counts at once: as an admin Sofia sees the same number as
    // Ana, and after the reset 0 again.
    await ana.post('/user/sofia-camargo/rules', { rules: { ...rules, admin: true } });
    expect(waiting('sofia-camargo')).toBe(before + 1);
    await ana.post('/user/sofia-camargo/rules', { rules });
    expect(waiting('sofia-camargo')).toBe(0);
    // Approval takes the property out of the count, which returns to the number before the test.
    await change(made.body.db_id, { status: 'available' });
    expect(waiting('ana-martins')).toBe(before);
  });
});

describe('a saved property', () => {
  it('changes only the fields that it has, and writes them into the history', async () => {
    const { db_id } = await one('Rua Monte Alegre');
    const before = await read(db_id);
    await change(db_id, { sale_value: 960000, fields: { Outros: [[{ field_id: 'exclusivity', value: true }]] } });
    const after = await read(db_id);
    // Takes out the two values that may differ, so that the rest can be compared as a whole.
    const { updated_at, fields, ...rest } = after;
    // `toEqual` treats undefined fields as missing, so setting them to undefined removes them from
    // the comparison.
    expect(rest).toEqual({ ...before, sale_value: 960000, updated_at: undefined, fields: undefined });
    expect(fields!['Outros']!.flat().find((field) => field.field_id === 'exclusivity')!.value).toBe(true);
    // Only the sent field changes within `fields`. Groups that the request leaves out keep their
    // values.
    expect(fields!['additional_values']).toEqual(before.fields!['additional_values']);
    // Compares ISO times as text, which gives the same order as comparing the dates.
    expect(updated_at! > before.updated_at!).toBe(true);
    // The first entry is the newest one.
    const [latest] = historyOf(services, 'serra-azul', 'property', db_id);
    expect(latest).toMatchObject({ by: 'ana-martins', details: { title: 'property_sale_value_changed' } });
  });

  // Each case must be refused as a whole request with status 400, whatever part of the property is
  // wrong.
  it.each<[string, object, number]>([
    ['shares that are not the whole', { owners: [{ id: 1, type: 'person', percentage: 60 }] }, 400],
    ['an unknown owner', { owners: [{ id: 999_999, type: 'person', percentage: 100 }] }, 400],
    ['a price that is no number', { sale_value: 'R$ 1.000,00' }, 400],
    [
      'a video that is a script',
      { multimidias: [{ category: 'videos', url: 'javascript:alert(1)', position: 1 }] },
      400,
    ],
  ])('refuses %s', async (_name, sent, status) => {
    const { db_id } = await one('Rua Itapeva');
    expect((await change(db_id, sent)).status).toBe(status);
  });

  it('is created once when a device sends it again', async () => {
    // The device gives the property an `_id` before the server has given it a key. The second
    // request is recognized by it and gets the first answer again.
    const property = {
      _id: 'from-a-phone',
      db_id: '0',
      code: '0',
      address: 'Rua Sem Sinal, 5',
      photos: { photos: [{ url: 'blob:x', action: 'POST', position: 1 }] },
    };
    const first = await bruno.post<{ db_id: string }>('/properties', { property });
    expect((await bruno.post('/properties', { property })).body).toEqual(first.body);
    // A `blob:` address works only on the device itself, so the photo doesn't count until it is
    // uploaded. The sender becomes the listing broker.
    expect(await read(first.body.db_id)).toMatchObject({
      photos_count: 0,
      listing_brokers: [{ db_id: 'bruno-nakamura' }],
    });
  });

  it('gets copies of the photos of the copied property, with the same cover', async () => {
    const { photos, visit_time: _, ...source } = await read((await one('Rua Monte Alegre')).db_id);
    // Skips the first two photos, so that the keys of the copies differ from those of their
    // sources.
    const shown = Object.values(photos).flat().slice(2);
    // The second of the sent photos is the cover, hence the new key 2 expected below. The visit
    // time goes out as null and must be read back as an empty text.
    const copy = { ...source, db_id: undefined, visit_time: null, photos: shown, cover_photo: shown[1] };
    const { body } = await ana.post<{ db_id: string }>('/properties', { property: copy });
    expect(await read(body.db_id)).toMatchObject({
      visit_time: '',
      photos_count: shown.length,
      cover_photo: { db_id: 2, url: shown[1]!.url },
    });
  });

  it("adds its neighborhood to the agency's list, once and after its approval", async () => {
    // Includes inactive neighborhoods, so an entry that was added but switched off would show up
    // too.
    const listed = async (): Promise<NeighborhoodPage['neighborhoods']> =>
      (await ana.get<NeighborhoodPage>('/neighborhoods?search_text=Prado%20Novo&with_inactives=true')).body
        .neighborhoods;
    const place = { neighborhood: 'Prado Novo', city: 'Campinas', state: 'SP' };
    const { db_id } = (await ana.post<{ db_id: string }>('/properties', { property: { ...place, status: 'pending' } }))
      .body;
    // A pending property must not add to the list yet, as its neighborhood has not been reviewed.
    expect(await listed()).toEqual([]);
    await change(db_id, { status: 'available' });
    // Another spelling in upper or lower case is the same neighborhood. The list keeps its first
    // form and gets no second entry.
    await change(db_id, { neighborhood: 'prado novo', city: 'CAMPINAS' });
    const city = { name: 'Campinas', administrative_area_level_1: 'São Paulo', country: 'Brasil' };
    expect(await listed()).toMatchObject([{ name: 'Prado Novo', active: true, city }]);
  });

  it('names its unit if it has no complement', async () => {
    const { db_id } = await one('Rua Monte Alegre');
    await change(db_id, { property_block: '', property_unity: '31', address_complement: '' });
    expect((await read(db_id)).address_complement).toBe('Apto. 31');
    // The unit changes without a new complement. The text follows it, so the earlier "Apto. 31"
    // must not count as one typed by the user.
    await change(db_id, { property_unity: '61' });
    expect((await read(db_id)).address_complement).toBe('Apto. 61');
  });

  it('lets the sender arrange copied photos before they know their keys', async () => {
    const { photos, ...source } = await read((await one('Rua Monte Alegre')).db_id);
    // Each copy gets an `upload_id`, the only mark by which the sender can name it before it knows
    // the new key.
    const copies = Object.values(photos)
      .flat()
      .slice(0, 3)
      .map((photo, i) => ({ ...photo, category: 'photos', position: i + 1, upload_id: `copy ${i}` }));
    const copy = { ...source, db_id: undefined, photos: copies, cover_photo: copies[0] };
    const { db_id } = (await ana.post<{ db_id: string }>('/properties', { property: copy })).body;
    // The `db_id` values here still belong to the source property, so the server has to go by
    // `upload_id`.
    const [first, second, third] = copies.map(({ db_id, upload_id }) => ({ db_id, upload_id, action: 'PUT' }));
    await change(db_id, {
      photos: {
        all: [
          { ...first, action: 'DELETE' },
          { ...second, position: 2 },
          { ...third, position: 1 },
        ],
      },
      cover_photo: { ...second, url: '' },
    });
    const arranged = await read(db_id);
    // "copy 0" is deleted, and the other two swap places by their new positions.
    expect(arranged.photos['photos']!.map(({ upload_id }) => upload_id)).toEqual(['copy 2', 'copy 1']);
    // The chosen cover is "copy 1", now second in the list, and it has the key of the new property
    // instead of the sent one.
    expect(arranged.cover_photo?.db_id).toBe(arranged.photos['photos']![1]!.db_id);
  });

  it('is found at its address, except when it is the edited one', async () => {
    // The address is sent in lower case and without a comma, so the match can't depend on the
    // exact spelling.
    const at = async (more: string): Promise<PropertyAtAddress> =>
      (
        await ana.get<PropertyAtAddress>(
          `/property/exists?address=${encodeURIComponent('rua capote valente 432')}&city=S%C3%A3o%20Paulo${more}`,
        )
      ).body;
    const twin = await at('&address_complement=Apto.%2054');
    expect(twin).toMatchObject({
      has_permission: true,
      property: { neighborhood: 'Pinheiros', listing_broker: { db_id: 'bruno-nakamura' } },
    });
    // The code tells which property is being edited. Without this exception each saved property
    // would be reported as its own duplicate.
    expect(await at(`&address_complement=Apto.%2054&code=${twin.property!.code}`)).toEqual({});
    expect(await at('&address_complement=Apto.%2055')).toEqual({});
    // The complement only repeats the unit.
    expect((await at('&property_unity=54')).property?.code).toBe(twin.property!.code);
    expect(await at('&property_unity=55')).toEqual({});
  });

  it("can't be deleted while another area needs it", async () => {
    const { db_id } = (await ana.post<{ db_id: string }>('/properties', { property: { address: 'Rua sem Dono, 1' } }))
      .body;
    // The guard below reads this variable on each call, so the test can end the lease without
    // removing the guard.
    let isLet = true;
    // The guard stays registered for the other tests, so it objects only to this one property.
    // Both keys become strings, as they may differ in type.
    registerDeletionGuard(services, 'property', (_, id) =>
      isLet && String(id) === String(db_id) ? 'propertyHasLease' : undefined,
    );
    expect(await ana.delete(`/property/${db_id}`)).toMatchObject({
      status: 400,
      body: { message: 'property_has_lease_error' },
    });
    isLet = false;
    expect((await ana.delete(`/property/${db_id}`)).status).toBe(200);
    // The refused attempt must leave the property in place, and the second one must really remove
    // it.
    expect((await ana.get(`/property/${db_id}`)).status).toBe(404);
  });
});

it('always has a cover when photos are added, changed and deleted', async () => {
  const { db_id } = (await ana.post<{ db_id: string }>('/properties', { property: { address: 'Rua das Fotos, 9' } }))
    .body;
  // Sends a form with several parts. The file is optional, since requests that only change a
  // photo's fields use the same helper.
  const send = (path: string, { uploadFile, ...fields }: Record<string, string>): Promise<Answer<{ id: number }>> => {
    const form = new FormData();
    if (uploadFile) form.append('uploadFile', new Blob([uploadFile], { type: 'application/image' }), 'a.png');
    for (const [name, value] of Object.entries(fields)) form.append(name, value);
    return ana.post(path, form);
  };
  // The uploaded file holds this text and not the bytes of a picture, so the server has to accept
  // a data address as content.
  const picture = 'data:image/png;base64,iVBORw0KGgo=';
  const first = (await send(`/property/${db_id}/photos`, { uploadFile: picture, position: '1', category: 'photos' }))
    .body.id;
  const second = (await send(`/property/${db_id}/photos`, { uploadFile: picture, position: '2', category: 'Plantas' }))
    .body.id;
  // The first photo becomes the cover without being chosen, and photos are grouped by category.
  expect(await read(db_id)).toMatchObject({
    cover_photo: { db_id: first },
    photos_count: 2,
    photos: { photos: [{ db_id: first }], Plantas: [{ db_id: second }] },
  });

  // The private cover has to stay private, so the request to publish that photo is refused.
  await change(db_id, { cover_photo_private: { db_id: first, url: '' } });
  expect(await send(`/property/${db_id}/photo/${first}`, { private: 'false' })).toMatchObject({
    status: 400,
    body: { message: 'Cover photo private cannot be public' },
  });
  // Deletes the photo that is both covers. The public cover passes to the remaining photo, and the
  // private one becomes empty.
  await change(db_id, { photos: [{ db_id: first, action: 'DELETE' }] });
  expect(await read(db_id)).toMatchObject({
    cover_photo: { db_id: second },
    cover_photo_private: { url: '' },
    photos_count: 1,
  });
  // The content is checked, not the file name, which ends in .png here too.
  expect((await send(`/property/${db_id}/photos`, { uploadFile: '<script>' })).status).toBe(400);

  const add = async (position: string): Promise<number> =>
    (await send(`/property/${db_id}/photos`, { uploadFile: picture, position, category: 'Plantas' })).body.id;
  // The array is evaluated in order, so the third photo is stored before the foremost one. The
  // position decides on the next cover, not the time of the upload.
  const [third, foremost] = [await add('3'), await add('1')];
  // The current cover becomes private and can't stay in its place. Position 1 wins over position
  // 3.
  await send(`/property/${db_id}/photo/${second}`, { private: 'true' });
  expect(await read(db_id)).toMatchObject({ cover_photo: { db_id: foremost } });
  expect((await ana.delete(`/property/${db_id}/photo/${foremost}`)).status).toBe(200);
  // The second photo is still there but private, so the cover passes to the third.
  expect(await read(db_id)).toMatchObject({ cover_photo: { db_id: third } });

  // Simulates a device that never got the answer and sends the photo again with the same
  // `upload_id`.
  const again = { uploadFile: picture, upload_id: 'lost-reply' };
  const fifth = (await send(`/property/${db_id}/photos`, again)).body.id;
  expect((await send(`/property/${db_id}/photos`, again)).body.id).toBe(fifth);
  // The second, third and fifth photos are left. A repeated upload stored twice would make four.
  expect((await read(db_id)).photos_count).toBe(3);

  // A colleague has chosen the fifth as the cover. The client still knows the third.
  await change(db_id, { cover_photo: { db_id: fifth, url: '' } });
  // Sends the removal together with the cover that the client would choose, as a client with old
  // data does.
  const remove = (gone: number, cover: number): Promise<unknown> =>
    change(db_id, {
      photos: [{ db_id: gone, action: 'DELETE' }],
      photos_count: 2,
      cover_photo: { db_id: cover, url: '' },
    });
  // The third is no longer the cover, so its removal gives no reason to replace the colleague's
  // choice.
  await remove(third, second);
  expect((await read(db_id)).cover_photo).toMatchObject({ db_id: fifth });
  // Now the cover itself goes, and the second is the only photo left.
  await remove(fifth, second);
  expect((await read(db_id)).cover_photo).toMatchObject({ db_id: second });
});

it('adds a video link once when a device sends it again without a key', async () => {
  const { db_id } = (await ana.post<{ db_id: string }>('/properties', { property: { address: 'Rua do Tour, 9' } }))
    .body;
  const tour = { category: 'virtual_tour', url: 'https://tour.example/9', position: 1, action: 'POST' };
  await change(db_id, { multimidias: [tour] });
  // The link has no key, yet the server recognizes it and updates its description instead of
  // adding a second one.
  await change(db_id, { multimidias: [{ ...tour, description: 'Sala' }] });
  expect((await read(db_id)).multimidias).toMatchObject([{ description: 'Sala' }]);
  // Deleting works without a key as well.
  await change(db_id, { multimidias: [{ ...tour, action: 'DELETE' }] });
  expect((await read(db_id)).multimidias).toEqual([]);
  // An address that would run a script is refused for tours as for videos.
  expect((await change(db_id, { multimidias: [{ ...tour, url: 'javascript:alert(1)' }] })).status).toBe(400);
});

describe('a building', () => {
  // The floor comes first and the place on it second: floor 2, place 1 is 21. Ten units on a floor
  // need two digits for the place, so the same unit is 201. A start of 101 sets this form
  // directly. Lots have no floors, so 3 lots from 7 on are 7, 8 and 9. Numbers sent as text count
  // as well.
  it.each([
    [{ unit_per_floor: 2, floor_quantity: 2, start_from_number: 1 }, [11, 12, 21, 22]],
    [{ unit_per_floor: '2', floor_quantity: '2', start_from_number: '101' }, [101, 102, 201, 202]],
    [
      { unit_per_floor: 10, floor_quantity: 2, start_from_number: 1 },
      [101, 102, 103, 104, 105, 106, 107, 108, 109, 110, 201, 202, 203, 204, 205, 206, 207, 208, 209, 210],
    ],
    [{ availability: 'horizontal_lot', unit_per_floor: 3, floor_quantity: 4, start_from_number: 7 }, [7, 8, 9]],
  ])('numbers its units by %j', (settings, numbers) => expect(unitNumbers(settings)).toEqual(numbers));

  it('sums up its units, and gets new ones without duplicates', async () => {
    const mirror = async (): Promise<SalesMirror> =>
      (await ana.get<SalesMirror>('/building/sales-mirror?building_name=Residencial%20Jacarand%C3%A1')).body;
    const before = await mirror();
    const units = before.units_grouped.flatMap((block) => block.properties);
    // Each unit has exactly one status, so the counts add up to the number of units.
    expect(before.units_status.reduce((sum, { count }) => sum + count, 0)).toBe(units.length);
    expect(before.sale_preview_income).toBe(units.reduce((sum, unit) => sum + unit.sale_value!, 0));
    // One unit has a monthly rent, the other a price per night.
    propertyRecords(services).update('serra-azul', units[0]!.db_id, { rental_value: 3000 });
    propertyRecords(services).update('serra-azul', units[1]!.db_id, { rental_value: 400, vacation_rental: true });
    // The price per night must not be added to monthly rents, so only the 3000 counts.
    expect((await mirror()).rent_preview_income).toBe(3000);
    // A sold unit counts with the price in its deal, also when the asking price changes later.
    const sold = reserveRecords(services)
      .all('serra-azul', { status: 'deal_win', proposal: true })
      .find((reserve) => units.some((one) => one.db_id === String(reserve.property_id)))!;
    // An absurd asking price would change the income clearly if the sum used it.
    propertyRecords(services).update('serra-azul', sold.property_id, { sale_value: 1 });
    expect((await mirror()).sale_income).toBe(before.sale_income);
    // After that sale was given up, the unit counts with the price at which it was sold again.
    const price = before.sale_income + 7 - sumMoney([before.sale_income, -sold.value]);
    // The order matters: the unit first returns to the market at the new price and is then sold at
    // it.
    for (const property of [{ status: 'available', sale_value: price }, { status: 'solded' }])
      expect((await ana.post(`/property/${sold.property_id}`, { property })).status).toBe(200);
    expect((await mirror()).sale_income).toBe(before.sale_income + 7);
    const [building] = (await find({ search_type: 'buildings', search_value: 'jacaranda' })).properties;
    expect(building!.building_parameters!.total).toBe(units.length);
    const settings = {
      property_block: 'A',
      complement: 'Apto.',
      unit_per_floor: 2,
      floor_quantity: 6,
      start_from_number: 1,
    };
    // Six floors with two units each make 12. Only 2 are created, as the other 10 exist already.
    expect((await ana.post(`/property/${building!.db_id}/clone`, settings)).body).toEqual({ created: 2 });
    expect((await mirror()).units_grouped[0]!.properties.map((unit) => unit.property_unity)).toContain('62');
    const { building_name } = building!;
    // A second building with the same name in another city.
    const property = { building: true, building_name, neighborhood: 'Centro', city: 'Santos' };
    const namesake = (await ana.post<{ db_id: number }>('/properties', { property })).body.db_id;
    const query = `building_name=${encodeURIComponent(building_name)}&building_id=${namesake}`;
    // The key decides which building is meant. By name alone, the units of the first one would
    // appear here.
    expect((await ana.get<SalesMirror>(`/building/sales-mirror?${query}`)).body.units_grouped).toEqual([]);
  });

  it('passes a corrected address on to its units, except those with an entrance of their own', async () => {
    const records = propertyRecords(services);
    const unitsOf = ({ db_id }: { db_id: number }): StoredProperty[] =>
      records.all('serra-azul', { building_id: db_id });
    // Needs at least three units, so that two or more are left to follow the building.
    const building = records.all('serra-azul', { building: true }).find((one) => unitsOf(one).length > 2);
    const [own, ...others] = unitsOf(building!);
    // Written directly into the records, before the building changes, to give this unit an address
    // that differs from the building's.
    records.update('serra-azul', own!.db_id, { address: 'Travessa do Fundo, 3' });
    await ana.post(`/property/${building!.db_id}`, { property: { address: 'Rua Corrigida, 724' } });
    const addressOf = ({ db_id }: { db_id: number }): string => records.get('serra-azul', db_id)!.address;
    expect(addressOf(own!)).toBe('Travessa do Fundo, 3');
    // The set has one entry only if all other units got the same new address.
    expect(new Set(others.map(addressOf))).toEqual(new Set(['Rua Corrigida, 724']));
  });

  it("isn't needed for copies, which get their own numbers, site addresses and states", async () => {
    const { db_id, address } = await one('Rua Itapeva');
    // The source is inactive, while its copies have to be active.
    propertyRecords(services).update('serra-azul', db_id, { active: false });
    const settings = { availability: 'horizontal', unit_per_floor: 2, floor_quantity: 1, start_from_number: 901 };
    const created = async (): Promise<unknown> => (await ana.post(`/property/${db_id}/clone`, settings)).body;
    // The calls run one after the other. The second finds the numbers 901 and 902 taken and
    // creates nothing.
    expect([await created(), await created()]).toEqual([{ created: 2 }, { created: 0 }]);
    // Refused before anything is created: a negative number of units and a billion floors.
    const endless = { ...settings, unit_per_floor: -1, floor_quantity: 1e9 };
    expect((await ana.post(`/property/${db_id}/clone`, endless)).status).toBe(400);
    // Units above 900 at this address are the copies made here.
    const copies = propertyRecords(services)
      .all('serra-azul')
      .filter((property) => property.address === address && Number(property.property_unity) > 900);
    // Two entries also prove that there are exactly two copies. Each site address ends with the
    // copy's own code.
    expect(copies.map(({ code, site_url }) => site_url.endsWith(`-code-${code}`))).toEqual([true, true]);
    expect(copies.every(({ active }) => active)).toBe(true);
  });
});

it('averages the prices of a neighborhood, and those of stays on their own', async () => {
  // An area of 100 makes the averages easy to follow, and a new neighborhood keeps demo properties
  // out of them.
  const asked = { neighborhood: 'Bairro Novo', city: 'Santos', finality: 'residential', useful_area: 100 };
  const make = async (given: object): Promise<string> =>
    (await ana.post<{ db_id: number }>('/properties', { property: { ...asked, ...given } })).body.db_id.toString();
  const average = async (id: string): Promise<unknown> => (await ana.get(`/property/${id}/region-values`)).body;
  const first = await make({ sale_value: 100_000 });
  // 100,000 / 100 = 1000 per square metre. Without any rent the average is 0.
  expect(await average(first)).toEqual({ sale: 1000, rental: 0 });
  await make({ sale_value: 300_000, rental_value: 2000 });
  const stay = await make({ rental_value: 500, vacation_rental: true });
  // The sales give (1000 + 3000) / 2 = 2000 and the rent 2000 / 100 = 20. The stay at 500 doesn't
  // lower it.
  expect(await average(first)).toEqual({ sale: 2000, rental: 20 });
  // For a stay, only stays count towards the rent: 500 / 100 = 5. The sale average is the same for
  // both.
  expect(await average(stay)).toEqual({ sale: 2000, rental: 5 });
});

it("includes other areas' data about a property", async () => {
  const { db_id } = await one('Rua Itapeva');
  // The hook returns the key it was asked for as a name, so the answer shows that the right
  // property was passed on. It replaces the real one for the rest of the file.
  dealsOfProperty.set(services, (_, id) => ({
    deals: [],
    contacts: [{ name: String(id), profile_image_url: null, date: null, contact_type: 'person', code: '1' }],
  }));
  expect((await ana.get(`/property/${db_id}/deals-statistics`)).body).toMatchObject({ contacts: [{ name: db_id }] });
});

// Checks the stored data as a whole, including what the tests above have added or changed.
it('refers to contacts, users, features, buildings and photos that exist', () => {
  const stored = propertyRecords(services).all('serra-azul');
  const features = new Set(
    propertyFeatures(services)
      .all('serra-azul')
      .map((feature) => feature.db_id),
  );
  for (const property of stored) {
    for (const { id } of property.owners) expect(contactRecords(services).get('serra-azul', id)).toBeDefined();
    for (const uid of usersOf(property)) expect(services.documents.get('usersProfile', uid)).toBeDefined();
    expect(property.features.every((feature) => features.has(feature.db_id))).toBe(true);
    // The name is stored in the unit as well as in the building, and both must agree.
    if (property.building_id)
      expect(propertyRecords(services).get('serra-azul', property.building_id)).toMatchObject({
        building_name: property.building_name,
      });
    // The photo's address carries a key, and only together with `image_key` does it lead to the
    // stored file.
    for (const { url, image_key } of property.photos)
      expect(services.files.get(image_key, /key=([\w-]+)/.exec(url)![1]!)).toBeDefined();
  }
});

it("points to the public page of another agency's property, and to nothing of what isn't published", async () => {
  const records = propertyRecords(services);
  // Takes out the keys, so that each copy gets its own in the other database.
  const { db_id: _id, code: _code, ...some } = records.all('serra-azul', { active: true })[0]!;
  // Only the first page is both published and complete with a host. The third has just a path,
  // which can't be opened from another agency.
  const pages = [
    { site_publish: true, site_url: 'site.exemplo/imovel/casa' },
    { site_publish: false, site_url: 'site.exemplo/imovel/casa' },
    { site_publish: true, site_url: '/imovel/casa' },
  ];
  // The requests run at the same time. Each asks for the code of its own property, and
  // `Promise.all` keeps the order of `pages`.
  const answers = pages.map(async (page) => {
    const { code } = records.insert('elsewhere', { ...some, ...page });
    return (await ana.get(`/property/code/${code}?namespace=elsewhere`)).body;
  });
  // An unpublished property gives the same answer as one without a full address, so it isn't
  // revealed that it exists.
  expect(await Promise.all(answers)).toEqual([
    { message: { url_share: 'https://site.exemplo/imovel/casa' } },
    { message: 'Property not found' },
    { message: 'Property not found' },
  ]);
});

it("counts and lists the agency's deals that want a partner's property, as long as a network shares it", async () => {
  // This property belongs to a partner and comes with the database in which it is stored.
  const { properties, database } = (await ana.get<PropertyListResult>('/properties')).body.networks[0]!;
  const shared = properties[0]!;
  const [deal] = dealRecords(services).all('serra-azul', { status: 'in progress', wants: { from: 1 } });
  // A search profile without wishes, so that nothing but the deal's interest, value and stage can
  // rule the property out.
  const wish = { ...fillDealSearchProfile({}), db_id: 1 };
  // The deal has to be in a stage with `radar_enabled` to be matched with properties.
  const radar = pipelineStages(services)
    .all('serra-azul')
    .find((stage) => stage.radar_enabled)!;
  // Fits the deal to a price that the property has, as the demo data may offer it for sale or for
  // rent.
  const interest = shared.sale_value ? 'buy' : 'rent';
  dealRecords(services).update('serra-azul', deal!.db_id, { interest, value: 0, stage: radar.db_id, profile: [wish] });
  // Asks for the count and for the list, which come from two addresses and must agree.
  const ask = async (from: string): Promise<unknown[]> => [
    (await ana.get(`/property/${shared.db_id}/deals-match?namespace=${from}`)).body,
    (await ana.get(`/deals/matching?property_id=${shared.db_id}&property_database=${from}`)).body,
  ];
  expect(await ask(database)).toMatchObject([{ count: 1 }, { deals: [{ title: deal!.title }] }]);
  // The same property key under a database that no network shares gives no deals and no details.
  expect(await ask('no-network')).toEqual([{ count: 0 }, { message: 'Property not found' }]);
});
