/*
 * Builds the menu of an e-mail by filtering a fixed table, in which each row carries its own
 * condition. The rows' order is the menu's order.
 */
import type { ContactSummary } from '#contacts/contact';
import { type Email, type EmailAction, isSent, labelsOf } from '../email';

/**
 * The view finds the chosen entry by its `name`, so names must differ within a menu.
 */
export interface MailMenuEntry {
  name: string;
  icon: string;
  does: EmailAction | 'forward' | 'delete';
}

/** The actions for an open e-mail. E-mails in a colleague's mailbox can only be forwarded. */
export function menuOf(email: Email, contact: Pick<ContactSummary, 'code'> | null): MailMenuEntry[] {
  const has = (label: string): boolean => labelsOf(email).includes(label);
  // An e-mail can be both: with `archived` and `spam` it gets a single `restore` entry, and
  // neither `archive` nor `mark_as_spam`.
  const [archived, thrownAway] = [has('archived'), has('deleted') || has('spam')];
  const own = !email.of_others;
  const entries: [offered: boolean, name: string, icon: string, does: MailMenuEntry['does']][] = [
    [true, 'forward', 'forward', 'forward'],
    [own && email.read, 'unread', 'markunread', 'unread'],
    [own && (archived || thrownAway), 'restore', archived ? 'unarchive' : 'refresh', 'restored'],
    [own && !archived && !thrownAway, 'archive', 'archive', 'archived'],
    [own && !has('spam'), 'mark_as_spam', 'report', 'spam'],
    [own && !isSent(email) && !has('deleted'), 'delete', 'delete', 'delete'],
    [own && !!contact?.code, 'unlink_from_contact', 'person', 'unlink_contact'],
    [own && !!email.deal?.db_key, 'unlink_from_deal', 'monetization_on', 'unlink_deal'],
  ];
  return entries.filter(([offered]) => offered).map(([, name, icon, does]) => ({ name, icon, does }));
}
