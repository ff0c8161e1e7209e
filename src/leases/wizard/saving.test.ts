/*
 * Checks both ends of the wizard: the values with which a lease opens, from a deal or from
 * storage, and what is asked and sent when it is saved. On saving, the question about invoices is
 * chosen first, the answer adds its changes, and the lease is then reduced to what the server
 * needs. The helpers build leases from the defaults, so that a case names little more than the
 * values it depends on.
 */
import { fillLease, type Lease, type LeaseParty } from '../lease';
import { fillLeaseInsurance } from '../lease-guarantee';
import { fillLeaseItem } from '../lease-item';
import { newLease, toEdit, withDeal } from './opening';
import { answered, changesIn, invoiceQuestion, refusalText, toSent } from './saving';

const RENTAL = { management_fee_percent: 8, first_management_fee_percent: 100, billing_days: 10 };
/**
 * A `percent` of 0 with a positive `first_rent_value` describes an agency that earns on the first
 * rent only.
 */
const fee = (percent: number, first_rent_value: number): Lease['management_fee'] => ({
  ...fillLease().management_fee,
  ...{ percent, first_rent_value },
});
/**
 * Active by default, with a due date and a running fee, so that it leads to 'due_now' unless a
 * case changes something.
 */
const lease = (more: Partial<Lease> = {}): Lease =>
  fillLease({ value: 3000, next_invoice_due_date: '2026-04-05', management_fee: fee(8, 3000), ...more });
/**
 * A null `invoice_id` leaves the only installment unbilled, which is what raises the question
 * 'stay'.
 */
const stay = (invoice_id: string | null): Lease =>
  lease({
    lease_type: 'vacation_rental',
    vacation_rental_receipt_option: {
      method: 'in_cash',
      installments: [{ value: 1, due_date: '2026-04-05', description: '', invoice_id }],
    },
  });

const ended = (end_at: string, next_invoice_start_at: string): Lease =>
  lease({ db_id: '1', status: 'ended', indeterminate: false, end_at, next_invoice_start_at });

// The price of the deal, 1000, counts and not the property's 900; over 5 nights it gives 200 each.
// The deal doesn't say that it books a commission, so the 0 for the first rent comes from
// `stayDefaults`, while the 8 % is the agency's.
it("makes a stay of a deal's days, at the agreed price", () => {
  const deal = { value: 1000, startDate: '2026-03-10', endDate: '2026-03-15T00:00:00', duration: 5 };
  const tenant = { db_id: '7', cpf: '1' } as LeaseParty;
  const property = { rental_value: 900, owners: [] };
  expect(withDeal(newLease(RENTAL, '2026-03-01'), { ...deal, tenant, property }, RENTAL)).toMatchObject({
    ...{ lease_type: 'vacation_rental', start_at: '2026-03-10T14:00:00.000Z', end_at: '2026-03-15T12:00:00.000Z' },
    ...{ duration: 5, duration_type: 'day', indeterminate: false, value: 1000, daily_value: 200 },
    tenants: [{ db_id: '7', payer: true }],
    management_fee: { percent: 8, first_rent_percent: 0 },
  });
});

// Without dates the lease stays a monthly one, and the agency's 100 % for the first rent remains
// unless the deal sets it to 0.
it('takes no fee on the first rent if the deal books its commission', () => {
  const feeIf = (booksCommission: boolean): number =>
    withDeal(newLease(RENTAL, '2026-03-01'), { value: 3000, booksCommission }, RENTAL).management_fee
      .first_rent_percent;
  expect([false, true].map(feeIf)).toEqual([100, 0]);
});

// A guarantee that is listed as false isn't offered: the search passes over `bail` and finds
// `surety_bond`.
it.each([
  [{ bail: true }, 'bail'],
  [{ bail: false, surety_bond: true }, 'surety_bond'],
  [{}, 'none'],
])('takes over the guarantee of a proposal with %o', (guarantee, kind) =>
  expect(withDeal(newLease(RENTAL, '2026-03-01'), { value: 1000, guarantee }, RENTAL).guarantee.guarantee_type).toBe(
    kind,
  ),
);

// A `daily_value` of 0 counts as missing, so it becomes 1000 / 4 = 250.
it('fills in the price per night of a stay that was stored without it', () =>
  expect(toEdit({ ...stay('9'), value: 1000, duration: 4, daily_value: 0 }).daily_value).toBe(250));

// The stored fee of 200 is outdated: 8 % of 3000 is 240. The initial value is empty, so it takes
// the present rent.
it('fills in the initial value of a running lease, and the current fee of a readjusted one', () => {
  const stored = lease({ in_progress: true, management_fee: { ...fee(8, 0), value: 200 } });
  expect(toEdit(stored)).toMatchObject({ initial_value: 3000, management_fee: { value: 240 } });
});

// Each row has the lease to save, whether the user has declined to end it with its first invoice,
// and the expected question. The lease counts as active when the wizard opened, so a `db_id` makes
// it one that already runs: then a fee on the first rent only no longer matters, and an end asks
// about the last days. Without a `db_id`, an ended lease is just entered for the record and
// nothing is asked.
it.each([
  [lease(), false, 'due_now'],
  [lease({ status: 'suspended' }), false, undefined],
  [lease({ indeterminate: false, end_at: '2026-02-28', next_invoice_start_at: '2026-03-01' }), false, undefined],
  [lease({ management_fee: fee(0, 3000) }), false, 'only_first_rent'],
  [lease({ management_fee: fee(0, 3000) }), true, 'due_now'],
  [lease({ management_fee: fee(0, 3000), db_id: '1' }), false, 'due_now'],
  [stay(null), false, 'stay'],
  [stay('9'), false, undefined],
  [{ ...stay(null), db_id: '1', status: 'ended' }, false, 'stay'],
  [ended('2026-03-20', '2026-03-01'), false, 'last_days'],
  [{ ...ended('2026-03-20', '2026-03-01'), db_id: null }, false, undefined],
] as [Lease, boolean, string | undefined][])('asks about invoices (case %#)', (written, declined, question) =>
  expect(invoiceQuestion(written, declined, { ...written, status: 'active' })).toBe(question),
);

it.each([
  ['in the same wizard', {}],
  ['and opened again', { db_id: '1', status: 'in_progress' }],
] as const)('asks about the only rent also if the new lease was stored before, for a price, %s', (_, opened) => {
  // The lease has a `db_id` by now, but the decision rests on `opened`: either it had none when
  // the wizard opened, or it was still 'in_progress'. Both count as a lease that begins.
  const now = lease({ management_fee: fee(0, 3000), db_id: '1' });
  expect(invoiceQuestion(now, false, { ...lease(), ...opened })).toBe('only_first_rent');
});

// Declining 'due_now' means that the rent was billed elsewhere, so the lease is marked as running
// and its initial value filled from the rent of 3000. Declining 'stay' adds nothing of the kind.
it.each([
  ['due_now', true, { next_invoice: 'generate_now' }],
  ['due_now', false, { next_invoice: 'not_generate', in_progress: true, initial_value: 3000, items: [] }],
  ['only_first_rent', true, { next_invoice: 'generate_now', status: 'ended' }],
  ['stay', false, { next_invoice: 'not_generate' }],
] as const)('%s answered with %s', (question, yes, changes) =>
  expect(answered(lease(), question, yes)).toEqual(changes),
);

// Part 3 of 10 moves on to part 4, and part 3 of 3 was the last, so the item is deleted. The
// ongoing item and the one without repetition have no next part and stay without an action.
it('goes on with the next part of each item if the rent was billed elsewhere', () => {
  const tax = { value: 150, recurrent: true, repeat_index: 3, repeat_total: 10 };
  const items = [tax, { ...tax, repeat_total: 3 }, { ...tax, ongoing: true }, { value: 50 }].map(fillLeaseItem);
  const sent = answered(lease({ items }), 'due_now', false).items!;
  expect(sent.map(({ repeat_index, action }) => [repeat_index, action])).toEqual([
    ...[
      [4, 'PUT'],
      [3, 'DELETE'],
      [3, undefined],
      [1, undefined],
    ],
  ]);
});

it("doesn't send invoice dates for a stay", () =>
  expect([stay(null), lease()].map((draft) => toSent(draft, draft).next_invoice_due_date)).toEqual([
    null,
    '2026-04-05',
  ]));

// Position decides, not identity: one insurance was known, so a removed one in the first place is
// sent as a deletion, and the one in the third place is dropped as added and removed since. This
// needs new insurances to be appended after the known ones.
it('tells the services only of removed insurances that they know', () => {
  const [known, removed] = [fillLeaseInsurance(), fillLeaseInsurance({ action: 'DELETE' })];
  const { insurances } = toSent(lease({ insurances: [removed, known, removed] }), { insurances: [known] });
  expect(insurances).toEqual([removed, known]);
});

it('sends only changed fields, so that changes by colleagues stay', () => {
  const tax = fillLeaseItem({ description: 'IRRF - Bia', value: -9, behavior: 'credit_tenant_and_charge_landlord' });
  const known = lease({ db_id: '1', has_invoice: true, next_invoice_start_at: '2026-04-01', guaranteed: true });
  const marks = { db_id: '1', has_invoice: true, next_invoice: '', next_invoice_start_at: '2026-04-01' };
  // The withheld tax is no change of the user, so `items` is missing. The invoice's start is sent
  // only because the lease has an invoice.
  expect(changesIn({ ...known, nota_fiscal: false, items: [tax] }, known)).toEqual({ ...marks, nota_fiscal: false });
  // A changed `onlending_charge` takes the whole payout with it, including the unchanged
  // guarantee.
  expect(changesIn({ ...known, onlending_charge: true }, known)).toMatchObject({ guaranteed: true });

  const [rent, guests] = [{ value: 3100 }, { ...stay(null), db_id: '1' }];
  expect(changesIn({ ...known, ...rent }, known)).not.toHaveProperty('start_at');
  // For a stay, term and price are one group, so a new price sends the dates too. A monthly lease
  // has them in separate groups.
  expect(changesIn({ ...guests, ...rent }, guests)).toHaveProperty('start_at');
});

// The third message is recognised but has an empty key, so the user sees the server's own words.
// The last one matches no refusal and gets the general text.
it.each([
  ['400: Property not available', 'lease_error_save_property_unavailable'],
  ['Property unavailable in this date', 'property_unavailable_in_date'],
  ['Confira o código de barras de "Luz"', 'Confira o código de barras de "Luz"'],
  ['SQLITE_BUSY', 'lease_error_save'],
])('tells the refusal %s', (message, text) => expect(refusalText(message)).toBe(text));
