import type { DocumentSummary } from '../document';
import type { DocumentKindEnum } from '../document-enums';

export const KIND_ICONS: Record<DocumentKindEnum, string> = {
  electronic_signature: 'draw',
  face_to_face_signature: 'history_edu',
  notify_signers: 'campaign',
  attach_file: 'attach_file',
  request_document: 'upload_file',
};

/** What tells a document from others of its name: what it belongs to, and whom it is about. */
export function aboutOf(
  { lease, contract, contacts, deal, property }: DocumentSummary,
  say: (key: string) => string,
): string {
  const people = [...new Set(contacts.map(({ name }) => name))].join(', ');
  // The stored title is in the language of whoever linked it.
  const agreement = lease ? `${say('lease')} ${lease.code}` : contract && `${say('contract')} ${contract.code}`;
  return [agreement, people || deal?.title || property?.address].filter(Boolean).join(' · ');
}
