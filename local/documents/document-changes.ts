import { type Document, type DocumentSigner, toDocumentContact } from '#documents/document';
import { DocumentKindEnum } from '#documents/document-enums';
import { refuse } from '#local/refusal';
import { refuseField } from '#local/rest/shapes';
import type { Services } from '#local/services';
import { checkedFile } from './document-files.ts';
import { plainFields, type StoredDocument, type StoredSigner } from './document-records.ts';

type Content = Partial<Pick<StoredDocument, (typeof plainFields)[number] | 'document_type' | 'files' | 'signers'>>;

/**
 * The fields to store. Fields that the client didn't send stay as they are, and after sending so do kind, files and
 * texts.
 */
export function contentOf(services: Services, sent: Partial<Document>, before?: StoredDocument): Content {
  const content: Content = {};
  for (const field of plainFields) if (sent[field] !== undefined) Object.assign(content, { [field]: sent[field] });
  if (sent.contacts?.some((contact) => contact.db_id === undefined)) refuseField('contacts.db_id');
  if (sent.lease) content.contract = null;
  else if (sent.contract) content.lease = null;
  // The client sends back a reply in which names may be hidden from its user.
  if (before?.deal?.deal_key === sent.deal?.deal_key) delete content.deal;
  if (before?.visit?.db_id === sent.visit?.db_id) delete content.visit;
  if (sent.signers) content.signers = signersOf(before?.signers ?? [], sent.signers);
  if (before?.d4sign_uuid || before?.status === 'signed') {
    delete content.text_templates;
    return content;
  }
  const kind = sent.document_type ?? before?.document_type ?? 'attach_file';
  if (!Object.hasOwn(DocumentKindEnum, kind)) refuse(400, 'Invalid request');
  const files = (sent.files ?? before?.files ?? []).filter((file) => file.url);
  return { ...content, document_type: kind, files: files.map((file) => checkedFile(services, file, kind)) };
}

/**
 * The signers in the client's order. Signers who have signed stay unchanged, and clients can't set what the signature
 * service has set.
 */
function signersOf(before: readonly StoredSigner[], sent: readonly DocumentSigner[]): StoredSigner[] {
  const known = new Map(before.map((signer) => [signer.contact_id, signer]));
  const listed = sent.flatMap((signer): StoredSigner[] => {
    const old = known.get(String(signer.contact_id));
    if (old?.status === 'signed') return [old];
    return signer.action === 'DELETE' ? [] : [changed(old, chosenFields(signer))];
  });
  // Keep signers whom a colleague has added meanwhile. Clients mark the removed ones with "DELETE".
  const missing = before.filter((signer) => !sent.some(({ contact_id }) => String(contact_id) === signer.contact_id));
  return [...listed, ...missing].map((signer, i) => ({ ...signer, position: i + 1 }));
}

const reachOf = ({ authentication_method: by, signer_email, signer_number }: StoredSigner): string =>
  JSON.stringify([by, by === 'email' ? signer_email : signer_number?.number]);

/** Forgets the last notice when the signer's address has changed, so that a reminder can go out at once. */
function changed(old: StoredSigner | undefined, chosen: StoredSigner): StoredSigner {
  if (!old || reachOf(old) === reachOf(chosen)) return { ...old, ...chosen };
  const { notified_at: _at, message_status: _status, ...known } = old;
  return { ...known, ...chosen };
}

function chosenFields(given: DocumentSigner): StoredSigner {
  const {
    contact_id,
    contact_type,
    signer,
    profile_image_url,
    position,
    signer_email,
    signer_number,
    authentication_method,
    item_action,
  } = given;
  return {
    contact_id: String(contact_id),
    contact_type,
    // Clients send all that they know of the contact. Users who see the document may not see the rest.
    signer: { ...toDocumentContact(signer) },
    profile_image_url,
    position,
    signer_email,
    signer_number,
    authentication_method,
    item_action,
  };
}
