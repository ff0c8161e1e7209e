/*
 * Checks how phones become WhatsApp addresses, which phones of a contact are offered, and which
 * template is preselected.
 */
import type { TextTemplate } from '../text-template';
import { phonesOf, preselected, whatsAppAddress } from './whatsapp-message';

// A number without a country code counts as Brazilian, even with the area code 55. The leading 0
// falls away for France but stays for Italy, and Argentina's mobile 15 turns into a 9 after the
// country code.
it.each([
  [{ number: '(11) 97412-5580', country_code: '+55' }, '5511974125580'],
  [{ number: '011 97412-5580' }, '5511974125580'],
  [{ number: '(55) 99123-4567' }, '5555991234567'],
  [{ number: '912 345 678', country_code: '+351' }, '351912345678'],
  [{ number: '+1 202 555 0100' }, '12025550100'],
  [{ number: '099 123 456', country_code: '+598' }, '59899123456'],
  [{ number: '06 12 34 56 78', country_code: '+33' }, '33612345678'],
  [{ number: '07700 900123', country_code: '+44' }, '447700900123'],
  [{ number: '090-1234-5678', country_code: '+81' }, '819012345678'],
  [{ number: '011 15 2345-6789', country_code: '+54' }, '5491123456789'],
  [{ number: '06 698 12345', country_code: '+39' }, '390669812345'],
  [{ number: '359 1234', country_code: '+1242' }, '12423591234'],
  [undefined, ''],
])('hands %j to WhatsApp', (phone, number) => {
  // `encodeURIComponent` leaves `*` as it is, so the bold marks reach WhatsApp unchanged.
  expect(whatsAppAddress(phone, '*Oi* & até\n#1')).toBe(`https://wa.me/${number}?text=*Oi*%20%26%20at%C3%A9%0A%231`);
});

it("offers the numbers of the contact's fields first, and each once", () => {
  const [one, two, three] = ['(11) 3333-0001', '(11) 3333-0002', '(11) 3333-0003'].map((number) => ({ number }));
  const field_values = [{ field_id: 'phone', value: [three] }];
  // The given number is `two` without punctuation, so it counts as a duplicate and the earlier
  // object stays.
  expect(phonesOf({ db_id: 1, field_values, phones: [one!, two!] }, { number: '1133330002' })).toEqual([
    three,
    one,
    two,
  ]);
  expect(phonesOf({ db_id: 1, phone: null }, one)).toEqual([one]);
});

it.each([
  ['c', true, 'c'],
  ['gone', true, 'b'],
  ['gone', false, 'a'],
])('preselects for the key %s', (key, forDocument, chosen) => {
  // No template has the key `gone`, so its cases are decided by a phrase that is only part of the
  // title in `b`.
  const titles = { a: 'Imóvel liberado para locação online', b: 'Novo: Documento solicitado', c: 'Outro' };
  const templates = Object.entries(titles).map(([db_id, title]) => ({ db_id, title }) as TextTemplate);
  expect(preselected(templates, key, forDocument)?.db_id).toBe(chosen);
});
