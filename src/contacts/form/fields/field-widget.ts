import type { CustomField, FieldGroups } from '#core/fields/custom-field';
import { type FieldInput, inputOf } from '#core/fields/field-input';

/** How a configurable field is edited. */
export type FieldWidget =
  | 'phones'
  | 'emails'
  | 'social_networks'
  | 'cpf'
  | 'cnpj'
  | 'postal_code'
  | 'city'
  | 'state'
  | 'marital_status'
  | FieldInput;

/** Built-in fields that are more than their kind of value tells. */
const OWN: Record<string, FieldWidget> = {
  phone: 'phones',
  email: 'emails',
  social_network: 'social_networks',
  cpf: 'cpf',
  cnpj: 'cnpj',
  zipcode: 'postal_code',
  city: 'city',
  state: 'state',
  marital_status: 'marital_status',
};

export function widgetOf(field: CustomField): FieldWidget {
  return OWN[field.field_id] ?? inputOf(field);
}

/** Whether the field has its place in the group's rows; the others are sent along, or stand in a block of their own. */
export function isShown({ field_id, configuration }: CustomField): boolean {
  return !!configuration.showingroup && field_id !== 'gender' && configuration.typevalue !== 'tradingname';
}

/** The groups that a new record shows at once; the others wait until they are wanted. */
const ALWAYS_OPEN = ['group_contact', 'social_network'];

export function isFolded(group: string, formType: string, unfolded: ReadonlySet<string>): boolean {
  return formType !== 'edit' && !ALWAYS_OPEN.includes(group) && !unfolded.has(group);
}

/** The groups that have something to show, in their order. */
export function shownGroups(groups: FieldGroups | null): string[] {
  return Object.entries(groups ?? {}).flatMap(([key, rows]) => (rows.flat().some(isShown) ? key : []));
}
