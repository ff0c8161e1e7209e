/*
 * Checks how a search text is sorted into name, phone or e-mail address, and how the address of
 * the revenue's page is put together.
 */
import { quickContact } from './quick-contact';
import { revenueAddress } from './fields/revenue-address';

/**
 * Expected for a number without a country code, which also keeps its typed punctuation. The number
 * with +351 gets its own country and bare digits instead.
 */
const home = { country_code: '+55', alpha2Code: 'br' };

// Each row holds the text, the type, the first, last and organization names, the phones and the
// e-mails.
it.each([
  ['Zuleica de Abranches', 'person', ['Zuleica', 'de Abranches', ''], [], []],
  ['Zuleica e Filhos', 'organization', ['', '', 'Zuleica e Filhos'], [], []],
  ['ze@correio.exemplo', 'person', ['', '', ''], [], ['ze@correio.exemplo']],
  ['(11) 98114-2050', 'person', ['', '', ''], [{ ...home, number: '(11) 98114-2050', type: '' }], []],
  [
    '+351 912 345 678',
    'person',
    ['', '', ''],
    [{ country_code: '+351', alpha2Code: 'pt', number: '912345678', type: '' }],
    [],
  ],
] as const)('creates a contact from "%s"', (text, type, names, phones, emails) => {
  const { firstname, lastname, name, fields } = quickContact(text, type, home);
  expect([firstname, lastname, name]).toEqual(names);
  expect(fields!['group_contact']!.map(([field]) => field!.value)).toEqual([phones, emails]);
});

// The date 1990-05-17 is expected as 17051990. Without a birthday, the closing `$` proves that
// nothing follows the number.
it("passes the birthday to the federal revenue's page, if it is known", () => {
  expect(revenueAddress('cpf', '52998224725', '1990-05-17')).toMatch(
    /\/servicos\/cpf\/.*\?cpf=52998224725&nascimento=17051990$/,
  );
  expect(revenueAddress('cpf', '52998224725', null)).toMatch(/\?cpf=52998224725$/);
  expect(revenueAddress('cnpj', '11.222.333/0001-81')).toMatch(/\/Servicos\/cnpjreva\/.*\?cnpj=11.222.333%2F0001-81$/);
});
