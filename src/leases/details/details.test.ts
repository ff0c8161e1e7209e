/*
 * Checks the figures on the details page of a lease: the next invoice of a stay, the origin of the
 * rent, the rows of a guarantee and the progress of a checklist. The tables give only the fields
 * that matter to a case, and `fillLease` and `fillLeaseItem` complete the rest.
 */
import { describe, expect, it } from 'vitest';
import { progressPercentage } from '../inputs/cards/checklist';
import { fillLease, type Lease } from '../lease';
import { fillLeaseItem, type LeaseItem } from '../lease-item';
import { nextVacationInvoiceValue, prepareGuaranteeDetails, rentOrigin } from './lease-figures';

describe('the next invoice of a stay', () => {
  // A null `invoice_id` marks an installment that is still to be billed; any id marks it as
  // billed.
  const part = (value: number, invoice_id: string | null = null): Lease['termination']['installments'][number] => ({
    value,
    invoice_id,
    due_date: '2030-01-10',
    description: '',
  });
  const charge = { value: 200, repeat_total: 2 };
  const credit: Partial<LeaseItem> = { value: -90, repeat_total: 3, behavior: 'credit_tenant' };

  // An item is spread over its invoices: 1000 + 200 / 2 - 90 / 3 = 1070. A `repeat_total` of 0
  // counts the item whole, so 1000 + 50 = 1050. In "the rest of an item" the first invoice took
  // 33.33 of 100, and the last installment takes what is left: 500 + 66.67 = 566.67. Null means
  // that there is no next invoice, which differs from a value of 0.
  it.each<[string, ReturnType<typeof part>[], Partial<LeaseItem>[], number | null]>([
    ['items alone', [], [{ value: 300, repeat_total: 3 }], 100],
    ['a charge and a credit', [part(1000), part(500)], [charge, credit], 1070],
    ['a removed item', [part(1000)], [{ ...charge, action: 'DELETE' }], 1000],
    ['an item that names no number of invoices', [part(1000)], [{ value: 50, repeat_total: 0 }], 1050],
    ['the first one billed', [part(1000, '7'), part(500)], [], 500],
    ['an item that was on the first one', [part(1000, '7'), part(500)], [{ value: 80 }], 500],
    ['the rest of an item', [part(1000, '7'), part(500)], [{ value: 100, repeat_total: 3 }], 566.67],
    ['all billed', [part(1000, '7')], [charge], null],
    ['nothing to bill', [], [], null],
    ['canceled', [part(1000)], [], null],
    ['ended', [part(1000)], [], 1000],
  ])('%s', (status, installments, items, value) => {
    // The titles "canceled" and "ended" also serve as the status, so renaming those rows changes
    // what they test.
    const lease = fillLease({
      ...((status === 'canceled' || status === 'ended') && { status }),
      items: items.map((item) => fillLeaseItem(item)),
      vacation_rental_receipt_option: { method: 'installments', installments },
    });
    expect(nextVacationInvoiceValue(lease)).toBe(value);
  });
});

// `initial_value` counts only along with a readjustment date; alone, 1800 is passed over for the
// current 2200. A readjustment date without it moves the date but keeps the value. A former price
// gives its value and leaves the date at the start of the lease.
it.each<[Partial<Lease>, number, string]>([
  [{}, 2200, '2024-03-01'],
  [{ in_progress: true, initial_value: 1800, last_annual_readjustment_at: '2025-03-01' }, 1800, '2025-03-01'],
  [{ initial_value: 2000, last_annual_readjustment_at: '2025-03-01' }, 2000, '2025-03-01'],
  [{ initial_value: 1800 }, 2200, '2024-03-01'],
  [{ last_annual_readjustment_at: '2025-03-01' }, 2200, '2025-03-01'],
  [{ former_price: { value: 2000, until: '2025-03-01' } }, 2000, '2024-03-01'],
])('the rent of %o began at %d', (given, value, readjustedAt) => {
  expect(rentOrigin(fillLease({ value: 2200, start_at: '2024-03-01', ...given }))).toEqual({ value, readjustedAt });
});

it("shows a guarantee's figures in their order, without the partner's keys and its quote", () => {
  const rows = prepareGuaranteeDetails({
    surety_bond_number: '0746',
    id: 'q1',
    last_quote: { id: 'q1', payment_options: [] },
    recurrent_total: 12,
    recurrent_value: 160,
    description: '',
    contract_fine: false,
    guarantee_value: 1920,
  });
  // Empty text and false still get a row. Of the two amounts, only `recurrent_value` is formatted
  // as currency.
  expect(rows.map(({ key, kind }) => `${key} ${kind}`)).toEqual([
    'surety_bond_number text',
    'recurrent_total text',
    'recurrent_value currency',
    'description text',
    'contract_fine yes_no',
    'guarantee_value text',
  ]);
});

// Rounds to whole percents, with halves going up: 1 of 8 is 12.5 and gives 13. An empty checklist
// gives 0, not the NaN of 0 / 0.
it.each([
  [1, 3, 33],
  [2, 3, 67],
  [1, 8, 13],
  [0, 0, 0],
])('%d of %d steps are %d percent', (done, length, percent) => {
  expect(progressPercentage(Array.from({ length }, (_, i) => ({ name: '', checked: i < done })))).toBe(percent);
});
