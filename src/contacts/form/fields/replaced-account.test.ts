/*
 * Checks when a change of payment details needs a replacement for an account that leases use,
 * comparing the edited lists with those from before. The new account is marked with what it
 * replaces: the old key's text or the bank account's id.
 */
import { type BankAccountEntry, newBankAccount, type PixKey } from '../../contact';
import { replacedAccount } from './replaced-account';

const key = (pix_key: string, more: Partial<PixKey> = {}): PixKey => ({
  pix_key,
  pix_key_type: 'email',
  default: false,
  ...more,
});
const bank = (account: string, more: Partial<BankAccountEntry> = {}): BankAccountEntry => ({
  ...newBankAccount(),
  account,
  ...more,
});
const used = { linked_to_lease: true };
const before = { pix: [key('old', { ...used, default: true }), key('other')], bank_data: [] };

// The last column is the key that takes over from 'old'. It is undefined if 'old' stays the
// default, even with another key added.
it.each([
  ['is edited', [key('new', { ...used, default: true }), key('other')], 'new'],
  ['is removed', [key('other', { default: true })], 'other'],
  ['is no longer the default', [key('old', used), key('other'), key('new', { default: true })], 'new'],
  ['stays the default', [key('old', { ...used, default: true }), key('new')], undefined],
])('knows where to pay if the key that leases use %s', (_, pix, to) => {
  const replaced = replacedAccount({ pix }, before);
  expect(replaced?.to).toBe(to);
  // Exactly one key may carry the mark; without a replacement, both sides are undefined.
  expect(replaced?.changes.pix?.filter(({ replaces }) => replaces)).toEqual(
    to && [expect.objectContaining({ pix_key: to, replaces: 'old' })],
  );
});

it('asks about a new bank account only if leases use another one', () => {
  const added = bank('2');
  const known = (linked_to_lease: boolean): BankAccountEntry =>
    bank('1', { id: 'b1', action: undefined, linked_to_lease });
  const after = (linked: boolean): unknown =>
    replacedAccount({ bank_data: [known(linked), added] }, { pix: [], bank_data: [known(linked)] })?.changes.bank_data;
  // Only the added account gets the id 'b1'; the linked one stays unchanged.
  expect([after(true), after(false)]).toEqual([[known(true), { ...added, replaces: 'b1' }], undefined]);
});
