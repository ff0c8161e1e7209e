import type { CustomField, FieldGroups } from '#core/fields/custom-field';
import { type FieldInput, inputOf } from '#core/fields/field-input';

/** The input that edits a configurable field. */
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

/** Built-in fields with an input of their own, whatever their value type. */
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

/** Whether the field is shown in its group. Others are only saved, or shown elsewhere in the form. */
export function isShown({ field_id, configuration }: CustomField): boolean {
  return !!configuration.showingroup && field_id !== 'gender' && configuration.typevalue !== 'tradingname';
}

/** Groups that are open in the form of a new contact; the others start folded. */
const ALWAYS_OPEN = ['group_contact', 'social_network'];

export function isFolded(group: string, formType: string, unfolded: ReadonlySet<string>): boolean {
  return formType !== 'edit' && !ALWAYS_OPEN.includes(group) && !unfolded.has(group);
}

/** The keys of groups with visible fields, in their order. */
export function shownGroups(groups: FieldGroups | null): string[] {
  return Object.entries(groups ?? {}).flatMap(([key, rows]) => (rows.flat().some(isShown) ? key : []));
}
