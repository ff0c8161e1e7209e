/*
 * Defines the mail folders and decides which bulk actions suit an e-mail. The folder is taken from
 * the e-mail's first label, and together with its read state it selects the actions.
 */
import { type Email, type EmailAction, labelsOf, MailLabel } from '../email';

/**
 * The first entry is the folder the list starts with, and the menu keeps this order.
 */
export const FOLDERS = [
  { name: 'inbox', type: MailLabel.Inbox, icon: 'inbox', title: 'mail' },
  { name: 'sent', type: MailLabel.Sent, icon: 'send', title: 'sent' },
  { name: 'archived', type: MailLabel.Archived, icon: 'archive', title: 'archived' },
  { name: 'spam', type: MailLabel.Spam, icon: 'report', title: 'spam' },
  { name: 'trash', type: MailLabel.Deleted, icon: 'delete', title: 'trash' },
] as const;

export interface MailAction {
  name: string;
  icon: string;
  action: EmailAction | 'delete';
}

/**
 * `||` also catches an empty label, so an e-mail without a usable one counts as inbox.
 */
export const folderOf = (mail: Pick<Email, 'label'>): string => labelsOf(mail)[0] || MailLabel.Inbox;

/** The actions for the checked e-mails depend on the first of them. */
export function bulkActions(first: Pick<Email, 'label' | 'read'>): MailAction[] {
  const folder = folderOf(first);
  if (folder === MailLabel.Sent) return [];
  // Pairs of condition and action, in display order. A read e-mail in `archived` gets unread,
  // restore, spam and delete. An unread one in `deleted` gets read, spam and restore.
  const offers: [boolean, MailAction][] = [
    [first.read, { name: 'mail_mark_unread', icon: 'markunread', action: 'unread' }],
    [!first.read, { name: 'mail_mark_read', icon: 'drafts', action: 'read' }],
    [folder === 'archived', { name: 'restore', icon: 'unarchive', action: 'restored' }],
    [folder !== 'archived' && folder !== 'deleted', { name: 'archive', icon: 'archive', action: 'archived' }],
    [folder !== 'spam', { name: 'mark_as_spam', icon: 'report', action: 'spam' }],
    [folder !== 'deleted', { name: 'delete', icon: 'delete', action: 'delete' }],
    [folder === 'deleted', { name: 'restore', icon: 'refresh', action: 'restored' }],
  ];
  return offers.filter(([offered]) => offered).map(([, action]) => action);
}
