import { EMAIL_PATTERN, TAX_NUMBER_PATTERN } from '#core/agency/field-pattern';
import { findRefusal } from '#core/requests/find-refusal';
import { editedOver } from '#core/utils/edited-over';
import type { Clash } from '#core/utils/merged-lines';
import {
  CustomFieldsTab,
  type DefinitionGroups,
  type FieldDefinition,
  type FieldGroupOption,
  nextPosition,
} from './field-definition';
import { fieldRefusals } from './server-refusals';

type Configuration = FieldDefinition['configuration'];

/** The types of fields, as the form names them. */
export const fieldTypes = [
  { name: 'custom_field_type_text', typevalue: 'string' },
  { name: 'custom_field_type_multiple_texts', typevalue: 'string' },
  { name: 'date', typevalue: 'date' },
  { name: 'custom_field_type_number_int', typevalue: 'long' },
  { name: 'custom_field_type_number_float', typevalue: 'float' },
  { name: 'currency', typevalue: 'float' },
] as const;
export type FieldTypeName = (typeof fieldTypes)[number]['name'];

/** The available checks for texts. For "RegEx" the user types the pattern. */
export const fieldValidations = [
  { name: 'none', pattern: '' },
  { name: 'email', pattern: EMAIL_PATTERN },
  { name: 'CPF/CNPJ', pattern: TAX_NUMBER_PATTERN },
  { name: 'CEP', pattern: '(^[0-9]{5})-?([0-9]{3}$)' },
  {
    name: 'URL',
    pattern: String.raw`((http|https)://)[-a-zA-Z0-9@:%._\+~#?&//=]{2,256}\.[a-z]{2,6}\b([-a-zA-Z0-9@:%._\+~#?&//=]*)`,
  },
  { name: 'RegEx', pattern: null },
] as const;
export type FieldValidationName = (typeof fieldValidations)[number]['name'];

const NUMBER_PATTERN = String.raw`[\.0-9_-]*`;

/** The form's type for a stored definition; undefined until a type is chosen. */
export function fieldTypeName({ typevalue, multiple, mask }: Configuration): FieldTypeName | undefined {
  if (typevalue === 'string') return multiple ? 'custom_field_type_multiple_texts' : 'custom_field_type_text';
  if (typevalue === 'date') return 'date';
  if (typevalue === 'int' || typevalue === 'long') return 'custom_field_type_number_int';
  if (typevalue === 'float' && mask !== 'currency') return 'custom_field_type_number_float';
  return mask === 'currency' ? 'currency' : undefined;
}

export function fieldValidationName(pattern: string): FieldValidationName {
  return fieldValidations.find((option) => option.pattern === pattern)?.name ?? 'RegEx';
}

/** Whether a typed pattern is a valid regular expression. */
export function isPattern(pattern: string): boolean {
  try {
    return !!new RegExp(pattern);
  } catch {
    return false;
  }
}

/** Removes settings that the new type doesn't have, because the form couldn't change them any more. */
export function withFieldType(field: FieldDefinition, name: FieldTypeName): FieldDefinition {
  const { typevalue } = fieldTypes.find((type) => type.name === name)!;
  const money = name === 'currency' ? ({ type: 'Currency', mask: 'currency' } as const) : { mask: '' };
  return {
    ...field,
    required: field.required && name !== 'date',
    configuration: {
      ...field.configuration,
      typevalue,
      multiple: name === 'custom_field_type_multiple_texts',
      validate: name === 'custom_field_type_text' ? field.configuration.validate : '',
      ...money,
    },
  };
}

/** Moves the field to the next free position in another group. Additional costs of a property are always amounts. */
export function withFieldGroup(
  field: FieldDefinition,
  group: FieldGroupOption,
  groups: DefinitionGroups,
): FieldDefinition {
  const moved = {
    ...field,
    group_name: group.name,
    group_position: group.reference,
    position: nextPosition(groups, group.name),
  };
  return group.name === 'additional_values' ? withFieldType(moved, 'currency') : moved;
}

/** The keys of all pipeline groups with one of these names. Groups of the same name are chosen together. */
export function pipelineGroupKeys(
  groups: readonly { db_id: string; name: string }[],
  names: readonly string[],
): string[] {
  return groups.filter((group) => names.includes(group.name)).map((group) => group.db_id);
}

/** The definition to store. Its input kind depends on its type and options. */
export function preparedField(field: FieldDefinition, tab: CustomFieldsTab): FieldDefinition {
  const configuration = { ...field.configuration, ...entryOf(field.configuration) };
  if (tab === CustomFieldsTab.properties) Object.assign(configuration, PROPERTY_MEMBERS);
  return { ...field, configuration };
}

function entryOf({ typevalue, multiple, mask, values }: Configuration): Partial<Configuration> {
  if (typevalue === 'string') return { type: multiple ? 'Checkbox' : values.length ? 'Select' : 'Input' };
  if (typevalue === 'date') return { type: 'Date', mask: 'date', values: [''] };
  if (['int', 'float', 'long'].includes(typevalue) && mask !== 'currency')
    return { type: 'Input', values: [''], validate: NUMBER_PATTERN };
  return {};
}

/** The user's edits over the latest definition. Its input kind depends on its options, which others may have changed. */
export function overLatestField(
  edited: FieldDefinition,
  before: FieldDefinition,
  latest: FieldDefinition,
  tab: CustomFieldsTab,
  clashes?: Clash[],
): FieldDefinition {
  const configuration = editedOver(edited.configuration, before.configuration, latest.configuration, clashes);
  const field = { ...editedOver(edited, before, latest, clashes), configuration };
  return field.default ? field : preparedField(field, tab);
}

const PROPERTY_MEMBERS = {
  typeresidential: false,
  typecommercial: false,
  typerural: false,
  typelandlot: false,
  inactive: false,
  require_value: false,
  typebox: false,
  url: '',
  description: '',
};

/** The translation key of the first mistake; undefined if the definition is complete. */
export function fieldFault(field: FieldDefinition, tab: CustomFieldsTab): string | undefined {
  const { configuration } = field;
  if (configuration.multiple && !configuration.values.length) return 'custom_field_values_not_found';
  if (!field.name) return 'custom_field_name_not_found';
  if (!field.field_id) return 'custom_field_field_id_not_found';
  if (!field.position) return 'custom_field_position_not_found';
  if (!configuration.typevalue) return 'custom_field_type_not_found';
  if (tab === CustomFieldsTab.deals_and_cards && !field.pipelines_groups_key)
    return 'custom_field_pipeline_group_not_found';
  return undefined;
}

const REFUSALS = {
  fieldIdTaken: 'custom_field_error_field_id',
  fieldPositionTaken: 'custom_field_error_field_position',
};

export function fieldErrorKey(message: string): string {
  return findRefusal(message, fieldRefusals, REFUSALS, { exact: true }) ?? 'custom_field_create_error';
}
