/*
 * Tests the calculations behind the third step as plain functions, without Angular or a draft. The
 * first part covers fees: the first rent with its credits, rent-free months, installments and
 * rounding. The second covers payouts, including a replay of a user who tries several types before
 * settling on one. The last part checks which accounts a payout can reach and how beneficiaries
 * follow a change of owners.
 */
import { fillLease, type Lease, type LeaseOwner } from '../../lease';
import type { OnlendingType } from '../../lease-enums';
import { fillLeaseItem, type LeaseItem } from '../../lease-item';
import { percentOf } from '#core/money/money';
import { addUpTo100, followOwners, ownersDiffer } from './beneficiaries';
import {
  beginsRentFree,
  calculateProportionalRent,
  managementFaults,
  paidInTime,
  percentageOf,
  splitFirstRent,
} from './fees';
import {
  canDiscountDebts,
  leavesDebt,
  type Payout,
  type TriedPayouts,
  withGuaranteed,
  withOnlendingType,
  withTriedType,
} from './onlending';

/**
 * Credits are negative, so this one takes 100 off. The overrides are spread last and win over
 * these defaults.
 */
const credit = (more: Partial<LeaseItem>): LeaseItem =>
  fillLeaseItem({ behavior: 'credit_tenant', value: -100, charge_management_fee: true, ...more });
/**
 * The landlord bears this credit too. In the table below it therefore lowers the net rent as well
 * as the fee: an invoice of 900 leaves 800, and 50 % of the reduced rent of 900 is 450.
 */
const borne = (more: Partial<LeaseItem>): LeaseItem =>
  credit({ behavior: 'credit_tenant_and_charge_landlord', ...more });

it.each<[items: LeaseItem[], invoice: number, percent: number | undefined, net: number, fee: number, parts: number[]]>([
  [[], 1000, 50, 1000, 500, []],
  [[credit({ until_due_date: true })], 1000, undefined, 1000, 900, []],
  [[credit({ until_due_date: true })], 400, undefined, 400, 900, [400, 500]],
  [[credit({})], 1000, 100, 1000, 900, []],
  [[credit({ action: 'DELETE' })], 1000, 100, 1000, 1000, []],
  [[borne({})], 900, 50, 800, 450, []],
  [[borne({ start_date: '2026-05-01' })], 1000, 50, 1000, 450, []],
  [[borne({ charge_management_fee: false })], 900, 50, 1000, 500, []],
  // The first rent that is paid comes later.
  [[borne({ value: -2000 })], 100, 50, 0, 500, []],
])('calculates the fee on the first rent (case %#)', (items, next_invoice_value, percent, net, fee, parts) => {
  // The first invoice is due in April, so a credit that starts in May leaves its net value at
  // 1,000, though it still lowers the fee to 450. A deleted credit has no effect. If the invoice
  // brings in 400 and the fee is 900, the fee is split into 400 and the remaining 500.
  const lease = fillLease({ value: 1000, items, next_invoice_value, next_invoice_due_date: '2026-04-05' });
  // Further fields in the result are ignored, but arrays must have the same length, so an empty
  // list stands for no installments.
  expect(calculateProportionalRent(lease, percent)).toMatchObject({
    next_rental_value: net,
    management_fee: { first_rent_value: fee },
    first_rental_installment: parts.map((value) => ({ value })),
  });
});

it.each([
  [900, 800],
  // The first invoice bills only a day or two.
  [64.52, 0],
])('compares the fee with what the tenant pays in time of %f', (next_invoice_value, paid) => {
  // Together the three credits of 100 bring 900 down to 800, not to 600, and 64.52 ends at 0
  // instead of below it.
  const items = [borne({ until_due_date: true }), borne({}), credit({ until_due_date: true })];
  expect(paidInTime(fillLease({ items, next_invoice_value, next_invoice_due_date: '2026-04-05' }))).toBe(paid);
});

// The agency then gets its fee later, so the lease must not end with its first invoice.
it.each([
  [{ value: -1000 }, true],
  [{ value: -900 }, false],
  [{ value: -1000, until_due_date: true }, false],
  [{ value: -1000, start_date: '2026-05-01' }, false],
])('knows whether a lease with the credit %o begins with rent-free months', (item, isFree) => {
  // The credit has to cover the whole rent of 1,000, count for the April invoice and not depend on
  // paying in time. Each of the last three rows fails one of these conditions.
  const lease = fillLease({ value: 1000, items: [borne(item)], next_invoice_due_date: '2026-04-05' });
  expect(beginsRentFree(lease)).toBe(isFree);
});

it.each([
  [4, [250, 250, 250, 250]],
  [3, [333.33, 333.33, 333.34]],
  [1, []],
])('splits a fee of 1,000 into %i', (count, values) => {
  const fee = { ...fillLease().management_fee, first_rent_value: 1000, first_rent_percent: 100 };
  // The last installment takes the cent that is left over: twice 333.33 and once 333.34 make
  // 1,000. A single installment gives an empty list, because there is nothing to split.
  expect(splitFirstRent(fee, count).map(({ value }) => value)).toEqual(values);
});

// Guards the precision of the percentage: 250 of 3,000 is stored as 8.333333, which leads back to
// 250.00, whereas 8.33 would bill 249.90.
it.each([
  [250, 3000],
  [3333.33, 47_500],
])('bills a typed fee of %d on %d to the cent', (fee, rent) =>
  expect(percentOf(rent, percentageOf(fee, rent))).toBe(fee),
);

describe('the payout', () => {
  const usual = fillLease({ onlending_charge: true });
  const discounting: Lease = { ...usual, onlending: { ...usual.onlending, onlending_mode: 'debit_balance_discount' } };
  const guaranteed: Payout = { ...usual, guaranteed: true, onlending: { ...usual.onlending, mode: 'fixed_day' } };

  it('on a fixed day is guaranteed, without deducting debts', () => {
    // Starts from a payout that discounts debts, to show that the new type resets this mode. Even
    // a digital account does not make it available again.
    const payout = withOnlendingType(discounting, 'automatic_with_fixed_day');
    expect(payout).toMatchObject({
      guaranteed: true,
      onlending: { mode: 'fixed_day', amount_days: 2, onlending_mode: 'without_debit_balance_discount' },
    });
    expect(canDiscountDebts(payout, 'digital_account')).toBe(false);
  });

  it.each([
    ['automatic_on_receipt', 'without_debit_balance_discount', undefined, true],
    ['automatic_on_receipt', 'debit_only_related_expense', 'digital_account', true],
    ['automatic_on_receipt', 'debit_balance_discount', undefined, false],
    ['automatic_on_receipt', 'without_debit_balance_discount', 'receipt_account', false],
    ['manual', 'without_debit_balance_discount', undefined, false],
  ] as const)('%s and %s with the account %s could deduct a debt: %s', (type, mode, account, could) => {
    const { onlending } = fillLease();
    // The last three rows each change one thing in the first row, the mode, the account or the
    // type, and each change alone is enough for false.
    const payout = { ...fillLease(), onlending: { ...onlending, onlending_type: type, onlending_mode: mode } };
    expect(leavesDebt(payout, account)).toBe(could);
  });

  it.each([
    [undefined, false, 'fixed_day'],
    ['receipt_account', false, 'fixed_day'],
    ['digital_account', true, 'amount_days'],
  ])('on receipt with the account %s stays guaranteed: %s', (account, stays, mode) =>
    expect(withOnlendingType(guaranteed, 'automatic_on_receipt', account)).toMatchObject({
      guaranteed: stays,
      onlending: { mode },
    }),
  );

  const [manual, onDay, onReceipt] = ['manual', 'automatic_with_fixed_day', 'automatic_on_receipt'] as const;
  // Stands for a lease that was saved with a fixed day, so its guarantee belongs to the starting
  // point and was not merely tried.
  const stored = withOnlendingType(usual, onDay);
  const byHand = { guaranteed: true, create_onlending_item: true };

  /** The steps are chosen types, and what the user does with the guarantee in between. */
  it.each<[string, Payout, (OnlendingType | boolean)[], Partial<Payout>]>([
    ['is as before after a look at the fixed day', discounting, [onDay, manual], discounting],
    ['is as before after a look at two types', discounting, [onReceipt, onDay, manual], discounting],
    ['gets no guarantee from a type that was only tried', usual, [onDay, onReceipt], { guaranteed: false }],
    ['keeps the guarantee that the user has given', usual, [onReceipt, true, manual], byHand],
    ['leaves the fines once the guarantee was moved', usual, [onDay, false, manual], { onlending_charge: false }],
    ['stays guaranteed if it was stored with a fixed day', stored, [manual], byHand],
  ])('%s', (_, before, steps, after) => {
    // Replays the steps as the payout form does. A type is looked up in the map, while a change of
    // the guarantee edits the current payout alone; the map learns of it at the next type, which
    // receives that payout.
    let [now, tried]: [Payout, TriedPayouts] = [before, new Map()];
    for (const step of steps) {
      // Has to run before "now" is replaced, because it needs the payout that the user is leaving.
      if (typeof step === 'string') tried = withTriedType(tried, now, step, 'digital_account');
      now = typeof step === 'string' ? tried.get(step)! : withGuaranteed(now, step);
    }
    expect(now).toMatchObject(after);
  });

  // The usual payout starts with onlending_charge on, so the expected false shows that the
  // guarantee turned it off.
  it('by hand and guaranteed adds an item, and leaves fine and interest to the agency', () =>
    expect(withGuaranteed(usual, true)).toMatchObject({ create_onlending_item: true, onlending_charge: false }));
});

it.each<[Lease['onlending']['onlending_type'], boolean]>([
  ['manual', true],
  ['automatic_with_fixed_day', true],
  ['automatic_on_receipt', false],
])('a payout of type %s can go to a Pix key: %s', (onlending_type, reached) => {
  const split_pix = { pix_key: 'a@b.c', pix_key_type: 'email' as const };
  const owners = [{ id: 1, name: 'N', type: 'person', percentage: 100 } as LeaseOwner];
  // Built from the owner and given a Pix key but no bank account, so the type of payout alone
  // decides whether the key is enough.
  const beneficiaries = followOwners([], [], owners).map((payee) => ({ ...payee, split_pix }));
  const lease = fillLease({ beneficiaries, onlending: { ...fillLease().onlending, onlending_type } });
  // The whole list of messages is compared, so the rest of the lease must be free of faults,
  // including shares that add up to 100.
  expect(managementFaults(lease).map(({ message }) => message)).toEqual(
    reached ? [] : ['lease_error_save_beneficiary_bank_required'],
  );
});

it('updates the beneficiaries with the owners, until the user changes them', () => {
  // Ids come from the position, starting at 1. That is why the third owner alone is written as
  // owners(0, 0, 100).slice(2).
  const owners = (...shares: number[]): LeaseOwner[] =>
    shares.map((percentage, i) => ({ id: i + 1, name: 'N', type: 'person', percentage }) as LeaseOwner);
  const split_pix = { pix_key: 'a@b.c', pix_key_type: 'email' as const };
  const first = followOwners([], [], owners(100)).map((payee) => ({ ...payee, split_pix }));
  // The beneficiaries still match the previous owners and therefore follow: the first keeps its
  // Pix key and drops to 60, and the second is added with 40 and no account.
  const both = followOwners(first, owners(100), owners(60, 40));
  expect(both).toMatchObject([
    { db_id: '1', percent: 60, split_pix },
    { db_id: '2', percent: 40, split_pix: null },
  ]);
  // Shares of 60 and 40 do not match the single previous owner, so they count as changed by the
  // user. The same array comes back, which toBe checks by identity.
  expect(followOwners(both, owners(100), owners(50, 50))).toBe(both);
  expect(ownersDiffer(owners(60, 40), owners(60, 40).toReversed())).toBe(false);
  // A couple sells the home to the third owner; the first one has received the whole rent.
  const couple = followOwners([{ ...first[0]!, percent: 100 }], owners(50, 50), owners(0, 0, 100).slice(2));
  // Neither previous owner is left, so the beneficiary is replaced although its share differed
  // from theirs. Its Pix key does not pass to the new owner.
  expect(couple).toMatchObject([{ db_id: '3', percent: 100, split_pix: null }]);
  // Shares with cents must still count as complete, while the second beneficiary alone has only
  // 40.
  expect([addUpTo100(followOwners([], [], owners(33.33, 33.33, 33.34))), addUpTo100(both.slice(1))]).toEqual([
    true,
    false,
  ]);
});
