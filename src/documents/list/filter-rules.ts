import type { DocumentListFilter } from '../document';

export type KindChoice = NonNullable<DocumentListFilter['document_type']>;
export type StatusChoice = NonNullable<DocumentListFilter['status']>;

const SIGNING: readonly StatusChoice[] = ['waiting_signature', 'signed', 'canceled'];

/** The kinds in the filter, each with the statuses that its documents can stay in. */
const STATUSES: Partial<Record<KindChoice, readonly StatusChoice[]>> = {
  all: ['all', 'draft', 'pending_safe_creation', ...SIGNING, 'file_save'],
  electronic_signature: ['all', 'draft', 'pending_safe_creation', ...SIGNING],
  face_to_face_signature: ['all', 'draft', ...SIGNING],
  notify_signers: ['all', 'draft', 'notified_signers'],
  attach_file: ['file_save'],
} satisfies Record<Exclude<KindChoice, 'request_document'>, readonly StatusChoice[]>;

export const documentTypeList = Object.keys(STATUSES) as KindChoice[];

export const statusesOf = (kind: KindChoice = 'all'): readonly StatusChoice[] => STATUSES[kind] ?? [];

/** Resets a status that documents of the chosen kind can't have. */
export function setDocumentStatus(filter: DocumentListFilter): DocumentListFilter {
  const { document_type = 'all', status = 'all' } = filter;
  const statuses = statusesOf(document_type);
  return { ...filter, document_type, status: statuses.includes(status) ? status : (statuses[0] ?? 'all') };
}
