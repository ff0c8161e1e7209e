/*
 * Checks what the report services send and how they turn replies into answers, with Angular's
 * testing backend in place of a server. A table pairs the expected request with the call that
 * causes it, a reply and the answer that the subscriber should get. The services are taken from a
 * fresh `TestBed` in each test, and `http` is shared between the hooks and the tests.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import type { Observable } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { DashboardService } from './dashboard.service';
import { fillReport, reportChanges } from './report';
import { ReportsService } from './reports.service';
import { TrainingAccessService } from './training-access.service';
import { UserBillingService } from './user-billing.service';

let http: HttpTestingController;
beforeEach(() => {
  TestBed.configureTestingModule({ providers: [provideHttpClient(), provideHttpClientTesting()] });
  http = TestBed.inject(HttpTestingController);
});
// Fails a test that leaves a request unmatched, so a service can't send an extra one unnoticed.
afterEach(() => http.verify());

/**
 * Functions rather than constants, because the table below is built before `beforeEach` has
 * configured the providers. For the same reason its rows wrap their calls in `ask`.
 */
const reports = (): ReportsService => TestBed.inject(ReportsService);
const billing = (): UserBillingService => TestBed.inject(UserBillingService);
const dashboard = (): DashboardService => TestBed.inject(DashboardService);

it('saves only the edited parts of a stored report, with its content as a whole', () => {
  const before = fillReport({ db_id: '7', title: 'Vendas', group_by: 'broker', graph_type: 'pizza' });
  // The title is no part of the content, so it is sent alone with the key.
  expect(reportChanges({ ...before, title: 'Ganhos' }, before)).toEqual({ db_id: '7', title: 'Ganhos' });
  const { group_by, graph_type } = before;
  // `order` belongs to the content, so the unchanged `group_by` and `graph_type` must go along
  // with it.
  expect(reportChanges({ ...before, order: 'desc' }, before)).toMatchObject({ order: 'desc', group_by, graph_type });
});

// The group key 0 must reach the address although it is falsy. A report view comes from a
// different path with a link token than without, and an empty object as reply has to arrive as
// null, just like null itself.
it.each<[request: string, ask: () => Observable<unknown>, reply: unknown, answer: unknown]>([
  [
    'GET /reports/properties?report_name=property_by_status',
    () => dashboard().getPropertiesDataAverage(false),
    { sale: 1 },
    { sale: 1 },
  ],
  [
    'GET /reports/properties?report_name=property_by_status&all_brokers=true',
    () => dashboard().getPropertiesDataAverage(true),
    {},
    {},
  ],
  ['GET /user-billing', () => billing().getUserBilling(false), [], { billings: [] }],
  [
    'GET /user-billing?all_users=true&pipeline_group_id=12',
    () => billing().getUserBilling(true, 12),
    [],
    { billings: [] },
  ],
  ['GET /user-billing?pipeline_group_id=0', () => billing().getUserBilling(false, 0), [], { billings: [] }],
  ['GET /property/match-reports', () => dashboard().getPropertyMatchs(), [], []],
  [
    'GET /reports/7/view/a_b-c?start_at=1',
    () => reports().getReportView('7', 'a_b-c', 'start_at=1'),
    { source: 'deal' },
    { source: 'deal' },
  ],
  ['GET /report/7/view?start_at=1', () => reports().getReportView('7', null, 'start_at=1'), {}, null],
  ['GET /report/7/view?start_at=2', () => reports().getReportView('7', null, 'start_at=2'), null, null],
  ['POST /reports', () => reports().saveReport(fillReport()), { db_id: '7' }, { db_id: '7' }],
  ['POST /report/7', () => reports().saveReport(fillReport({ db_id: '7' })), { db_id: '7' }, { db_id: '7' }],
])('%s', (request, ask, reply, answer) => {
  let given: unknown;
  ask().subscribe((value) => (given = value));
  // The first space of the row's text is replaced by a space and the API's base address, so the
  // rows can name bare paths. The query is compared as text, which makes the order of its
  // parameters count.
  const sent = http.expectOne(
    ({ method, urlWithParams }) =>
      `${method} ${urlWithParams}` === request.replace(' ', ` ${TestBed.inject(ApiUrlService).apiUrl()}`),
  );
  // `flush` delivers the reply synchronously, so `given` can be checked on the next line.
  sent.flush(JSON.stringify(reply));
  expect(given).toEqual(answer);
});

it('requests the training with an empty body', () => {
  // `HttpClient` sends nothing until someone subscribes, even if the answer isn't used.
  TestBed.inject(TrainingAccessService).trainovaAccess().subscribe();
  const sent = http.expectOne((request) => request.url.endsWith('/trainova/access'));
  expect(sent.request.body).toBe('');
  sent.flush('{}');
});
