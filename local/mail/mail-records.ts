import { wordsOf } from '#core/markup/words-of';
import type { Email, MailLabel } from '#mail/email';
import type { RuledArea } from '#local/rest/rights';
import type { Services } from '#local/services';
import type { Stored } from '#local/store/collection';
import { openOnce } from '#local/store/open-once';
import { hasMailbox } from './accounts/mail-accounts.ts';

type Kept = Omit<Email, 'user_mail_key' | 'label' | 'contact' | 'deal' | 'links' | 'of_others'>;

/** An e-mail in one user's mailbox; its code is the key by which the user's screens know it. */
export interface StoredEmail extends Stored, Kept {
  /** Whose mailbox it is; nobody's for what the system has sent by itself. */
  uid: string;
  folder: MailLabel;
  /** It was written here, so it goes back to the sent ones. */
  sent: boolean;
  contact_id: number | null;
  deal_id: number | null;
  properties: number[];
  /** Why it couldn't be delivered. */
  error: string;
  /** The entry by which the histories of its records tell of it. */
  told: number | null;
  /** The e-mail is, or links to, a paper of this area; a history shows it only to users who may read that. */
  area?: RuledArea;
  /** No provider has carried it. */
  simulated: true;
}

/** The first message of a conversation stands in all that follow. */
export const conversationOf = ({ references, message_id }: Pick<StoredEmail, 'references' | 'message_id'>): string =>
  references.split(/\s+/).find(Boolean) ?? message_id;

const PREVIEW = 160;

export const previewOf = (body: string): string => wordsOf(body).slice(0, PREVIEW);

export const emailRecords = openOnce<StoredEmail>({
  name: 'email',
  columns: {
    uid: (email) => email.uid,
    folder: (email) => email.folder,
    at: (email) => email.received_at,
    unread: (email) => !email.read,
    linked: (email) => email.contact_id !== null || email.deal_id !== null,
    message: (email) => email.message_id,
    conversation: conversationOf,
  },
  orders: [['uid', 'folder', 'at'], ['uid', 'at'], ['conversation', 'at'], ['message']],
  words: ({ subject, body, received_from, received_from_name, delivered_to, delivered_name, cc }) => [
    subject,
    wordsOf(body),
    ...[received_from, received_from_name, delivered_to, delivered_name, cc].flat(),
  ],
});

/** Tells the client how many e-mails the user hasn't opened yet; none without a mail account. */
export function countUnseen(
  services: Pick<Services, 'db' | 'values' | 'documents'>,
  database: string,
  uid: string,
): void {
  const where = { uid, folder: 'INBOX', unread: true };
  if (uid)
    services.values.set(
      `emails/${uid}/${database}`,
      hasMailbox(services, uid) ? emailRecords(services).count(database, where) : 0,
    );
}
