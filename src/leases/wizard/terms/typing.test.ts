/*
 * Checks that the way to a value leaves no trace: typing through intermediate values must send the
 * same as typing the final ones at once. openForm sets up the real draft, terms and ending
 * services with a fake server and a dialog that agrees to everything. send plays the steps of a
 * string such as "start 13, end 20" on that form, completes the first step, waits until the terms
 * have settled and returns only what differs from the opened lease. The services share one draft,
 * so each step acts on what the earlier ones left.
 */
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { NEVER, of } from 'rxjs';
import { addDays } from '#core/dates/day';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { shareOut } from '#core/money/money';
import { fillLease, type Lease, type VacationRentalInstallment } from '../../lease';
import type { LeaseStatus } from '../../lease-enums';
import { LeaseService } from '../../lease.service';
import { LeaseDraft } from '../lease-draft.service';
import { changesIn, toSent } from '../saving';
import { LeaseEnding } from './lease-ending.service';
import { LeaseTerms } from './lease-terms.service';
import { LeaseValueControlsComponent } from './lease-value-controls.component';

/**
 * Due after the faked today. The invoice_id decides whether the form may freely change the amount.
 */
const part = (value: number, invoice_id: string | null): VacationRentalInstallment => ({
  ...{ value, due_date: '2027-01-05', description: 'Sinal', invoice_id },
});
/** Seven nights in January, at 400.00. */
const stay = (from: string, until: string, ...installments: VacationRentalInstallment[]): Lease =>
  fillLease({
    ...{ db_id: '1', status: 'active', lease_type: 'vacation_rental', duration_type: 'day', duration: 7 },
    ...{ start_at: `${from}T14:00:00.000Z`, end_at: `${until}T12:00:00.000Z`, value: 2800, daily_value: 400 },
    has_invoice: installments.some((one) => one.invoice_id),
    vacation_rental_receipt_option: { method: 'installments', installments },
  });
const billed = stay('2027-01-10', '2027-01-17', part(2800, '9'));
/**
 * The keys name the cases in the table below, and `satisfies` keeps them as literal types, so a
 * misspelled name doesn't compile.
 */
const leases = {
  billed,
  'half billed': stay('2027-01-10', '2027-01-17', part(1400, '8'), part(1400, null)),
  // Amounts that users type may differ from the total by cents.
  'billed in thirds': stay('2027-01-10', '2027-01-17', part(933.3, '7'), part(933.3, '8'), part(933.3, '9')),
  open: stay('2027-01-10', '2027-01-17', part(2800, null)),
  running: stay('2026-12-28', '2027-01-04', part(2800, '9')),
  canceled: { ...billed, status: 'canceled' },
  'no stay': fillLease({ db_id: '1', status: 'active', start_at: '2026-01-01', end_at: '2028-06-30', value: 3100 }),
  // The user has typed the day of the last readjustment.
  new: fillLease({ start_at: '2027-01-10', end_at: '2029-07-09', last_annual_readjustment_at: '2027-01-12' }),
} satisfies Record<string, Lease>;

function openForm(lease: Lease) {
  // Answers at once, with simple arithmetic in place of the server's rules. Only the methods
  // listed here exist, so a test that reaches another one fails.
  const server: Partial<LeaseService> = {
    calculateEndDate: (from, duration) => of({ end_at: addDays(from, duration) }),
    calculateStartAt: (duration, until) => of({ start_at: addDays(until, -duration) }),
    // Returns unbilled parts only. Billed ones in a result therefore come from the lease that was
    // opened.
    calculateVacationRentalInstallments: (_, method, value, count = 1) =>
      of({ method, installments: shareOut(value, Array<number>(count).fill(1)).map((one) => part(one, null)) }),
    // Gives no answer, so no proportional amount can change the termination during a test.
    calculateProportionalDaysTermination: () => NEVER,
  };
  // The reset gives every form its own services. It is needed because one test opens two forms,
  // and the second must not see the first one's draft or remembered prices.
  TestBed.resetTestingModule().configureTestingModule({
    providers: [
      ...[LeaseDraft, LeaseEnding, LeaseTerms, provideTranslateService()],
      { provide: LeaseService, useValue: server },
      // Moves the end of a stay to now.
      { provide: Dialogs, useValue: { confirm: () => Promise.resolve(true) } },
    ],
  });
  const [draft, terms] = [TestBed.inject(LeaseDraft), TestBed.inject(LeaseTerms)];
  // Built without a template, as only its handling of a typed total is needed. The injection
  // context lets its inject() calls find the same draft.
  const values = TestBed.runInInjectionContext(() => new LeaseValueControlsComponent());
  // The draft must hold the lease before the terms start.
  draft.open(lease);
  terms.start();
  return {
    draft,
    terms,
    type: {
      // A step without a day clears the field, as a user does before typing another date.
      start: (day: string) => terms.setStart(day ? `2027-01-${day}` : null),
      end: (day: string) => terms.setEnd(day ? `2027-01-${day}` : null),
      time: (time: string) => terms.setTime('start_at', time),
      // An empty count becomes 0, since Number('') is 0.
      nights: (count: string) => terms.setDuration(Number(count)),
      // The brackets get past the access check of TypeScript, as the method isn't public.
      total: (value: string) => values['setValue'](Number(value)),
      due: (day: string) => {
        const { installments } = draft.lease().vacation_rental_receipt_option;
        // Changes the last installment only, and needs a lease that has at least one.
        terms.setInstallments(installments.with(-1, { ...installments.at(-1)!, due_date: `2027-01-${day}` }));
      },
      status: (status: string) => TestBed.inject(LeaseEnding).setStatus(status as LeaseStatus),
      leaves: (day: string) =>
        draft.change(({ termination }) => ({ termination: { ...termination, move_out_date: `2027-01-${day}` } })),
    },
  };
}

/** Types values such as "start 13, end 20", and returns what the form sends. */
async function send(lease: Lease, typed: string) {
  const { draft, terms, type } = openForm(lease);
  for (const step of typed.split(', ')) {
    // The first word picks the function in `type`, and a step of one word gets an empty value.
    const [field, value = ''] = step.split(' ') as [keyof typeof type, string?];
    // Some steps answer later, such as a status change that asks the user first. The next step
    // must find their result.
    await type[field](value);
    // Runs pending effects after each step. Without it the signals would jump to the last value,
    // and the intermediate ones would go untested.
    TestBed.tick();
  }
  draft.completeFirstStep();
  // Answers that are still on their way must reach the draft before it is compared.
  await terms.settled();
  return changesIn(toSent(draft.lease(), lease), lease);
}

// Only Date is faked, so promises and timers still run. On this day the 'running' stay has begun
// and the January stays lie ahead.
beforeEach(() => vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-12-30T15:00:00Z') }));
afterEach(() => void vi.useRealTimers());

// In the first case, start 13 leaves 4 nights, or 1600, for a moment, which is less than the 2800
// already billed. End 20 makes 7 nights again, so the result must be one part of 2800, not 1600 +
// 1200. Likewise, typing 3200 passes through 3, 32 and 320 and must still end as 2800 + 400. Dates
// that leave no night, such as end 07, don't spoil the price that a later date gives.
it.each<[keyof typeof leases, typed: string, atOnce: string, installments: string]>([
  ['billed', 'start 13, end 20', 'start 13, end 20', '2800'],
  ['billed', 'total 2, total 28, total 280, total 2800', 'total 2800', '2800'],
  ['billed', 'total 3, total 32, total 320, total 3200', 'total 3200', '2800 + 400'],
  ['billed', 'total 3200, due 15, total 3, total 3400', 'total 3400, due 15', '2800 + 600'],
  ['half billed', 'total 2, total 20, total 2000', 'total 2000', '1400 + 600'],
  ['half billed', 'due 20, total 1, total 3000', 'total 3000, due 20', '1400 + 1600'],
  ['billed in thirds', 'total 2, total 2800', 'total 2800', '933.3 + 933.3 + 933.3'],
  ['billed', 'start 17, start 13', 'start 13', '1600'],
  ['billed', 'start 20, time 16:00, start, start 13', 'time 16:00, start 13', '1600'],
  ['billed', 'start 13, start 20', 'start 20', '2800'],
  ['billed', 'nights 1, nights, nights 10', 'nights 10', '2800 + 1200'],
  ['open', 'end 07, end 20', 'end 20', '4000'],
  ['open', 'end 12, end 07', 'end 07', '2800'],
  ['billed', 'end 20, status canceled, status active', 'end 20', '2800 + 1200'],
  ['billed', 'status canceled, leaves 05, end 20, status active', 'end 20', '2800 + 1200'],
  ['billed', 'end 20, status canceled, total 3000, status active', 'end 20, total 3000', '2800 + 200'],
  ['running', 'end 08, status canceled, status ended', 'end 08, status ended', '2800 + 1600'],
  ['running', 'end 08, status ended, status active', 'end 08', '2800 + 1600'],
  ['canceled', 'status active, end 20, status canceled', 'end 20', '2800'],
  ['no stay', 'status canceled, leaves 05, status active', 'status active', ''],
  ['new', 'end 07, end 20', 'end 20', ''],
])('%s: sends for "%s" the same as for "%s"', async (name, typed, atOnce, installments) => {
  const lease = leases[name];
  const sent = await send(lease, typed);
  // What is sent holds changes only, so installments that didn't change are taken from the lease
  // itself.
  const parts = { ...lease, ...sent }.vacation_rental_receipt_option.installments;
  expect(parts.map(({ value }) => value).join(' + ')).toBe(installments);
  // Compares everything that is sent, so a leftover in any field fails the test, not just a wrong
  // amount.
  expect(sent).toEqual(await send(lease, atOnce));
});
