import type { UserRules } from '#core/user/user-rules';

/** Leaves out rules that are null. */
function removeNullFields(rules: object): UserRules {
  const plain = (area: unknown): unknown =>
    isRecord(area)
      ? Object.fromEntries(Object.entries(area).filter(([, rule]) => rule !== null && rule !== undefined))
      : area;
  return Object.fromEntries(Object.entries(rules).map(([key, area]) => [key, plain(area)]));
}

/** The rules as the server takes them: without keys of the record and without null. */
export function rulesToSave(record: object): UserRules {
  const { db_id: _id, database: _database, ...rules } = record as Record<string, unknown>;
  return removeNullFields(rules);
}

function objectCompare(preset: object, record: object): boolean {
  return isSame(removeNullFields(preset), rulesToSave(record));
}

/** The translation key of the user's preset: the administrator, the name of the matching preset, or custom rules. */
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
