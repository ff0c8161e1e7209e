import { contactRecords } from '#local/contacts/contact-records';
import type { Services } from '#local/services';
import { type HistoryParent, historyRecords, tellHistory } from '#local/timeline/history';
import { logUser } from '#local/timeline/user-logs';
import { emailRecords, type StoredEmail } from './mail-records.ts';

/** Keys with this prefix open e-mails from the history of a record. Without it, only the owner can open them. */
const TOLD = 'told-';
export const toldKey = (code: string): string => TOLD + code;
export const readKey = (key: string): { code: string; inHistory: boolean } =>
  key.startsWith(TOLD) ? { code: key.slice(TOLD.length), inHistory: true } : { code: key, inHistory: false };

function recordsOf(
  services: Pick<Services, 'db'>,
  database: string,
  { contact_id, deal_id, properties }: StoredEmail,
): [HistoryParent, number][] {
  const contact = contact_id === null ? undefined : contactRecords(services).get(database, contact_id);
  return [
    ...(contact ? [[contact.type, contact.db_id] as [HistoryParent, number]] : []),
    ...(deal_id === null ? [] : [['deal', deal_id] as [HistoryParent, number]]),
    ...properties.map((id): [HistoryParent, number] => ['property', id]),
  ];
}

/** Removes embedded pictures, which would make the histories as large as the mailbox. */
const withoutPictures = (body: string): string => body.replace(/<img\b[^>]*\bsrc=["']data:[^>]*>/gi, '');

/** Writes a sent e-mail into the user's log, which colleagues may read. */
export function logMail(
  services: Services,
  database: string,
  { uid, folder, told, contact_id, ...email }: StoredEmail,
): void {
  if (told === null) return;
  logUser(services, database, uid, {
    log_type: 'mail',
    action: 'create',
    at: email.received_at,
    details: {
      label: [folder],
      delivered_to: email.delivered_to,
      link_name: contact_id === null ? '' : (contactRecords(services).get(database, contact_id)?.name ?? ''),
      ...historyRecords(services).get(database, told)?.details,
    },
  });
}

/** Updates the e-mail's entry in the histories of its contact and deal. Private e-mails have none. */
export function tellMail(services: Services, database: string, email: StoredEmail): StoredEmail {
  if (email.told !== null) historyRecords(services).remove(database, email.told);
  const of = email.private ? [] : recordsOf(services, database, email);
  const {
    uid,
    sent,
    code,
    email_status,
    email_seen,
    error,
    delivered_to,
    received_from,
    subject,
    body,
    received_at: at,
  } = email;
  const failed = email_status.startsWith('failed');
  const entry = of.length
    ? tellHistory(services, database, {
        of,
        type: 'email',
        details: {
          email_status,
          user_mail_key: toldKey(code),
          email_address_to: delivered_to,
          email_address_from: received_from,
          email_subject: subject,
          email_body: withoutPictures(body),
          email_delivered: sent && !failed,
          email_seen,
          ...(error && { email_error: error }),
          simulated: true,
        },
        ...(sent && uid && { by: uid }),
        at,
      })
    : undefined;
  return emailRecords(services).update(database, email.db_id, { told: entry?.db_id ?? null })!;
}
