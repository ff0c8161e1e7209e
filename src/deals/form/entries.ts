import type { EntryAction } from '#contacts/contact';

interface Entry {
  action?: EntryAction;
}

export const isPresent = ({ action }: Entry): boolean => action !== 'DELETE';

/** An entry that was never stored is taken out; a stored one stays, marked, until the server has heard of it. */
export function withoutEntry<T extends Entry>(entries: readonly T[], entry: T): T[] {
  if (entry.action === 'POST') return entries.filter((other) => other !== entry);
  return entries.map((other) => (other === entry ? { ...other, action: 'DELETE' } : other));
}
