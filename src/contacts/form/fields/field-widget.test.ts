/*
 * Checks how a field's configuration decides its input, its error key and whether its group starts
 * folded. The tables run real configurations through widgetOf and fieldFault, with one small
 * builder supplying the defaults.
 */
import type { CustomField, FieldConfiguration } from '#core/fields/custom-field';
import { fieldFault } from './field-faults';
import { isFolded, widgetOf } from './field-widget';

/**
 * Builds a visible text field without a value. The second argument changes single configuration
 * entries, the third the field itself, such as its value or the required flag.
 */
const field = (
  field_id: string,
  configuration: Partial<FieldConfiguration> = {},
  more: Partial<CustomField> = {},
): CustomField => ({
  field_id,
  name: field_id,
  configuration: { type: 'Input', typevalue: 'string', showingroup: true, ...configuration },
  ...more,
});

// The field's id wins over its type: city and branch have the same configuration, but only city
// has an input of its own. The rows without such an id get their input from type and typevalue.
it.each<[string, Partial<FieldConfiguration>, string]>([
  ['phone', { type: 'phone', multiple: true }, 'phones'],
  ['cpf', { type: 'Cpf' }, 'cpf'],
  ['city', {}, 'city'],
  ['pets', { type: 'Select', values: ['Sim', 'Não'] }, 'choice'],
  ['interests', { type: 'Checkbox', multiple: true, values: ['Comprar'] }, 'choices'],
  ['since', { type: 'Date', typevalue: 'date', values: [''] }, 'date'],
  ['income', { type: 'Currency', typevalue: 'float', mask: 'currency' }, 'currency'],
  ['height', { typevalue: 'float', values: [''] }, 'decimal'],
  ['children', { typevalue: 'int', values: [''] }, 'integer'],
  ['registration', { typevalue: 'long', values: [''] }, 'number_text'],
  ['branch', {}, 'text'],
])('edits %s %o as %s', (id, configuration, widget) => expect(widgetOf(field(id, configuration))).toBe(widget));

// Gender fails although it is hidden and not marked as required, while a hidden rg passes even
// when required. The CPF ends in 24 where its check digits are 25, and the plate has two letters
// where its pattern wants three.
it.each<[string, CustomField, string | undefined]>([
  ['an empty gender', field('gender', { type: 'Select', showingroup: false }), 'field_required'],
  ['an empty field', field('rg'), undefined],
  ['a field that the agency requires', field('rg', {}, { required: true, value: '' }), 'field_required'],
  ['a required field that nobody sees', field('rg', { showingroup: false }, { required: true }), undefined],
  [
    'a phone row that nobody filled',
    field('phone', {}, { required: true, value: [{ number: ' ' }] }),
    'field_required',
  ],
  ['a wrong CPF', field('cpf', {}, { value: '529.982.247-24' }), 'cpf_invalid'],
  ['one wrong address of two', field('email', {}, { value: ['ana@kavori.local', 'ana@'] }), 'email_invalid'],
  ['an address row that nobody filled', field('email', {}, { value: ['ana@kavori.local', ''] }), undefined],
  ['half a child', field('children', { typevalue: 'long' }, { value: 1.5 }), 'number_not_whole'],
  [
    'a text that misses its pattern',
    field('plate', { validate: '[A-Z]{3}\\d{4}' }, { value: 'AB1234' }),
    'field_invalid',
  ],
])('finds the mistake in %s', (_, wrong, message) => expect(fieldFault(wrong)).toBe(message));

it('keeps groups of a new contact open once they were opened, and opens all for an existing one', () => {
  const folded = (group: string, type: string, unfolded: string[] = []): boolean =>
    isFolded(group, type, new Set(unfolded));
  // Any form type other than 'edit' folds the address group, even an empty one.
  expect([folded('group_contact', 'add'), folded('group_address', 'add'), folded('group_address', '')]).toEqual([
    false,
    true,
    true,
  ]);
  // Either reason is enough to open the group: it was unfolded before, or the form edits an
  // existing contact.
  expect([folded('group_address', 'add', ['group_address']), folded('group_address', 'edit')]).toEqual([false, false]);
});
