/*
 * Checks what a different number of nights costs, and which installments, invoices and items
 * follow from it. The cases vary one stay of seven nights and one invoice of 2950.00, which holds
 * 2800.00 for the nights and 150.00 for cleaning. Most tests pass the change of nights by hand, so
 * that they check the second step alone; the last one computes it first, as the dialog does. Today
 * is fixed, because due dates are counted from it.
 */
import { fillInvoice, fillInvoiceItem, type Invoice } from '#invoices/invoice';
import { fillLease, type Lease, type VacationRentalInstallment } from '../../lease';
import { nightsChange, withFewerNights, withMoreNights } from './stay-nights';

const TODAY = '2026-12-28';
/**
 * An installment counts as billed if it has an `invoice_id`. Pass null for one that is still to be
 * billed.
 */
const part = (value: number, invoice_id: string | null = '9'): VacationRentalInstallment => ({
  ...{ value, invoice_id, due_date: '2026-12-20', description: '' },
});
/** Seven nights at 400.00. */
const stay = (more: Partial<Lease> = {}, parts = [part(2800)]): Lease =>
  fillLease({
    ...{ db_id: '1', lease_type: 'vacation_rental', value: 2800, daily_value: 400, duration: 7, duration_type: 'day' },
    ...{ start_at: '2026-12-25T14:00:00.000Z', end_at: '2027-01-01T12:00:00.000Z', has_invoice: true },
    vacation_rental_receipt_option: { method: 'in_cash', installments: parts },
    ...more,
  });
/**
 * The nights of a canceled stay end at the move-out date: 2026-12-28 leaves three of the seven,
 * and 2026-12-20, before the start, leaves none.
 */
const canceled = (move_out_date: string): Partial<Lease> => ({
  ...{ status: 'canceled', termination: { ...fillLease().termination, move_out_date } },
});
/**
 * Status and payments change together, since only an owed invoice without payments can be lowered.
 * Money from a paid one has to be returned instead.
 */
const invoice = (paid: boolean): Invoice =>
  fillInvoice({
    ...{ invoice_id: '9', status: paid ? 'paid' : 'pending', original_value: 2950 },
    items: [
      fillInvoiceItem({ value: 2800, behavior: 'charge_tenant_and_onlend', charge_management_fee: true }),
      fillInvoiceItem({ description: 'Limpeza', value: 150 }),
    ],
    payments: paid ? [{ paid_at: TODAY, value: 2950, payment_method: '', transaction_id: '' }] : [],
  });

// The canceled stay of three nights costs 2800 - 4 * 400 = 1200. With 2800 billed, 1600 goes back;
// with nothing billed, the guests owe the 1200. Undefined means that there is nothing to ask: the
// nights are the same, the amounts cancel out, or the user has already changed the price.
it.each<[string, Partial<Lease>, VacationRentalInstallment[], number | undefined]>([
  ['come a day earlier', { start_at: '2026-12-24T14:00:00.000Z' }, [part(2800)], 400],
  ['leave two nights earlier', { end_at: '2026-12-30T12:00:00.000Z' }, [part(2800)], -800],
  ['stay two nights longer', { end_at: '2027-01-03T12:00:00.000Z' }, [part(2800)], 800],
  ['leave after three nights of a canceled stay', canceled('2026-12-28'), [part(2800)], -1600],
  ['leave before they have paid anything', canceled('2026-12-28'), [part(2800, null)], 1200],
  ['never come', canceled('2026-12-20'), [part(2800)], -2800],
  ['never come, and nothing is billed', canceled('2026-12-20'), [part(2800, null)], undefined],
  ['stay as agreed', {}, [part(2800)], undefined],
  ['stay longer at a new price', { end_at: '2027-01-03T12:00:00.000Z', value: 3600 }, [part(2800, null)], undefined],
])('guests who %s', (_, changes, parts, value) =>
  expect(nightsChange(stay(changes, parts), stay({}, parts))?.value).toBe(value),
);

// The new installment is due the day after today and raises the price from 2800 to 3600. The
// billed one stays as it is.
it('bills added nights as an installment of their own', () => {
  const changes = withMoreNights(stay(), { before: 7, after: 9, value: 800 }, TODAY);
  expect(changes).toMatchObject({
    value: 3600,
    vacation_rental_receipt_option: { installments: [{ invoice_id: '9' }, { value: 800, due_date: '2026-12-29' }] },
  });
});

// The three sources of the same 800. An unpaid invoice is lowered to 2000, a paid one stays and
// gets an installment of -800 beside it, and an unbilled installment of 1000 drops to 200 before
// any invoice is touched.
it.each([
  ['an open invoice', false, [], [2800 - 800, 150], 2000, [2000]],
  ['a paid invoice', true, [], undefined, 2000, [2800, -800]],
  ['what was never billed', true, [part(1000, null)], undefined, 3000, [2800, 200]],
] as const)('returns nights from %s', (_, paid, more, items, price, parts) => {
  // The price has to equal the sum of the installments, so the extra one adds its 1000.
  const given = stay({ value: 2800 + (more.length && 1000) }, [part(2800), ...more]);
  const returned = withFewerNights(given, { before: 7, after: 5, value: -800 }, [invoice(paid)], TODAY);
  // Undefined items stand for no corrected invoice at all.
  expect(returned.invoices.map((one) => one.items.map((item) => item.value))).toEqual(items ? [items] : []);
  const { value, vacation_rental_receipt_option: option } = returned.changes;
  expect([value, option!.installments.map((one) => one.value)]).toEqual([price, parts]);
});

// Only the range of days is rewritten, from the dates of the stay. Words before it, such as
// "Sinal, ", have to survive in the item.
it('names the days of fewer nights in a corrected invoice', () => {
  const [from, to] = ['ref. Locação temporada do(s) dia(s) 25/12/26 14:00h', 'à 01/01/27 12:00h'];
  const { items, ...open } = invoice(false);
  const described = {
    ...open,
    description: `${from} ${to}`,
    items: [{ ...items[0]!, description: `Sinal, ${from} ${to}` }],
  };
  const given = stay({ end_at: '2026-12-30T12:00:00.000Z' });
  const { invoices } = withFewerNights(given, { before: 7, after: 5, value: -800 }, [described], TODAY);
  const until = `${from} à 30/12/26 12:00h`;
  expect([invoices[0]!.description, invoices[0]!.items[0]!.description]).toEqual([until, `Sinal, ${until}`]);
});

/**
 * With no nights left, the installments and the price of the stay are kept, and open invoices are
 * canceled rather than lowered.
 */
const none = { before: 7, after: 0, value: -2800 };

it('cancels the invoice of guests who never come, or returns what they have paid', () => {
  const given = stay(canceled('2026-12-20'));
  const open = withFewerNights(given, none, [invoice(false)], TODAY);
  // An `original_value` of 0 is the sign to cancel the invoice. Nothing was paid, so the stay
  // itself doesn't change.
  expect([open.invoices[0]!.original_value, open.changes]).toEqual([0, {}]);
  const { changes, invoices } = withFewerNights(given, none, [invoice(true)], TODAY);
  // The paid invoice isn't corrected. Its 2800 and the 150 for cleaning come back as one negative
  // installment of the termination.
  expect([invoices, changes.termination!.installments.map((one) => one.value)]).toEqual([[], [-2950]]);
  expect(changes.items).toMatchObject([{ value: -150, behavior: 'credit_tenant', action: 'POST' }]);
});

// `paid_bills` holds the places of items within the invoice, so 1 means the cleaning. An empty
// list says that no bill is paid, while a missing one counts as paid, which keeps the 150 out of
// the refund.
it.each<[string, number[] | undefined, number]>([
  ['returns the price of a bill', [], 2950],
  ['keeps the price of a bill that the agency has paid', [1], 2800],
  ['keeps the price of a bill that it may have paid', undefined, 2800],
])('%s from guests who never come', (_, paid_bills, refund) => {
  const { items, ...paid } = invoice(true);
  const bill = { ...items[1]!, behavior: 'charge_tenant_and_real_estate_manage' } as const;
  const given = { ...paid, items: [items[0]!, bill], ...(paid_bills && { paid_bills }) };
  expect(withFewerNights(stay(canceled('2026-12-20')), none, [given], TODAY).refund).toBe(refund);
});

// The nights cost 2800, but the invoice charged only 2500 for them, so the refund is 2500 + 150 =
// 2650.
it('returns no more than guests have paid for the nights', () => {
  const [nights, cleaning] = invoice(true).items;
  const lower = { ...invoice(true), items: [{ ...nights!, value: 2500 }, cleaning!] };
  expect(withFewerNights(stay(canceled('2026-12-20')), none, [lower], TODAY).refund).toBe(2650);
});

// The refund is 2950 if the guests never come. Three parts of 1500 exceed it, so it is taken off
// the last ones first: the third vanishes, the second keeps 50 and the first stays whole. After
// three nights the refund is 1600 without the cleaning, and a debt of 200 leaves 1400.
it.each([
  ['a fine', [200], '2026-12-20', [-2750]],
  ['a fine in parts that is higher than the refund', [1500, 1500, 1500], '2026-12-20', [1500, 50]],
  ['damages, after three nights', [200], '2026-12-28', [-1400]],
])('deducts %s from what guests get back', (_, owed, left, parts) => {
  const { termination, ...more } = canceled(left);
  const given = stay({
    ...more,
    termination: { ...termination!, installments: owed.map((value) => part(value, null)) },
  });
  const { changes } = withFewerNights(given, nightsChange(given, stay())!, [invoice(true)], TODAY);
  expect(changes.termination!.installments.map((one) => one.value)).toEqual(parts);
});
