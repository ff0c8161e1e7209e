/*
 * Serves a user's mailbox: listing, searching, opening, changing, deleting and sending mails.
 * Lists are limited to the caller's own mails, and changes go through `own`, which refuses those
 * of others. Only opening a single mail is wider, as `MailView` decides there who may read it. A
 * new mail arrives as a form, passes the checks in `send` and goes on to `sendLetter`.
 */
import { randomUUID } from 'node:crypto';
import { contactRecords } from '#local/contacts/contact-records';
import type { SentFile } from '#local/files/form';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import { readJson } from '#local/rest/json';
import { shapeOf } from '#local/rest/shapes';
import type { Services } from '#local/services';
import { type EmailList, MailFilterType, MailLabel, newEmail, type OutgoingEmail } from '#mail/email';
import { MailStatus } from '#mail/mail-config';
import { hasMailbox, isAddress, mailAccount } from './accounts/mail-accounts.ts';
import { changeMail, contactFor, dealFor, type EmailChange, openMail } from './mail-changes.ts';
import { readKey } from './mail-history.ts';
import { countUnseen, emailRecords, type StoredEmail } from './mail-records.ts';
import { propertiesFor, propertyCards } from './mail-properties.ts';
import { sendLetter } from './mail-sending.ts';
import { MailView } from './mail-view.ts';

const PAGE = 30;
/** The provider's size limit for an e-mail, in bytes. */
const LIMIT = 25_000_000;

const folders: readonly string[] = Object.values(MailLabel);
/** Prevents header injection: a line break would start another header. */
const oneLine = (text: unknown): string => (typeof text === 'string' ? text.replace(/\s+/g, ' ').trim() : '');

export function registerMailbox(services: Services): void {
  const { api, db } = services;
  const records = emailRecords(services);

  // Gives the caller's mails, newest first, 30 at a time; without a mailbox the list is empty, not
  // an error. The `uid` is set after the query's own conditions, so no query can replace it. The
  // returned `cursor` is what the client sends back to get the next page.
  const list = (call: Call, query: Parameters<typeof records.page>[1]): EmailList => {
    if (!hasMailbox(services, call.user.uid)) return { mails: [], cursor: '' };
    const { cursor } = call.query;
    const where = { ...query?.where, uid: call.user.uid };
    const page = records.page(call.database, {
      ...query,
      where,
      order: ['at'],
      descending: true,
      limit: PAGE,
      ...(cursor && { cursor }),
    });
    const view = new MailView(services, call);
    return { mails: page.rows.map((email) => view.row(email)), cursor: page.cursor };
  };
  // A mail of someone else gets the same 404 as a missing one, so the answer doesn't reveal that
  // it exists. Call this only from routes with `:key` in their path.
  const own = ({ database, user, params }: Pick<Call, 'database' | 'user' | 'params'>): StoredEmail => {
    const email = records.byCode(database, readKey(params['key']!).code);
    return email?.uid === user.uid ? email : refuse(404, 'email_not_found');
  };

  api.get('/emails', {}, (call) => {
    // No label means the inbox, and an unknown one gets a 400 instead of an empty list. An unknown
    // `filter` is ignored.
    const { label = MailLabel.Inbox, filter } = call.query;
    if (!folders.includes(label)) refuse(400, 'Invalid label');
    return list(call, {
      where: {
        folder: label,
        ...(filter === MailFilterType.Unread && { unread: true }),
        ...(filter === MailFilterType.NoLinks && { linked: false }),
      },
    });
  });
  api.get('/emails/search', {}, (call) => list(call, { search: call.query['search_text'] ?? '' }));

  api.get('/email/:key', {}, (call) => {
    const { code, inHistory } = readKey(call.params['key']!);
    const view = new MailView(services, call);
    const email = records.byCode(call.database, code);
    if (!email || !view.mayRead(email, inHistory)) refuse(404, 'email_not_found');
    // Only the owner's reading goes through `openMail`; anyone else gets the record as it is
    // stored.
    return view.details(email.uid === call.user.uid ? openMail(services, call.database, email) : email, inHistory);
  });
  api.post<{ email?: EmailChange }>('/email/:key', {}, (call) => {
    // The transaction undoes a change that fails halfway. `own` runs before `changeMail`, so a
    // refusal comes before any change.
    db.transaction(() => changeMail(services, call, own(call), call.body.email ?? {}));
    return {};
  });
  api.delete('/email/:key', {}, (call) => {
    // Deleting only moves the mail to another folder. The count has to follow the move, or it
    // would still find the mail in its old folder.
    records.update(call.database, own(call).db_id, { folder: MailLabel.Deleted });
    countUnseen(services, call.database, call.user.uid);
    return {};
  });

  api.postForm('/emails', {}, (call) => {
    const { files } = call.form;
    // The letter itself is a file with JSON in the field `email`; all the others are attachments,
    // even a second one with that field name.
    const text = files.find((file) => file.field === 'email') ?? refuse(400, 'Invalid request');
    const attached = files.filter((file) => file !== text);
    const { code } = send(services, call, readEmail(text), attached);
    return { message: 'email_sent', db_key: code };
  });
}

function readEmail({ content }: SentFile): OutgoingEmail {
  return newEmail(shapeOf<OutgoingEmail>('email').check(readJson(content.toString())));
}

/**
 * Anything but a list counts as empty, and blank entries or those that aren't text drop out. One
 * invalid address refuses the whole mail. Entries are trimmed first, so repeats that differ only
 * in outer spaces become one.
 */
function addresses(given: unknown): string[] {
  const list = (Array.isArray(given) ? given : []).map(oneLine).filter(Boolean);
  if (!list.every(isAddress)) refuse(400, 'mailAddressInvalid');
  return [...new Set(list)];
}

function send(services: Services, call: Call, email: OutgoingEmail, files: readonly SentFile[]): StoredEmail {
  const { uid } = call.user;
  const account = mailAccount(services, uid);
  if (account?.status !== MailStatus.Active) refuse(409, 'mailAccountInactive');
  const to = addresses(email.delivered_to);
  if (!email.body?.trim()) refuse(400, 'email_body_missing');
  if (!to.length) refuse(400, 'add_email_recipient');
  // The sum starts with the length of the body: 5,000,000 plus files of 20,000,000 just passes,
  // and one more is refused.
  if (files.reduce((sum, file) => sum + file.content.length, email.body.length) > LIMIT) refuse(413, 'mailTooLarge');

  const properties = propertiesFor(
    services,
    call,
    email.properties.map((property) => property.db_id),
  );
  // A reply's references end with the mail it answers: "A B" and "C" become "A B C".
  const { reply_to = '', references = '' } = email.header ?? {};
  const linked = email.links.find((link) => link.type !== 'Deal');
  // The contact may have been deleted while the user was writing.
  const contact = contactRecords(services).get(call.database, linked?.link_id ?? '');
  const linkedDeal = email.deal?.db_key ?? email.links.find((link) => link.type === 'Deal')?.link_id;
  // `attachment` stays last: values are worked out in this order, so a bad copy address or a
  // refused contact or deal stops the mail before a file is stored.
  return sendLetter(
    services,
    call.database,
    { uid, address: account.email, name: account.name },
    {
      subject: oneLine(email.subject),
      body: email.body + propertyCards(services, call, properties),
      to,
      cc: addresses(email.delivered_cc),
      bcc: addresses(email.delivered_bcc),
      references: oneLine(`${references} ${reply_to}`),
      private: email.private === true,
      ...(contact && { contact_id: contactFor(services, call, contact.db_id) }),
      deal_id: linkedDeal ? dealFor(services, call, linkedDeal) : null,
      properties: properties.map((property) => property.db_id),
      attachment: files.map(({ name, type, content }) => ({
        name,
        url: services.files.put(`mails/${randomUUID()}`, type, content),
      })),
    },
  );
}
