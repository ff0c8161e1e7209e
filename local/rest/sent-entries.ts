import type { EntryAction } from '#contacts/contact';

/**
 * A stored list after a client has sent its own copy of it: entries say for themselves that they are
 * new, changed or to go, and those that say nothing stay as they are.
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
