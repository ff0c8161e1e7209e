import { differ } from '#core/utils/differ';

/** What was edited, and no more: what somebody else has changed meanwhile stays. */
export function changesOf<T extends object>(before: T, after: T): Partial<T> {
  const fields = Object.keys(after) as (keyof T)[];
  const changed = fields.filter((field) => differ(after[field], before[field]));
  return Object.fromEntries(changed.map((field) => [field, after[field]])) as Partial<T>;
}
