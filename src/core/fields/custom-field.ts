/** How a field is entered. Built-in fields have kinds of their own, such as "phone" or "Cpf". */
export type FieldType =
  'Input' | 'Select' | 'Checkbox' | 'Currency' | 'Date' | 'phone' | 'email' | 'Cpf' | 'CNPJ' | 'social_network';

export interface FieldConfiguration {
  type: FieldType;
  /** "string", "date", "int", "long" or "float"; some built-in fields are told by a word of their own. */
  typevalue: string;
  /** "currency", "date" or empty. */
  mask?: string;
  multiple?: boolean;
  /** What can be chosen. */
  values?: string[];
  /** A pattern that a typed text must match. */
  validate?: string;
  /** Whether forms show the field in its group. */
  showingroup?: boolean | 1 | 0;
  [more: string]: unknown;
}

/** A configurable field of a record: its definition and, with a record, its value. */
export interface CustomField {
  field_id: string;
  /** A translation key, or the agency's own words. */
  name: string;
  active?: boolean;
  required?: boolean;
  /** Built in, not made by the agency. */
  default?: boolean;
  show_on_website?: boolean;
  /** The place within the group. */
  position?: number;
  group_name?: string;
  group_position?: number;
  /** For fields of deals. */
  pipelines_groups?: { db_id: string; name: string }[];
  pipelines_groups_key?: string[];
  configuration: FieldConfiguration;
  value?: unknown;
}

/** The fields of a record as forms and details show them: by group, in rows. */
export type FieldGroups = Record<string, CustomField[][]>;

export interface CustomFieldValue {
  field_id: string;
  value: unknown;
}

/** Every field of the groups, in their order. */
export function allFields(groups: FieldGroups | null | undefined): CustomField[] {
  return Object.values(groups ?? {}).flat(2);
}

export function findField(
  groups: FieldGroups | null | undefined,
  fieldId: string,
  group?: string,
): CustomField | undefined {
  return (group ? (groups?.[group] ?? []).flat() : allFields(groups)).find((field) => field.field_id === fieldId);
}

/** The groups with another value in the field; the ones given stay as they are. */
export function withFieldValue(groups: FieldGroups, fieldId: string, value: unknown): FieldGroups {
  const change = (field: CustomField): CustomField => (field.field_id === fieldId ? { ...field, value } : field);
  return Object.fromEntries(Object.entries(groups).map(([key, rows]) => [key, rows.map((row) => row.map(change))]));
}

/** Whether a field holds an amount, which travels as a plain number. */
export function isAmount({ configuration }: Partial<CustomField>): boolean {
  // A record that another area puts together has values alone.
  if (!configuration) return false;
  return configuration.type === 'Currency' || configuration.typevalue === 'float' || configuration.mask === 'currency';
}

/** "1.500,00", "R$ 1.500,00", "-R$ 1.500,00". */
const MASKED = /^\s*-?(?:[A-Z]{0,3}\p{Sc})?\s*-?\d[\d.,]*\s*$/u;

/** The values alone, as the server takes them; amounts that still carry their mask lose it. */
export function toFieldValues(
  groups: FieldGroups | null | undefined,
  unmask: (text: string | number) => number,
): CustomFieldValue[] {
  return allFields(groups).map((field) => {
    const { field_id, value = null } = field;
    // Other words are from before the field held an amount, and stay.
    const masked = isAmount(field) && typeof value === 'string' && MASKED.test(value);
    return { field_id, value: masked ? unmask(value) : value };
  });
}
