import { editedOver } from '#core/utils/edited-over';
import { allFields, type CustomField, type FieldGroups, findField } from './custom-field';

/** The edited part of a record, which may have configurable fields. */
export type Edits = object & { fields?: FieldGroups | null };

const listFields = ({ fields }: Edits): CustomField[] => allFields(fields).filter(({ value }) => Array.isArray(value));

export const hasLists = (edits: Edits): boolean =>
  Object.values(edits).some((value) => Array.isArray(value)) || listFields(edits).length > 0;

/**
 * Merges the edited lists into those of the latest record `now`, line by line. Other edits stay as they are. `clashes`
 * gets the names of lines that others have changed too.
 */
export function mergedEdits<T extends Edits>(edits: T, before: Edits, now: Edits, clashes?: string[]): T {
  const lists = Object.entries(now).filter(([name]) => Array.isArray(edits[name as keyof T]));
  const merged = editedOver(edits, before, Object.fromEntries(lists), clashes);
  if (!edits.fields) return merged;
  const valueIn = ({ fields }: Edits, id: string): { value: unknown } => ({
    value: findField(fields, id)?.value ?? [],
  });
  const field = (one: CustomField): CustomField =>
    Array.isArray(one.value) && findField(now.fields, one.field_id)
      ? {
          ...one,
          ...editedOver({ value: one.value }, valueIn(before, one.field_id), valueIn(now, one.field_id), clashes),
        }
      : one;
  const fields = Object.entries(edits.fields).map(([group, rows]) => [group, rows.map((row) => row.map(field))]);
  return { ...merged, fields: Object.fromEntries(fields) as FieldGroups };
}
