import type { EntryDetails } from '../entry-details';

/** The delivery status of a message. */
export interface DeliveryState {
  icon: string;
  /** Translation keys of sentences, shown one after the other. */
  texts: string[];
  /** The provider's own message after the texts. May be empty. */
  reason?: string;
  tone?: 'read' | 'not-seen' | 'failed';
  /** How many recipients have opened it. */
  seen?: number;
}

const SENT: DeliveryState = { icon: 'done', texts: ['singular_sent'] };
const failed = (texts: string[], reason?: string): DeliveryState => ({ icon: 'close', tone: 'failed', texts, reason });

/** All other e-mails are shown as received. */
export const wasSent = ({ email_status = '' }: EntryDetails): boolean =>
  ['sent', 'automatic_email'].includes(email_status.toLowerCase());

export function emailDelivery(details: EntryDetails, sent: boolean): DeliveryState | undefined {
  const { email_delivered, email_seen: seen = 0, email_status, email_error } = details;
  if (email_delivered)
    return { icon: 'done_all', texts: [seen ? 'readed' : 'received'], tone: seen ? 'read' : 'not-seen', seen };
  if (email_status === 'failed_temporary') return failed(['email_not_delivered', 'email_full_inbox']);
  if (email_status === 'failed_permanent')
    return email_error ? failed([], email_error) : failed(['email_not_delivered', 'email_invalid']);
  return sent ? SENT : undefined;
}

export function whatsAppDelivery({ whatsapp_status, message_error = '' }: EntryDetails): DeliveryState | undefined {
  switch (whatsapp_status) {
    case 'sent':
      return SENT;
    case 'delivered':
      return { icon: 'done_all', texts: ['received'] };
    case 'read':
      return { icon: 'done_all', texts: ['readed'], tone: 'read' };
    case 'failed':
    case 'undelivered':
      return failed(['whatsapp_not_delivered'], message_error);
    default:
      return undefined;
  }
}
