/*
 * Decides which status choices fit a kind of document. The choices come from documentKinds, and
 * setDocumentStatus relies on statusesOf to keep or replace a status.
 */
import type { DocumentListFilter } from '../document';
import { DocumentKindEnum } from '../document-enums';
import { documentKinds } from '../document-kinds';

export type KindChoice = NonNullable<DocumentListFilter['document_type']>;
export type StatusChoice = NonNullable<DocumentListFilter['status']>;

const ALL: readonly StatusChoice[] = [
  'all',
  'draft',
  'pending_safe_creation',
  'waiting_signature',
  'signed',
  'canceled',
  'file_save',
];

/**
 * Kinds without a filter entry in documentKinds are not offered.
 */
export const documentTypeList: readonly KindChoice[] = [
  'all',
  ...Object.values(DocumentKindEnum).filter((kind) => documentKinds[kind].filter),
];

/** The statuses in which documents of the kind can stay. */
export function statusesOf(kind: KindChoice = 'all'): readonly StatusChoice[] {
  if (kind === 'all') return ALL;
  const statuses = documentKinds[kind].filter ?? [];
  // A single status stands alone, without 'all'. A kind without statuses gives an empty list,
  // which setDocumentStatus turns into 'all'.
  return statuses.length > 1 ? ['all', ...statuses] : statuses;
}

/** Resets a status that documents of the chosen kind can't have. */
export function setDocumentStatus(filter: DocumentListFilter): DocumentListFilter {
  const { document_type = 'all', status = 'all' } = filter;
  const statuses = statusesOf(document_type);
  return { ...filter, document_type, status: statuses.includes(status) ? status : (statuses[0] ?? 'all') };
}
