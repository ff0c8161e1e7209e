import { differ } from '#core/utils/differ';
import { type Clash, hasNamedLines, mergedLines, valuesClash } from '#core/utils/merged-lines';

type Members = Record<string, unknown>;

const isGroup = (value: unknown): value is Members =>
  value !== null && typeof value === 'object' && !Array.isArray(value);

/**
 * Only the properties that the user has changed. The others may be outdated, because other users may have saved the
 * record since.
 */
export function editsOf<T extends object>(edited: T, before: object): Partial<T> {
  return Object.fromEntries(
    Object.entries(edited).filter(([member, value]) => differ(value, (before as Members)[member])),
  ) as Partial<T>;
}

/**
 * The current record `now` with the user's changes: `edited` compared to `before`. Lists are merged line by line. If
 * both have changed the same line or value, the user's edit counts, and `clashes` names it.
 */
export function editedOver<T extends object>(edited: T, before: object, now: object, clashes?: Clash[]): T {
  const merged = Object.entries(now).map(([member, latest]: [string, unknown]) => {
    const [own, old] = [(edited as Members)[member], (before as Members)[member]];
    return [member, mergedValue(own, old, latest, { member }, clashes)];
  });
  return { ...edited, ...Object.fromEntries(merged) };
}

/** The same for a single value or list. `clashes` gets `name` if others have changed the whole value. */
export function mergedValue(own: unknown, old: unknown, latest: unknown, name: Clash, clashes?: Clash[]): unknown {
  if (!differ(own, old)) return latest;
  const known = old ?? [];
  if (Array.isArray(own) && hasNamedLines(known) && hasNamedLines(latest))
    return mergedLines(own as unknown[], known, latest, clashes);
  if (valuesClash(own, old, latest)) clashes?.push(name);
  return own;
}

/** The same for a record whose properties are groups. Only the groups in `groups` are returned. */
export function editedGroups<T extends object>(groups: T, before: object, now: object, clashes?: Clash[]): T {
  const merged = Object.entries(groups).map(([name, group]: [string, unknown]) => {
    const [old, latest] = [(before as Members)[name], (now as Members)[name]];
    if (isGroup(group) && isGroup(old) && isGroup(latest)) return [name, editedOver(group, old, latest, clashes)];
    if (latest === undefined) return [name, group];
    return [name, mergedValue(group, old, latest, { member: name }, clashes)];
  });
  return Object.fromEntries(merged) as T;
}
