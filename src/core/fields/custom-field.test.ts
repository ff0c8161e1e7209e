/*
 * Checks how field values are judged and sent back. Each case of the table goes through the fit
 * check, the fault check and the conversion for the server, because a value of an older type must
 * neither block saving nor be altered.
 */
import { type CustomField, type FieldGroups, toFieldValues } from './custom-field';
import { fitsInput, inputFault } from './field-input';

it('returns values of fields without definitions unchanged, and unmasks only amounts', () => {
  const email = { field_id: 'email', value: ['a@b.com'] };
  const income = { field_id: 'income', value: '1.500,00', configuration: { type: 'Currency' } };
  // The minus sign stands before the currency sign here, and the text must still count as a
  // formatted amount.
  const debt = { ...income, field_id: 'debt', value: '-R$ 1.500,00' };
  const groups = { group_contact: [[email, income, debt]] } as unknown as FieldGroups;
  expect(toFieldValues(groups, () => 1500)).toEqual([
    email,
    { field_id: 'income', value: 1500 },
    { field_id: 'debt', value: 1500 },
  ]);
});

// A choice only has to be text, so "c" fits although it isn't in the list. The stored date is a
// string too, but its time part keeps it from counting as text.
it.each([
  ['a text where a date belongs', { type: 'Date', typevalue: 'date' }, 'Sob consulta', false],
  ['a number where a date belongs', { type: 'Date', typevalue: 'date' }, 12, false],
  ['a day', { type: 'Date', typevalue: 'date' }, '2026-03-01', true],
  ['a text where an amount belongs', { type: 'Currency', typevalue: 'float' }, 'Apto 12', false],
  ['several choices where one belongs', { type: 'Select', typevalue: 'string', values: ['a', 'b'] }, ['a', 'b'], false],
  ['a choice that is offered no longer', { type: 'Select', typevalue: 'string', values: ['a', 'b'] }, 'c', true],
  ['a text where a number belongs', { type: 'Input', typevalue: 'long' }, 'Sob consulta', false],
  ['a registration number', { type: 'Input', typevalue: 'long', validate: '[\\.0-9_-]*' }, '12.345-6', true],
  ['a date where a text belongs', { type: 'Input', typevalue: 'string' }, '2026-05-07T03:00:00.000Z', false],
  ['a number where a choice belongs', { type: 'Select', typevalue: 'string', values: ['a', 'b'] }, 3, false],
] as const)('tells whether %s fits, and sends it back as it is', (_, configuration, value, fits) => {
  const field = { field_id: 'x', name: 'X', configuration, value } as unknown as CustomField;
  expect([fitsInput(field), inputFault(field)]).toEqual([fits, undefined]);
  // The converter returns 0, so a value wrongly taken for a formatted amount would show up as 0.
  expect(toFieldValues({ group: [[field]] }, () => 0)).toEqual([{ field_id: 'x', value }]);
});
