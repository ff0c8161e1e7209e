/*
 * Checks how the form's records are prepared, compared and copied. One person with a phone, an
 * email and a bank account is shared by the tests, which spread it into new objects rather than
 * change it. Most of them follow the form's own path: `toForm` gives the opened state, an edited
 * copy stands for the user's input, and `fromForm` or `isChanged` compares the two.
 */
import type { CustomField } from '#core/fields/custom-field';
import { type Contact, newBankAccount } from '../contact';
import { fromForm, isChanged, toForm, withKnownValues, withoutEntry } from './contact-changes';
import { cloneOf, newContact } from './new-contact';

const listField = (field_id: 'phone' | 'email', value: unknown) => ({
  field_id,
  name: field_id,
  value,
  configuration: { type: field_id, typevalue: 'string', multiple: true },
});
/**
 * The id makes this an account that the server knows, and the undefined action overrides the one
 * that `newBankAccount` sets.
 */
const account = { ...newBankAccount(), action: undefined, id: '1', bank_name: 'Itaú', agency: '1', account: '2' };
const helena: Contact = {
  ...newContact('person', { firstname: 'Helena' }),
  db_id: '7',
  bank_data: [account],
  fields: {
    group_contact: [
      [listField('phone', [{ country_code: '+55', alpha2Code: 'br', number: '1', type: '' }])],
      [listField('email', ['a@b.co'])],
    ],
  },
};

it("doesn't count opened but empty rows as a change", () => {
  const start = toForm(helena);
  const blank = { country_code: '+55', alpha2Code: 'br', number: '', type: '' };
  const withPhones = (...more: object[]): Contact => {
    // The phone is the first field of the first row; the rows after it are kept by the `slice(1)`
    // below.
    const phone = start.fields!['group_contact']![0]![0]!;
    return {
      ...start,
      fields: {
        group_contact: [
          [{ ...phone, value: [...(phone.value as object[]), ...more] }],
          ...start.fields!['group_contact']!.slice(1),
        ],
      },
    };
  };
  // The blank phone is removed by `fromForm`, and the empty location is left out of the comparison
  // like a missing one.
  expect(isChanged({ ...withPhones(blank), location: '' }, start)).toBe(false);
  expect(isChanged(withPhones({ ...blank, number: '2' }), start)).toBe(true);
  // Only empty strings, nulls and empty lists are left out of the comparison, so a boolean still
  // counts.
  expect(isChanged({ ...start, private: true }, start)).toBe(true);
});

it('tells the server what to do with each account', () => {
  const start = toForm(helena);
  const actions = (bank_data: Contact['bank_data']) =>
    fromForm({ ...start, bank_data }, start).bank_data.map((entry) => entry.action);
  // The untouched account gets no mark, and the new one keeps its "POST" because it has no id to
  // look up.
  expect(actions([...start.bank_data, newBankAccount()])).toEqual([undefined, 'POST']);
  expect(actions([{ ...start.bank_data[0]!, agency: '9' }])).toEqual(['PUT']);
  // The removed account has an id, so it stays in the list as "DELETE", and `fromForm` must not
  // turn that into "PUT" although the entry differs from before.
  expect(actions(withoutEntry([...start.bank_data, newBankAccount()], 0))).toEqual(['DELETE', 'POST']);
  // The new account has no id, so removing it drops the entry and nothing is sent for it.
  expect(actions(withoutEntry([...start.bank_data, newBankAccount()], 1))).toEqual([undefined]);
});

it('formats numbers as leases and reports print them, which counts as no change', () => {
  const withNumbers = (cpf: string, zipcode: string): Contact => {
    const cell = (field_id: string, value: string): CustomField => ({
      field_id,
      name: field_id,
      value,
      configuration: { type: 'Input', typevalue: 'string' },
    });
    return { ...helena, fields: { group_personal: [[cell('cpf', cpf), cell('zipcode', zipcode)]] } };
  };
  const typed = withNumbers('11144477735', '05409002');
  const written = withNumbers('111.444.777-35', '05409-002');
  expect(fromForm(typed, written).fields).toEqual(written.fields);
  // Both sides go through the same formatting, so "05409002" becomes "05409-002" before it is
  // compared.
  expect(isChanged(typed, written)).toBe(false);
});

it('fills empty fields with known values', () => {
  const groups = withKnownValues(
    { group_contact: [[listField('email', undefined)], [listField('phone', ['known'])]] },
    { email: ['ana@kavori.local'], phone: ['new'] },
  );
  // Only the empty email takes the known value; the phone keeps "known" although "new" was
  // offered.
  expect(groups['group_contact']!.map(([field]) => field!.value)).toEqual([['ana@kavori.local'], ['known']]);
});

it('copies a contact without its keys, dates and links', () => {
  // Sets a device key, a private mark and an account link first, so that the checks below can show
  // that the copy drops them.
  const copy = cloneOf({ ...helena, _id: 'on-the-device', private: true, landlord_account_id: '3' });
  expect(copy).toMatchObject({
    db_id: '0',
    code: '0',
    firstname: 'Helena',
    private: false,
    bank_data: [],
    fields: helena.fields,
  });
  expect(copy).not.toHaveProperty('_id');
  expect(copy).not.toHaveProperty('landlord_account_id');
});
