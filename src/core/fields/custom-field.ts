/** The input of a field. Built-in fields have their own, such as "phone" or "Cpf". */
export type FieldType =
  'Input' | 'Select' | 'Checkbox' | 'Currency' | 'Date' | 'phone' | 'email' | 'Cpf' | 'CNPJ' | 'social_network';

export interface FieldConfiguration {
  type: FieldType;
  /** "string", "date", "int", "long" or "float"; some built-in fields have a value of their own. */
  typevalue: string;
  /** "currency", "date" or empty. */
  mask?: string;
  multiple?: boolean;
  /** The options of a "Select". */
  values?: string[];
  /** A regular expression that typed texts must match. */
  validate?: string;
  /** Whether forms show the field in its group. */
  showingroup?: boolean | 1 | 0;
  [more: string]: unknown;
}

/** A configurable field of a record: its definition and, with a record, its value. */
export interface CustomField {
  field_id: string;
  /** A translation key for built-in fields, or the agency's own text. */
  name: string;
  active?: boolean;
  required?: boolean;
  /** Built in, not created by the agency. */
  default?: boolean;
  show_on_website?: boolean;
  /** Order within the group. */
  position?: number;
  group_name?: string;
  group_position?: number;
  /** Only for fields of deals. */
  pipelines_groups?: { db_id: string; name: string }[];
  pipelines_groups_key?: string[];
  configuration: FieldConfiguration;
  value?: unknown;
}

/** The fields of a record by group and row, as forms and details show them. */
export type FieldGroups = Record<string, CustomField[][]>;

export interface CustomFieldValue {
  field_id: string;
  value: unknown;
}

/** The fields of all groups, in order. */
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

/** A copy of the groups with another value in the field. */
export function withFieldValue(groups: FieldGroups, fieldId: string, value: unknown): FieldGroups {
  const change = (field: CustomField): CustomField => (field.field_id === fieldId ? { ...field, value } : field);
  return Object.fromEntries(Object.entries(groups).map(([key, rows]) => [key, rows.map((row) => row.map(change))]));
}

/** Whether the field holds an amount of money, which is sent as a plain number. */
export function isAmount({ configuration }: Partial<CustomField>): boolean {
  // Some areas build records whose fields have only a value.
  if (!configuration) return false;
  return configuration.type === 'Currency' || configuration.typevalue === 'float' || configuration.mask === 'currency';
}

/** "1.500,00", "R$ 1.500,00", "-R$ 1.500,00". */
const MASKED = /^\s*-?(?:[A-Z]{0,3}\p{Sc})?\s*-?\d[\d.,]*\s*$/u;

/** The field values as the server takes them. Amounts that are still formatted are turned into numbers. */
export function toFieldValues(
  groups: FieldGroups | null | undefined,
  unmask: (text: string | number) => number,
): CustomFieldValue[] {
  return allFields(groups).map((field) => {
    const { field_id, value = null } = field;
    // A text such as "to be agreed" was stored before the field became an amount. Send it back unchanged.
    const masked = isAmount(field) && typeof value === 'string' && MASKED.test(value);
    return { field_id, value: masked ? unmask(value) : value };
  });
}
