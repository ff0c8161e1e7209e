import {
  allFields,
  type CustomField,
  type FieldGroups,
  type CustomFieldValue,
  findField,
  withFieldValue,
} from '#core/fields/custom-field';
import { type Edits, mergedEdits } from '#core/fields/merged-edits';
import { sumOfShares } from '#core/money/percentages';
import type { Clash } from '#core/utils/merged-lines';
import type { OfflineDocument } from './offline-document';

interface WithFields {
  fields?: FieldGroups | null;
  field_values?: CustomFieldValue[];
}

/**
 * The properties and fields that differ from the record with which the form started. Only these are sent, because other
 * users may have changed the rest.
 */
export function changedPart<T extends object>(record: T & WithFields, before: T & WithFields): Partial<T> {
  const { fields, ...others } = record;
  const values = new Map(allFields(before.fields).map(({ field_id, value }) => [field_id, value]));
  const differs = ({ field_id, value }: CustomField): boolean => !isSame(value, values.get(field_id));
  const groups = Object.entries(fields ?? {})
    .map(([key, rows]) => [key, rows.map((row) => row.filter(differs)).filter((row) => row.length)] as const)
    .filter(([, rows]) => rows.length);
  const differing = Object.entries(others).filter(([key, value]) => !isSame(value, before[key as keyof T]));
  return {
    ...Object.fromEntries(differing),
    ...(groups.length && { fields: Object.fromEntries(groups) }),
  } as Partial<T>;
}

/** The stored fields with the given values. Fields that aren't given keep theirs. */
export function mergedFields(stored: FieldGroups | null | undefined, given: FieldGroups): FieldGroups {
  const merged = (groups: FieldGroups, { field_id, value }: CustomField): FieldGroups =>
    withFieldValue(groups, field_id, value);
  if (!stored) return given;
  const all = allFields(given).reduce(merged, { ...stored });
  for (const [group, rows] of Object.entries(given)) {
    // Add fields that the stored record doesn't have yet.
    const added = rows.filter((row) => row.some((one) => one.configuration && !findField(stored, one.field_id)));
    if (added.length) all[group] = [...(all[group] ?? []), ...added];
  }
  return all;
}

/**
 * The field values that differ from the stored record. For a record that the server has, only these are sent, because
 * other users may have changed the rest.
 */
export function changedValues(
  stored: OfflineDocument & WithFields,
  { fields }: WithFields,
): Pick<WithFields, 'field_values'> {
  if (!fields || !stored.fields || stored.db_id === '0' || stored.changed?.includes('fields')) return {};
  const before = allFields(stored.fields);
  const earlier = stored.changed?.includes('field_values') ? (stored.field_values ?? []) : [];
  const now = allFields(fields).filter(
    ({ field_id, value }) => !isSame(value, before.find((field) => field.field_id === field_id)?.value),
  );
  const values = now.map(({ field_id, value = null }) => ({ field_id, value }));
  return {
    field_values: [
      ...earlier.filter(({ field_id }) => !values.some((value) => value.field_id === field_id)),
      ...values,
    ],
  };
}

/** Names of the properties that the next upload sends: those that already wait, and those that differ in `changes`. */
export function changedKeys<T extends OfflineDocument>(stored: T, changes: Partial<T> & WithFields): string[] {
  const differing = Object.entries(changes).filter(([key, value]) => !isSame(value, stored[key as keyof T]));
  const keys = differing.map(([key]) => key).filter((key) => key !== 'fields' || !changes.field_values);
  return [...new Set([...(stored.changed ?? []), ...keys])];
}

/**
 * The changed values as they were before their first change. `edited` is the record with its new `changed` and
 * `field_values`.
 */
export function valuesBefore<T extends OfflineDocument & WithFields>(stored: T, edited: T): Pick<T, 'before'> {
  if (stored.db_id === '0') return {};
  const waiting = changedNames(stored);
  const { fields, ...values } = valuesOf(
    stored,
    changedNames(edited).filter((name) => !waiting.includes(name)),
  );
  return { before: { ...stored.before, ...values, ...inOneGroup(stored.before?.fields, fields) } };
}

/** What an upload has sent of the values that `edited` has changed. */
export const sentValues = (sent: OfflineDocument & WithFields, edited: OfflineDocument & WithFields): Edits =>
  valuesOf(sent, changedNames(edited));

/** The changed values that can be merged, because the device knows what they were before. */
export function mergeableEdits(document: OfflineDocument & WithFields): Edits {
  const { fields, ...values } = document.before ?? {};
  return valuesOf(document, [...Object.keys(values), ...allFields(fields).map(nameOf)]);
}

/**
 * The record with its changed lists merged into those of the latest one on the server. `clashes` gets the lines
 * and values that others have changed too.
 */
export function mergedOver<T extends OfflineDocument & WithFields>(document: T, latest: Edits, clashes: Clash[]): T {
  const edits = mergeableEdits(document);
  const { fields, ...lists } = withWholeShares(
    mergedEdits(edits, document.before ?? {}, latest, clashes),
    edits,
    clashes,
  );
  const merged = new Map(allFields(fields).map(({ field_id, value }) => [field_id, value]));
  const values = document.field_values?.map((one) => ({ ...one, value: merged.get(one.field_id) ?? one.value }));
  return { ...document, ...lists, ...(values && { field_values: values }) };
}

/**
 * Shares, such as those of a property's owners, may no longer add up after the merge. Services refuse these, and at the
 * upload nobody can correct them, so the user's list replaces the merged one.
 */
function withWholeShares(merged: Edits, edits: Edits, clashes: Clash[]): Edits {
  const broken = Object.entries(edits).filter(([name, own]) => {
    const list = (merged as Record<string, unknown>)[name];
    return isShared(own) && isShared(list) && sumOfShares(own) !== sumOfShares(list);
  });
  clashes.push(...broken.map(([member]) => ({ member })));
  return { ...merged, ...Object.fromEntries(broken) };
}

const isShared = (list: unknown): list is { percentage: number | string }[] =>
  Array.isArray(list) && list.every((line) => !!line && typeof line === 'object' && 'percentage' in line);

const nameOf = ({ field_id }: { field_id: string }): string => `field:${field_id}`;

/** Names of the changed properties, and of the changed fields by `nameOf`. */
const changedNames = ({ changed = [], field_values = [] }: OfflineDocument & WithFields): string[] => [
  ...changed.filter((name) => name !== 'fields' && name !== 'field_values'),
  ...(changed.includes('field_values') ? field_values.map(nameOf) : []),
];

function valuesOf(record: OfflineDocument & WithFields, names: readonly string[]): Edits {
  const members = names.filter((name) => !name.startsWith(nameOf({ field_id: '' })));
  const fields = allFields(record.fields).filter((field) => names.includes(nameOf(field)));
  const values = members.map((name) => [name, (record as unknown as Record<string, unknown>)[name]]);
  return { ...Object.fromEntries(values), ...inOneGroup({ changed: [fields] }) } as Edits;
}

function inOneGroup(...groups: (FieldGroups | null | undefined)[]): Pick<Edits, 'fields'> {
  const fields = groups.flatMap(allFields);
  return fields.length ? { fields: { changed: [fields] } } : {};
}

/** The part of a record to upload. For a record that the server has, only changed properties. */
export function sentPart<T extends OfflineDocument>(document: T): Partial<T> {
  const { changed } = document;
  if (document.db_id === '0' || !changed) return document;
  const keys = new Set(['_id', 'db_id', 'code', 'type', ...changed]);
  const written = Object.fromEntries(Object.entries(document).filter(([key]) => keys.has(key)));
  return { ...written, ...document.told } as Partial<T>;
}

/**
 * What stays beside the server's copy when it replaces the stored record: edits that the server has refused, and the
 * reason until the user has been notified.
 */
export function keptBeside<T extends OfflineDocument>(stored: T): { refused?: T; refusal?: string; action?: 'OK' } {
  const refused = stored.action === 'ERROR' ? { ...stored, refused: null } : (stored.refused as T | null | undefined);
  return {
    ...(refused && { refused }),
    ...(stored.refusal !== undefined && { refusal: stored.refusal, ...(stored.action === 'OK' && { action: 'OK' }) }),
  };
}

/**
 * The record with the edits that the server has refused, merged into what others have saved since. Forms start with it,
 * so that the user can correct the edits. A save with `refused: null` then removes them from the device.
 */
export function withRefusedEdits<T extends WithFields & { refused?: (T & OfflineDocument) | null }>(record: T): T {
  const { refused } = record;
  if (!refused) return record;
  const edited = mergedOver<T & OfflineDocument>(refused, record, []);
  const members = (refused.changed ?? []).filter((name) => name !== 'field_values');
  const values = Object.fromEntries(members.map((name) => [name, edited[name as keyof T]]));
  const fields = edited.field_values?.reduce(
    (groups, { field_id, value }) => withFieldValue(groups, field_id, value),
    record.fields ?? {},
  );
  return { ...record, ...values, ...(fields && { fields }), refused: null };
}

/** Empty texts and lists are the same as a missing value. */
export function isSame(one: unknown, other: unknown): boolean {
  const text = (value: unknown): string =>
    JSON.stringify(value === '' || (Array.isArray(value) && !value.length) ? null : (value ?? null));
  return text(one) === text(other);
}
