import type { UserRules } from '#core/user/user-rules';

/** The rules without what isn't set. */
function removeNullFields(rules: object): UserRules {
  const plain = (area: unknown): unknown =>
    isRecord(area)
      ? Object.fromEntries(Object.entries(area).filter(([, rule]) => rule !== null && rule !== undefined))
      : area;
  return Object.fromEntries(Object.entries(rules).map(([key, area]) => [key, plain(area)]));
}

/** The record as the server takes it: the rules alone, without its keys and without what isn't set. */
export function rulesToSave(record: object): UserRules {
  const { db_id: _id, database: _database, ...rules } = record as Record<string, unknown>;
  return removeNullFields(rules);
}

/** Whether a record's rules are exactly those of a preset. */
function objectCompare(preset: object, record: object): boolean {
  return isSame(removeNullFields(preset), rulesToSave(record));
}

/** The key of the words for what a user's rules amount to: the administrator, a preset by its name, or rules of their own. */
export function accessProfile(rules: object & { admin?: boolean | null }, presets: Record<string, object>): string {
  if (rules.admin) return 'administrator';
  const name = Object.keys(presets).find((key) => objectCompare(presets[key]!, rules));
  return name ? `rules_${name}` : 'customized';
}

const isRecord = (value: unknown): value is Record<string, unknown> =>
  value !== null && typeof value === 'object' && !Array.isArray(value);

function isSame(one: unknown, other: unknown): boolean {
  if (Array.isArray(one) && Array.isArray(other))
    return one.length === other.length && one.every((entry, i) => isSame(entry, other[i]));
  if (!isRecord(one) || !isRecord(other)) return one === other;
  const keys = Object.keys(one);
  return keys.length === Object.keys(other).length && keys.every((key) => key in other && isSame(one[key], other[key]));
}
