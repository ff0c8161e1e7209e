import { wordsOf } from '#core/markup/words-of';
import type { Email, MailLabel } from '#mail/email';
import type { RuledArea } from '#local/rest/rights';
import type { Services } from '#local/services';
import type { Stored } from '#local/store/collection';
import { openOnce } from '#local/store/open-once';
import { hasMailbox } from './accounts/mail-accounts.ts';

type Kept = Omit<Email, 'user_mail_key' | 'label' | 'contact' | 'deal' | 'links' | 'of_others'>;

/** An e-mail in the mailbox of one user. Clients get its code as `user_mail_key`. */
export interface StoredEmail extends Stored, Kept {
  /** The owner of the mailbox; empty for e-mails that the system has sent by itself. */
  uid: string;
  folder: MailLabel;
  /** The owner has sent it. Moved out of the trash, it returns to the sent e-mails. */
  sent: boolean;
  contact_id: number | null;
  deal_id: number | null;
  properties: number[];
  /** Why the delivery failed. */
  error: string;
  /** The key of its entry in the histories of contacts and deals. */
  told: number | null;
  /** The e-mail contains a document of this area. Histories show it only to users who may read the area. */
  area?: RuledArea;
  /** Marks that no mail provider was involved. */
  simulated: true;
}

/** Each e-mail of a conversation refers to the first one. */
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

/** Updates the live count of unread e-mails; zero without a mail account. */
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
