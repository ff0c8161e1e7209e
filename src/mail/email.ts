import type { ContactSummary } from '#contacts/contact';
import type { ContactKind } from '#contacts/contact-enums';
import { fill } from '#core/utils/fill';

/** The folders, as the server names them. */
export const MailLabel = {
  Inbox: 'INBOX',
  Sent: 'sent',
  Archived: 'archived',
  Spam: 'spam',
  Deleted: 'deleted',
} as const;
export type MailLabel = (typeof MailLabel)[keyof typeof MailLabel];

/** The second label of a sent e-mail that was rejected. */
export const REJECTED = 'rejected';

export const MailFilterType = { All: 'all', Unread: 'unread', NoLinks: 'no_links' } as const;
export type MailFilterType = (typeof MailFilterType)[keyof typeof MailFilterType];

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

/** A contact or deal that an e-mail is linked to. */
export interface EmailLink {
  type: ContactKind | 'Deal';
  link_id: string;
}

/** The message ids that connect an answer to its conversation. */
export interface EmailHeader {
  reply_to: string;
  references: string;
}

/** An e-mail as it is sent to the server. Files are sent separately. */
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
  /** Copied from the e-mail that is answered. */
  links: EmailLink[];
  /** Shown below the text. */
  properties: { db_id: string; code: string }[];
}

export interface Email {
  user_mail_key: string;
  /** The first label is the folder. Older records have a plain string. */
  label: string[] | string;
  read: boolean;
  subject: string;
  /** Markup. Empty in lists. */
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
  /** How many recipients have opened a sent e-mail. */
  email_seen: number;
  email_status: 'sent' | 'received' | 'automatic_email' | 'failed_permanent' | 'failed_temporary';
  original_message: { url: string } | null;
  contact: ContactSummary | null;
  deal: EmailDeal | null;
  links: EmailLink[];
  /** In a colleague's mailbox, and visible through the history of a record. Only its owner can move and link it. */
  of_others?: boolean;
}

export interface EmailDetails {
  email: Email;
  /** The earlier e-mails of the conversation, the latest first. */
  email_history: Email[];
  contact: ContactSummary | null;
  /** The contact of each address in `delivered_to`, or null. */
  delivered_contacts: (ContactSummary | null)[];
  cc_contacts: (ContactSummary | null)[];
  bcc_contacts: (ContactSummary | null)[];
}

export interface EmailList {
  mails: Email[];
  /** Empty on the last page. */
  cursor: string;
}

/** Fills every known field of a stored e-mail. */
export function fillEmail(given: Partial<Email>): Email {
  return fill<Email>(
    {
      user_mail_key: '',
      label: [],
      read: false,
      subject: '',
      body: '',
      preview: '',
      attachment: [],
      received_from: [],
      received_from_name: [],
      received_at: '',
      delivered_to: [],
      delivered_name: [],
      delivered_at: '',
      cc: [],
      bcc: [],
      message_id: '',
      references: '',
      private: false,
      email_seen: 0,
      email_status: 'received',
      original_message: null,
      contact: null,
      deal: null,
      links: [],
    },
    given,
  );
}

export function fillEmailDetails(given: Partial<EmailDetails>): EmailDetails {
  const details = fill<EmailDetails>(
    {
      email: fillEmail({}),
      email_history: [],
      contact: null,
      delivered_contacts: [],
      cc_contacts: [],
      bcc_contacts: [],
    },
    given,
  );
  return { ...details, email: fillEmail(details.email), email_history: details.email_history.map(fillEmail) };
}

export function labelsOf({ label }: Pick<Email, 'label'>): string[] {
  return [label].flat();
}

/** True also after the e-mail was moved to another folder. */
export function isSent(email: Pick<Email, 'label' | 'email_status'>): boolean {
  const labels = labelsOf(email);
  return labels.includes(MailLabel.Sent) || (!labels.includes(MailLabel.Inbox) && email.email_status !== 'received');
}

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
