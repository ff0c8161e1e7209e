/*
 * Checks what is owed for lease items when a lease ends on 28 December, how a typed total becomes
 * an item, and when the last invoices count as canceled. The helpers build items from a few
 * fields, so each case names just what matters to it.
 */
import { sumMoney } from '#core/money/money';
import type { Invoice } from '#invoices/invoice';
import { fillLeaseItem, type LeaseItem } from '../../lease-item';
import { areCanceled, itemsAtEnd, withDifference } from './items-at-end';

/**
 * Part 5 of 12 leaves parts 5 to 12, which is 8. A debt of 50 in parts therefore owes 50 × 8 = 400
 * at the end.
 */
const item = (description: string, value: number, more: Partial<LeaseItem> = {}): LeaseItem =>
  fillLeaseItem({ description, value, recurrent: true, repeat_index: 5, repeat_total: 12, ...more });
const once = { recurrent: false, repeat_index: 1, repeat_total: 1 };
/**
 * The unbilled period covers 28 of December's 31 days, so a monthly 310 gives 310 × 28 / 31 = 280.
 */
const owedFor = (items: readonly LeaseItem[], again = false): number[] =>
  itemsAtEnd(items, '2026-12-01', '2026-12-28', again).map(({ owed }) => owed);

it.each<[string, LeaseItem, number[]]>([
  // 624 × 28 / 31
  ['a monthly bill', item('Condomínio', 624, { behavior: 'charge_tenant_and_real_estate_manage' }), [563.61]],
  ['the same as a plain charge', item('Condomínio', 624), [563.61]],
  ['a monthly discount', item('Desconto', -310, { behavior: 'credit_tenant_and_charge_landlord' }), [-280]],
  ['a repair in parts', item('Reparo do portão', 50), [400]],
  ['a repair that the tenant has paid', item('Reparo', -50, { behavior: 'credit_tenant' }), [-400]],
  ['a debt that looks monthly', item('Condomínio', 100, { monthly: false }), [800]],
  ['a single charge', item('Chaves', 80, once), [80]],
  ['a discount for paying in time', item('Bônus', -80, { behavior: 'credit_tenant', until_due_date: true }), []],
  ['a removed item', item('Chaves', 80, { action: 'DELETE' }), []],
])('charges %s up to the move-out, or whole', (_, one, owed) => {
  expect(owedFor([one])).toEqual(owed);
});

// On a second run the monthly IPTU is still charged, the older debt of 50 is dropped, and the new
// fine stays because its action is POST.
it('charges debts only once if the move-out date changes', () => {
  expect(
    owedFor([item('IPTU', 310), item('Seguro', 50), item('Multa', 90, { ...once, action: 'POST' })], true),
  ).toEqual([280, 90]);
});

it('enters a typed total as one item that keeps the kind that the user has chosen', () => {
  const typed = (items: readonly LeaseItem[], total: number): LeaseItem[] =>
    withDifference(items, sumMoney(items.map(({ value }) => value)), total, 'Ajuste', '2026-12-28');
  const keys = item('Chaves', 80, once);
  const less = typed([keys], 30);
  expect(less).toMatchObject([keys, { value: -50, behavior: 'credit_tenant_and_charge_landlord' }]);
  // With 80 and -50 the sum is 30. Typing 20 gives 20 - 30 - 50 = -60, still a credit, so the
  // chosen kind stays. Typing 100 gives 20, and the changed sign resets the kind. Typing 80 gives
  // 0, which removes the item.
  const own = less.with(1, { ...less[1]!, behavior: 'credit_tenant' });
  expect(typed(own, 20)).toMatchObject([keys, { value: -60, behavior: 'credit_tenant' }]);
  expect(typed(own, 100)).toMatchObject([keys, { value: 20, behavior: 'charge_tenant', charge_management_fee: false }]);
  expect(typed(own, 80)).toEqual([keys]);
});

type Billed = Pick<Invoice, 'invoice_id' | 'status'>;

it.each<[string, boolean, Billed[]]>([
  ['stands', false, [{ invoice_id: '7', status: 'paid' }]],
  ['is canceled', true, [{ invoice_id: '7', status: 'canceled' }]],
  ['is deleted', true, []],
  [
    'is replaced by a copy',
    false,
    [
      { invoice_id: '7', status: 'canceled' },
      { invoice_id: '8', status: 'pending' },
    ],
  ],
])('knows whether the last invoice %s', (_, canceled, invoices) => {
  // The invoices share one period, which is how invoice 8 is recognized as the copy of 7.
  const dates = { start_at: '2026-12-01', end_at: '2026-12-28' };
  const parts = [{ value: 1, due_date: '2027-01-05', description: '', invoice_id: '7' }];
  const read = invoices.map((one) => ({ ...dates, ...one }));
  expect(areCanceled(parts, read)).toBe(canceled);
});
