import type { EntryAction } from '#contacts/contact';
import type { PhoneEntry, UserProfile } from '#core/user/user-profile';
import { fill } from '#core/utils/fill';
import type { TextTemplate } from '#mail/text-template';
import type { DocumentKindEnum, DocumentSignatureProviderEnum, DocumentStatusEnum } from './document-enums';

export type Phone = Pick<PhoneEntry, 'country_code' | 'number'>;

/** A contact, or a user of the agency, that a document is about. */
export interface DocumentContact {
  db_id: string;
  /** "person", "organization", "lead" or "user". */
  contact_type: string;
  name: string;
  code: string;
  email: string;
  phone: Phone | null;
  profile_image_url: string | null;
}

/** What a signer signs as: the signature service's numbers. Their translation keys begin with "signer_item_action_". */
export const signerRoles = ['1', '2', '3', '4', '5', '6', '7', '8', '9', '10', '11', '12', '13'] as const;
type SignerRole = (typeof signerRoles)[number];

/** A person as a search, a lease, a contract or a deal returns them. */
export interface LinkedPerson {
  db_id: string | number;
  type?: string;
  contact_type?: string;
  name?: string;
  fullname?: string;
  code?: string;
  email?: string | readonly string[] | null;
  emails?: readonly string[];
  phone?: Phone | readonly Phone[] | null;
  phones?: readonly Phone[];
  cellphone?: Phone | null;
  profile_image_url?: string | null;
  image_url?: string | null;
}

/** A picked contact with all that its search knows of it. */
export type PickedContact = LinkedPerson & Record<string, unknown>;

export interface DocumentSigner {
  contact_id: string;
  contact_type: string;
  /** The contact as it was picked. */
  signer: PickedContact;
  profile_image_url: string | null;
  /** Counted from 1. */
  position: number;
  signer_email: string;
  signer_number: Phone;
  /** How the signer receives the document and proves their identity. */
  authentication_method: 'email' | 'sms' | 'whats';
  item_action: SignerRole | (string & {});
  action?: EntryAction;
  status?: 'pending' | 'signed';
  /** What happened to the last notice. */
  message_status?: 'not_delivered' | 'delivered' | 'read';
  /** The signer's key at the signature service, once it knows them. */
  d4sign_key_signer?: string;
}

export interface DocumentFile {
  name: string;
  /** A media type, or "link" for an address. */
  file_type: string;
  url: string;
  /** For example "184 kB". */
  size?: string;
  /** The fingerprint of the stored file. */
  cript_sha256?: string;
  /** Set while the file is being uploaded, or after that failed. */
  status?: 'in_transfer' | 'error';
}

export interface DocumentTextTemplate {
  /** The template's title. */
  title: string;
  /** HTML. */
  content: string;
  /** Set until a user edits the text: the template from which it is filled in again for other links. */
  template?: Pick<TextTemplate, 'db_id' | 'group_name'>;
}

/** A lease or a contract that a document belongs to. */
export interface DocumentAgreement {
  db_id: string;
  code: string;
  title: string;
  source: string;
}

export interface DocumentVisit {
  db_id: string;
  title: string;
  properties: { db_id?: string; code?: string; address: string; thumbnail: string | null }[];
  initial_date: string;
  final_date: string;
  is_passed: boolean;
}

/**
 * Files or a text that belong to records of the agency. People may be asked to sign it, to read it or to send a file.
 */
export interface Document {
  /** Null for a new document. */
  db_id: string | null;
  name: string;
  document_type: DocumentKindEnum;
  status: DocumentStatusEnum;
  source: DocumentSignatureProviderEnum;
  shared: boolean;
  contacts: DocumentContact[];
  signers: DocumentSigner[];
  files: DocumentFile[];
  text_templates: DocumentTextTemplate[];
  deal: { deal_key: string; title: string } | null;
  property: { db_id: string; code: string; address: string } | null;
  /** A lease or a contract, never both. */
  lease: DocumentAgreement | null;
  contract: DocumentAgreement | null;
  visit: DocumentVisit | null;
  user: Pick<UserProfile, 'uid' | 'fullname' | 'email' | 'profile_image_url'> | null;
  /** The document's key at the signature service, once it was sent there. */
  d4sign_uuid: string | null;
  created_at: string | null;
  /** True if the local services only simulate the signature service. */
  simulated?: boolean;
}

/** The filter and the order of the documents list. */
export interface DocumentListFilter {
  document_type?: DocumentKindEnum | 'all';
  status?: DocumentStatusEnum | 'all';
  order_by?: string;
  sort_by?: 'asc' | 'desc';
  property_id?: string;
  contact_id?: string;
  /** Where the next page begins. */
  cursor?: string;
}

/** A row of the list. The server keeps the texts when a row is saved without them. */
export type DocumentSummary = Omit<Document, 'text_templates'>;

export interface DocumentList {
  documents: DocumentSummary[];
  /** Empty when there are no further pages. */
  cursor: string;
  count: number;
}

/** The agency's prices for messages, and whether its next document is free. */
export interface DocumentFee {
  sms_value: number;
  whatsapp_value: number;
  free_document: boolean;
}

/** What it costs to send the document. The first value is the price of the document itself. */
export interface DocumentFeeValues {
  values?: { value: number }[];
  sms_value: number;
  whatsapp_value: number;
  sms_count: number;
  whatsapp_count: number;
}

export const emptyTextTemplate: DocumentTextTemplate = { title: '', content: '' };

/** Fills every known field, for a new or a given document. */
export function fillDocument(given: Partial<Document> = {}): Document {
  const defaults: Document = {
    db_id: null,
    name: '',
    document_type: 'attach_file',
    status: 'file_save',
    source: 'kavori',
    shared: false,
    contacts: [],
    signers: [],
    files: [],
    text_templates: [emptyTextTemplate],
    deal: null,
    property: null,
    lease: null,
    contract: null,
    visit: null,
    user: null,
    d4sign_uuid: null,
    created_at: null,
  };
  return fill(defaults, given);
}

export function fillDocumentSummary(given: Partial<DocumentSummary>): DocumentSummary {
  const { text_templates: _, ...row } = fillDocument(given);
  return row;
}

export function toDocumentContact(person: LinkedPerson): DocumentContact {
  return {
    db_id: String(person.db_id),
    contact_type: (person.contact_type || person.type || '').toLowerCase(),
    name: person.name || person.fullname || '',
    code: person.code ?? '',
    email: [person.email ?? [], person.emails ?? []].flat().find(Boolean) ?? '',
    phone: [person.phone, person.phones, person.cellphone].flat().find((phone) => phone?.number) ?? null,
    profile_image_url: person.profile_image_url ?? person.image_url ?? null,
  };
}

/** Adds the contact as the last signer, unless they are one already. */
export function withSigner(signers: readonly DocumentSigner[], contact: PickedContact): DocumentSigner[] {
  const id = String(contact.db_id);
  if (signers.some((signer) => String(signer.contact_id || signer.signer['contact_id']) === id)) return [...signers];
  const email = [contact.email ?? []].flat()[0] ?? '';
  const phone = contact.phone === undefined ? contact.phones?.[0] : [contact.phone ?? []].flat()[0];
  const signer: DocumentSigner = {
    contact_id: id,
    contact_type: (contact.type ?? contact.contact_type ?? '').toLowerCase(),
    signer: { ...contact, email },
    profile_image_url: contact.profile_image_url ?? contact.image_url ?? null,
    position: signers.length + 1,
    signer_email: email,
    signer_number: phone ?? { country_code: '+55', number: '' },
    authentication_method: 'email',
    item_action: '1',
    action: 'POST',
  };
  return [...signers, signer];
}
