import { foldAccents } from '#core/texts/fold-accents';
import type { Document, DocumentContact, DocumentSigner } from '#documents/document';
import type { Stored } from '#local/store/collection';
import { fieldNames } from '#local/store/field-names';
import { openOnce } from '#local/store/open-once';
import { uploadedPath } from './document-files.ts';

/** Fields that the services set themselves, or that clients change by special rules. */
type RuledField =
  | 'created_at'
  | 'd4sign_uuid'
  | 'db_id'
  | 'document_type'
  | 'files'
  | 'signers'
  | 'simulated'
  | 'source'
  | 'status'
  | 'user';

/** Fields that are stored as sent. A new field of `Document` doesn't compile until it is here or above. */
export const plainFields = fieldNames<Exclude<keyof Document, RuledField>>({
  name: true,
  shared: true,
  contacts: true,
  text_templates: true,
  deal: true,
  property: true,
  lease: true,
  contract: true,
  visit: true,
});

export interface StoredSigner extends Omit<DocumentSigner, 'action'> {
  /** When the last notice went out. */
  notified_at?: string;
  /** When this simulated signer signs. */
  signs_at?: string;
}

export interface StoredDocument
  extends
    Stored,
    Pick<
      Document,
      (typeof plainFields)[number] | 'document_type' | 'status' | 'source' | 'files' | 'd4sign_uuid' | 'simulated'
    > {
  signers: StoredSigner[];
  /** The contacts who were removed before they had signed, though the document is an agreement with them. */
  missing_parties?: string[];
  /** The owner's uid. */
  user: string;
  created_at: string;
  updated_at: string;
}

/** When the next signer will sign; empty if nobody will. */
const nextSignature = ({ status, signers }: StoredDocument): string =>
  status === 'waiting_signature'
    ? (signers.flatMap((signer) => (signer.status === 'pending' && signer.signs_at) || []).sort()[0] ?? '')
    : '';

/** The linked people and the signers, each once. */
export function peopleOf({
  contacts,
  signers,
}: Pick<StoredDocument, 'contacts' | 'signers'>): Pick<DocumentContact, 'db_id' | 'contact_type'>[] {
  const signing = signers.map(({ contact_id, contact_type }) => ({ db_id: contact_id, contact_type }));
  return [...new Map([...contacts, ...signing].map((one) => [String(one.db_id), one])).values()];
}

export const documentRecords = openOnce<StoredDocument>({
  name: 'document',
  columns: {
    document_type: (document) => document.document_type,
    status: (document) => document.status,
    name: (document) => foldAccents(document.name),
    created_at: (document) => document.created_at,
    user: (document) => document.user,
    contacts: (document) => peopleOf(document).map(({ db_id }) => db_id),
    deal: (document) => document.deal?.deal_key ?? '',
    property: (document) => document.property?.db_id ?? '',
    lease: (document) => document.lease?.db_id ?? '',
    contract: (document) => document.contract?.db_id ?? '',
    files: (document) => document.files.flatMap(({ url }) => uploadedPath(url) ?? []),
    sent: (document) => document.d4sign_uuid !== null,
    next_signature: nextSignature,
  },
  orders: [
    ['created_at'],
    ['name'],
    ['document_type'],
    ['status'],
    ['document_type', 'created_at'],
    ['status', 'created_at'],
    ['user', 'created_at'],
    ['property'],
    ['next_signature'],
  ],
});
