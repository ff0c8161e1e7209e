/*
 * Checks the functions that prepare, convert and check an invoice draft, and the actions offered
 * for an invoice, without a component or server. The `fill...` helpers and `blankInvoice` supply
 * complete records, so a case states just the fields it is about. `say` returns the key itself, so
 * the expected descriptions contain translation keys instead of translated text.
 */
import { fillContract } from '#contracts/contract';
import { newContractItem } from '#contracts/inputs/item-rules';
import { fillLease } from '#leases/lease';
import { fillLeaseGuarantee } from '#leases/lease-guarantee';
import { fillInvoiceItem, type Invoice } from '../invoice';
import { actionsOf } from '../invoice-choices';
import { blankInvoice, draftFaults, ofBail, ofLastInstallment, toDraft, toPayer } from './invoice-draft';

const say = (key: string): string => key;
/**
 * Gives undefined if there are no items at all, which is how the guarantor case shows that
 * `ofBail` adds nothing.
 */
const lines = ({ items }: Partial<Invoice>): unknown => items?.map(({ description, value }) => [description, value]);

it.each([
  ['bail', { value: 9000 }, [['bail_reference 7', 9000]]],
  [
    'bail',
    { value: 9000, credit_approval_rate: 80 },
    [
      ['bail_reference 7', 9000],
      ['credit_approval_rate_reference 7', 80],
    ],
  ],
  ['guarantor', { value: 9000 }, undefined],
] as const)('bills the deposit of a lease with %s %j', (guarantee_type, details, items) => {
  const lease = { ...fillLease(), code: '7', guarantee: fillLeaseGuarantee({ guarantee_type, details }) };
  expect(lines(ofBail(lease, say))).toEqual(items);
});

it("bills a contract's last installment with the items that it still has", () => {
  const item = { ...newContractItem('2026-03-01'), description: 'Bônus', value: -10 };
  // The second copy of the item is marked DELETE, so two lines are expected, not three.
  const contract = {
    ...fillContract(),
    code: '3',
    monthly_value: 200,
    items: [item, { ...item, action: 'DELETE' as const }],
  };
  expect(lines(ofLastInstallment(contract, say))).toEqual([
    ['invoice_last_installment 3', 200],
    ['Bônus', -10],
  ]);
});

// Only the first fault is compared. An item of 0 fails by itself before the total is judged, and
// 100 with -99.99 passes because 0.01 remains.
it.each([
  [[100, -100], 'invoice_total_invalid'],
  [[100, 0], 'item_value_higher_zero'],
  [[100, -99.99], undefined],
])('checks the items %j', (values, fault) => {
  const items = values.map((value) => fillInvoiceItem({ description: 'a', value }));
  expect(
    draftFaults(toDraft(blankInvoice('2026-03-01', { items, contact: toPayer({ db_id: '1' }) })))[0]?.message,
  ).toBe(fault);
});

it('requires a percentage if the fine is switched on', () => {
  const items = [fillInvoiceItem({ description: 'a', value: 80 })];
  const draft = toDraft(blankInvoice('2026-03-01', { items, contact: toPayer({ db_id: '1' }) }));
  expect(draftFaults({ ...draft, fine_charge: true })).toMatchObject([{ message: 'invoice_fine_missing' }]);
  // An empty list also proves that the rest of the draft is valid, so the fault above comes from
  // the fine alone.
  expect(draftFaults({ ...draft, fine_charge: true, fine_percent: 2 })).toEqual([]);
});

it.each([
  ['expired', 0, true, 'invoice_pay_off send_email send_whatsapp invoice_document edit duplicate invoice_cancel'],
  [
    'partially_paid',
    1,
    true,
    'invoice_pay_off send_email send_whatsapp invoice_document edit duplicate invoice_reverse',
  ],
  ['paid', 1, true, 'invoice_document duplicate invoice_reverse'],
  ['canceled', 0, true, 'duplicate delete'],
  ['pending', 0, false, 'invoice_document'],
] as const)('offers for an invoice that is %s', (status, payments, may, actions) => {
  // `Array(1)` has a length but no content, so a case can give only the number of payments.
  expect(
    actionsOf({ status, payments: Array(payments) as Invoice['payments'] }, { write: may, delete: may }).join(' '),
  ).toBe(actions);
});
