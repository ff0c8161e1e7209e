import { differ } from '#core/utils/differ';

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

/** The current record `now` with the user's changes: `edited` compared to `before`. */
export function editedOver<T extends object>(edited: T, before: object, now: object): T {
  const kept = Object.entries(now).filter(
    ([member]) => !differ((edited as Members)[member], (before as Members)[member]),
  );
  return { ...edited, ...Object.fromEntries(kept) };
}

/** The same for a record whose properties are groups. Only the groups in `groups` are returned. */
export function editedGroups<T extends object>(groups: T, before: object, now: object): T {
  const merged = Object.entries(groups).map(([name, group]: [string, unknown]) => {
    const [old, latest] = [(before as Members)[name], (now as Members)[name]];
    if (isGroup(group) && isGroup(old) && isGroup(latest)) return [name, editedOver(group, old, latest)];
    return [name, latest === undefined || differ(group, old) ? group : latest];
  });
  return Object.fromEntries(merged) as T;
}
