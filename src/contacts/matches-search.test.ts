/*
 * Checks which typed texts find one sample contact, by name, code, phone, document and e-mail
 * address.
 */
import type { CustomField } from '#core/fields/custom-field';
import { type ContactSearchType, fillContact } from './contact';
import { matchesSearch } from './matches-search';

const field = (field_id: string, value: unknown): CustomField => ({
  field_id,
  name: '',
  value,
  configuration: { type: 'Input', typevalue: 'string' },
});
const joao = fillContact({
  type: 'person',
  code: '12',
  fullname: 'João da Silva',
  fields: {
    a: [
      [
        field('phone', [{ country_code: '+55', number: '(11) 98422-1706' }]),
        field('email', ['joao@correio.exemplo']),
        field('cpf', '529.982.247-25'),
      ],
    ],
  },
});

// Only beginnings of words match, so "ilva" doesn't find "Silva". An empty CPF gives no wanted
// words and so finds nobody. "984221706" matches the form of the phone without country and area.
it.each<[ContactSearchType, string, boolean]>([
  ['name_begins_with', 'joao sil', true],
  ['name_begins_with', 'ilva', false],
  ['name_begins_with', '12', true],
  ['name_begins_with', '0', false],
  ['phone_number', '984221706', true],
  ['cpf', '529982', true],
  ['cpf', '', false],
  ['email', 'JOAO@', true],
])('finds by %s "%s": %s', (type, text, found) => expect(matchesSearch(joao, type, text)).toBe(found));
