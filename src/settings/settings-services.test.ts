/*
 * Checks the requests that the settings services send and what they make of the replies, against a
 * testing backend instead of a server. One table covers single requests, a second one covers
 * updates, which read the list before they post, and a last test covers the fallback on a stored
 * list. Each test gets a new injector and an empty local storage, and ends by verifying that no
 * request is left over. The entries built at the top are shared, so the cases copy them with a new
 * id or name instead of changing them.
 */
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import type { Observable } from 'rxjs';
import { currentDatabase } from '#core/choices/shared-choices';
import { ApiUrlService } from '#core/requests/api-url.service';
import { FieldDefinitions } from '#core/fields/field-definitions.service';
import { CustomFieldsService } from './custom-fields.service';
import { newFieldDefinition } from './field-definition';
import { fillMediaSource } from './media-source';
import { MediaSourceService } from './media-source.service';
import { fillNeighborhood } from './neighborhood';
import { NeighborhoodService } from './neighborhood.service';
import { fillPropertyFeature } from './property-feature';
import { PropertyFeaturesService } from './property-features.service';
import { fillPropertyType } from './property-type';
import { PropertyTypeService } from './property-type.service';

let http: HttpTestingController;
beforeEach(() => {
  // Local storage outlives the injector, so without this an agency key or a stored list could
  // carry over into the next test.
  localStorage.clear();
  // The testing backend must be provided after the HTTP client, because it replaces the client's
  // real one. `FieldDefinitions` is reduced to a `changed` that does nothing.
  TestBed.configureTestingModule({
    providers: [
      { provide: FieldDefinitions, useValue: { changed: () => undefined } },
      provideHttpClient(),
      provideHttpClientTesting(),
    ],
  });
  http = TestBed.inject(HttpTestingController);
});
// Fails if a request was sent that the test didn't expect, so the rows of the first table also
// prove that nothing else goes out.
afterEach(() => http.verify());

const field = newFieldDefinition('properties');
/**
 * The body for a new field must come without this key. Destructuring is used just to drop it.
 */
const { pipelines_groups_key: _groups, ...newField } = field;
const source = fillMediaSource({ name: 'Feira' });
/**
 * A new source is sent without its id and `active`, whereas a new property type goes out whole,
 * with its null id.
 */
const { db_id: _id, active: _active, ...newSource } = source;
const type = fillPropertyType({ type: 'Chalé' });
const feature = fillPropertyFeature({ name: 'Adega' });
const place = fillNeighborhood({ name: 'Gonzaga' });

// A row holds the method with the address after the API's base, the call, and the expected body if
// it matters. Rows without a body leave it unchecked, such as the POST for a stored field, where
// the point is that its id moves the request to an address of its own.
it.each<[request: string, ask: () => Observable<unknown>, body?: object]>([
  [
    'GET /custom-fields?tab=properties&with_inactives=true',
    () => TestBed.inject(CustomFieldsService).getFields('properties'),
  ],
  [
    'POST /custom-fields',
    () => TestBed.inject(CustomFieldsService).createField(field, 'properties'),
    { custom_field: newField, tab: 'properties' },
  ],
  ['POST /custom-field/7', () => TestBed.inject(CustomFieldsService).createField({ ...field, db_id: 7 }, 'properties')],
  [
    'DELETE /custom-field/7',
    () => TestBed.inject(CustomFieldsService).deleteField({ ...field, db_id: 7 }, 'properties'),
  ],
  ['GET /media-sources', () => TestBed.inject(MediaSourceService).getMediaSources()],
  ['GET /media-sources?only_integrations=true', () => TestBed.inject(MediaSourceService).getOnlyIntegrations()],
  ['POST /media-sources', () => TestBed.inject(MediaSourceService).insert(source), { media_source: newSource }],
  ['DELETE /media-source/7', () => TestBed.inject(MediaSourceService).delete({ ...source, db_id: 7 })],
  ['GET /property-types', () => TestBed.inject(PropertyTypeService).getPropertyTypes()],
  ['POST /property-types', () => TestBed.inject(PropertyTypeService).insert(type), { property_type: type }],
  ['DELETE /property-types/7', () => TestBed.inject(PropertyTypeService).delete({ ...type, db_id: 7 })],
  ['GET /property-features', () => TestBed.inject(PropertyFeaturesService).getPropertiesFeatures()],
  [
    'POST /property-features',
    () => TestBed.inject(PropertyFeaturesService).insert(feature, 'Imóvel'),
    { property_feature: { ...feature, category: 'Imóvel' } },
  ],
  ['DELETE /property-feature/7', () => TestBed.inject(PropertyFeaturesService).delete({ ...feature, db_id: 7 })],
  [
    'GET /neighborhoods?search_text=s%C3%A3o%20%26&city=Santos',
    () => TestBed.inject(NeighborhoodService).getNeighborhoodsFromSearch('são &', 'Santos'),
  ],
  [
    'GET /neighborhoods?with_inactives=true&cursor=abc',
    () => TestBed.inject(NeighborhoodService).getNeighborhoods('', 'abc'),
  ],
  ['POST /neighborhoods', () => TestBed.inject(NeighborhoodService).insert(place), { neighborhood: place }],
  ['DELETE /neighborhoods/7', () => TestBed.inject(NeighborhoodService).delete({ ...place, db_id: 7 })],
])('sends %s', (request, ask, body) => {
  // Subscribing is what sends the request. The flush below answers synchronously, so `answer` is
  // set by the time it is checked.
  let answer: unknown;
  ask().subscribe((value) => (answer = value));
  // Compares the address with its query, so the order and the encoding of the parameters count:
  // 'são &' has to go out as `s%C3%A3o%20%26`.
  const sent = http.expectOne(
    (one) => `${one.method} ${one.urlWithParams.replace(TestBed.inject(ApiUrlService).apiUrl(), '')}` === request,
  );
  // The services send JSON text, so the body is parsed before it is compared.
  if (body) expect(JSON.parse(sent.request.body as string)).toEqual(body);
  // The reply is text as well, while the answer must be an object, so each row also covers the
  // parsing. The same reply serves for lists, because the rows only check that it is passed on.
  sent.flush('{"db_id":7}');
  expect(answer).toMatchObject({ db_id: 7 });
});

// The services receive their lists in different shapes: a plain array, groups by category, or an
// object around the array. `list` builds the right one, so that the update can find the entry with
// id 7 in it.
it.each<
  [address: string, body: string, list: (entry: object) => unknown, update: (name: string) => Observable<unknown>]
>([
  [
    '/media-source/7',
    'media_source',
    (entry) => [entry],
    (name) => TestBed.inject(MediaSourceService).update({ ...source, db_id: 7, name }, { ...source, db_id: 7 }),
  ],
  [
    '/property-feature/7',
    'property_feature',
    (entry) => ({ Imóvel: [entry] }),
    (name) => TestBed.inject(PropertyFeaturesService).update({ ...feature, db_id: 7, name }, { ...feature, db_id: 7 }),
  ],
  [
    '/neighborhoods/7',
    'neighborhood',
    (entry) => ({ neighborhoods: [entry] }),
    (name) => TestBed.inject(NeighborhoodService).update({ ...place, db_id: 7, name }, { ...place, db_id: 7 }),
  ],
])("sends the whole entry to %s, with others' changes", async (address, body, list, update) => {
  // Only the read goes out at first. The POST depends on its answer, so the GET has to be flushed
  // before the POST can be expected.
  update('Novo').subscribe();
  http
    .expectOne(({ method }) => method === 'GET')
    .flush(JSON.stringify(list({ db_id: 7, name: 'Old', active: false })));
  // The POST needn't follow within the flush. `expectOne` throws as long as the request is
  // missing, and `waitFor` then tries again.
  const { request } = await vi.waitFor(() => http.expectOne(({ url }) => url.endsWith(address)));
  // The name comes from the user's edit, and `active` from the stored entry, because the user
  // didn't touch it.
  expect(JSON.parse(request.body as string)).toMatchObject({ [body]: { db_id: 7, name: 'Novo', active: false } });
});

it('uses the last list of the same agency for forms without a connection', () => {
  const service = TestBed.inject(MediaSourceService);
  // Asks for the sources once. Without a reply the request fails as it would without a connection,
  // and 'failed' marks an error that reached the caller.
  const read = (reply?: string): unknown => {
    let seen: unknown;
    service.getMediaSources().subscribe({ next: (sources) => (seen = sources), error: () => (seen = 'failed') });
    const sent = http.expectOne(() => true);
    // The text '[]' is truthy, so an empty list is sent as a real answer and not as an error.
    if (reply) sent.flush(reply);
    else sent.error(new ProgressEvent('error'));
    return seen;
  };
  // Nothing has been stored yet, so the error passes through.
  expect(read()).toBe('failed');
  read('[{"name":"Site"}]');
  expect(read()).toEqual([{ name: 'Site' }]);
  // With another agency as the current one, the list stored for the first must not appear.
  localStorage.setItem(currentDatabase.key, 'another');
  expect(read()).toBe('failed');
  // Stores an empty list for the second agency. Back at the first one, 'Site' must still be there,
  // which proves that the two are kept apart.
  read('[]');
  localStorage.removeItem(currentDatabase.key);
  expect(read()).toEqual([{ name: 'Site' }]);
});
