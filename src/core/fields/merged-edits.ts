import { editedGroups, mergedValue } from '#core/utils/edited-over';
import { type Clash, valuesClash } from '#core/utils/merged-lines';
import { allFields, type CustomField, type FieldGroups, findField } from './custom-field';

/** The edited part of a record, which may have configurable fields. */
export type Edits = object & { fields?: FieldGroups | null };
type Members = Record<string, unknown>;

/** Such as the features of a property by category. */
const isGroupOfLists = (value: unknown): value is Record<string, unknown[]> =>
  !!value && typeof value === 'object' && !Array.isArray(value) && Object.values(value).every(Array.isArray);

const listFields = ({ fields }: Edits): CustomField[] => allFields(fields).filter(({ value }) => Array.isArray(value));

const listsOf = ({ fields: _, ...edits }: Edits): [name: string, list: unknown][] =>
  Object.entries(edits).filter(([, value]) => Array.isArray(value) || isGroupOfLists(value));

export const hasLists = (edits: Edits): boolean => listsOf(edits).length > 0 || listFields(edits).length > 0;

/**
 * Merges the edited lists into those of the latest record `now`, line by line. Other edits stay as they are. `clashes`
 * gets the lines and values that others have changed too.
 */
export function mergedEdits<T extends Edits>(edits: T, before: Edits, now: Edits, clashes?: Clash[]): T {
  clashes?.push(...clashingValues(edits, before, now));
  const lists = listsOf(edits).map(([name, own]) => {
    const [old, latest] = [(before as Members)[name], (now as Members)[name]];
    if (isGroupOfLists(own) && isGroupOfLists(latest))
      return [name, { ...latest, ...editedGroups(own, old ?? {}, latest, clashes) }];
    return [name, Array.isArray(latest) ? mergedValue(own, old, latest, { member: name }, clashes) : own];
  });
  const merged = { ...edits, ...Object.fromEntries(lists) };
  return edits.fields ? { ...merged, fields: mergedFields(edits.fields, before, now, clashes) } : merged;
}

/** The single values that the user and others have changed. */
export function clashingValues({ fields: _, ...edits }: Edits, before: Edits, now: Edits): Clash[] {
  return Object.entries(edits).flatMap(([member, own]: [string, unknown]) => {
    const [old, latest] = [(before as Members)[member], (now as Members)[member]];
    const isSingle = !Array.isArray(own) && !isGroupOfLists(own) && latest !== undefined;
    return isSingle && valuesClash(own, old, latest) ? [{ member }] : [];
  });
}

/** Merges values with several entries, such as phones. */
function mergedFields(fields: FieldGroups, before: Edits, now: Edits, clashes?: Clash[]): FieldGroups {
  const merge = (field: CustomField): CustomField => {
    const [old, latest] = [before, now].map((record) => findField(record.fields, field.field_id));
    if (!latest) return field;
    const name = { field: field.name };
    if (Array.isArray(field.value))
      return { ...field, value: mergedValue(field.value, old?.value, latest.value ?? [], name, clashes) };
    if (valuesClash(field.value, old?.value, latest.value)) clashes?.push(name);
    return field;
  };
  return Object.fromEntries(Object.entries(fields).map(([group, rows]) => [group, rows.map((row) => row.map(merge))]));
}
