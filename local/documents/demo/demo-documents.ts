/*
 * Turns document plans into stored documents with contacts, signers, an optional PDF and a history
 * entry. The agency's story decides which plans are gathered; they are then written one by one in
 * order of day. The contacts and properties that a plan names are looked up in the database, so
 * they must be stored first. Records are inserted directly, so the checks and notices of
 * `saveDocument` don't run here.
 */
import { randomUUID } from 'node:crypto';
import { type DocumentContact, type DocumentSigner, emptyTextTemplate, withSigner } from '#documents/document';
import { contactRecords, emailsOf, phonesOf, type StoredContact } from '#local/contacts/contact-records';
import type { DemoAgency } from '#local/demo/agencies';
import type { DemoBook } from '#local/demo/book';
import { propertyRecords } from '#local/properties/property-records';
import type { Services } from '#local/services';
import { putPaper } from './demo-papers.ts';
import { contractPapers, dealPapers, type DemoDocumentPlan, homePapers, leasePapers } from './demo-document-plans.ts';
import { tellDocument } from '../document-history.ts';
import { documentRecords, type StoredSigner } from '../document-records.ts';
import { newDocument, statusTitles } from '../document-saving.ts';

/** Writes documents for the agency's contracts, leases, properties and deals. */
export function writeDemoDocuments(services: Services, agency: DemoAgency, book: DemoBook): void {
  if (agency.story === 'crowd') return;
  const plans = contractPapers(services, agency, book);
  if (agency.story === 'homes')
    plans.push(...leasePapers(services, agency, book), ...homePapers(services, agency, book), ...dealPapers(book));
  // Days are year-month-date texts, so comparing them as text puts 2024-03-09 before 2024-03-10.
  for (const plan of plans.sort((one, other) => (one.day < other.day ? -1 : 1))) write(services, agency, plan);
}

/**
 * Copies the first e-mail and phone into the document. Without them the e-mail is an empty text
 * and the phone is null.
 */
function toContact(contact: StoredContact): DocumentContact {
  const { db_id, type, name, code, profile_image_url } = contact;
  return {
    db_id: String(db_id),
    contact_type: type,
    name,
    code,
    email: emailsOf(contact)[0] ?? '',
    phone: phonesOf(contact)[0] ?? null,
    profile_image_url,
  };
}

function write(services: Services, { database, realEstate }: DemoAgency, plan: DemoDocumentPlan): void {
  const {
    name,
    kind,
    status,
    day,
    user,
    who,
    signed = 0,
    lines,
    text_templates = [emptyTextTemplate],
    deal = null,
    lease = null,
    contract = null,
  } = plan;
  // The set drops repeated ids, so a person named twice becomes one contact and one signer. An id
  // without a stored contact throws in `toContact`.
  const contacts = [...new Set(who)].map((id) => toContact(contactRecords(services).get(database, id)!));
  const property = plan.property ? propertyRecords(services).get(database, plan.property) : undefined;
  // The time comes from the name's length, so it is the same on each run. A name of 20 characters
  // gives hour 12 + 4 and minute 140 % 60, which is 16:20.
  const at = `${day}T${String(12 + (name.length % 8)).padStart(2, '0')}:${String((name.length * 7) % 60).padStart(2, '0')}:00.000Z`;
  // Decides below whether the document and its signers get the keys of the signature service.
  const sent = kind === 'electronic_signature' && (status === 'signed' || status === 'waiting_signature');
  const agency = realEstate.trade_mark ?? '';
  const paper = lines && {
    name,
    title: name.split(' – ')[0]!,
    agency,
    parties: contacts.map((contact) => contact.name),
    day,
    lines,
  };
  const signers =
    kind === 'attach_file'
      ? []
      : contacts.reduce<DocumentSigner[]>((list, contact) => withSigner(list, { ...contact }), []);
  const stored = documentRecords(services).insert(database, {
    ...newDocument(user, at),
    name,
    document_type: kind,
    status,
    shared: kind === 'request_document',
    contacts,
    signers: signers.map(({ action: _, ...signer }, i): StoredSigner => {
      // Signers of a draft or canceled document have neither a notice nor a signature.
      if (status === 'draft' || status === 'canceled') return signer;
      // With `signed` at 1 and three signers, the first has signed and the others are pending. In
      // a signed document all have.
      const done = status === 'signed' || i < signed;
      const notice = { notified_at: at, message_status: done ? 'read' : 'delivered' } as const;
      // Signatures follow 47 minutes apart: for 16:20 they fall at 17:07 and 17:54. Pending
      // signers get no `signs_at`, so `letSignersSign` doesn't sign for them later.
      return {
        ...signer,
        status: done ? 'signed' : 'pending',
        ...(sent && { d4sign_key_signer: randomUUID() }),
        ...(kind !== 'face_to_face_signature' && notice),
        ...(done && sent && { signs_at: new Date(Date.parse(at) + (i + 1) * 47 * 60_000).toISOString() }),
      };
    }),
    files: paper ? [putPaper(services, database, paper)] : [],
    text_templates,
    deal,
    lease,
    contract,
    property: property ? { db_id: String(property.db_id), code: property.code, address: property.address } : null,
    ...(sent && { d4sign_uuid: randomUUID(), simulated: true }),
  });
  const title = statusTitles[status];
  if (title) tellDocument(services, database, stored, title, user, at);
}
