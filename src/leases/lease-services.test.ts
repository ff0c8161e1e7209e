/*
 * Checks which HTTP requests the lease, readjustment and analysis services send, and what they
 * make of the answers. A fake backend takes the place of the server, so a test subscribes to a
 * call, picks up the waiting request and, where the result matters, answers it. The first table
 * covers addresses, bodies and results, and the second the dates sent for the next invoice. The
 * last two tests look at the stored access level and at the defaults of a lease.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import type { Observable } from 'rxjs';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { ApiUrlService } from '#core/requests/api-url.service';
import { fillAnalysis } from './analysis';
import { AnalysisService } from './analysis.service';
import { AnnualReadjustmentService } from './annual-readjustment.service';
import { fillLease, type LeaseFile } from './lease';
import { fillLeaseItem } from './lease-item';
import { LeaseService } from './lease.service';

let http: HttpTestingController;
// Each test gets a new injector, so a permission level stored by one test can't leak into the
// next.
beforeEach(() => {
  TestBed.configureTestingModule({ providers: [provideHttpClient(), provideHttpClientTesting()] });
  http = TestBed.inject(HttpTestingController);
});
// Fails a test that leaves a request unclaimed. `expectOne` claims a request even if the test
// never answers it.
afterEach(() => http.verify());

/**
 * Functions, not constants: the tables below are built before `beforeEach` has set up the
 * providers, so a service may be injected only when a test runs.
 */
const leases = (): LeaseService => TestBed.inject(LeaseService);
const indexes = (): AnnualReadjustmentService => TestBed.inject(AnnualReadjustmentService);
const analyses = (): AnalysisService => TestBed.inject(AnalysisService);

/**
 * Leaves out `blob_key` unless it is given, since the mere presence of that key marks a finished
 * upload.
 */
const file = (name: string, more: Partial<LeaseFile>): LeaseFile => ({
  name,
  file_type: 'application/pdf',
  size: '',
  url: '',
  ...more,
});
const kept = fillLeaseItem({ description: 'Água', value: 80, recurrent: true, repeat_index: 2, repeat_total: 6 });
/**
 * The time in `start_at`, the deleted copy of the item and the file without a key are there to be
 * removed: the expected bodies below have the bare day, one item, and the first and third file.
 */
const lease = fillLease({
  db_id: '7',
  code: '12',
  start_at: '2026-03-01T14:00:00.000Z',
  end_at: '2028-08-31',
  value: 3000,
  items: [kept, { ...kept, action: 'DELETE' }],
  next_invoice_start_at: '2026-04-01',
  next_invoice_end_at: '2026-04-30',
  next_invoice_due_date: '2026-05-05',
  files: [file('guardado', { blob_key: null }), file('a caminho', {}), file('site', { file_type: 'link' })],
});
const sentItem = {
  behavior: 'charge_tenant',
  value: 80,
  description: 'Água',
  charge_management_fee: false,
  until_due_date: false,
  include_in_dimob: false,
  start_date: null,
};
const period = { next_invoice_start_at: '2026-04-01', next_invoice_end_at: '2026-04-30' };

// A row without a body leaves the body unchecked, and a row without a result expects the server's
// answer unchanged.
it.each<[request: string, ask: () => Observable<unknown>, body?: object, result?: unknown]>([
  ['GET /leases', () => leases().getContracts()],
  ['GET /leases?cursor=x%26y&page=2', () => leases().getContracts('x&y', 2)],
  [
    'GET /leases?smart_list=leases_to_finish&start_at=2026-03-01&end_at=2026-03-31',
    () => leases().searchLeasesBySmartList('leases_to_finish', '2026-03-01', '2026-03-31'),
  ],
  [
    'GET /leases/search?search_text=Rua%20A%26B&owner_id=4',
    () => leases().searchLeases({ search_text: 'Rua A&B', owner_id: '4' }),
  ],
  ['GET /lease/code/12', () => leases().getLeaseByCode('12')],
  ['POST /lease/7', () => leases().updateLeaseFiles(lease), { files: [lease.files[0], lease.files[2]] }, true],
  ['POST /lease/7', () => leases().updateLeaseChecklist({ db_id: '7', checklist: [] }), { checklist: [] }],
  ['DELETE /lease/7/insurance/SI-1', () => leases().cancelFireInsurance('7', 'SI-1')],
  [
    'POST /lease/calculate?type=vacation_rental_installments',
    () => leases().calculateVacationRentalInstallments('5', 'installments', 900, 0),
    { due_day: '5', method: 'installments', value: 900, installments_amount: 1 },
  ],
  [
    'POST /lease/calculate?type=lease_rescission_value',
    () => leases().calculateProportionalDaysTermination(lease, '2026-04-15'),
    {
      lease_code: '12',
      value: 3000,
      next_invoice_start_at: '2026-04-01',
      rescission_date: '2026-04-15',
      calculate_proportional_days: lease.termination.calculate_proportional_days,
      items: [kept],
    },
  ],
  ['GET /annual/readjustment', () => indexes().getAnnualReadjustmentItems('')],
  ['GET /annual/readjustment?name=IGP-M%26', () => indexes().getAnnualReadjustmentItems('IGP-M&')],
  ['GET /cf-analysis', () => analyses().getAnalysisList()],
  ['GET /cf-analysis?type=all&status=draft', () => analyses().getAnalysisList({ type: 'all', status: 'draft' })],
  ['POST /cf-analysis/3', () => analyses().updateAnalysis(fillAnalysis({ db_id: '3' })), fillAnalysis({ db_id: '3' })],
  ['DELETE /cf-analysis/3', () => analyses().deleteAnalysis('3'), undefined, 'analysis_deleted'],
])('asks for %s', (request, ask, body, result = { from: 'server' }) => {
  let answer: unknown;
  ask().subscribe((value) => (answer = value));
  // Splits at spaces and keeps two parts, so a space in a query must be written as %20 or the rest
  // of the path would be lost.
  const [method, path] = request.split(' ') as [string, string];
  const sent = http.expectOne(TestBed.inject(ApiUrlService).apiUrl() + path);
  expect(sent.request.method).toBe(method);
  // The expected body takes the same trip through JSON as the sent one, which drops undefined
  // fields from both.
  if (body) expect(JSON.parse(sent.request.body as string)).toEqual(JSON.parse(JSON.stringify(body)));
  // The answer is sent as text, so the expected object also shows that it reaches the caller
  // parsed.
  sent.flush('{"from":"server"}');
  expect(answer).toEqual(result);
});

it.each([
  ['what the lease says', false, false, { in_progress: false }],
  [
    'the dates of the invoice that was just written',
    true,
    false,
    { ...period, next_invoice_due_date: '2026-05-05', reference_date: '2026-05-05', in_progress: true },
  ],
  ['the period that the user has chosen', false, true, { ...period, in_progress: false }],
])('calculates the next invoice from %s', (_, forGeneration, withReference, more) => {
  leases().calculateNextInvoice(lease, forGeneration, withReference).subscribe();
  // The answer doesn't matter here, so the request is claimed but never flushed.
  const { request } = http.expectOne((one) => one.url.endsWith('/lease/calculate?type=invoice'));
  const body = JSON.parse(request.body as string) as Record<string, unknown>;
  // Ignores extra fields of objects, but arrays must have the same length, so a deleted item in
  // the body would fail here.
  expect(body).toMatchObject({
    lease_code: '12',
    start_at: '2026-03-01',
    end_at: '2028-08-31',
    items: [sentItem],
    ...more,
  });
  // Collects the names of the date fields, because the match above would let a surplus one pass.
  // In the first row the list must be empty; in the second it has the start, end and due date.
  const dates = (from: object): string[] =>
    Object.keys(from)
      .filter((key) => key.startsWith('next_invoice'))
      .sort();
  // No owners were passed, so the body must not have a `property` key at all.
  expect([dates(body), 'property' in body]).toEqual([dates(more), false]);
});

it("remembers the user's level on leases", () => {
  leases().getContract('7').subscribe();
  // The level comes from a header of the answer, not from its body.
  http.expectOne((one) => one.url.endsWith('/lease/7')).flush('{}', { headers: { 'x-access-level': 'read' } });
  const level = (needed: string): boolean | undefined =>
    TestBed.inject(PermissionStoreService).hasOneDefined({
      permission_at: 'lease_management',
      permissions_needed: [needed],
    });
  expect([level('read'), level('read_write')]).toEqual([true, false]);
});

it('fills every field of a lease, also inside', () => {
  // The cast lets an incomplete `onlending` through the type check. The given 5 must replace the
  // default of 2 days while the missing type is filled in.
  const { onlending, notification, last_annual_readjustment_at } = fillLease({
    start_at: '2026-03-01',
    onlending: { amount_days: 5 } as never,
  });
  expect(onlending).toMatchObject({ amount_days: 5, onlending_type: 'manual' });
  expect(notification.send_invoice_to_tenant).toBe(true);
  // Not given, so it is taken from the start of the lease.
  expect(last_annual_readjustment_at).toBe('2026-03-01');
});
