import type { EntryAction } from '#contacts/contact';

/**
 * Applies a list from the client to the stored one. The `action` of each entry adds, changes or deletes it. Entries
 * without an action stay unchanged.
 */
export function withEntries<Sent extends { action?: EntryAction }, T>(
  before: readonly T[],
  sent: readonly Sent[],
  same: (stored: T, entry: Sent) => boolean,
  store: (entry: Sent, stored?: T) => T,
): T[] {
  const kept = before.flatMap((stored) => {
    const entry = sent.find((one) => same(stored, one));
    if (entry?.action === 'DELETE') return [];
    return entry?.action ? [store(entry, stored)] : [stored];
  });
  const added = sent.filter((entry) => entry.action === 'POST' && !before.some((stored) => same(stored, entry)));
  return [...kept, ...added.map((entry) => store(entry))];
}
