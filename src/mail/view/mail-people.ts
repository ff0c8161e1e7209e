import { contactName, type ContactSummary } from '#contacts/contact';
import { type EmailDetails, isSent } from '../email';

/** The contact's name with the address, or else the sender's name in the e-mail. */
export function senderOf({ email, contact }: EmailDetails): string {
  const address = email.received_from[0] ?? '';
  return contact?.code && !isSent(email)
    ? `${contactName(contact)} <${address}>`
    : email.received_from_name[0] || address;
}

export interface RecipientLine {
  kind: 'to' | 'cc' | 'bcc';
  addresses: readonly string[];
  /** The contact of each address, or null. */
  contacts: readonly (ContactSummary | null)[];
}

/** In a sent e-mail, an unknown first address belongs to the linked contact. */
export function recipientsOf(details: EmailDetails): RecipientLine[] {
  const { email, contact, delivered_contacts: known, cc_contacts, bcc_contacts } = details;
  const linked = isSent(email) && contact && !known.some((one) => one?.db_id === contact.db_id);
  const lines: RecipientLine[] = [
    { kind: 'to', addresses: email.delivered_to, contacts: linked ? [contact, ...known.slice(1)] : known },
    { kind: 'cc', addresses: email.cc, contacts: cc_contacts },
    { kind: 'bcc', addresses: email.bcc, contacts: bcc_contacts },
  ];
  return lines.filter(({ addresses }) => addresses.length);
}
