import { isEmail } from '#core/validation/validation-rules';
import {
  type Document,
  type DocumentSigner,
  type LinkedPerson,
  toDocumentContact,
  withSigner,
} from '#documents/document';
import { documentKinds } from '#documents/document-kinds';
import { isForSignature } from '#documents/document-menu';

type Signers = readonly DocumentSigner[];
export type AuthMethod = DocumentSigner['authentication_method'];

export interface SignerFault {
  contact_id: string;
  field: 'signer_email' | 'signer_number';
  /** A translation key. */
  message: string;
}

/**
 * A stored signer who was removed stays in the list with the action "DELETE", which tells the server to remove them.
 */
export const remaining = (signers: Signers): DocumentSigner[] => signers.filter(({ action }) => action !== 'DELETE');

export const signerName = ({ signer, signer_email }: DocumentSigner): string =>
  String(signer['name'] || signer['fullname'] || signer_email);

export const hasNumber = ({ signer_number }: DocumentSigner): boolean => /\d/.test(signer_number?.number ?? '');

/** Signers whom the server doesn't know yet keep the action "POST". */
export function changeSigner(signers: Signers, contactId: string, changes: Partial<DocumentSigner>): DocumentSigner[] {
  return signers.map((signer) =>
    signer.contact_id === contactId
      ? { ...signer, action: signer.action === 'POST' ? 'POST' : 'PUT', ...changes }
      : signer,
  );
}

const WITNESS = '5';

/**
 * Whether the signer is a party to the document. Others, such as witnesses, can be removed without making it
 * incomplete.
 */
export const isParty = (
  { contacts }: Pick<Document, 'contacts'>,
  { contact_id, item_action }: Pick<DocumentSigner, 'contact_id' | 'item_action'>,
): boolean => item_action !== WITNESS && contacts.some(({ db_id }) => String(db_id) === String(contact_id));

/** Brings back a signer who was removed but not saved yet. An empty list of phones means that there is none. */
export function addSigner(signers: Signers, person: LinkedPerson): DocumentSigner[] {
  const { db_id, email, phone: found } = toDocumentContact(person);
  const phone = Array.isArray(person.phone) && !person.phone.length ? null : found;
  const wasRemoved = signers.some(({ contact_id, action }) => contact_id === db_id && action === 'DELETE');
  return wasRemoved ? changeSigner(signers, db_id, {}) : withSigner(signers, { ...person, email, phone });
}

export function removeSigner(signers: Signers, contactId: string): DocumentSigner[] {
  const stored = signers.filter(({ contact_id, action }) => contact_id !== contactId || action !== 'POST');
  return changeSigner(stored, contactId, { action: 'DELETE' }).map((signer, i) => ({ ...signer, position: i + 1 }));
}

/** The signature service can't change a known signer to or from SMS. */
export function allowedAuthMethodsOnEdit({ d4sign_key_signer, authentication_method }: DocumentSigner): AuthMethod[] {
  if (!d4sign_key_signer) return ['email', 'whats', 'sms'];
  return authentication_method === 'sms' ? ['sms'] : ['email', 'whats'];
}

/**
 * Missing or wrong addresses, in the order of the signers. Canceled documents need no addresses. The given signers need
 * no e-mail address unless they have to sign.
 */
export function signerFaults(document: Document, withoutEmail: readonly string[] = []): SignerFault[] {
  const { document_type, status, signers } = document;
  if (documentKinds[document_type].isFiled || status === 'canceled') return [];
  const seen = new Set<string>();
  return signers.flatMap((signer) => {
    const { contact_id, authentication_method: method, signer_email: email } = signer;
    const emailNecessary = isForSignature(document) || !withoutEmail.includes(contact_id);
    const rules: [broken: boolean, SignerFault['field'], string][] = [
      [method === 'email' && (email ? !isEmail(email) : emailNecessary), 'signer_email', 'signer_invalid_email'],
      [method === 'sms' && !email && emailNecessary, 'signer_email', 'signer_email_required'],
      [method === 'sms' && !hasNumber(signer), 'signer_number', 'signer_number_required'],
      [method === 'whats' && !hasNumber(signer), 'signer_number', 'whats_number_required'],
      [!!email && seen.has(email), 'signer_email', 'signer_duplicate_email'],
    ];
    seen.add(email);
    // The data of signers who have signed or were removed can't be changed any more.
    if (signer.status === 'signed' || signer.action === 'DELETE') return [];
    return rules.filter(([broken]) => broken).map(([, field, message]) => ({ contact_id, field, message }));
  });
}

/** Whether saving the document sends messages to its signers. */
export function goesOut({ document_type, status }: Pick<Document, 'document_type' | 'status'>): boolean {
  const { sending, signing } = documentKinds[document_type];
  return status === sending?.by || (signing === 'electronic' && status === 'waiting_signature');
}

/** The translation key of why the signers can't be saved, or ''. */
export function secondStepFault(document: Document, faults: readonly SignerFault[]): string {
  return goesOut(document) && !remaining(document.signers).length
    ? 'document_signers_required'
    : (faults[0]?.message ?? '');
}
