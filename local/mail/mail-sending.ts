/*
 * Sends letters by storing a copy for each recipient with a mailbox here and handing other
 * addresses to the outside delivery. Letters from users and from the system take the same path; an
 * empty sender uid tells them apart and decides about the final status and error reports. The
 * recipients' copies come first, since their outcome goes into the sender's copy, which is then
 * entered in histories and in the user's log. All records of one letter share a message_id, by
 * which openings find their way back to the sender.
 */
import { randomUUID } from 'node:crypto';
import { escapeHtml } from '#core/markup/escape-html';
import type { UserProfile } from '#core/user/user-profile';
import { ownAddress } from '#local/own-address';
import type { Services } from '#local/services';
import { agencyLanguage, agencyParameters, reachOf, sayFor } from '#local/settings/parameters';
import { isAddress, ownerOf } from './accounts/mail-accounts.ts';
import { logMail, tellMail } from './mail-history.ts';
import { countUnseen, emailRecords, previewOf, type StoredEmail } from './mail-records.ts';
import { contactAt } from './mail-view.ts';
import { type Delivery, deliverOutside } from './outside-mail.ts';

/** `uid` is empty for e-mails that the system sends by itself. */
export interface Sender {
  uid: string;
  address: string;
  name: string;
}

/**
 * The links in a letter are keys of the sender's agency. They stay in the sender's copy and are
 * replaced in those of the recipients.
 */
export type Letter = Pick<StoredEmail, 'subject' | 'body'> &
  Partial<
    Pick<
      StoredEmail,
      'attachment' | 'cc' | 'bcc' | 'references' | 'private' | 'contact_id' | 'deal_id' | 'properties' | 'area'
    >
  > & { to: string[] };

type NewEmail = Omit<StoredEmail, 'db_id' | 'code'>;

/**
 * Fills in a complete record for a received, unread e-mail. The given fields are spread last and
 * win over the defaults, so a key that is present but undefined would erase its default.
 */
export function newMail(
  given: Partial<NewEmail> & Pick<NewEmail, 'uid' | 'subject' | 'body' | 'received_at'>,
): NewEmail {
  return {
    folder: 'INBOX',
    sent: false,
    read: false,
    preview: previewOf(given.body),
    attachment: [],
    received_from: [],
    received_from_name: [],
    delivered_to: [],
    delivered_name: [],
    delivered_at: given.received_at,
    cc: [],
    bcc: [],
    message_id: `<${randomUUID()}@kavori.local>`,
    references: '',
    private: false,
    email_seen: 0,
    email_status: 'received',
    original_message: null,
    contact_id: null,
    deal_id: null,
    properties: [],
    error: '',
    told: null,
    simulated: true,
    ...given,
  };
}

/** The agency whose mailbox of the user receives the e-mail: the sender's if the user works there, too. */
function agencyOf({ documents }: Services, uid: string, database: string): string {
  const profile = documents.get<UserProfile>('usersProfile', uid);
  // An inactive membership doesn't count. The e-mail then goes to the agency that is set in the
  // user's profile.
  const together = profile?.databases_config.some((agency) => agency.database === database && agency.active);
  return together ? database : (profile?.database ?? database);
}

/** Adds the host to links and pictures, because readers open the e-mail elsewhere. */
const withHost = (body: string): string => body.replace(/\b(href|src)="(?=\/[^/])/g, `$1="${ownAddress}`);

/** The name of the user or contact with this address. */
function nameAt(services: Services, database: string, address: string): string {
  // The user's own profile comes before the agency's contacts. An unknown address gives an empty
  // name, which keeps the names in line with the addresses.
  const uid = ownerOf(services, address);
  return (
    (uid && services.documents.get<UserProfile>('usersProfile', uid)?.fullname) ||
    (contactAt(services, database, address)?.name ?? '')
  );
}

/** Delivers an e-mail to users' mailboxes, and to other addresses through the provider. Returns the sender's copy. */
export function sendLetter(
  services: Services,
  database: string,
  sender: Sender,
  { to, ...letter }: Letter,
): StoredEmail {
  const records = emailRecords(services);
  // Taking bcc out of the content keeps it out of `mail`, on which the recipients' copies are
  // based. They get the empty default, and only the sender's copy lists the blind recipients.
  const { cc = [], bcc = [], ...content } = { ...letter, body: withHost(letter.body) };
  const received_at = new Date().toISOString();
  const [received_from, received_from_name] = [[sender.address], [sender.name]];
  const delivered_name = to.map((address) => nameAt(services, database, address));
  // Built once, so that every copy below has the same message_id and time.
  const mail = {
    ...newMail({ uid: '', received_at, ...content }),
    received_from,
    received_from_name,
    delivered_to: to,
    delivered_name,
    cc,
  };

  // Stores the letter in a user's mailbox or passes it on, and reports the outcome for this one
  // address.
  const deliver = (address: string): Delivery => {
    const uid = ownerOf(services, address);
    if (!uid) return deliverOutside(address, agencyLanguage(services, database).startsWith('en'));
    const agency = agencyOf(services, uid, database);
    // The recipient's copy is linked to the sender as a contact of the recipient's agency, which
    // may be another one than the sender's.
    const contact_id = contactAt(services, agency, sender.address)?.db_id ?? null;
    // Deal and properties are cleared, because their keys belong to the sender's database.
    const copy = records.insert(agency, { ...mail, uid, contact_id, deal_id: null, properties: [] });
    // Without a contact, this copy has no record in whose history it could appear.
    if (contact_id !== null) tellMail(services, agency, copy);
    countUnseen(services, agency, uid);
    return { status: 'sent', error: '' };
  };

  // One transaction holds all copies and history entries, so an exception midway doesn't leave a
  // letter that only some recipients have.
  return services.db.transaction(() => {
    const addresses = new Map([...to, ...cc, ...bcc].map((address) => [address.toLowerCase(), address]));
    const failures = [...addresses.values()].map(deliver).filter((delivery) => delivery.status !== 'sent');
    // The first failure gives the letter its status, even if other recipients have got it. Without
    // failures the default applies: "sent" for users, "automatic_email" for the system.
    const [failure = { status: sender.uid ? 'sent' : 'automatic_email', error: '' } as const] = failures;
    // A contact chosen by the caller wins. Otherwise the first address in `to` decides, and the
    // letter stays unlinked if no contact has it.
    const contact_id = content.contact_id ?? contactAt(services, database, to[0] ?? '')?.db_id ?? null;
    const own = {
      ...mail,
      uid: sender.uid,
      folder: 'sent' as const,
      sent: true,
      read: true,
      bcc,
      contact_id,
      email_status: failure.status,
      error: failure.error,
    };
    // The log needs the copy that tellMail returns: logMail skips e-mails whose `told` is null and
    // takes its details from that history entry.
    const copy = tellMail(services, database, records.insert(database, own));
    logMail(services, database, copy);
    // E-mails from the system have no mailbox to which a report could go.
    if (failures.length && sender.uid) returnMail(services, database, copy, failures);
    return copy;
  });
}

/**
 * Stores an undelivered e-mail again after the refusal of its request has removed it, so that histories show the
 * failure.
 */
export function keepUndelivered(
  services: Services,
  database: string,
  { db_id: _id, code: _code, ...mail }: StoredEmail,
): void {
  // The copy gets a new key and code. Its old history entry went with the old record, so `told`
  // starts as null and tellMail writes a new entry.
  services.db.transaction(() => {
    const copy = emailRecords(services).insert(database, { ...mail, told: null });
    logMail(services, database, tellMail(services, database, copy));
  });
}

/** Sends the provider's error report to the sender. */
function returnMail(
  services: Services,
  database: string,
  { uid, subject, received_at, received_from, message_id }: StoredEmail,
  failures: readonly Delivery[],
): void {
  const say = sayFor(services, database);
  const reasons = failures.map(({ error }) => `<li>${escapeHtml(error)}</li>`).join('');
  // The report is inserted directly instead of going through sendLetter, so it can't cause another
  // report.
  const mail = newMail({
    uid,
    received_at,
    subject: `${say('Não entregue')}: ${subject}`,
    body: `<p>${say('A sua mensagem não chegou a todos os destinatários.')}</p><ul>${reasons}</ul>`,
    received_from: ['postmaster@kavori.local'],
    received_from_name: [say('Entrega de e-mails')],
    delivered_to: received_from,
    references: message_id,
  });
  emailRecords(services).insert(database, mail);
  countUnseen(services, database, uid);
}

/** Sends an e-mail in the agency's name. Unless it is private, the contact's history shows it. */
export function sendAutomaticMail(services: Services, database: string, letter: Letter): StoredEmail | undefined {
  const agency = agencyParameters(services, database).real_estate_data ?? {};
  const { trade_mark = '', email = [] } = agency;
  // Addresses that aren't valid are skipped. If none is left, nothing is stored and the result is
  // undefined.
  const to = letter.to.filter(isAddress);
  // Customers have to know whom to ask. Private e-mails go to users.
  const signature = [trade_mark, reachOf(agency)].filter(Boolean).map(escapeHtml).join('<br>');
  const body = letter.private || !signature ? letter.body : `${letter.body}<p>${signature}</p>`;
  return to.length
    ? sendLetter(
        services,
        database,
        { uid: '', address: email[0] ?? 'nao-responda@kavori.local', name: trade_mark },
        { ...letter, body, to },
      )
    : undefined;
}
