/*
 * Checks the rules for landlord entries in tables: which fault a form reports, which fields are
 * locked, how entries are named, how pages of days merge and how a date range stays in order. Rows
 * give only what differs from a common base entry, and the expected texts are keys, not
 * translations.
 */
import {
  fillLandlordTransaction,
  type LandlordTransaction,
  type LandlordTransactionDayGroup,
} from './landlord-account';
import { groupTransaction } from './details/day-groups';
import { entryTexts } from './details/entry-texts';
import { withEnd } from './details/filter-range';
import { checkFieldsToDisable, describesFee, validateFormFields } from './form/entry-rules';

type Given = Partial<LandlordTransaction>;

/**
 * The base is a paid expense of 10 that passes validation. `given` is spread last, so a row can
 * override each of these fields.
 */
const entry = (given: Given): LandlordTransaction =>
  fillLandlordTransaction({
    transaction_type: 'expense',
    value: 10,
    paid_at: '2026-03-01',
    description: 'Pintura',
    ...given,
  });
/**
 * Ids occur as text and as a number. The lease's code '12' returns in expected titles such as
 * 'lease 12'.
 */
const [account, contact, lease] = [{ db_id: '1', name: 'Itaú' }, { name: 'Zé' }, { db_id: 4, code: '12' }];
/**
 * Has no receiving account on purpose: used alone, it must fail for that reason.
 */
const payout: Given = { transaction_type: 'onlending', account_debit: account };

// An empty text means no fault. Zero is refused for an expense but accepted for a management fee.
// An account with an empty name is enough for a payout until a status is set. Contact and account
// require each other, except with a fee subcategory or a lease item. 999 instalments pass and 1000
// don't, and a description of blanks counts as empty.
it.each<[Given, string]>([
  [{ value: 0 }, 'transaction_value_field_required'],
  [{ value: 0, transaction_type: 'management_fee' }, ''],
  [payout, 'transaction_account_to_field_required'],
  [{ ...payout, account_credit: { name: '' } }, ''],
  [{ ...payout, account_credit: { name: '' }, status: 'Recusado' }, 'transaction_account_to_field_required'],
  [{ ...payout, pix_key: 'a', account_debit: null }, 'transaction_account_from_field_required'],
  [{ repeat_type: 'installment', repeat_total: 1000 }, 'transaction_installment_max_999'],
  [{ repeat_type: 'installment', repeat_total: 999 }, ''],
  [{ account_debit: account }, 'transaction_contact_field_required'],
  [{ contact }, 'transaction_account_field_required'],
  [{ contact, subcategory: 'TAXA DE ADMINISTRACAO' }, ''],
  [{ contact, subcategory: 'Management fee' }, ''],
  [{ contact, lease_item_description: 'IPTU' }, ''],
  [{ description: ' ' }, 'transaction_description_field_required'],
])('checks %j', (given, fault) => expect(validateFormFields(entry(given))).toBe(fault));

// Case doesn't matter, but the word 'Taxa' alone isn't enough.
it('knows the fee by its description', () => {
  expect(['taxa do primeiro aluguel', 'Management Fee', 'Taxa'].map(describesFee)).toEqual([true, true, false]);
});

// The second column names the locked blocks. A payout with an operation id locks four of them, but
// with a status as well only the contact stays locked. A cash book id locks none of these blocks
// by itself; together with a lease item it locks four. The cast lets a type through that the
// declared types don't contain.
it.each<[Given, string]>([
  [{ ...payout, transaction_operation_id: '9' }, 'value property split contact'],
  [{ ...payout, transaction_operation_id: '9', status: 'Recusado' }, 'contact'],
  [{ ...payout, transaction_paid: true }, 'value contact'],
  [{ transaction_type: 'invoice' }, 'property contact'],
  [{ transaction_type: 'adjustment' as 'income' }, 'contact'],
  [{ financial_transaction_id: '3' }, ''],
  [{ financial_transaction_id: '3', lease_item_index: 1, lease }, 'value property contact description'],
])('locks of %j', (given, blocks) => {
  // Widened to plain strings, because `includes` would otherwise refuse the names put together
  // below. Filtering the fixed list also makes the result independent of the order in which the
  // rules return fields.
  const locked: string[] = checkFieldsToDisable(entry(given));
  expect(
    ['value', 'property', 'split', 'contact', 'description']
      .filter((name) => locked.includes(`${name}Field`))
      .join(' '),
  ).toBe(blocks);
});

// The translation function returns its key, so keys appear in the results. The address complement
// is added only if the address lacks it: 'Rua A' with '5' becomes 'Rua A - 5', while 'Rua A - 5'
// stays. Item index 0 gives the plain title 'transaction', index 2 the one for a lease's item.
it.each<[Given, string, string]>([
  [
    { transaction_type: 'invoice', description: '', lease, guaranteed_rental: true },
    'invoice',
    'lease 12 - rent_not_received',
  ],
  [
    { transaction_type: 'invoice', property_address: 'Rua A - 5', property_address_complement: '5' },
    'Rua A - 5',
    'Pintura',
  ],
  [
    { transaction_type: 'management_fee', property_address: 'Rua A', property_address_complement: '5', lease },
    'Rua A - 5',
    'lease 12 - management_fee',
  ],
  [
    { transaction_type: 'onlending_beneficiary', description: '', contact },
    'onlending_beneficiary_balance',
    'Zé: bank_transfer',
  ],
  [{ transaction_type: 'invoice', lease }, 'invoice', 'lease 12'],
  [{ lease_item_index: 0, lease }, 'transaction', 'Pintura'],
  [{ lease_item_index: 2, lease }, 'lease 12 - lease_managed_item', 'Pintura'],
])('names %j', (given, title, more) => expect(entryTexts(entry(given), (key) => key)).toEqual({ title, more }));

// Day 05 is in both lists, so its entries are joined to two instead of the day appearing twice.
// Predicted days come out with 09 first, paid days with 05 first.
it.each([
  ['predicted', '09:1 05:2'],
  ['paid', '05:2 09:1'],
] as const)('takes a further page of %s days', (status, days) => {
  const day = (date: string): LandlordTransactionDayGroup => ({ date, balance: 0, transactions: [entry({})] });
  const merged = groupTransaction([day('05')], [day('05'), day('09')], status);
  expect(merged.map(({ date, transactions }) => `${date}:${transactions.length}`).join(' ')).toBe(days);
});

// The end that was changed wins and moves the other if they would cross: a start of 25 March pulls
// the end from 20 to 25, and an end of 2 March pulls the start back from 10. Clearing the end
// clears the start too.
it.each([
  ['start_at', '2026-03-25', ['2026-03-25', '2026-03-25']],
  ['start_at', '2026-03-02', ['2026-03-02', '2026-03-20']],
  ['end_at', '2026-03-02', ['2026-03-02', '2026-03-02']],
  ['end_at', null, [null, null]],
] as const)('keeps a range in order when %s becomes %s', (end, day, range) => {
  // Object.values follows the order of the properties, so withEnd has to return `start_at` before
  // `end_at`.
  expect(Object.values(withEnd({ start_at: '2026-03-10', end_at: '2026-03-20' }, end, day))).toEqual(range);
});
