/*
 * Turns a requested action into changes to one stored e-mail and keeps dependent data in step. A
 * change goes through three steps: work out the new fields, write them in one update, then renew
 * what is derived from them, which is the history entry for links and the count of unread e-mails
 * for every action. Opening an e-mail takes its own path, because it also touches the sender's
 * copy. Both paths take the e-mail as given, so callers decide beforehand who may change it.
 */
import type { ContactKind } from '#contacts/contact-enums';
import { contactRecords } from '#local/contacts/contact-records';
import { requireOnContact } from '#local/contacts/contact-rights';
import { findDeal } from '#local/deals/deal-codes';
import { requireDeal } from '#local/deals/deal-access';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import type { EmailAction, EmailDeal } from '#mail/email';
import { tellMail } from './mail-history.ts';
import { countUnseen, emailRecords, type StoredEmail } from './mail-records.ts';

type Caller = Pick<Call, 'database' | 'user' | 'rules'>;

export interface EmailChange {
  action?: EmailAction;
  contact?: { db_id?: string | number; contact_type?: ContactKind };
  deal?: Partial<EmailDeal> | null;
}

/** Returns the contact's key. Refuses contacts that the user may not see. */
export function contactFor(services: Services, call: Caller, id: string | number | undefined): number {
  // The 404 comes before the check of rights, which needs the loaded record.
  const contact = contactRecords(services).get(call.database, id ?? '') ?? refuse(404, 'mailContactIsGone');
  requireOnContact(call, contact, 'read');
  return contact.db_id;
}

export function dealFor(services: Services, call: Caller, key: string | undefined): number {
  const deal = findDeal(services, call.database, key ?? '') ?? refuse(404, 'mailDealIsGone');
  requireDeal(services, call, deal, 'read');
  return deal.db_id;
}

/** The changes that an action makes to an e-mail, and whether histories have to be updated. */
function changesOf(
  services: Services,
  call: Caller,
  email: StoredEmail,
  { action, contact, deal }: EmailChange,
): [Partial<StoredEmail>, tell?: true] {
  switch (action) {
    case 'read':
    case 'unread':
      return [{ read: action === 'read' }];
    case 'archived':
    case 'spam':
      return [{ folder: action }];
    case 'restored':
      // The former folder isn't stored, so the side of the exchange decides: a received e-mail
      // that was in spam returns to the INBOX.
      return [{ folder: email.sent ? 'sent' : 'INBOX' }];
    case 'link_contact':
      return [{ contact_id: contactFor(services, call, contact?.db_id) }, true];
    case 'link_deal':
      return [{ deal_id: dealFor(services, call, deal?.db_key) }, true];
    case 'unlink_contact':
      return [{ contact_id: null }, true];
    case 'unlink_deal':
      return [{ deal_id: null }, true];
    default:
      return refuse(400, 'Invalid action');
  }
}

export function changeMail(services: Services, call: Caller, email: StoredEmail, change: EmailChange): void {
  // Refusals happen here, before anything is written.
  const [changes, tell] = changesOf(services, call, email, change);
  const after = emailRecords(services).update(call.database, email.db_id, changes)!;
  // This needs the updated record, because its links choose the histories. With the old one, an
  // unlinked contact would get the entry back.
  if (tell) tellMail(services, call.database, after);
  countUnseen(services, call.database, email.uid);
}

/** Marks an e-mail as read, and counts each opening in the sender's copy. */
export function openMail(services: Services, database: string, email: StoredEmail): StoredEmail {
  if (email.sent) return email;
  const records = emailRecords(services);
  // All copies of a letter share its message_id. Recipients may have archived theirs, so being
  // outside the INBOX doesn't yet prove that a copy is the sender's.
  for (const original of records.all(database, { message: email.message_id, folder: { not: 'INBOX' } }))
    if (original.sent)
      tellMail(services, database, records.update(database, original.db_id, { email_seen: original.email_seen + 1 })!);
  // Repeated openings end here. They have raised email_seen above, but the unread count stays as
  // it is.
  if (email.read) return email;
  const opened = records.update(database, email.db_id, { read: true })!;
  countUnseen(services, database, email.uid);
  return opened;
}
