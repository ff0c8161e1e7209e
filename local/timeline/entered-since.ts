import type { RestoreRemark } from '#timeline/revision';

type IsSame<T> = (one: T, other: T) => boolean;

/**
 * The entries of a record's list that were added since the revision that is being restored. `restored` are the entries
 * that the revision brings back, each at most one of today's. The surest way to recognize them comes first.
 */
export function enteredSince<T>(today: readonly T[], restored: readonly T[], ...ways: readonly IsSame<T>[]): T[] {
  const unmatched = [...restored];
  const withoutSame = (entries: readonly T[], isSame: IsSame<T>): T[] =>
    entries.filter((entry) => {
      const at = unmatched.findIndex((one) => isSame(one, entry));
      if (at >= 0) unmatched.splice(at, 1);
      return at < 0;
    });
  return ways.reduce(withoutSame, [...today]);
}

interface Billed {
  items: readonly { description: string }[];
}

/** Names the charges and credits that stayed although the restored revision didn't have them. */
export function keptItems(before: Billed | undefined, revision: Billed, restored: Billed): RestoreRemark[] {
  const isIn = (record: Billed | undefined, name: string): boolean =>
    !!record?.items.some(({ description }) => description === name);
  const names = restored.items
    .map(({ description }) => description)
    .filter((name) => isIn(before, name) && !isIn(revision, name));
  return names.length ? [{ text: 'revision_items_kept', names }] : [];
}
