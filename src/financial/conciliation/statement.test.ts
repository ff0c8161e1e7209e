/*
 * Tests the statement month, its links and the balance rules together, with the real services on
 * top of a fake ConciliationService. `open` builds the fake from a `Server` description, shows a
 * month and lets fake time pass; a test then acts through `links` or `month`, calls `pass` again
 * and compares the rows, the recorded saves or the notices. The variables below are shared, and
 * `open` fills them anew, so it must run before a test uses them.
 */
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { map, mergeMap, type Observable, of, tap, throwError, timer } from 'rxjs';
import { NoticeService } from '#core/notices/notice.service';
import { CurrentUserService } from '#core/user/current-user.service';
import type { ConciliationQuery, ConciliationTransaction, ConciliationTransactionItem } from '../conciliation';
import { ConciliationService } from '../conciliation.service';
import { fillFinancialAccount } from '../financial-account';
import { FinancialRights } from '../financial-rights.service';
import { BankFetch } from './bank-fetch.service';
import { StatementLinks } from './statement-links.service';
import { StatementMonth } from './statement-month.service';
import { agree, leftBy } from './statement-rules';

const DAY = '2026-03-03';
/**
 * The defaults make an open line whose description allows automatic linking, so a test states only
 * what differs.
 */
const line = (id: string, value: number, more: Partial<ConciliationTransaction> = {}): ConciliationTransaction => ({
  id,
  value,
  paid_at: DAY,
  description: 'PIX',
  status: '',
  transactions: [],
  last_item: false,
  automatically_reconciled: false,
  ...more,
});
const item = (transaction_id: string, value: number): ConciliationTransactionItem => ({
  transaction_id,
  value,
  description: '',
  due_date: DAY,
  contact_name: '',
});

interface Server {
  pages: ConciliationTransaction[][];
  book?: ConciliationTransactionItem[];
  refuses?: boolean;
  /** The links that a colleague has made meanwhile, which the server keeps. */
  overtaken?: ConciliationTransaction[];
  /** How many replies say that the server is still reading from the bank. */
  waits?: number;
}

let month: StatementMonth;
let bankFetch: BankFetch;
/** The transactions of each saved line. */
let saves: string[];
let links: StatementLinks;
let asked: number;

/**
 * Alternates effects and timers in steps of 10 ms, because a reply changes signals whose effects
 * start the next request. The default 300 ms leaves room for several 10 ms replies and the 150 ms
 * debounce of the balances.
 */
async function pass(milliseconds = 300): Promise<void> {
  for (let passed = 0; passed < milliseconds; passed += 10) {
    TestBed.tick();
    await vi.advanceTimersByTimeAsync(10);
  }
}

/** The server returns linked transactions as candidates too, as it does while a save is running. */
async function open(
  { pages, book = [], refuses, overtaken, waits = 0 }: Server,
  mayWrite = true,
  time?: number,
): Promise<void> {
  [asked, saves] = [0, []];
  const service = {
    // Reads `pages` at the time of the call, so a save can change what a reload returns. The
    // February balance is there to be ignored by the calculation for March.
    getConciliations: (_: string, { page }: ConciliationQuery): Observable<unknown> =>
      of({
        items: pages[page! - 1],
        next_page: page! < pages.length ? page! + 1 : null,
        conciliations: [
          { conciliation_paid_at: '2026-02-27', conciliation_balance: 1 },
          { conciliation_paid_at: DAY, conciliation_balance: 500 },
        ],
        financial_values: [],
        getting_more_transactions: waits-- > 0,
      }),
    getConciliationMatch: (_: string, value: number) => (
      asked++,
      timer(10).pipe(map(() => book.filter((one) => one.value === value)))
    ),
    // Records the save before refusing it, so `saves` holds attempts and not only successes. An
    // overtaken save succeeds but asks for a reload, which then finds the colleague's lines.
    updateConciliationTransaction: (_: string, { transactions }: ConciliationTransaction) =>
      timer(10).pipe(
        tap(() => saves.push(transactions.map((one) => one.transaction_id).join())),
        mergeMap(() => (refuses ? throwError(() => false) : of({ refresh_key: '2', reload: !!overtaken }))),
        tap(() => overtaken && (pages = [overtaken])),
      ),
  };
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      StatementMonth,
      StatementLinks,
      { provide: ConciliationService, useValue: service },
      { provide: CurrentUserService, useValue: { authUser: { uid: 'ana' } } },
      { provide: FinancialRights, useValue: { mayWrite: () => mayWrite } },
    ],
  });
  bankFetch = TestBed.inject(BankFetch);
  [month, links] = [TestBed.inject(StatementMonth), TestBed.inject(StatementLinks)];
  month.shown.set({ account: fillFinancialAccount({ db_id: '1' }), month: DAY });
  await pass(time);
}

const linked = (): string[] =>
  month.lines.rows().map(({ transactions }) => transactions.map((one) => one.transaction_id).join());

beforeEach(() => void vi.useFakeTimers());
// The flag for reading from the bank is kept in localStorage and would otherwise reach the next
// test.
afterEach(() => {
  vi.useRealTimers();
  localStorage.clear();
});

// Descriptions must match exactly, so 'Estorno ' with a space at the end is not held back. All
// candidates get the line's value, 10, since the fake filters by value.
it.each<[string, Partial<ConciliationTransaction>, number, string]>([
  ['one candidate', {}, 1, 't0'],
  ['two candidates', {}, 2, ''],
  ['a reversal', { description: 'Estorno' }, 1, ''],
  ['other words', { description: 'Estorno ' }, 1, 't0'],
  ['a line that was linked before', { automatically_reconciled: true }, 1, ''],
  ['a deleted line', { status: 'deleted' }, 1, ''],
])('links by itself, or not: %s', async (_, more, count, expected) => {
  await open({ pages: [[line('a', 10, more)]], book: Array.from({ length: count }, (_, i) => item(`t${i}`, 10)) });
  expect(linked()).toEqual([expected]);
});

it('links no lines for users with read-only access', async () => {
  await open({ pages: [[line('a', 10)]], book: [item('t', 10)] }, false);
  expect(linked()).toEqual(['']);
});

// Both lines share one match key. Once 'a' holds 't', the candidate is taken and 'b' gets an empty
// list. Unlinking frees 't', but 'a' counts as decided by then, so the automatic link goes to 'b'.
it('links a candidate to one of two equal lines, and to the other after the user has unlinked it', async () => {
  await open({ pages: [[line('a', 10), line('b', 10)]], book: [item('t', 10)] });
  expect(linked()).toEqual(['t', '']);
  expect(links.candidatesOf(month.lines.rows()[1]!)).toEqual([]);
  links.removeConciliation(month.lines.rows()[0]!);
  await pass();
  expect(linked()).toEqual(['', 't']);
});

it('undoes a refused link with a notice, and does not retry', async () => {
  await open({ pages: [[line('a', 10)]], book: [item('t', 10)], refuses: true });
  expect(linked()).toEqual(['']);
  expect(TestBed.inject(NoticeService).notices()).toMatchObject([{ text: 'conciliation_save_error' }]);
  // The second request comes from the failed save, which forgets the line's candidates. The line
  // stays unlinked because it is already decided.
  expect([asked, month.conciliationsTransactionUpdating]).toEqual([2, 0]);
});

it('saves each press on a line, one after the other', async () => {
  await open({ pages: [[line('a', 10, { description: 'Estorno' })]] });
  const [shown] = month.lines.rows();
  links.addConciliation(shown!, [item('t', 10)]);
  links.removeConciliation(month.lines.rows()[0]!);
  links.addConciliation(month.lines.rows()[0]!, [item('u', 10)]);
  expect(links.isSaving(shown!)).toBe(true);
  // `finish` must run beside `pass`: the saves wait for fake timers, so awaiting it alone would
  // never end.
  await Promise.all([links.finish(), pass()]);
  expect([saves, linked(), month.conciliationsTransactionUpdating]).toEqual([['t', '', 'u'], ['u'], 0]);
});

// Amounts out are negative. In the first row nothing is missing, and -640 + 588.4 = -51.6 has the
// line's sign, so 51.6 stays open. In the second, -702.1 + 640 = -62.1 is not booked. In the
// third, -588.4 + 640 = 51.6 has the opposite sign and is a mere difference.
it.each([
  ['a part payment', -588.4, [-640], [-588.4], { text: 'conciliation_rest_open', amount: 51.6 }],
  ["an invoice's bill that costs more", -702.1, [-640], [-640], { text: 'conciliation_not_booked', amount: 62.1 }],
  ['a payout that was lower', -588.4, [-640], [-640], { text: 'conciliation_difference', amount: 51.6 }],
  ['a bill that costs more', -702.1, [-640], [-702.1], undefined],
  ['several that add up', 100, [60, 40], [60, 40], undefined],
  ['an undone link', 100, [], [], undefined],
])('tells what is left by %s', (_, value, wanted, booked, expected) => {
  const items = (values: number[]): ConciliationTransactionItem[] => values.map((one, i) => item(String(i), one));
  expect(leftBy(line('a', value, { transactions: items(booked) }), items(wanted))).toEqual(expected);
});

// The line first links 'mine' by itself. The reload then brings 'theirs', and the comparison with
// the wanted links causes the notice.
it('tells the user when a colleague has linked the line first', async () => {
  const overtaken = [line('a', 10, { transactions: [item('theirs', 10)] })];
  await open({ pages: [[line('a', 10)]], book: [item('mine', 10)], overtaken });
  expect(linked()).toEqual(['theirs']);
  expect(TestBed.inject(NoticeService).notices()).toMatchObject([{ text: 'conciliation_changed_meanwhile' }]);
});

it('limits parallel requests for candidates', async () => {
  await open({ pages: [Array.from({ length: 30 }, (_, i) => line(String(i), i + 1))] }, true, 10);
  // One step of 10 ms allows two rounds of three requests at most: one at the start and one when
  // the first replies arrive.
  expect(asked).toBeLessThanOrEqual(6);
  await pass();
  expect(asked).toBe(30);
});

it("tells the bank's previous balance only when the first day has been read whole", async () => {
  await open({ pages: [[line('a', 100)], [line('b', -30, { status: 'deleted' })]] });
  expect(month.lastMonthConciliation()).toBeUndefined();
  month.lines.more();
  await pass();
  // The first day's balance less its lines, deleted ones included: 500 - 100 + 30 = 430.
  expect(month.lastMonthConciliation()).toBe(430);
});

it('shows no lines while the server reads from the bank, and tells other screens', async () => {
  await open({ pages: [[line('a', 10)]], waits: 1 });
  expect([linked(), localStorage.getItem('gettingMoreTransactions')]).toEqual([[], 'true']);
  await vi.advanceTimersByTimeAsync(5000);
  expect([linked(), localStorage.getItem('gettingMoreTransactions')]).toEqual([[''], 'false']);
});

it('goes on asking the bank after the statement was closed', async () => {
  await open({ pages: [[]], waits: 3 });
  // Clearing cancels the load while it polls, so the month's own flag ends and BankFetch
  // continues. Three replies say "still reading", and the fourth ends it.
  month.lines.clear();
  expect([month.gettingMoreTransactions(), bankFetch.running()]).toEqual([false, true]);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(bankFetch.running()).toBe(true);
  await vi.advanceTimersByTimeAsync(5000);
  expect(bankFetch.running()).toBe(false);
});

it.each([
  ['ends what a closed window was reading', false],
  ['goes on for a statement that was closed here', true],
])('%s, when the statement on screen is complete', async (_, goesOn) => {
  await open({ pages: [[]] });
  // Stands for a flag that was left set. A complete reply clears it, unless `goOn` has given
  // BankFetch a statement to follow.
  bankFetch.set(true);
  if (goesOn) bankFetch.goOn(() => of(true));
  month.reload();
  await pass();
  expect(bankFetch.running()).toBe(goesOn);
});

it.each([
  [1000.4, 1000.2, true],
  [1000.6, 1000.4, false],
  [-0.2, 0.2, true],
])('%d and %d agree: %s', (bank, book, expected) => {
  expect(agree(bank, book)).toBe(expected);
});
