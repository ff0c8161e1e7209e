/*
 * Checks the rules for Pix keys: filling them from a contact, keeping one default, preparing them
 * for saving, and finding repeated or foreign ones. Three contacts serve as data: a person with
 * all details, one without any, and an organization.
 */
import type { Contact, PixKey, PixKeyType } from '../../contact';
import { newContact } from '../new-contact';
import {
  differsFromDocument,
  newPixKey,
  preparePixKeys,
  refilled,
  repeatedKeys,
  withOneDefault,
  withPixKeyType,
} from './pix-keys';

/**
 * Returns a row with a single field, since groups hold lists of rows.
 */
const field = (field_id: string, value: unknown) => [
  { field_id, name: field_id, value, configuration: { type: 'Input', typevalue: 'string' } as const },
];
const key = (pix_key: string, pix_key_type: PixKeyType = 'key_random', isDefault = false): PixKey => ({
  pix_key,
  pix_key_type,
  default: isDefault,
});
/**
 * The CPF is stored as bare digits, while the tests below expect the key with punctuation.
 */
const ana: Contact = {
  ...newContact('person', { email: 'ana@kavori.local' }),
  fields: {
    group_contact: [field('phone', [{ number: '(11) 98114-2050' }])],
    group_personal: [field('cpf', '52998224725')],
  },
};
const nobody = newContact('person', { email: '' });
const firm: Contact = {
  ...newContact('organization'),
  fields: { group_company_data: [field('cnpj', '11222333000181')] },
};

it.each([
  ['keeps what a colleague has chosen', 'a', 'b'],
  ["prefers the user's choice", 'c', 'c'],
])('has one default key after a merge, and %s', (_, own, chosen) => {
  const keys = (name: string): PixKey[] =>
    ['a', 'b', 'c'].map((pix_key) => ({ pix_key, pix_key_type: 'email', default: pix_key === name }));
  // The default was 'a' before and a colleague chose 'b'. With 'a' still in the user's own list,
  // the colleague's 'b' counts; with 'c' there, the user has changed it too and wins. The merged
  // list itself has no default marked.
  const merged = withOneDefault(keys(''), keys(own), keys('a'), keys('b'));
  expect(merged).toEqual(keys(chosen));
});

// The last two columns differ where the contact has no address or the key is random: changing the
// type empties the key, but refilling keeps 'typed'.
it.each<[string, Contact, PixKeyType, string, string]>([
  ["the person's number", ana, 'cpf_cnpj', '529.982.247-25', '529.982.247-25'],
  ["the firm's number", firm, 'cpf_cnpj', '11.222.333/0001-81', '11.222.333/0001-81'],
  ['no number', nobody, 'cpf_cnpj', 'typed', 'typed'],
  ['a phone', ana, 'phone', '(11) 98114-2050', '(11) 98114-2050'],
  ['an address', ana, 'email', 'ana@kavori.local', 'ana@kavori.local'],
  ['no address', nobody, 'email', '', 'typed'],
  ['a random key', ana, 'key_random', '', 'typed'],
])('fills the key of a contact with %s', (_, contact, type, chosen, filled) => {
  expect(withPixKeyType(key('typed'), type, contact).pix_key).toBe(chosen);
  expect(refilled(key('typed', type), contact).pix_key).toBe(filled);
});

it('suggests a different type of key each time', () => {
  const add = (keys: PixKey[]): PixKey[] => [...keys, newPixKey(keys, ana)];
  // Only the first key is the default. Once the three suggested types are used up, the fourth is a
  // random key without text.
  expect(add(add(add(add([]))))).toEqual([
    key('529.982.247-25', 'cpf_cnpj', true),
    key('(11) 98114-2050', 'phone'),
    key('ana@kavori.local', 'email'),
    key(''),
  ]);
});

it('trims keys, and saves one of them as the default', () => {
  // The blank key is dropped. Both b and c are marked as default, so the first of them, b, keeps
  // the mark.
  expect(preparePixKeys([key(' a '), key('  '), key('b', 'email', true), key('c', 'email', true)])).toEqual([
    key('a'),
    key('b', 'email', true),
    key('c', 'email'),
  ]);
  // The default key was blank and is gone, so the mark moves to the first key left.
  expect(preparePixKeys([key(' ', 'email', true), key('b')])).toEqual([key('b', 'key_random', true)]);
});

it('recognizes a repeated key in another format', () => {
  // Index 2 repeats index 0 once punctuation is ignored, and index 3 repeats index 1 apart from
  // its capital letter.
  expect(
    repeatedKeys([
      key('529.982.247-25', 'cpf_cnpj'),
      key('Ana@kavori.local', 'email'),
      key('52998224725', 'cpf_cnpj'),
      key('ana@kavori.local', 'email'),
    ]),
  ).toEqual([2, 3]);
  expect(repeatedKeys([key(''), key('')])).toEqual([]);
});

// The same foreign number differs from ana's document, but not from a contact who has none.
it.each([
  ['529.982.247-25', ana, false],
  ['111.444.777-35', ana, true],
  ['111.444.777-35', nobody, false],
])('compares the key %s with the contact', (pix_key, contact, differs) =>
  expect(differsFromDocument({ pix_key }, contact)).toBe(differs),
);
