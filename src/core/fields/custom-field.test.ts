import { type FieldGroups, toFieldValues } from './custom-field';

it('takes the values of fields that come without their definitions, and unmasks only amounts', () => {
  const email = { field_id: 'email', value: ['a@b.com'] };
  const income = { field_id: 'income', value: '1.500,00', configuration: { type: 'Currency' } };
  const groups = { group_contact: [[email, income]] } as unknown as FieldGroups;
  expect(toFieldValues(groups, () => 1500)).toEqual([email, { field_id: 'income', value: 1500 }]);
});
