/*
 * Checks the rules of the contract form from the first entry to the save: which days the next
 * invoice covers, when it is due, what it costs, and what is sent or still owed. Contracts are
 * built by replaying small edits through `edit`, so a result depends on the order of the edits as
 * well as on the final fields. Most expectations are compact strings or numbers made from the
 * returned contract, and longer runs come from feeding `afterNextInvoice` its own result. The
 * later cases go through a real `ContractDraft` with a fixed day, because it remembers the steps
 * and the opened contract that ending, restoring and merging depend on.
 */
import { TestBed } from '@angular/core/testing';
import { Dates } from '#core/dates/dates.service';
import { addDays, type Day } from '#core/dates/day';
import { sumMoney, toCents } from '#core/money/money';
import type { Clash } from '#core/utils/merged-lines';
import { type Contract, fillContract } from '../contract';
import { editContractItem, newContractItem } from '../inputs/item-rules';
import {
  afterNextInvoice,
  beginsInTerm,
  lastBilledDay,
  nextInvoiceValue,
  periodValue,
  singleDays,
} from '../next-invoice';
import { ContractDraft } from './contract-draft.service';
import { billedPart, edit, toCreate, toEdit } from './contract-edits';
import { invoiceFaults, termFaults } from './contract-faults';
import {
  billedPauses,
  chosenReference,
  declined,
  outdatesInvoice,
  type Reference,
  valueOfDays,
  withReference,
} from './invoice-dates';
import { asksAboutInvoice, editsBilledItem, endNotBilled, onTopOf, owedByEnding, toCreated, toSent } from './saving';

/**
 * The order counts: a later element sees what the earlier ones have derived, such as a moved start
 * or a recalculated price.
 */
type Edits = Partial<Contract>[];
/**
 * The day of the month matters too. New contracts in these tests take the 10th as their due day,
 * so a row without a `due_day` edit expects due dates on the 10th.
 */
const TODAY = '2025-05-10';

/** Applies edits one after the other, as a user makes them. */
const after = (start: Contract, edits: Edits, today = TODAY): Contract =>
  edits.reduce<Contract>((contract, changes) => edit(contract, changes, today, billedPart(start, contract)), start);
/**
 * The price of 900 makes a single day cost 30, which is how the expected values of partial months
 * below are reached. The price is applied before the other edits, so those recalculate a contract
 * that already has one.
 */
const monthly = (edits: Edits = [], today = TODAY): Contract =>
  after(toCreate('saas', today), [{ monthly_value: 900 }, ...edits], today);
/**
 * No edit sets the kind of contract; it comes from the first argument of `toCreate`. The rows that
 * need a price add it themselves.
 */
const sale = (edits: Edits = []): Contract => after(toCreate('estate_agent', TODAY), edits);
/**
 * The kind has to change before the price is set, because a change of kind resets duration and
 * prices. The result starts with 30 days at 50, which is 1500.
 */
const daily = (edits: Edits = []): Contract =>
  sale([{ contract_type: 'daily_signature' }, { daily_value: 50 }, ...edits]);
/** "start end due value", without the year 2025. */
const invoice = (contract: Contract): string =>
  [
    contract.next_invoice_start_at,
    contract.next_invoice_end_at,
    contract.next_invoice_due_date,
    toCents(contract.next_invoice_value),
  ]
    .join(' ')
    .replaceAll('2025-', '');

/**
 * Bills the days before the first due day in one invoice with the following month, instead of in
 * one of their own.
 */
const TOGETHER = { proportional_in_next_invoice: true };
const LAST_DAY = { due_day: 'last_day_of_the_month' };
/**
 * The test of a whole term recognises this mode by comparing with this very object, so a spread
 * copy would not be seen as early there.
 */
const EARLY = { billing_mode: 'early' } as const;
/**
 * Marks a contract that was already under way before it was entered, so its first invoice need not
 * begin at its start.
 */
const RUNS = { in_progress: true };
const MONTHLY = { contract_type: 'monthly_signature' } as const;

// Partial periods count calendar days at 900 / 30 = 30 each, both ends included: 10 to 19 May are
// 10 days, so 300. A period that runs from one due day to the next costs 900 whatever the length
// of the month. Days taken together with the next month are counted singly as well: 10 May to 19
// June are 41 days, so 1230 and not 300 + 900.
it.each<[string, Edits, string]>([
  ['a whole month from its own day', [], '05-10 06-09 06-10 900'],
  ['the days until a later due day', [{ due_day: '20' }], '05-10 05-19 05-20 300'],
  ["the days until next month's", [{ due_day: '5' }], '05-10 06-04 06-05 780'],
  ['the rest of the month', [{ due_day: '1' }], '05-10 05-31 06-01 660'],
  ["the days until the month's last", [LAST_DAY], '05-10 05-30 05-31 630'],
  ['a whole month from a last day', [{ start_at: '2025-06-30' }, LAST_DAY], '06-30 07-30 07-31 900'],
  ['those days with the next month', [{ due_day: '20' }, TOGETHER], '05-10 06-19 06-20 1230'],
  [
    'those days alone again',
    [{ due_day: '20' }, TOGETHER, { proportional_in_next_invoice: false }],
    '05-10 05-19 05-20 300',
  ],
  [
    'a whole month once the days agree again',
    [{ due_day: '20' }, TOGETHER, { due_day: '10' }],
    '05-10 06-09 06-10 900',
  ],
  ['nothing before a later start', [{ start_at: '2025-07-20' }], '07-20 08-09 08-10 630'],
  ['nothing before a start that the end has moved', [{ end_at: '2026-08-10' }], '08-10 09-09 09-10 900'],
  ['across the new year', [{ start_at: '2025-12-10' }], '12-10 2026-01-09 2026-01-10 900'],
  [
    'until the next due day where one has passed',
    [{ start_at: '2025-05-01' }, { due_day: '5' }],
    '05-01 06-04 06-05 1050',
  ],
  ['one month for one price where its due day has passed', [{ start_at: '2025-04-10' }], '04-10 05-09 06-10 900'],
  ['what is not due yet where it is running', [{ start_at: '2023-02-03' }, RUNS], '05-10 06-09 06-10 900'],
  ['also days before today', [{ start_at: '2023-02-03' }, RUNS, { due_day: '5' }], '05-05 06-04 06-05 900'],
  ["also this month's due day", [{ start_at: '2023-02-03' }, RUNS, { due_day: '20' }], '04-20 05-19 05-20 900'],
  [
    'a partial month that has begun lately',
    [{ start_at: '2025-05-05' }, RUNS, { due_day: '20' }],
    '05-05 05-19 05-20 450',
  ],
  ['a whole month ahead', [{ due_day: '20' }, EARLY], '05-20 06-19 05-20 900'],
  ['ahead, also if it is due today', [EARLY], '05-10 06-09 05-10 900'],
  ['ahead, also if it is entered late', [{ start_at: '2025-05-08' }, { due_day: '8' }, EARLY], '05-08 06-07 05-10 900'],
  [
    'ahead, also if it is entered long after its first due day',
    [{ start_at: '2025-03-05' }, { due_day: '15' }, EARLY],
    '03-15 04-14 05-10 900',
  ],
  [
    'ahead what is not due yet where it is running',
    [{ start_at: '2025-05-08' }, { due_day: '8' }, EARLY, RUNS],
    '06-08 07-07 06-08 900',
  ],
  ['ahead from a 31st', [{ start_at: '2025-05-31' }, { due_day: '30' }, EARLY], '05-31 06-29 05-31 900'],
  [
    'ahead from 31 January',
    [{ start_at: '2026-01-31' }, { due_day: '30' }, EARLY],
    '2026-01-31 2026-03-01 2026-01-31 900',
  ],
  ['ahead, never before its start', [{ start_at: '2025-07-20' }, EARLY], '08-10 09-09 08-10 900'],
  ['afterwards again', [EARLY, { billing_mode: 'normal' }], '05-10 06-09 06-10 900'],
  ['as before while a day is half typed', [{ start_at: '' }, { due_day: '10' }], '05-10 06-09 06-10 900'],
])("a monthly contract's first invoice bills %s", (_, edits, expected) =>
  expect(invoice(monthly(edits))).toBe(expected),
);

// A new sale divides 600 by 12 installments, so 50. A due day that February lacks runs over into
// March: 30 February 2026 becomes 2 March. The end of a daily contract is its start plus its
// duration, so 5 days from 10 May show 15 May as the end but cost 5 × 50 = 250.
it.each<[string, Contract, string]>([
  ['a sale, a month on', sale([{ value: 600 }, { due_day: '20' }]), '05-10 06-09 06-20 50'],
  [
    'a later sale',
    sale([{ value: 600 }, { start_at: '2026-01-15' }, { due_day: '30' }]),
    '2026-01-15 2026-02-14 2026-03-02 50',
  ],
  [
    'a sale on the 31st, a whole month on',
    sale([{ value: 600 }, { start_at: '2026-01-31' }, { due_day: '30' }]),
    '2026-01-31 2026-03-02 2026-03-03 50',
  ],
  ['a running sale, this month', sale([{ value: 600 }, { due_day: '30' }, RUNS]), '05-10 06-09 05-30 50'],
  ['a sale on the last day', sale([{ value: 600 }, LAST_DAY]), '05-10 06-09 06-30 50'],
  ['a sale on the last day, ahead', sale([{ value: 600 }, LAST_DAY, EARLY]), '05-10 06-09 05-31 50'],
  ['all days at once', daily(), '05-10 06-09 06-10 1500'],
  ['fewer days', daily([{ duration: 5 }, { due_day: '20' }]), '05-10 05-15 05-20 250'],
  ['days paid ahead', daily([{ start_at: '2025-07-20' }, EARLY]), '07-20 08-19 07-10 1500'],
])('the first invoice of %s', (_, contract, expected) => expect(invoice(contract)).toBe(expected));

// Month ends and short months are where a day could be billed twice or left out, so the starts lie
// on or near them and are crossed with due days that some months lack.
it.each(['1', '10', '28', '30', 'last_day_of_the_month'])(
  'bills every day once, twelve times a year and for the price of the term, with due day %s',
  (due_day) => {
    // In the two modes other than early, the invoices of a term have to add up to its price, even
    // where the first and the last are partial.
    for (const mode of [{}, EARLY, RUNS])
      for (const start_at of ['2025-05-31', '2025-12-15', '2026-01-30', '2026-02-01']) {
        // The start also serves as today, so the contract is entered on its first day and no
        // period has been missed. The term is made to end so that `beginsInTerm` has a last period
        // to find.
        const first = monthly([{ start_at }, { due_day }, mode, { indeterminate: false }], start_at);
        const states = [first];
        // Fourteen states are one possibly partial first period and thirteen steps, enough to
        // compare two periods that lie twelve steps apart.
        while (states.length < 14) states.push(afterNextInvoice(states.at(-1)!));
        const starts = states.map((state) => state.next_invoice_start_at!);
        // The day after one period's end must be the next one's start, which rules out both gaps
        // and overlaps.
        expect(states.slice(0, -1).map((state) => addDays(state.next_invoice_end_at!, 1))).toEqual(starts.slice(1));
        // The comparison begins with the second period because the first may be partial. Twelve
        // steps later the start must be the same day of the next year; the pattern replaces the
        // leading digits, which are the year.
        expect(starts[13]).toBe(starts[1]!.replace(/^\d+/, (year) => String(+year + 1)));
        // A set drops duplicates, so a size of 14 means that no two invoices share a due date.
        expect(new Set(states.map((state) => state.next_invoice_due_date)).size).toBe(14);
        // If the term is paid in advance, no invoice bills the days before its first due date.
        if (mode !== EARLY)
          expect(sumMoney(states.filter(beginsInTerm).map((state) => toCents(periodValue(state))))).toBe(10_800);
      }
  },
);

/**
 * A stored contract with invoices, whose open period from 20 May to 19 June matches its due day.
 * Its start on the 3rd differs from that day, so a period recalculated from the start would show
 * up in the results.
 */
const billed = fillContract({
  db_id: '7',
  contract_type: 'monthly_signature',
  has_invoice: true,
  start_at: '2024-03-03',
  due_day: '20',
  monthly_value: 900,
  value: 10_800,
  next_invoice_start_at: '2025-05-20',
  next_invoice_end_at: '2025-06-19',
  next_invoice_due_date: '2025-06-20',
  next_invoice_generate_in: '2025-06-10',
});

// Once there are invoices, the period stands and an edit changes just the price or the due date.
// An end within the period cuts the value, with the last day included: 20 May to 10 June are 22
// days, so 660, while the printed period still runs to 19 June. With an end on 5 June it is 17
// days, so 510.
it.each<[string, Edits, string]>([
  ['another price', [{ monthly_value: 1000 }], '05-20 06-19 06-20 1000'],
  ['another term', [{ start_at: '2024-04-07' }, { duration: 24 }], '05-20 06-19 06-20 900'],
  ['an end within it', [{ indeterminate: false }, { end_at: '2025-06-10' }], '05-20 06-19 06-20 660'],
  ['an end on its last day', [{ indeterminate: false }, { end_at: '2025-06-19' }], '05-20 06-19 06-20 900'],
  ['an end with which a month begins', [{ indeterminate: false }, { end_at: '2025-06-20' }], '05-20 06-19 06-20 900'],
  [
    'an end on the new due day',
    [{ due_day: '5' }, { indeterminate: false }, { end_at: '2025-06-05' }],
    '05-20 06-19 06-05 510',
  ],
  ['another due day', [{ due_day: '5' }], '05-20 06-19 06-05 900'],
  [
    'the 30th as due day, from a 31st',
    [{ ...withReference(['2025-05-31', '2025-06-29', '2025-06-30']), ...LAST_DAY }, { due_day: '30' }],
    '05-31 06-29 06-30 900',
  ],
  ['billing ahead', [EARLY], '05-20 06-19 05-20 900'],
  ['a due day that has passed', [EARLY, { due_day: '5' }], '05-20 06-19 06-05 900'],
])('a contract with invoices keeps its period through %s', (_, edits, expected) =>
  expect(invoice(after(billed, edits))).toBe(expected),
);

// The stored period starts on a 31st and is due that same day. Changing to the 30th must not skip
// or repeat a month, and the invoices must stay whole months of 900.
it('is due in every month after its due day has changed from the last day to the 30th', () => {
  // `withReference` takes a start, an end and a due date, in that order, as do the chosen
  // references further down.
  const period = withReference(['2025-05-31', '2025-06-29', '2025-05-31']);
  const states = [after({ ...billed, ...EARLY, ...LAST_DAY, ...period }, [{ due_day: '30' }])];
  while (states.length < 5) states.push(afterNextInvoice(states.at(-1)!));
  expect(states.map((state) => [state.next_invoice_due_date, periodValue(state)])).toEqual(
    ['05', '06', '07', '08', '09'].map((month) => [`2025-${month}-30`, 900]),
  );
});

/**
 * It began in February 2023, yet its first period here runs from 10 May to 9 June 2025, as the
 * earlier ones count as billed.
 */
const running = monthly([{ start_at: '2023-02-10' }, RUNS]);

// Choosing dates by hand can change the due day as well, which is taken from the chosen due date;
// 30 June, the last of its month, gives the last day and not the 30th. Where a new contract's due
// date alone moves to 15 June, the period is stretched to the day before: 10 May to 14 June are 36
// days, so 1080. A running contract keeps its period in that case and costs 900 still. A quarter
// costs 3 × 900 = 2700.
it.each<[string, Contract, Reference, string, string]>([
  [
    'a later end',
    monthly([{ due_day: '20' }]),
    ['2025-05-10', '2025-05-24', '2025-05-20'],
    '05-10 05-24 05-20 450',
    '20',
  ],
  ['a due date alone', monthly(), ['2025-05-10', '2025-06-09', '2025-06-15'], '05-10 06-14 06-15 1080', '15'],
  [
    "the start's own day",
    monthly([{ due_day: '20' }]),
    ['2025-05-10', '2025-05-19', '2025-06-10'],
    '05-10 06-09 06-10 900',
    '10',
  ],
  ['a later month, ahead', monthly([EARLY]), [TODAY, '2025-06-09', '2025-06-10'], '05-10 06-09 06-10 900', '10'],
  ['a quarter ahead', monthly([EARLY]), ['2025-06-10', '2025-09-09', '2025-06-10'], '06-10 09-09 06-10 2700', '10'],
  ['days ahead', monthly([EARLY]), ['2025-06-10', '2025-06-30', '2025-06-10'], '06-10 06-30 06-10 630', '10'],
  [
    'a later month of a running contract',
    running,
    ['2025-06-10', '2025-07-09', '2025-07-10'],
    '06-10 07-09 07-10 900',
    '10',
  ],
  ['a later due date alone', running, ['2025-05-10', '2025-06-09', '2025-08-15'], '05-10 06-09 08-15 900', '15'],
  [
    'the same for a part of a month',
    monthly([{ start_at: '2025-05-05' }, RUNS, { due_day: '20' }]),
    ['2025-05-05', '2025-05-19', '2025-06-20'],
    '05-05 05-19 06-20 450',
    '20',
  ],
  [
    'the month before again',
    after(running, [withReference(['2025-06-10', '2025-07-09', '2025-07-10'])]),
    ['2025-05-10', '2025-06-09', '2025-06-10'],
    '05-10 06-09 06-10 900',
    '10',
  ],
  [
    'another due day of a running contract',
    running,
    ['2025-05-10', '2025-06-09', '2025-06-20'],
    '05-10 06-09 06-20 900',
    '20',
  ],
  [
    "a month's last day",
    billed,
    ['2025-05-20', '2025-06-19', '2025-06-30'],
    '05-20 06-19 06-30 900',
    'last_day_of_the_month',
  ],
])('takes %s as it was chosen', (_, contract, chosen, expected, dueDay) => {
  // The unrelated edit behind the choice is there on purpose: `edit` recalculates the invoice, and
  // the chosen dates must survive that.
  const edited = after(contract, [chosenReference(contract, chosen), { description: 'Portaria' }]);
  expect([invoice(edited), edited.due_day]).toEqual([expected, dueDay]);
});

// The chosen period from 10 June stays through three separate changes. A new due day moves just
// the due date, a new price just the value, and billing ahead brings the due date to the period's
// start.
it("keeps a running contract's later month when the user goes back and changes its terms", () => {
  const later = after(running, [chosenReference(running, ['2025-06-10', '2025-07-09', '2025-07-10'])]);
  expect([{ due_day: '5' }, { monthly_value: 800 }, EARLY].map((change) => invoice(after(later, [change])))).toEqual([
    '06-10 07-09 07-05 900',
    '06-10 07-09 07-10 800',
    '06-10 07-09 06-10 900',
  ]);
});

/** The values of the contract's invoices, in order. */
function bills(contract: Contract, count: number): number[] {
  const values: number[] = [];
  // The state moves on after its value has been taken, so the first entry belongs to the contract
  // as passed in.
  for (let state = contract; values.length < count; state = afterNextInvoice(state))
    values.push(toCents(state.next_invoice_value && periodValue(state)));
  // A `next_invoice_value` of zero is kept as zero by the `&&`; otherwise the value of the period
  // decides.
  return values;
}

/**
 * With the 10th as due day this start leaves a partial period: 25 July to 9 August are 16 days.
 */
const LATE_JULY = { start_at: '2025-07-25' };

// 16 days cost 480. Joined with the next month it is 25 July to 9 September, 47 days, so 1410. The
// three days before the 28th cost 90, and 10 to 31 May are 22 days, so 660.
it.each<[string, Edits, Reference | undefined, number]>([
  ['16 days', [LATE_JULY], undefined, 480],
  ['16 days and a month', [LATE_JULY, TOGETHER], undefined, 1410],
  ['the days until a later due day', [LATE_JULY, { due_day: '28' }], undefined, 90],
  ['the days of a running contract', [{ start_at: '2025-05-05' }, { due_day: '20' }, RUNS], undefined, 450],
  ['a quarter in advance', [LATE_JULY, EARLY], ['2025-08-10', '2025-11-09', '2025-08-10'], 2700],
  ['days in advance', [EARLY], ['2025-05-10', '2025-05-31', '2025-05-10'], 660],
  ['a whole month', [], undefined, 900],
])('bills %s first, also if the last month has an invoice already', (_, edits, chosen, value) => {
  const terms = monthly(edits);
  const contract = chosen ? after(terms, [chosenReference(terms, chosen)]) : terms;
  // The user can have an invoice made for the end of the term before the first one. Having an
  // invoice and standing at installment 2 must therefore not be taken as a sign that the first
  // period is over.
  const anticipated = { ...contract, has_invoice: true, current_installment: 2 };
  expect([contract, anticipated].map((one) => toCents(periodValue(one)))).toEqual([value, value]);
});

// The term runs from 10 May to 10 August and costs 3 × 900 = 2700. After 300, 900 and 900 there
// are 600 left for the last part.
it('bills no day behind the term, and a whole month where its end has moved on', () => {
  const fixed = monthly([{ due_day: '20' }, { duration: 3 }, { indeterminate: false }]);
  expect(bills(fixed, 4)).toEqual([300, 900, 900, 600]);
  // With one month as duration the term ends on 10 June, so taking the first days together with
  // the next month gives the one whole month and not 41 days.
  expect(bills(after(fixed, [{ duration: 1 }, TOGETHER]), 1)).toEqual([900]);
  let last = fixed;
  for (let i = 0; i < 3; i++) last = afterNextInvoice(last);
  // 20 July to 9 August are 21 calendar days but count as 20, since 10 days were billed at the
  // start and both parts together make one month of 30. Counting 21 would bill 30 more than the
  // price of the term.
  expect([last.next_invoice_start_at, lastBilledDay(last), singleDays(last)]).toEqual(['2025-07-20', '2025-08-09', 20]);
  // A longer term turns the shortened last part back into a whole month, which shows that the cut
  // is worked out from the current end and not stored in the period.
  expect(invoice(after({ ...last, db_id: '7' }, [{ duration: 12 }]))).toBe('07-20 08-19 08-20 900');
});

// The chosen first part is shorter than a month, just a whole number of days over one, or reaches
// into a third month. The invoices that follow have to make up the difference, so that the sum
// remains 12 × 900.
it.each(['2025-06-30', '2025-07-31', '2025-09-04'])(
  'bills the price of the term if its first part ends on %s',
  (end) => {
    const fixed = monthly([{ start_at: '2025-06-05' }, { due_day: '5' }, EARLY, { indeterminate: false }]);
    const chosen = after(fixed, [chosenReference(fixed, ['2025-06-05', end, '2025-06-05'])]);
    const values: number[] = [];
    // The loop stops at the first period that begins behind the term, so the number of invoices is
    // left open; it depends on how the first part was chosen.
    for (let state = chosen; beginsInTerm(state); state = afterNextInvoice(state)) values.push(periodValue(state));
    expect(sumMoney(values)).toBe(10_800);
  },
);

// In 2026, 29 February runs over to 1 March, the start itself, so no day is left over. 30 February
// becomes 2 March, which leaves 1 March as a part of its own for 900 / 30 = 30, and the sum is
// 5400 + 30.
it.each([
  ['2025-09-01', '30', 5400],
  ['2026-03-01', '29', 5400],
  // The first day is billed alone, until "30 February".
  ['2026-03-01', '30', 5430],
])('bills the months of a term from %s if February lacks its due day %s', (start_at, due_day, price) => {
  const fixed = monthly([{ start_at }, { duration: 6 }, { indeterminate: false }, { due_day }]);
  const values: number[] = [];
  for (let state = fixed; beginsInTerm(state); state = afterNextInvoice(state)) values.push(periodValue(state));
  expect(sumMoney(values)).toBe(price);
});

// 1000 in three parts cannot be even to the cent. The sums after each installment, rounded, are
// 333.33, 666.67 and 1000, so the second one carries the extra cent.
it('bills a sale to the cent, also where its price changes on the way', () => {
  const third = after(sale(), [{ value: 1000 }, { duration: 3 }]);
  expect(bills(third, 3)).toEqual([333.33, 333.34, 333.33]);
  // An identifier makes it a stored contract, so the later change of price has to respect what has
  // been billed.
  let state: Contract = { ...after(sale(), [{ value: 1000 }]), db_id: '7' };
  const first = bills(state, 4);
  for (let i = 0; i < 4; i++) state = afterNextInvoice(state);
  // Four installments are billed at the old price. Out of 11 there are 7 left, and these have to
  // take up the rest of 1100, including what rounding left over from the first four.
  expect(sumMoney([...first, ...bills(after(state, [{ value: 1100 }, { duration: 11 }]), 7)])).toBe(1100);
});

// The installment goes back to 1 when the contract is no longer running or is no longer a sale,
// since both make the typed number meaningless. Other edits keep it.
it('forgets a current installment that no longer shows', () => {
  const running = sale([{ in_progress: true }, { current_installment: 5 }]);
  const installments = [
    { in_progress: false },
    { contract_type: 'monthly_signature' as const },
    { description: 'x' },
  ].map((change) => after(running, [change]).current_installment);
  expect(installments).toEqual([1, 1, 5]);
});

// Installments that were due until today are counted as billed. From 15 July 2023 the first was
// due on 15 August 2023 and the 21st on 15 April 2025, so the 22nd is next. With due day 30 and a
// start on 30 December, February's falls on 2 March; four were due, so the fifth is next. A typed
// number is not recalculated by a later change of the due day.
it.each<[string, Edits, number]>([
  ['the one after those due until today', [{ start_at: '2023-07-15' }, RUNS, { due_day: '15' }], 22],
  ['the same whatever the order of the fields', [RUNS, { due_day: '15' }, { start_at: '2023-07-15' }], 22],
  ['a due day that February lacks', [RUNS, { due_day: '30' }, { start_at: '2024-12-30' }], 5],
  ['the first if none was due', [{ start_at: '2025-05-01' }, RUNS], 1],
  [
    'the one that the user has typed',
    [{ start_at: '2023-07-15' }, RUNS, { current_installment: 9 }, { due_day: '15' }],
    9,
  ],
])('a running sale goes on with %s', (_, edits, installment) =>
  expect(sale(edits).current_installment).toBe(installment),
);

/**
 * Standing at installment 4 means that three of 50 are billed, which is 150 of the 600.
 */
const sold = fillContract({ ...billed, contract_type: 'sale', value: 600, monthly_value: 50, current_installment: 4 });
const home = { db_id: '3', sale_value: 600 };

// The month is taken from the period, 20 May to 19 June, and not from the stored due date in July:
// June where the end decides, May where the start does.
it.each<[string, Edits, Day]>([
  ['ends', [LAST_DAY], '2025-06-30'],
  ['begins if it is paid ahead', [EARLY, LAST_DAY], '2025-05-31'],
])('a sale is due on the last day of the month in which its period %s', (_, edits, due) =>
  expect(after({ ...sold, next_invoice_due_date: '2025-07-05' }, edits).next_invoice_due_date).toBe(due),
);

// A sale holds its total and derives the price, the other kinds hold the price. Billed
// installments are fixed: with 150 billed, a cut to 6 leaves 450 for three, so 150 for one, and a
// new price of 100 gives 150 + 9 × 100 = 1050. Going on at installment 7 counts six old ones of
// 50, so 300 + 6 × 100 = 900. Days are limited to 1000. The intermediate durations of 0 and 1 must
// leave no trace in the result.
it.each<[string, Contract, [duration: number, price: number, total: number]]>([
  ['a sale keeps its total', sale([{ property: home }, { duration: 0 }, { duration: 6 }]), [6, 100, 600]],
  ['a month keeps its price', monthly([{ duration: 0 }, { duration: 6 }]), [6, 900, 5400]],
  ['a total gives the price', monthly([{ value: 1000 }]), [12, 1000 / 12, 1000]],
  ['a day keeps its price', daily([{ duration: 1500 }]), [1000, 50, 50_000]],
  [
    'a typed price outlasts the owners',
    sale([{ property: home }, { value: 480 }, { property: { ...home } }]),
    [12, 40, 480],
  ],
  ['billed installments stand', after(sold, [{ duration: 1 }, { duration: 6 }]), [6, 150, 600]],
  ['and count towards the total', after(sold, [{ monthly_value: 100 }]), [12, 100, 1050]],
  [
    'also behind one that was taken back',
    after({ ...sold, current_installment: 1, installments_billed: 3 }, [{ value: 1050 }]),
    [12, 100, 1050],
  ],
  [
    'those that were paid elsewhere too',
    after(sold, [{ current_installment: 7 }, { monthly_value: 100 }]),
    [12, 100, 900],
  ],
  ['another kind begins anew', monthly([{ contract_type: 'daily_signature' }]), [30, 0, 0]],
])('%s', (_, { duration, monthly_value, daily_value, value }, expected) =>
  expect([duration, monthly_value || daily_value, value]).toEqual(expected),
);

// Without invoices a new end moves the start, not the duration: an end on 10 August 2026 with 12
// months gives a start one year earlier. A month from 31 January runs over February's end to 3
// March. The date of the last readjustment follows the start.
it.each<[Edits, string, string]>([
  [[{ start_at: '2026-01-31' }, { duration: 1 }], '2026-01-31', '2026-03-03'],
  [[{ end_at: '' }, { end_at: '2026-08-10' }], '2025-08-10', '2026-08-10'],
  [[{ contract_type: 'daily_signature' }, { end_at: '2025-07-30' }], '2025-06-30', '2025-07-30'],
  [[{ contract_type: 'sale' }, { duration: 40 }], TODAY, '2028-09-10'],
])('keeps the duration between start and end: %j', (edits, start, end) =>
  expect(monthly(edits)).toMatchObject({ start_at: start, end_at: end, last_annual_readjustment_at: start }),
);

// An invoice due on 10 June is made ten days before, on 31 May. For 13 May that would be 3 May, so
// today takes its place. The second value tells whether the user is asked about an invoice to be
// made at once; an ended contract has today as its day but is not asked about.
it.each<[string, Contract, string, boolean]>([
  ['ten days before', monthly(), '2025-05-31', false],
  ['today at the earliest', monthly([{ due_day: '13' }]), TODAY, true],
  ['at once where it is paid ahead', monthly([EARLY]), TODAY, true],
  [
    'as the server has it',
    after({ ...billed, next_invoice_generate_in: '2025-06-15' }, [{ value: 1 }]),
    '2025-06-15',
    false,
  ],
  ['never for what has ended', monthly([EARLY, { status: 'ended' }]), TODAY, false],
  [
    'at once a single month that is paid ahead and was entered late',
    monthly([{ start_at: '2025-04-12', duration: 1, indeterminate: false, due_day: '12' }, EARLY]),
    TODAY,
    true,
  ],
])('generates %s', (_, contract, day, asks) =>
  expect([contract.next_invoice_generate_in, asksAboutInvoice(contract, TODAY)]).toEqual([day, asks]),
);

// Declining normally keeps the period and moves the due date to the next month, unless it already
// lies there. A running contract's period counts as billed elsewhere instead, so both the period
// and the due date move on by a month.
it.each<[string, Contract, Day, string]>([
  ['waits for the next one', monthly([{ due_day: '20' }]), TODAY, '05-10 05-19 06-20'],
  [
    'waits where it is due next month anyway',
    monthly([{ due_day: '1' }], '2025-05-29'),
    '2025-05-29',
    '05-29 05-31 06-01',
  ],
  ['waits for its usual day if it was to be paid ahead', monthly([EARLY]), TODAY, '05-10 06-09 06-10'],
  [
    'waits for that day too if it was entered late',
    monthly([{ start_at: '2025-05-08' }, { due_day: '8' }, EARLY]),
    TODAY,
    '05-08 06-07 06-08',
  ],
  ['was billed elsewhere', monthly([RUNS, { due_day: '15' }]), TODAY, '05-15 06-14 06-15'],
])('an invoice that the user declines %s', (_, contract, today, expected) =>
  expect(invoice({ ...contract, ...declined(contract, today), next_invoice_value: 0 })).toBe(`${expected} 0`),
);

// A declined installment of a running sale is treated as billed, so the counter, the due date and
// the repeat count of recurring items must move together. If one stayed behind, the next invoice
// would repeat it.
it('goes on with the next installment of a sale if the user declines one that was billed elsewhere', () => {
  const tax = { ...newContractItem(TODAY), recurrent: true, repeat_index: 3, repeat_total: 10 };
  const running = sale([{ value: 600 }, RUNS, { current_installment: 5, items: [tax] }, { due_day: '15' }]);
  expect(declined(running, TODAY)).toMatchObject({
    ...{ current_installment: 6, next_invoice_due_date: '2025-06-15', items: [{ repeat_index: 4 }] },
  });
});

// The second edit changes the kind after something else was entered, so the flag has to follow the
// current kind and not the one at the start.
it.each<[string, Edits, boolean]>([
  ['runs on if it becomes monthly, whatever was entered first', [{ description: 'Portaria' }, MONTHLY], true],
  ['ends if it is a sale', [{ description: 'Casa' }], false],
])('a new contract %s', (_, edits, indeterminate) =>
  expect(toSent(sale(edits), TODAY).indeterminate).toBe(indeterminate),
);

// The server does not know an item that was added and removed before the first save, so it is
// dropped. A stored contract has to pass the removal on.
it('sends the removed items of a stored contract alone', () => {
  const items = [{ ...newContractItem(TODAY), action: 'DELETE' as const }];
  expect([monthly([{ items }]), { ...billed, items }].map((one) => toSent(one, TODAY).items.length)).toEqual([0, 1]);
});

it('leaves out the charges that neither the agency nor the user has set, and an empty list of items', () => {
  // The second argument lists the user's changes, and a charge that occurs there is sent.
  const sent = toCreated(monthly(), [{ fine_percent_late_payment: 1 }]);
  expect('fine_percent_late_payment' in sent).toBe(true);
  // The test looks for the key itself, since a key with an undefined value would still count as
  // present.
  for (const name of ['interest_percent_late_payment', 'next_invoice_generate_days_before', 'items'])
    expect(name in sent).toBe(false);
});

// Opening repairs gaps in what was stored: a missing initial value is taken from the total, an end
// equal to the start is replaced by start plus duration, and the other spelling of the last day is
// brought to the one used in the form.
it('opens a stored contract with an initial value and an end', () => {
  const opened = toEdit({ ...billed, in_progress: true, end_at: billed.start_at, due_day: 'last_day_of_month' }, TODAY);
  expect(opened).toMatchObject({ initial_value: 10_800, end_at: '2025-03-03', next_invoice_value: 900, ...LAST_DAY });
  // The due day now says the last of the month, but the stored due date stays. Opening a contract
  // must not move an invoice that nobody has touched.
  expect(opened.next_invoice_due_date).toBe('2025-06-20');
});

it.each<[string, Partial<Contract>, string?]>([
  ['nothing', {}],
  ['a blank description', { description: ' ' }, 'contract_description_error'],
  [
    'a readjustment in 1999',
    { last_annual_readjustment_at: '1999-12-31' },
    'last_annual_reajustment_must_be_greater_than',
  ],
  ['installment 13 of 12', { current_installment: 13 }, 'invalid_current_installment'],
  ['a property of nobody', { contract_type: 'sale', property: { owners: [] } }, 'missing_property_owner'],
  ['no initial value', { in_progress: true }, 'initial_value_higher_zero'],
  ['a due date in the past', { next_invoice_due_date: '2025-05-09' }, 'invoice_form_due_date_greater'],
  ['nothing in that of an ended contract', { next_invoice_due_date: '2025-05-09', status: 'ended' }],
  ['a nameless item', { items: [newContractItem(TODAY)] }, 'missing_item_description'],
  [
    'an item that repeats nobody knows how often',
    { items: [editContractItem({ ...newContractItem(TODAY), description: 'Uniformes' }, { recurrent: true })] },
    'item_repeat_total_higher_zero',
  ],
])('finds %s', (_, changes, message) => {
  // The added description and contact make the base contract free of faults, so the message found
  // comes from the changes, which are spread last to override it.
  const contract = { ...billed, description: 'Portaria', contacts: [{}] as Contract['contacts'], ...changes };
  // Faults of the terms come before those of the invoice, and just the first is compared.
  expect([...termFaults(contract), ...invoiceFaults(contract, TODAY)][0]?.message).toBe(message);
});

// All 12 installments are billed, so no invoice could carry a difference in price, whether the
// total or the installment is typed. A duration of 13 leaves one that can.
it('accepts another price of a sale only while installments are left to bill it', () => {
  const stored = fillContract({ ...sold, installments_billed: 12, property: { owners: [{}] } as Contract['property'] });
  const found = (changes: Partial<Contract>): string[] =>
    termFaults({ ...after(stored, [changes]), contacts: [{}] as Contract['contacts'] }, stored).map(
      (one) => one.message,
    );
  expect(found({ value: 650 })).toEqual(['contract_all_billed']);
  expect(found({ monthly_value: 60 })).toEqual(['contract_all_billed']);
  expect(found({ duration: 13, value: 650 })).toEqual([]);
});

// The name turns an amount into a deduction: 100 becomes -100, and 30 typed later becomes -30.
// Once an item is a bonus, neither a new name nor switching off the condition on the due date
// makes it positive again.
it.each<[string, Partial<Contract['items'][number]>[], object]>([
  ['marks a changed amount', [{ value: 120 }], { value: 120, action: 'PUT' }],
  ['makes a bonus of it', [{ description: 'Bonificação' }], { value: -100, until_due_date: false }],
  ['and of every amount typed after', [{ description: 'Bonificação' }, { value: 30 }], { value: -30 }],
  [
    'keeps a bonus for punctuality under another name',
    [{ description: 'Bonificação até o vencimento' }, { description: 'Em dia' }, { value: 30 }],
    { value: -30, until_due_date: true },
  ],
  ['never makes a charge of it again', [{ until_due_date: true }, { until_due_date: false }], { value: -100 }],
])('an edit of an item %s', (_, edits, expected) => {
  // Taking out the `action` makes the item look like one that came from the server unchanged, so
  // the `PUT` expected below must come from the edit.
  const { action: _new, ...stored } = { ...newContractItem(TODAY), description: 'Uniformes', value: 100 };
  expect(edits.reduce<Contract['items'][number]>(editContractItem, stored)).toMatchObject(expected);
});

// The user's steps are repeated on the colleague's version, so derived values use the corrected
// price: 24 months give 24 × 1000 = 24,000. Where both have changed the price, the user's 1100
// wins.
it.each<[string, edits: Edits, expected: unknown[]]>([
  ['nothing', [], ['Limpeza', 1000, 12_000, '10', 'money']],
  ['the description', [{ description: 'Jardim' }], ['Jardim', 1000, 12_000, '10', 'money']],
  ['the due day', [{ due_day: '20' }], ['Limpeza', 1000, 12_000, '20', 'money']],
  ['the duration', [{ duration: 24 }], ['Limpeza', 1000, 24_000, '10', 'money']],
  ['the same price', [{ monthly_value: 1100 }], ['Limpeza', 1100, 13_200, '10', 'money']],
])('keeps the price that a colleague has corrected when the user changes %s', (_, edits, expected) => {
  const opened = toEdit(monthly([{ description: 'Limpeza' }]), TODAY);
  // This is the version saved meanwhile. The receipt method was not touched by the user, so it
  // should come through in each row.
  const now = after(opened, [{ monthly_value: 1000 }, { receipt_method: 'money' }]);
  const merged = onTopOf(now, after(opened, edits), opened, { steps: edits, today: TODAY });
  const { description, monthly_value, value, due_day, receipt_method } = merged;
  expect([description, monthly_value, value, due_day, receipt_method]).toEqual(expected);
});

// A merge has to tell fields the user has edited from fields that are merely out of date in the
// opened copy, such as the payer and the repeat count.
it('keeps the payer and the count of items that have changed meanwhile', () => {
  const [ana, bia] = ['1', '2'].map((db_id) => ({ db_id, payer: db_id === '1' }) as Contract['contacts'][number]);
  const uniforms = {
    ...newContractItem(TODAY),
    db_id: '5',
    description: 'Uniformes',
    recurrent: true,
    repeat_total: 3,
  };
  const opened: Contract = { ...billed, contacts: [ana!, bia!], items: [{ ...uniforms, action: undefined! }] };
  // Meanwhile an invoice was made, which moved the repeat count on to 2, and the other contact
  // became the payer. The contacts also come in another order, so they have to be matched by
  // identifier and not by position.
  const now: Contract = {
    ...afterNextInvoice(opened),
    contacts: [
      { ...bia!, payer: true },
      { ...ana!, payer: false },
    ],
  };
  // The list of clashes is handed to the merge and read again afterwards; an empty one shows that
  // none was reported.
  const merge = (change: Partial<Contract>, clashes: Clash[] = []): [string[], (number | undefined)[], Clash[]] => {
    const { contacts, items } = onTopOf(
      now,
      { ...opened, ...change },
      opened,
      { steps: [change], today: TODAY },
      clashes,
    );
    const payers = contacts.filter(({ payer }) => payer).map(({ db_id }) => db_id);
    return [payers, items.map((item) => item.repeat_index), clashes];
  };
  // Editing the price of an item copies its old repeat count along. The merge must still give 2,
  // or an installment that has been billed would be billed again.
  const dearer = editContractItem(opened.items[0]!, { value: 50 });
  expect([merge({ description: 'Jardim' }), merge({ items: [dearer] })]).toEqual([
    [['2'], [2], []],
    [['2'], [2], []],
  ]);
  const third = { ...ana!, db_id: '3' };
  // The new contact is copied from the former payer and so is marked as payer. That is the user's
  // own choice, so it replaces the one saved meanwhile and leaves a single payer.
  expect(merge({ contacts: [{ ...ana!, payer: false }, bia!, third] })[0]).toEqual(['3']);
  const usedUp = { ...now, items: [] };
  const edits = [{}, { items: [dearer] }].map((change) => ({ ...opened, ...change }));
  // The item has been used up by billing. That matters only where the user has edited it, not
  // where the opened copy still happens to contain it.
  expect(edits.map((edited) => editsBilledItem(usedUp, edited, opened))).toEqual([false, true]);
});

// Paused days count up to yesterday. On 25 April they run on from the stored period into the one
// that began on the 20th and form one stretch of 24 days, so 720. On 25 May the rest of the stored
// period and the days since 20 May stay apart, with the month between them left out. A pause from
// the period's first day to its last gives nothing.
it('names the paused days that are billed', () => {
  const paused = { ...billed, next_invoice_start_at: '2025-03-20', next_invoice_end_at: '2025-04-19' };
  const pauses = (since: Day, today: Day): unknown => billedPauses(paused, since, today);
  expect(pauses('2025-04-01', '2025-04-25')).toEqual([['2025-04-01', '2025-04-24']]);
  expect(valueOfDays(paused, ['2025-04-01', '2025-04-24'])).toBe(720);
  expect([pauses('2025-04-01', '2025-05-25'), pauses('2025-03-20', '2025-04-20'), pauses('', '2025-05-25')]).toEqual([
    [
      ['2025-04-01', '2025-04-19'],
      ['2025-05-20', '2025-05-24'],
    ],
    [],
    [],
  ]);
});

/**
 * Four days from 10 May, so 13 May is the last one, although the stored end shows the 14th.
 */
const dailyBilled = fillContract({ ...daily([{ duration: 4 }]), db_id: '7', has_invoice: true });

// A daily contract is billed in one invoice, so a change of days or price makes that invoice
// wrong. So does ending before the last day, but not ending on it.
it.each<[string, Edits, boolean, today?: Day]>([
  ['gets more days', [{ duration: 6 }], true],
  ['gets another price', [{ daily_value: 60 }], true],
  ['stops before its last day', [{ status: 'ended' }], true],
  ['ends on its last day', [{ status: 'ended' }], false, '2025-05-13'],
  ['only changes its text', [{ description: 'Jardim' }], false],
])('knows whether the invoice of a daily contract is wrong if it %s', (_, edits, expected, today = TODAY) =>
  expect(outdatesInvoice(after(dailyBilled, edits), dailyBilled, today)).toBe(expected),
);

// With invoices the start is fixed, so a new end changes the duration. From 3 March 2024, 3 June
// 2025 is exactly 15 months; an end on 10 June has begun another one and counts as 16.
it.each<[string, Contract, Edits, [Day, number]]>([
  ['monthly contract', billed, [{ end_at: '2025-06-10' }], ['2024-03-03', 16]],
  ['monthly contract on its day', billed, [{ end_at: '2025-06-03' }], ['2024-03-03', 15]],
  ['daily contract', dailyBilled, [{ end_at: '2025-05-15' }], [TODAY, 5]],
])('a %s that has invoices keeps its start when its end changes', (_, stored, edits, [start_at, duration]) =>
  expect(after(stored, edits)).toMatchObject({ start_at, duration, end_at: edits[0]!.end_at }),
);

function draftOf(contract: Contract, edits: Edits = [], today = TODAY): ContractDraft {
  // The module is reset first because some tests make several drafts, and a testing module cannot
  // be configured again once something has been injected. The stub fixes the day that the draft
  // takes as today.
  TestBed.resetTestingModule().configureTestingModule({
    providers: [ContractDraft, { provide: Dates, useValue: { today: () => today } }],
  });
  const draft = TestBed.inject(ContractDraft);
  draft.open(contract);
  // The changes go in one by one, since the draft treats a field differently depending on what was
  // entered before it.
  for (const changes of edits) draft.change(changes);
  return draft;
}

const ENDED = { status: 'ended' } as const;
const ACTIVE = { status: 'active' } as const;

it('ends a contract on the entered day, whether the day or the status comes first', () => {
  // The stored end has passed while the contract runs on. Ending it without a new day must
  // therefore bill until today, not until that old end.
  const stored: Contract = { ...billed, indeterminate: true, end_at: '2025-03-03' };
  const end = { end_at: '2025-05-22' };
  const owed = [[ENDED], [end, ENDED], [ENDED, end]].map((edits) =>
    owedByEnding(draftOf(stored, edits, '2025-05-30').contract(), stored, '2025-05-30'),
  );
  // Eleven days until today, or the three days from 20 to 22 May.
  expect(owed).toEqual([330, 90, 90]);
});

/** 600.00 a month since 2 May, not billed yet. */
const BEGUN: Contract = {
  ...monthly([{ start_at: '2025-05-02' }, { due_day: '2' }, { monthly_value: 600 }]),
  ...{ db_id: '8', code: '8' },
};
/** 1,200.00 a month, billed to 9 June. */
const AHEAD: Contract = {
  ...billed,
  ...{ start_at: '2024-03-10', end_at: '2025-03-10', due_day: '10', monthly_value: 1200, value: 14_400 },
  ...{ next_invoice_start_at: '2025-06-10', next_invoice_end_at: '2025-07-09', next_invoice_due_date: '2025-07-10' },
  next_invoice_generate_in: '2025-06-30',
};
/**
 * The same contract with a fixed term: 24 × 1200 = 28,800.
 */
const TWO_YEARS = { ...AHEAD, indeterminate: false, duration: 24, end_at: '2026-03-10', value: 28_800 };
/**
 * The stored due date is 30 May, where a new sale of 10 May with this due day would get 30 June.
 * Typing the old due day again must bring back the stored date.
 */
const SOLD_MONTHLY: Contract = {
  ...sale([{ value: 600 }, { due_day: '30' }]),
  ...{ db_id: '9', code: '9', has_invoice: true, next_invoice_due_date: '2025-05-30' },
};
const NO_END = { end_at: '' };

// Fields pass through unfinished values while they are typed, and each of these could leave
// something behind in derived fields. At 1200 a month a day costs 40, so 21 days in June are 840;
// 16 months from 10 March 2024 end on 10 July, which is one whole period of 1200. Rows that return
// to a stored value owe nothing.
it.each<[string, Contract, typed: Edits, owed: number]>([
  // 20 days from 2 to 21 May
  [
    'the end of a new contract',
    BEGUN,
    [ENDED, NO_END, { end_at: '2025-06-21' }, NO_END, { end_at: '2025-05-21' }],
    400,
  ],
  // 21 days from 10 to 30 June
  ['an end to come', AHEAD, [ENDED, NO_END, { end_at: '2026-06-30' }, NO_END, { end_at: '2025-06-30' }], 840],
  ['an end to come before the status', AHEAD, [{ end_at: '2025-07-30' }, { end_at: '2025-06-30' }, ENDED], 840],
  ['a duration', AHEAD, [ENDED, { duration: 0 }, { duration: 1 }, { duration: 16 }], 1200],
  [
    'a corrected start',
    TWO_YEARS,
    [{ start_at: '' }, { start_at: '2025-03-12' }, { start_at: '2024-03-12' }, ENDED],
    0,
  ],
  ['the old end after a corrected start', TWO_YEARS, [{ start_at: '2024-03-12' }, { end_at: '2026-03-10' }, ENDED], 0],
  ['the old end', AHEAD, [ENDED, { end_at: '2025-06-30' }, ACTIVE, NO_END, { end_at: '2025-03-10' }], 0],
  ['the old due day of a sale', SOLD_MONTHLY, [{ due_day: '10' }, { due_day: '30' }], 0],
  [
    'the old price',
    { ...AHEAD, former_price: { value: 1000, until: '2025-07-10' } },
    [1, 12, 1200].map((monthly_value) => ({ monthly_value })),
    0,
  ],
  ['the old type', AHEAD, [{ contract_type: 'daily_signature' }, MONTHLY], 0],
])('sends %s as if nothing else had been typed before', (_, stored, typed, owed) => {
  // A change drops out if one later change has all of its fields. From status, no end, 21 June, no
  // end and 21 May, the status and 21 May remain, still in their order.
  const isLast = (changes: Partial<Contract>, i: number): boolean =>
    !typed.slice(i + 1).some((later) => Object.keys(changes).every((field) => field in later));
  const last = typed.filter(isLast);
  const [contract, atOnce] = [typed, last].map((edits) => draftOf(stored, edits).contract());
  // Comparing the whole of what is sent also catches traces in fields that the row does not
  // mention.
  expect(toSent(contract!, TODAY)).toEqual(toSent(atOnce!, TODAY));
  expect(owedByEnding(contract!, stored, TODAY)).toBe(owed);
});

const IN_MARCH = '2026-03-10';
/**
 * The contract was ended earlier, so a later edit of its end is judged differently from the save
 * that ends it.
 */
const STOPPED = { ...TWO_YEARS, ...ENDED, inactive_since: TODAY };
const DAYS: Contract = { ...daily(), db_id: '7' };

// A date is expected where the contract stops before an end until which days remain unbilled;
// nothing is expected where none are left. With an end on 10 March, 9 March is the last day that
// counts. On 6 November one day of the six months is left, and it is expected to add nothing to
// the price. Sales, new contracts and those that run on are left out.
it.each<[string, Contract, Edits, Day | undefined, today?: Day]>([
  ['ends before its stored end', TWO_YEARS, [ENDED], IN_MARCH],
  ['ends before all its days are billed', DAYS, [ENDED], '2025-06-09'],
  ['is over and gets another end', STOPPED, [{ end_at: '2025-06-30' }], '2025-06-30'],
  ['is over and only gets another text', STOPPED, [{ description: 'Jardim' }], undefined],
  ['is over and becomes active', STOPPED, [{ end_at: '2025-06-30' }, ACTIVE], undefined],
  ['ends with a new end, until which it is billed', TWO_YEARS, [{ end_at: '2025-06-30' }, ENDED], undefined],
  ['has all days billed', { ...TWO_YEARS, duration: 15, end_at: '2025-06-10' }, [ENDED], undefined],
  ['ends on its last day', TWO_YEARS, [ENDED], undefined, '2026-03-09'],
  [
    'ends while the days left cost nothing',
    { ...TWO_YEARS, start_at: '2025-05-08', duration: 6, end_at: '2025-11-08' },
    [ENDED],
    undefined,
    '2025-11-06',
  ],
  ['has a past end', TWO_YEARS, [ENDED], undefined, '2026-03-11'],
  ['has no end', AHEAD, [{ end_at: '2026-03-10' }, ENDED], undefined],
  ['runs on after its end', { ...TWO_YEARS, indeterminate: true }, [ENDED], undefined],
  ['is a sale', SOLD_MONTHLY, [ENDED], undefined],
  ['is new', { ...TWO_YEARS, db_id: null }, [ENDED], undefined],
])('knows whether an end to come is not billed if a contract %s', (_, stored, edits, end, today = TODAY) =>
  expect(endNotBilled(draftOf(stored, edits, today).contract(), stored, today)).toBe(end),
);

// The merge repeats the draft's steps on the corrected contract, so the amount uses the new price:
// 1500 / 30 = 50 a day, times 21 days from 10 to 30 June.
it('ends a contract on the entered day also with the price that a colleague has corrected', () => {
  const draft = draftOf(AHEAD, [ENDED, { end_at: '2025-06-30' }]);
  const now = after(AHEAD, [{ monthly_value: 1500 }]);
  const merged = onTopOf(now, draft.contract(), AHEAD, { steps: draft.steps(), today: TODAY });
  expect(owedByEnding(merged, now, TODAY)).toBe(1050);
});

// An end entered while the contract is ended gives it a fixed term, which stays if it becomes
// active again with that end. Going back to the stored end undoes this, and an end typed before
// the status does not have that effect. A term that the user has fixed explicitly stays fixed
// throughout.
it.each<[string, Edits, boolean]>([
  ['is ended with another end', [ENDED, { end_at: '2025-06-30' }], false],
  ['is active again, but keeps that end', [ENDED, { end_at: '2025-06-30' }, ACTIVE], false],
  ['has its old end again', [ENDED, { end_at: '2025-06-30' }, ACTIVE, { end_at: '2025-03-10' }], true],
  ['had another end before', [{ end_at: '2025-06-30' }, ENDED, { description: 'Jardim' }, ACTIVE], true],
  ['was to end anyway', [{ indeterminate: false }, ENDED, { end_at: '2025-06-30' }, { end_at: '2025-03-10' }], false],
])('knows whether a contract runs on that %s', (_, edits, indeterminate) => {
  const contract = draftOf(AHEAD, edits).contract();
  // The value is calculated afresh from the resulting contract, so a stored value left over from a
  // former end would differ.
  expect(contract).toMatchObject({ indeterminate, next_invoice_value: nextInvoiceValue(contract) });
});

// A due date that passed during the pause is not the user's doing, so becoming active again must
// not block the save. The same kind of date is refused as soon as it is typed.
it('refuses a past due date after a pause only if the user has chosen it', () => {
  const draft = draftOf({
    ...billed,
    status: 'suspended',
    inactive_since: '2025-03-01',
    next_invoice_due_date: '2025-04-20',
  });
  // A function rather than a value, so that the faults are read again after each change.
  const faults = (): string[] => draft.invoiceFaults().map(({ message }) => message);
  draft.change({ status: 'active' });
  expect(faults()).toEqual([]);
  draft.change({ next_invoice_due_date: '2025-05-09' });
  expect(faults()).toEqual(['invoice_form_due_date_greater']);
});

/**
 * Installment 5 was stored here, while the new sale below gets its number from the calculation:
 * 22, counted from July 2023.
 */
const STORED = { ...sale([{ start_at: '2023-07-15' }, RUNS, { current_installment: 5 }]), db_id: '7' };
const NEW = sale([{ start_at: '2023-07-15' }, RUNS, { due_day: '15' }]);
/**
 * Switches off and on again, which first resets the installment to 1 and then has to bring the
 * former number back.
 */
const toggle = (draft: ContractDraft): void => [false, true].forEach((on) => draft.changeInProgress(on));

// Emptying the number arrives as 0 and means "the default again": the stored 5 for a stored sale,
// the calculated 22 for a new one, not the 8 typed before. Changing the kind in between drops the
// stored number, so switching back on gives 1.
it.each<[string, Contract, (draft: ContractDraft) => void, number]>([
  ['5 if the number is emptied', STORED, (draft) => draft.changeInstallment(0), 5],
  ['5 if another number was typed before', STORED, (draft) => [8, 0].forEach((n) => draft.changeInstallment(n)), 5],
  ['the proposed one if that is emptied', NEW, (draft) => [8, 0].forEach((n) => draft.changeInstallment(n)), 22],
  ['1 if it begins here', STORED, (draft) => draft.changeInProgress(false), 1],
  ['5 if it was running after all', STORED, toggle, 5],
  ['the proposed one if it was running after all', NEW, toggle, 22],
  [
    '1 of another contract',
    STORED,
    (draft) => {
      draft.changeInProgress(false);
      draft.change(MONTHLY);
      draft.change({ contract_type: 'sale' });
      draft.changeInProgress(true);
    },
    1,
  ],
])('a running sale bills installment %s', (_, contract, act, installment) => {
  const draft = draftOf(contract);
  act(draft);
  expect(draft.contract().current_installment).toBe(installment);
});

// From 10 to 19 May are 10 days, so 300. A contract that was not stored yet or had already ended
// owes nothing through this save.
it('asks for what is owed only if the save ends a stored contract', () => {
  const stored: Contract = { ...monthly(), db_id: '1' };
  const befores: Contract[] = [stored, { ...stored, db_id: null }, { ...stored, status: 'ended' }];
  const ended: Contract = { ...stored, status: 'ended' };
  expect(befores.map((before) => owedByEnding(ended, before, '2025-05-19'))).toEqual([300, 0, 0]);
});

// Half of 1000.05 is 500.025, which has no exact cents. With 500.03 for one half, the last must be
// 500.02; rounding both up would exceed the total. The amount shown has to match the one that is
// billed.
it('shows what is owed of a sale to the cent, as the last installment bills it', () => {
  const half = {
    ...sale([{ duration: 2 }, { value: 1000.05 }]),
    db_id: '1',
    has_invoice: true,
    current_installment: 2,
  };
  expect([owedByEnding({ ...half, status: 'ended' }, half, TODAY), periodValue(half)]).toEqual([500.02, 500.02]);
});
