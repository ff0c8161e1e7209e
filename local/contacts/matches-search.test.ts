/*
 * Runs `matchesSearch` for one person and one firm, with a row for each search and the result
 * expected for both. The two contacts differ in how their phones, codes and documents are written,
 * so a row shows which form was matched.
 */
import type { ContactSearchType } from '#contacts/contact';
import { matchesSearch } from './matches-search.ts';

const joao = {
  name: 'João da Silva',
  code: '12',
  values: {
    phone: [{ country_code: '+55', number: '(11) 98422-1706' }],
    email: ['joao.silva@correio.exemplo'],
    cpf: '529.982.247-25',
    site: 'https://www.joao.exemplo/casa',
  },
};
/**
 * The name begins with a digit, so the phone search "3" finds it although no phone is compared for
 * so short a text.
 */
const firm = {
  name: '3 Irmãos Ltda.',
  code: '13',
  values: {
    // Older notes lack the ninth digit of mobiles; others lack the area code.
    phone: [
      { country_code: '+55', number: '(11) 8422-1706' },
      { country_code: '+44', number: '07911 123456' },
    ],
    cnpj: '12.ABC.345/01DE-35',
  },
};

// "2217" lies in the middle of the numbers, and only their beginnings and ends are indexed. "98"
// is too short for phones and begins no name or code. The CPF search "11984221706" finds both by
// the last eight digits, 84221706.
it.each<[ContactSearchType, string, boolean, boolean]>([
  ['name_begins_with', 'joao sil', true, false],
  ['name_begins_with', 'SILVA João', true, false],
  ['name_begins_with', 'ilva', false, false],
  ['name_begins_with', '12', true, false],
  ['name_begins_with', ' ', false, false],
  ['phone_number', '(11) 98422-1706', true, true],
  ['phone_number', '+55 11 98422', true, false],
  ['phone_number', '984221706', true, true],
  ['phone_number', '8422-1706', true, true],
  ['phone_number', '22-1706', true, true],
  ['phone_number', '1706', true, true],
  ['phone_number', '2217', false, false],
  ['phone_number', '+44 7911 123456', false, true],
  ['phone_number', '12', true, false],
  ['phone_number', '3', false, true],
  ['phone_number', '98', false, false],
  ['phone_number', 'x', false, false],
  ['phone_number', '529982', true, false],
  ['cpf', '529982', true, false],
  ['cpf', '', false, false],
  ['cpf', '11984221706', true, true],
  ['cnpj', '12.abc.345', false, true],
  ['cnpj', '12ABC34501DE35', false, true],
  ['email', 'JOAO.silva@', true, false],
  ['email', '@correio.ex', true, false],
  ['site', 'www.joao.exemplo', true, false],
])('searches by %s "%s": person found %s, firm found %s', (type, text, person, company) =>
  expect([joao, firm].map((contact) => matchesSearch(contact, type, text))).toEqual([person, company]),
);
