/*
 * Checks the page's rows against a fake LeaseService, then the two pure functions behind the
 * search type and the displayed fee. One answer function serves all three requests: it logs the
 * question and returns the first or the second page, depending on the page number. The fakes read
 * the shared variables when they are called, so a test can change the day or make requests fail
 * halfway. Those variables and localStorage are reset before each test of the rows.
 */
import { TestBed } from '@angular/core/testing';
import { type Observable, of, throwError } from 'rxjs';
import { beforeEach, describe, expect, it } from 'vitest';
import { readChoice, writeChoice } from '#core/choices/local-choices';
import { Dates } from '#core/dates/dates.service';
import { NoticeService } from '#core/notices/notice.service';
import { fillLease, type LeaseSummary, type ManagementFee } from '../lease';
import type { LeaseList } from '../lease-answers';
import { LeaseService } from '../lease.service';
import { leaseManagementValue } from '../management-fee';
import { LeaseRows, leaseSmartFilter } from './lease-rows';
import { toLeaseSearch } from './lease-search-header.component';

describe('the rows of the page', () => {
  let asked: string[];
  let rows: LeaseRows;
  let opened: unknown[];
  let today: string;
  let fails: boolean;
  let told: string[];

  /** Answers with two pages; only the first has a cursor and totals. */
  function answer(...question: unknown[]): Observable<LeaseList> {
    // The parts are joined by spaces, and an empty cursor still takes its place: page 0 of the
    // plain contracts is logged as ' 0', and a smart list shows two spaces before the 0. A search
    // appears as JSON.
    asked.push(question.map((part) => (typeof part === 'object' ? JSON.stringify(part) : String(part))).join(' '));
    // Comes after the logging, so a failed question is recorded too.
    if (fails) return throwError(() => new Error('lost'));
    // The page number is the last argument of all three requests, and 0 means the first page.
    const first = !question.at(-1);
    const leases = [{ db_id: first ? '1' : '2', code: first ? '1' : '2' } as LeaseSummary];
    const totals = { count: first ? 2 : 0, value_total: first ? 900 : 0, management_fee_total: 0 };
    return of({ leases, cursor: first ? 'c' : '', count_lease_digital_real_estate: 0, ...totals });
  }

  beforeEach(() => {
    localStorage.clear();
    [asked, opened, today, fails, told] = [[], [], '2025-01-31', false, []];
    TestBed.configureTestingModule({
      providers: [
        { provide: Dates, useValue: { today: () => today } },
        { provide: NoticeService, useValue: { error: (text: string) => told.push(text) } },
        {
          provide: LeaseService,
          useValue: { getContracts: answer, searchLeases: answer, searchLeasesBySmartList: answer },
        },
      ],
    });
    // LeaseRows calls inject while it is built, so it has to be created inside an injection
    // context.
    rows = TestBed.runInInjectionContext(() => new LeaseRows());
    rows.firstFound.subscribe(({ code }) => opened.push(code));
  });

  // With nothing stored, the usual list is read as plain contracts, which is why no list name
  // appears in the questions.
  it('end with the page that has no cursor, and keep the totals of the first', () => {
    rows.start(true);
    rows.list.more();
    // Sends nothing, because the second page came without a cursor.
    rows.list.more();
    expect(asked).toEqual([' 0', 'c 1']);
    // The second answer has a count and value of 0, so 2 and 900 can only come from the first
    // page.
    expect([rows.list.rows().length, rows.list.count(), rows.totals()?.value_total]).toEqual([2, 2, 900]);
    expect(opened).toEqual([]);
  });

  it('begin with the stored list, whose range stays until another list is chosen', () => {
    // Stored before start, which is when the rows take up the remembered list.
    writeChoice(leaseSmartFilter, 'leases_to_finish');
    rows.start(true);
    // This is already the end of the default range, so no question follows: the six calls up to
    // the check below lead to five questions.
    rows.onDateRangeChanged({ end: '2025-03-02' });
    rows.onDateRangeChanged({ end: '2025-12-31' });
    rows.refresh();
    rows.onSmartListSelected('guarantee_to_expire');
    // The default range moves with the day and ends 30 days later: 31 January gives 2 March, 1
    // February gives 3 March.
    today = '2025-02-01';
    rows.start(true);
    expect(asked).toEqual([
      'leases_to_finish 2025-01-31 2025-03-02  0',
      'leases_to_finish 2025-01-31 2025-12-31  0',
      'leases_to_finish 2025-01-31 2025-12-31  0',
      'guarantee_to_expire 2025-01-31 2025-03-02  0',
      'guarantee_to_expire 2025-02-01 2025-03-03  0',
    ]);
    expect(opened).toHaveLength(3);

    // A range changed by the user counts as narrowed, and starting again then reports no further
    // first row, so the count of opened leases stays at 3.
    rows.onDateRangeChanged({ end: '2025-12-31' });
    rows.start(true);
    expect([rows.isNarrowed(), opened.length]).toEqual([true, 3]);
  });

  it('stay with their list and range if another list fails', () => {
    rows.onSmartListSelected('leases_to_finish');
    rows.onDateRangeChanged({ end: '2025-12-31' });
    // From here on the requests fail, while the list and range chosen above have already been
    // answered.
    fails = true;
    for (const ask of [
      () => rows.onSearch({ search_text: 'Ana' }),
      () => rows.onDateRangeChanged({ end: '2026-12-31' }),
    ]) {
      // The state is checked after each failure on its own, so neither the failed search nor the
      // failed range may leave a trace for the next round.
      ask();
      expect([rows.selectedSmartList(), rows.range()?.end, rows.search()]).toEqual([
        'leases_to_finish',
        '2025-12-31',
        undefined,
      ]);
    }
    // The single row and the 900 still belong to the last answered question, and each failure adds
    // one notice.
    expect([rows.list.rows().length, rows.totals()?.value_total, told]).toEqual([
      1,
      900,
      ['leases_contracts_get_error', 'leases_contracts_get_error'],
    ]);
  });

  it('show the usual list under its own name, and forget the stored one only for a search', () => {
    rows.onSmartListSelected('guarantee_late');
    // A blank text does not count as a search, so the stored 'guarantee_late' survives it. Showing
    // the usual list does not overwrite the stored choice either.
    rows.onSearch({ search_text: ' ' });
    rows.showUsual();
    expect([rows.selectedSmartList(), readChoice(leaseSmartFilter)]).toEqual([
      'actives_except_vacation_rental',
      'guarantee_late',
    ]);
    rows.onSearch({ search_text: 'Ana' });
    // The next page repeats the search together with the cursor, so more rows of the same search
    // follow.
    rows.list.more();
    expect([asked.at(-1), readChoice(leaseSmartFilter)]).toEqual(['{"search_text":"Ana"} c 1', undefined]);
  });
});

// Punctuation makes no difference: the examples with 11 digits go to the CPF and those with 14 to
// the CNPJ. The last two rows pass through unsplit. A search_type that is left out also matches,
// because toEqual ignores undefined properties.
it.each([
  ['tenants.cpf_cnpj', '529.982.247-25', 'tenants.cpf'],
  ['tenants.cpf_cnpj', '52998224725', 'tenants.cpf'],
  ['tenants.cpf_cnpj', '11.222.333/0001-81', 'tenants.cnpj'],
  ['tenants.cpf_cnpj', '11222333000181', 'tenants.cnpj'],
  ['owners.cpf_cnpj', '52998224725', 'owners.cpf_cnpj'],
  [null, 'Ana', undefined],
])('a search in %s for %s goes to %s', (field, text, type) => {
  expect(toLeaseSearch({ field, text })).toEqual({ search_text: text, search_type: type });
});

// The percentage wins over the first rent's: 10 percent of 2,000 is 200, while 100 percent of the
// first rent alone gives 2,000. Own properties show 0 despite their percentage, and an empty fee
// gives null, which is kept apart from 0.
it.each<[Partial<ManagementFee>, number | null]>([
  [{ percent: 10, first_rent_percent: 100 }, 200],
  [{ first_rent_percent: 100 }, 2000],
  [{ management_type: 'own_properties', percent: 10 }, 0],
  [{}, null],
])('a fee of %o on 2,000 shows as %s', (fee, shown) => {
  expect(leaseManagementValue(fillLease({ value: 2000, management_fee: fee as ManagementFee }))).toBe(shown);
});
