/*
 * Checks the requests that the deal services send and what they make of the replies, without a
 * server. Angular's testing backend holds each request until the test answers it with `flush`. A
 * large table covers the plain cases, one request per row, and separate tests cover response
 * headers, files, refused deletions and failed lookups. The query text of search profiles and the
 * choice of the active proposal are tested as plain functions, with no request.
 */
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import type { Observable } from 'rxjs';
import { PlatformService } from '#core/environment/platform.service';
import { FieldDefinitions } from '#core/fields/field-definitions.service';
import { ApiUrlService } from '#core/requests/api-url.service';
import { DealFieldService } from './deal-field.service';
import { fillDealFilter } from './deal-filter';
import { fillDealLostReason } from './pipelines/deal-lost-reason';
import { DealLostReasonService } from './pipelines/deal-lost-reason.service';
import { type DealProfileFilter, newDealProfileFilter, paramsFilter } from './deal-profile-filter';
import { fillDealRotation } from './deal-rotation';
import { DealRotationService } from './deal-rotation.service';
import { DealService } from './deal.service';
import { fillPipeline, fillPipelineGroup } from './pipelines/pipeline';
import { PipelineGroupService } from './pipelines/pipeline-group.service';
import { PipelineService } from './pipelines/pipeline.service';
import { activeProposal, fillPropertyReserve, type PropertyReserve } from './property-reserve';
import { PropertyReserveService } from './property-reserve.service';

let http: HttpTestingController;
beforeEach(() => {
  // With `isInstalledApp` false, deal fields are read by a request instead of from the device. The
  // definitions can therefore be an empty object: they are injected, but not called.
  const browser = [
    { provide: PlatformService, useValue: { isInstalledApp: false } },
    { provide: FieldDefinitions, useValue: {} },
  ];
  // The order matters: `provideHttpClientTesting` replaces the backend that `provideHttpClient`
  // sets up, so it has to come after it.
  TestBed.configureTestingModule({ providers: [provideHttpClient(), provideHttpClientTesting(), ...browser] });
  http = TestBed.inject(HttpTestingController);
});
// Fails a test that leaves a request unanswered, which also catches requests that a service sends
// in addition to the expected one.
afterEach(() => http.verify());

/**
 * These are functions because the table below is built when the module loads, before `beforeEach`
 * has configured the providers. Each call looks the service up in the injector of the running
 * test.
 */
const deals = (): DealService => TestBed.inject(DealService);
const groups = (): PipelineGroupService => TestBed.inject(PipelineGroupService);
const stages = (): PipelineService => TestBed.inject(PipelineService);
const reasons = (): DealLostReasonService => TestBed.inject(DealLostReasonService);
const rotations = (): DealRotationService => TestBed.inject(DealRotationService);
const reserves = (): PropertyReserveService => TestBed.inject(PropertyReserveService);
const fields = (): DealFieldService => TestBed.inject(DealFieldService);

/**
 * The samples are shared by the rows. A row that needs a key adds it to a copy, so that the other
 * rows still see the sample as it was made.
 */
const group = fillPipelineGroup({ name: 'Vendas' });
const stage = fillPipeline({ name: 'Visita' });
const reason = fillDealLostReason({ name: 'Preço' });
const rotation = fillDealRotation({ description: 'Leads' });
const reserve = fillPropertyReserve({ property_id: 4 });
const filter = fillDealFilter({ name: 'Parados' });
/**
 * Every row of the table gets this same reply. The expected answers differ because some methods
 * return it whole, some only the key 7, and some a fixed text or `true`.
 */
const reply = { db_id: 7, db_key: '7' };

// The request text holds the method, the path and the whole query, so the order and escaping of
// the parameters are tested too. In the second row, for example, a null user is sent as the text
// "null", while an empty group stays empty. A row without a body leaves the sent body unchecked.
it.each<[request: string, ask: () => Observable<unknown>, answer: unknown, body?: object]>([
  ['GET /deals?cursor=&cursor_page=0', () => deals().getDeals('', {}), { dealsGroup: reply }],
  [
    'GET /deals?cursor=a&cursor_page=2&deal_type=all&user_id=null&only_new_properties=true&pipeline_group_id=',
    () =>
      deals().getDeals('a', { deal_type: 'all', user_id: null, only_new_properties: true, pipeline_group_id: '' }, 2),
    { dealsGroup: reply },
  ],
  ['GET /deal/VND-12?database=serra', () => deals().getDeal('VND-12', 'serra'), { deal: reply }],
  [
    'GET /deal/5/properties-match?cursor=&cursor_current_page=&profile_id=3',
    () => deals().getPropertiesMatch('5', 3),
    reply,
  ],
  [
    'GET /deal/5/properties-match?cursor=x&cursor_current_page=1&profile_id=3&namespace=rede',
    () => deals().getPropertiesMatch('5', 3, { cursor: 'x', cursor_current_page: 1 }, 'rede'),
    reply,
  ],
  [
    'GET /deals/search?contact_id=9&status=all&with_participant=true',
    () => deals().searchDeals({ contact_id: '9', status: 'all', with_participant: true }),
    reply,
  ],
  ['POST /deals', () => deals().insertDeal({ title: 'Casa' }), reply, { deal: { title: 'Casa' } }],
  [
    'POST /deal/5',
    () => deals().updateDeal({ db_id: '5', stage: 3 }),
    'deal_updated',
    { deal: { db_id: '5', stage: 3 } },
  ],
  [
    'POST /reports/landlord/account/onlending',
    () => deals().getCommissionReportFile({ device: 'mobile' }),
    reply,
    { device: 'mobile' },
  ],
  ['POST /deal-filters', () => deals().createDealFilter(filter), reply, { deal_filter: filter }],
  ['POST /deal-filter/7', () => deals().updateDealFilter({ ...filter, db_id: 7 }), 7],
  ['DELETE /deal-filter/7', () => deals().deleteDealFilter(7), reply],
  ['GET /pipeline-groups?with_pipelines=false', () => groups().getPipelineGroups(), reply],
  ['GET /pipeline-groups/7?with_pipelines=true', () => groups().getPipelineGroup(7, true), reply],
  ['POST /pipeline-groups', () => groups().insertPipelineGroup(group), 7, { pipeline_group: group }],
  ['POST /pipeline-groups/3', () => groups().updatePipelineGroup({ ...group, db_id: 3 }), 7],
  [
    'DELETE /pipeline-groups/3?pipeline_to_id=8&exclude_all_deals=',
    () => groups().deletePipelineGroup('3', 'pipeline_to_id=8&exclude_all_deals='),
    'pipeline_group_deleted',
  ],
  ['GET /pipelines', () => stages().getPipelineList(), reply],
  ['POST /pipelines', () => stages().insertPipeline(stage), 7, { pipeline: stage }],
  ['POST /pipeline/3', () => stages().updatePipeline({ ...stage, db_id: 3 }), 'pipeline_updated'],
  ['DELETE /pipeline/3', () => stages().deletePipeline('3'), 'pipeline_deleted'],
  ['GET /deal/lost-reason?active=true', () => reasons().getDealLostReasons('true'), reply],
  ['GET /deal/lost-reason', () => reasons().getDealLostReasons(), reply],
  ['POST /deal/lost-reason/3', () => reasons().updatedDealLostReason(reason, 3), reply, { deals_lost_reason: reason }],
  ['GET /deals-rotations', () => rotations().getDealsRotations({ type: '', active: '' }), reply],
  [
    'GET /deals-rotations?type=rotation&active=',
    () => rotations().getDealsRotations({ type: 'rotation', active: '' }),
    reply,
  ],
  [
    'GET /deals-rotations?type=&active=false',
    () => rotations().getDealsRotations({ type: '', active: 'false' }),
    reply,
  ],
  [
    'POST /deal-rotation/3',
    () => rotations().updateDealRotation({ ...rotation, db_id: 3 }),
    reply,
    { rotation: { ...rotation, db_id: 3 } },
  ],
  ['DELETE /deal-rotation/3', () => rotations().deleteDealRotation({ db_id: 3 }), true],
  ['POST /property-reserves', () => reserves().createReserve(reserve), reply, { reserve }],
  [
    'POST /property-reserve/3',
    () => reserves().updateReserve({ ...reserve, db_id: 3 }),
    reply,
    { reserve: { ...reserve, db_id: 3 } },
  ],
  ['DELETE /property-reserve/3', () => reserves().deleteReserve('3'), 'reserve_deleted'],
  ['GET /deal-fields', () => fields().getDealFieldsGrouped(), reply],
  ['GET /deal-fields?pipelines_group_id=12&deal_id=34', () => fields().getDealFieldsGrouped(12, 34), reply],
])('sends %s', (request, ask, answer, body) => {
  let given: unknown;
  // `HttpClient` sends nothing before someone subscribes, so this has to come before `expectOne`.
  ask().subscribe((value) => (given = value));
  // The base address is cut off, so that rows only name what follows it. `expectOne` fails unless
  // exactly one request matches.
  const sent = http.expectOne(
    (one) => `${one.method} ${one.urlWithParams.replace(TestBed.inject(ApiUrlService).apiUrl(), '')}` === request,
  );
  // The services send their bodies as JSON text, which is parsed here so that the comparison
  // doesn't depend on the order of the keys.
  if (body) expect(JSON.parse(sent.request.body as string)).toEqual(body);
  // The reply goes out as text, so a row that expects an object also shows that it was parsed on
  // the way.
  sent.flush(JSON.stringify(reply));
  // `toEqual` ignores keys that are undefined. The rows for boards and deals can therefore leave
  // out the access level and the rules, for which this reply has no headers.
  expect(given).toEqual(answer);
});

// Both parts need a reply that the table can't give: one with headers, and one with binary
// content.
it('returns the access level and rules of a board, and a file for a statement', () => {
  let board: unknown;
  deals()
    .getDeals('', {})
    .subscribe((value) => (board = value));
  // The rules arrive as JSON text in a header and are expected as an object next to the board.
  http
    .expectOne(() => true)
    .flush('{}', { headers: { 'x-access-level': 'read', 'x-user-rules': '{"commission":"read"}' } });
  expect(board).toEqual({ accessLevel: 'read', rules: { commission: 'read' }, dealsGroup: {} });

  let file: unknown;
  deals()
    .getCommissionReportFile({ dealId: '5' })
    .subscribe((value) => (file = value));
  // Without `device: "mobile"` the request goes to the address for PDF files. The three bytes sent
  // here come back as a `Blob` of size 3.
  http.expectOne(({ url }) => url.endsWith('/reports/commission/onlending')).flush(new ArrayBuffer(3));
  expect(file).toMatchObject({ type: 'application/pdf', size: 3 });
});

// `deleteDeal` picks the key by the message, not by the status: only a text that matches the known
// refusal gives the permission key.
it.each([
  [403, 'User has no permission', 'deal_delete_error_permission'],
  [500, '500', 'deal_delete_error'],
])('returns the translation key of a refused deletion (%i)', (status, message, key) => {
  let told: unknown;
  // Only the error callback sets `told`, so a deletion that wrongly succeeded would leave it
  // undefined and fail the test.
  deals()
    .deleteDeal('VND-1')
    .subscribe({ error: (error) => (told = error) });
  http.expectOne(() => true).flush(JSON.stringify({ message }), { status, statusText: 'no' });
  expect(told).toBe(key);
});

/**
 * The change replaces whole top-level parts and isn't merged into them. Rows that set `fields`
 * must therefore give `type` and `useful_area` again.
 */
const profile = (change: Partial<DealProfileFilter>): DealProfileFilter => ({ ...newDealProfileFilter(), ...change });

// In the last row the minimum of 0 is dropped, only the first of two neighborhoods is sent, and
// the "&" in its name becomes "%26", so that it doesn't start a new parameter.
it.each<[DealProfileFilter, string]>([
  [profile({}), ''],
  [
    profile({ interest: 'rent', fields: { type: ['Casa', 'Loja, sala'], useful_area: {} } }),
    '&interest=rent&type=Casa,Loja%2C%20sala',
  ],
  [
    profile({
      value: { min: 0, max: 9 },
      fields: { type: [], neighborhood: ['A & B', 'C'], useful_area: { max: 80 } },
    }),
    '&max_value=9&neighborhood=A%20%26%20B&max_area=80',
  ],
])('sends the criteria of a search profile', (given, text) => expect(paramsFilter(given)).toBe(text));

/**
 * A fixed time is passed to `activeProposal`, so the results don't change with the day on which
 * the tests run.
 */
const now = Date.parse('2026-03-10T12:00:00Z');
/**
 * An active proposal unless the row changes it: `change` is spread last and can override
 * `proposal` or set a status.
 */
const offer = (db_id: number, end: string, change: Partial<PropertyReserve> = {}): PropertyReserve =>
  fillPropertyReserve({ db_id, end, proposal: true, ...change });

// The limits lie one second apart: an end equal to `now` still counts, and one a second earlier
// doesn't. The end decides even against a status of "expired", but a canceled proposal is out
// although its end is still to come. Of two that qualify, the second in the list is expected,
// though it ends sooner.
it.each<[string, PropertyReserve[], number | undefined]>([
  ['that ends just now', [offer(1, '2026-03-10T12:00:00Z')], 1],
  ['the last of several', [offer(1, '2026-04-01'), offer(2, '2026-03-20')], 2],
  ['with a status of "expired" that is still to come', [offer(1, '2026-04-01', { status: 'expired' })], 1],
  ['none that is over', [offer(1, '2026-03-10T11:59:59Z')], undefined],
  ['none that is canceled', [offer(1, '2026-04-01', { status: 'canceled' })], undefined],
  ['no plain reserve', [offer(1, '2026-04-01', { proposal: false })], undefined],
])('finds the active proposal: %s', (_, list, found) => expect(activeProposal(list, now)?.db_id).toBe(found));

it('looks for proposals by property or by deal, and returns nothing after an error', () => {
  const seen: unknown[] = [];
  // Subscribes, then returns the waiting request for the caller to answer. Values and errors go
  // into the same list, so an error that got through would show up as "failed".
  const look = (key: number | string, query: string): ReturnType<typeof http.expectOne> => {
    reserves()
      .checkProposalsExists(key)
      .subscribe({ next: (found) => seen.push(found), error: () => seen.push('failed') });
    return http.expectOne(({ urlWithParams }) => urlWithParams.endsWith(`/property-reserves?${query}`));
  };
  // The type of the key decides: the number 12 is looked up as a property, the text "12" as a
  // deal.
  look(12, 'property_id=12').flush('[]');
  look('12', 'deal_id=12').flush('', { status: 500, statusText: 'no' });
  // The one entry comes from the empty list, where no proposal was found. The failed request adds
  // neither a value nor an error.
  expect(seen).toEqual([undefined]);
});
