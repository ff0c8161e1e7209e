import type { DocumentSummary } from '../document';

/** Links and people, to distinguish documents with the same name. */
export function aboutOf(
  { lease, contract, contacts, deal, property }: DocumentSummary,
  say: (key: string) => string,
): string {
  const people = [...new Set(contacts.map(({ name }) => name))].join(', ');
  // The stored title is in the language of the user who linked the record.
  const agreement = lease ? `${say('lease')} ${lease.code}` : contract && `${say('contract')} ${contract.code}`;
  return [agreement, people || deal?.title || property?.address].filter(Boolean).join(' · ');
}
