import type { ContactSummary } from '#contacts/contact';
import type { ContactKind } from '#contacts/contact-enums';

/** The folders, by their own words. */
export const MailLabel = {
  Inbox: 'INBOX',
  Sent: 'sent',
  Archived: 'archived',
  Spam: 'spam',
  Deleted: 'deleted',
} as const;
export type MailLabel = (typeof MailLabel)[keyof typeof MailLabel];

/** Marks a sent e-mail that was refused; it stands behind the folder's word. */
export const REJECTED = 'rejected';

export const MailFilterType = { All: 'all', Unread: 'unread', NoLinks: 'no_links' } as const;
export type MailFilterType = (typeof MailFilterType)[keyof typeof MailFilterType];

/** What becomes of an e-mail. */
export type EmailAction =
  | 'read'
  | 'unread'
  | 'archived'
  | 'spam'
  | 'restored'
  | 'link_contact'
  | 'link_deal'
  | 'unlink_contact'
  | 'unlink_deal';

export interface EmailAttachment {
  name: string;
  url: string;
}

export interface EmailDeal {
  db_key: string;
  title: string;
}

/** A record that an e-mail belongs to: a contact by its kind, or a "Deal". */
export interface EmailLink {
  type: ContactKind | 'Deal';
  link_id: string;
}

/** Which e-mail an answer follows. */
export interface EmailHeader {
  reply_to: string;
  references: string;
}

/** What is written and sent. The files travel beside it. */
export interface OutgoingEmail {
  subject: string;
  body: string;
  delivered_to: string[];
  delivered_cc: string[];
  delivered_bcc: string[];
  attachment: EmailAttachment[];
  private: boolean;
  header: EmailHeader | null;
  deal: EmailDeal | null;
  /** Those of the e-mail that is answered. */
  links: EmailLink[];
  /** They are shown below the text. */
  properties: { db_id: string; code: string }[];
}

/** An e-mail as the user's mailbox keeps it. */
export interface Email {
  user_mail_key: string;
  /** The folder first. Older records hold a plain text. */
  label: string[] | string;
  read: boolean;
  subject: string;
  /** Markup; lists leave it out. */
  body: string;
  /** The first words of the body. */
  preview: string;
  attachment: EmailAttachment[];
  /** The sender comes first. */
  received_from: string[];
  received_from_name: string[];
  received_at: string;
  delivered_to: string[];
  delivered_name: string[];
  delivered_at: string;
  cc: string[];
  bcc: string[];
  message_id: string;
  references: string;
  private: boolean;
  /** How many times the recipients have opened a sent e-mail. */
  email_seen: number;
  email_status: 'sent' | 'received' | 'automatic_email' | 'failed_permanent' | 'failed_temporary';
  original_message: { url: string } | null;
  contact: ContactSummary | null;
  deal: EmailDeal | null;
  links: EmailLink[];
  /** It lies in another mailbox and is known from the history of a record. Only its owner files and links it. */
  of_others?: boolean;
}

/** An e-mail with all that is known about it. */
export interface EmailDetails {
  email: Email;
  /** The conversation before it, the latest first. */
  email_history: Email[];
  contact: ContactSummary | null;
  /** Who is known by each address, in the order of the addresses. */
  delivered_contacts: (ContactSummary | null)[];
  cc_contacts: (ContactSummary | null)[];
  bcc_contacts: (ContactSummary | null)[];
}

export interface EmailList {
  mails: Email[];
  /** Empty when no page follows. */
  cursor: string;
}

export function labelsOf({ label }: Pick<Email, 'label'>): string[] {
  return [label].flat();
}

/** Also after it has been filed in another folder. */
export function isSent(email: Pick<Email, 'label' | 'email_status'>): boolean {
  const labels = labelsOf(email);
  return labels.includes(MailLabel.Sent) || (!labels.includes(MailLabel.Inbox) && email.email_status !== 'received');
}

/** An e-mail that nobody has written yet, with what the caller knows of it. */
export function newEmail(given: Partial<OutgoingEmail> = {}): OutgoingEmail {
  return {
    subject: '',
    body: '',
    delivered_to: [],
    delivered_cc: [],
    delivered_bcc: [],
    attachment: [],
    private: false,
    header: null,
    deal: null,
    links: [],
    properties: [],
    ...given,
  };
}
