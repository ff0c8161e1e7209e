import type { EntryAction } from '#contacts/contact';

interface Entry {
  action?: EntryAction;
}

export const isPresent = ({ action }: Entry): boolean => action !== 'DELETE';

/** Removes a new entry from the list. A stored entry stays, marked for deletion on the server. */
export function withoutEntry<T extends Entry>(entries: readonly T[], entry: T): T[] {
  if (entry.action === 'POST') return entries.filter((other) => other !== entry);
  return entries.map((other) => (other === entry ? { ...other, action: 'DELETE' } : other));
}
