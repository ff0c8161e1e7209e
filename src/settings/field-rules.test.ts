/*
 * Checks the rules that turn a field definition from the form into the one to store. Most cases
 * start from `named`, which builds a complete field of one type, and pass it through a rule such
 * as `withFieldType`, `withFieldGroup`, `preparedField` or `overLatestField`. The rules return new
 * objects, so a case can reuse one field for several expectations. The last two tests cover how a
 * stored field is opened and how typed text is matched against the stored patterns.
 */
import { fitsField } from '#core/agency/field-pattern';
import {
  type CustomFieldsTab,
  type FieldDefinition,
  fieldGroupOptions,
  fillFieldDefinition,
  newFieldDefinition,
} from './field-definition';
import {
  fieldFault,
  fieldTypeName,
  type FieldTypeName,
  fieldValidationName,
  type FieldValidationName,
  fieldValidations,
  overLatestField,
  pipelineGroupKeys,
  preparedField,
  withFieldGroup,
  withFieldType,
} from './field-rules';

type Configuration = FieldDefinition['configuration'];

/**
 * The given configuration is laid over the result of `withFieldType`, so a case can set values
 * that choosing the type would have cleared, such as `validate` on a currency.
 */
function named(tab: CustomFieldsTab, type: FieldTypeName, configuration: Partial<Configuration> = {}): FieldDefinition {
  const field = withFieldType({ ...newFieldDefinition(tab), name: 'Andar', field_id: 'andar' }, type);
  return { ...field, configuration: { ...field.configuration, ...configuration } };
}

// Each row holds the type, the settings given on top of it and the part of the stored
// configuration that must result. Two options turn a text from "Input" into "Select". The currency
// row shows that `preparedField` leaves its values and pattern alone, while numbers and dates get
// `['']` as values.
it.each<[FieldTypeName, Partial<Configuration>, Partial<Configuration>]>([
  ['custom_field_type_text', {}, { type: 'Input', values: [], validate: '' }],
  ['custom_field_type_text', { values: ['Norte', 'Sul'] }, { type: 'Select', values: ['Norte', 'Sul'] }],
  ['custom_field_type_multiple_texts', { values: ['Norte', 'Sul'] }, { type: 'Checkbox', multiple: true }],
  ['custom_field_type_number_int', {}, { type: 'Input', values: [''], validate: '[\\.0-9_-]*' }],
  ['custom_field_type_number_float', {}, { type: 'Input', values: [''], validate: '[\\.0-9_-]*', mask: '' }],
  ['currency', { values: [], validate: 'x' }, { type: 'Currency', mask: 'currency', values: [], validate: 'x' }],
  ['date', {}, { type: 'Date', mask: 'date', values: [''] }],
])('stores %s as its form control needs it', (type, given, stored) => {
  const { configuration } = preparedField(named('organizations', type, given), 'organizations');
  expect(configuration).toMatchObject(stored);
  // The stored form must still be recognised as the same type, or the form would open the field as
  // another one.
  expect(fieldTypeName(configuration)).toBe(type);
});

it("removes settings that the new type doesn't have", () => {
  // `[` is not a valid expression, but changing the type only keeps or clears the pattern and
  // never parses it.
  const text = { ...named('organizations', 'custom_field_type_text', { validate: '[' }), required: true };
  // A date can't be required, so the flag is dropped here, while the currency below keeps it and
  // loses only the pattern.
  expect(withFieldType(text, 'date')).toMatchObject({ required: false, configuration: { validate: '' } });
  expect(withFieldType(text, 'currency')).toMatchObject({ required: true, configuration: { validate: '' } });
  expect(withFieldType(text, 'custom_field_type_text')).toEqual(text);
});

it('makes additional costs of a property an amount, and keeps the type in other groups', () => {
  const [other, costs] = fieldGroupOptions.properties;
  // Definitions are nested one level deeper than their group. The highest position here is 6, so
  // the next free one is 7.
  const groups = { additional_values: [[{ ...newFieldDefinition('properties'), position: 6 }]] };
  const cost = withFieldGroup(named('properties', 'custom_field_type_text'), costs!, groups);
  expect(cost).toMatchObject({
    group_position: 2,
    position: 7,
    configuration: { type: 'Currency', typevalue: 'float', mask: 'currency' },
  });
  // `groups` has no entry for this group, so counting starts at 1.
  expect(withFieldGroup(cost, other!, groups)).toMatchObject({
    group_name: 'other_information',
    group_position: 4,
    position: 1,
  });
  // Fields of properties also get a fixed set of flags and texts when they are stored, which other
  // tabs don't.
  expect(preparedField(cost, 'properties').configuration).toMatchObject({ typerural: false, url: '' });
});

it("saves a field's edits over the options that others have added", () => {
  const before = named('organizations', 'custom_field_type_text');
  // Stands for a change stored by someone else in the meantime: another position and a first
  // option.
  const latest = { ...before, position: 9, configuration: { ...before.configuration, values: ['a'] } };
  // The name comes from the edit, the position and option from the latest definition. "Select"
  // follows from the merged values, so the input kind has to be worked out after merging.
  expect(overLatestField({ ...before, name: 'Piso' }, before, latest, 'organizations')).toMatchObject({
    name: 'Piso',
    position: 9,
    configuration: { type: 'Select', values: ['a'] },
  });
});

it('returns the first mistake of an incomplete field', () => {
  // Multiple texts need at least one option, so this field is incomplete until `full` adds one.
  const field = named('deals_and_cards', 'custom_field_type_multiple_texts');
  const full = { ...field, configuration: { ...field.configuration, values: ['a'] } };
  // The first two cases have two mistakes each and so fix the order of the checks: options before
  // name, name before id. An empty list of pipeline groups counts as an answer; only a missing one
  // is a mistake.
  const cases: [FieldDefinition, string | undefined][] = [
    [{ ...field, name: '' }, 'custom_field_values_not_found'],
    [{ ...full, name: '', field_id: '' }, 'custom_field_name_not_found'],
    [{ ...full, field_id: '' }, 'custom_field_field_id_not_found'],
    [{ ...full, position: 0 }, 'custom_field_position_not_found'],
    [{ ...full, configuration: { ...full.configuration, typevalue: '' } }, 'custom_field_type_not_found'],
    [full, 'custom_field_pipeline_group_not_found'],
    [{ ...full, pipelines_groups_key: [] }, undefined],
  ];
  for (const [given, fault] of cases) expect(fieldFault(given, 'deals_and_cards')).toBe(fault);
  // Only deals and cards need pipeline groups, so the same field is complete in another tab.
  expect(fieldFault(full, 'organizations')).toBeUndefined();
});

it('opens a stored field with its pipeline groups and all properties', () => {
  const groups = [
    { db_id: '3', name: 'Vendas' },
    { db_id: '5', name: 'Locação' },
    { db_id: '8', name: 'Vendas' },
  ];
  const stored = {
    db_id: 4,
    field_id: 'entrada',
    name: 'Entrada',
    pipelines_groups: groups.slice(0, 2),
    configuration: { type: 'Input' as const, typevalue: 'string' },
  };
  // The keys come from the `db_id` of the stored groups, and the missing `values` and `validate`
  // are filled in so that the rules can read them.
  expect(fillFieldDefinition(stored, 'deals_and_cards')).toMatchObject({
    pipelines_groups_key: ['3', '5'],
    configuration: { values: [], validate: '' },
  });
  // Two groups share this name, and both keys are returned.
  expect(pipelineGroupKeys(groups, ['Vendas'])).toEqual(['3', '8']);
});

it('checks the whole text against the stored pattern, without slow patterns for addresses', () => {
  // "RegEx" has null as its pattern because the user types it, hence the fallback to a text.
  const pattern = (name: FieldValidationName): string =>
    fieldValidations.find((option) => option.name === name)!.pattern ?? '';
  expect(fitsField(pattern('CEP'), '01424-001')).toBe(true);
  // One digit too many must fail, although the first nine characters alone would match.
  expect(fitsField(pattern('CEP'), '01424-0011')).toBe(false);
  expect(fitsField(pattern('CPF/CNPJ'), '529.982.247-25')).toBe(true);
  expect(fitsField(pattern('email'), 'ana@casas.es')).toBe(true);
  // A long domain with a space near the end almost matches, which is where a pattern that
  // backtracks heavily would stall the test.
  expect(fitsField(pattern('email'), `ana@${'a'.repeat(80)}.com.s s`)).toBe(false);
  // A pattern that doesn't compile accepts any text, so a broken definition doesn't block the
  // form.
  expect(fitsField('(', 'anything')).toBe(true);
  expect(fieldValidationName(pattern('CEP'))).toBe('CEP');
  // Patterns are recognised by exact comparison, and one that isn't in the list counts as typed by
  // the user.
  expect(fieldValidationName('[a-z]+')).toBe('RegEx');
});
