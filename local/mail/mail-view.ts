/*
 * Decides which e-mails a user may read and shapes stored records into what the client gets. A
 * reader is either the owner of the mailbox or someone who comes from the history of a contact or
 * deal; the second gets hidden words removed, no blind copies and a key with the history prefix.
 * Contacts and deals pass through a check of rights each time, so a link that the reader may not
 * follow looks like no link. The caller asks mayRead for the e-mail itself, while earlier e-mails
 * of the conversation are checked here.
 */
import type { ContactSummary } from '#contacts/contact';
import { contactRecords, emailsOf, phonesOf, type StoredContact } from '#local/contacts/contact-records';
import { seesContact } from '#local/contacts/contact-rights';
import { dealRecords, type StoredDeal } from '#local/deals/deal-records';
import { seesDeal } from '#local/deals/deal-access';
import { propertyRecords } from '#local/properties/property-records';
import { hiddenFrom } from '#local/properties/property-rights';
import type { Call } from '#local/rest/api';
import { allows, levelOn } from '#local/rest/rights';
import type { Services } from '#local/services';
import { hiddenWords, withoutWords } from '#local/timeline/known-text';
import type { Email, EmailDetails, EmailLink } from '#mail/email';
import { toldKey } from './mail-history.ts';
import { conversationOf, emailRecords, type StoredEmail } from './mail-records.ts';

type Caller = Pick<Call, 'database' | 'user' | 'rules'>;

/** Finds the contact with this address. Persons and organizations come before leads. */
export function contactAt(
  services: Pick<Services, 'db'>,
  database: string,
  address: string,
): StoredContact | undefined {
  const wanted = address.toLowerCase();
  const has = (contact: StoredContact): boolean => emailsOf(contact).some((email) => email.toLowerCase() === wanted);
  const found = contactRecords(services).page(database, { search: wanted, limit: 20 }).rows.filter(has);
  // An inactive contact or a lead is still better than none, so the first match is the fallback.
  return found.find((contact) => contact.type !== 'lead' && contact.active) ?? found[0];
}

/** Shows e-mails to one user. */
export class MailView {
  readonly #services: Services;
  readonly #call: Caller;

  constructor(services: Services, call: Caller) {
    this.#services = services;
    this.#call = call;
  }

  /** Users may read their own e-mails, and those in the histories of records that they may read. */
  mayRead(email: StoredEmail, inHistory: boolean): boolean {
    if (email.uid === this.#call.user.uid) return true;
    // Without an entry in a history there is nothing through which a colleague could have come, as
    // with private e-mails.
    if (!inHistory || email.told === null || this.#isWithHiddenOwner(email)) return false;
    if (email.area && !allows(levelOn(this.#call.rules, email.area), 'read')) return false;
    // One visible record is enough. Links to properties alone don't open an e-mail.
    return !!this.#contact(email.contact_id) || !!this.#deal(email.deal_id);
  }

  /** Whether the e-mail would reveal the owner of a property to a user who may not know the owner. */
  #isWithHiddenOwner({ contact_id, properties }: StoredEmail): boolean {
    // Only the combination is a secret: the linked contact is among the owners of a linked
    // property, and the rules hide the owners of that property from this user.
    return properties.some((id) => {
      const property = propertyRecords(this.#services).get(this.#call.database, id);
      const owns = property?.owners.some((owner) => owner.id === contact_id);
      return !!property && !!owns && hiddenFrom(this.#call, property).owners;
    });
  }

  /**
   * Lists leave out the body but keep the preview, which has passed through the same removal of
   * hidden words.
   */
  row(email: StoredEmail): Email {
    return { ...this.whole(email), body: '' };
  }

  whole(email: StoredEmail): Email {
    // What is taken out here either stays on the server, such as `error`, `told` and `area`, or is
    // added below in the client's form.
    const {
      code,
      folder,
      contact_id,
      deal_id,
      uid,
      sent,
      properties: _properties,
      error: _error,
      told: _told,
      area: _area,
      db_id: _id,
      ...kept
    } = email;
    const contact = this.#contact(contact_id);
    const deal = this.#deal(deal_id);
    const links: EmailLink[] = [
      ...(contact ? [{ type: contact.type, link_id: String(contact.db_id) }] : []),
      ...(deal ? [{ type: 'Deal' as const, link_id: String(deal.db_id) }] : []),
    ];
    // The uid decides, not the key that was used: owners who come from a history still see their
    // own e-mail in full.
    const own = uid === this.#call.user.uid;
    return {
      ...(own ? kept : this.#known(kept, email)),
      // Only the sender sees the blind copies.
      bcc: own ? email.bcc : [],
      user_mail_key: own ? code : toldKey(code),
      label: [folder, ...(sent && email.email_status.startsWith('failed') ? ['rejected'] : [])],
      contact: contact ? toSummary(contact) : null,
      deal: deal ? { db_key: String(deal.db_id), title: deal.title } : null,
      links,
      ...(!own && { of_others: true }),
    };
  }

  /** Removes names, addresses and streets that the user may not see from a colleague's e-mail. */
  #known<T extends Partial<StoredEmail>>(kept: T, { contact_id, properties }: StoredEmail): T {
    return withoutWords(kept, hiddenWords(this.#services, this.#call, { contacts: [contact_id], properties }));
  }

  details(email: StoredEmail, inHistory: boolean): EmailDetails {
    // The blind copies below are read from this result and not from the record, because here they
    // are already empty for other readers.
    const whole = this.whole(email);
    const known = (addresses: readonly string[]): (ContactSummary | null)[] =>
      addresses.map((address) => this.#at(address));
    return {
      email: whole,
      email_history: this.#before(email, inHistory),
      contact: whole.contact,
      delivered_contacts: known(email.delivered_to),
      cc_contacts: known(email.cc),
      bcc_contacts: known(whole.bcc),
    };
  }

  #before(email: StoredEmail, inHistory: boolean): Email[] {
    // The uid keeps the search in one mailbox. Otherwise the copies of other recipients would
    // appear as repeated e-mails.
    const where = { conversation: conversationOf(email), uid: email.uid };
    // Strictly earlier times leave out the e-mail itself. Opening the last of three from 9, 10 and
    // 11 o'clock gives those from 10 and 9, newest first.
    return emailRecords(this.#services)
      .all(this.#call.database, where, ['at'])
      .filter((one) => one.received_at < email.received_at && one.folder !== 'deleted' && this.mayRead(one, inHistory))
      .toReversed()
      .map((one) => this.whole(one));
  }

  /**
   * Unknown and hidden contacts both give null, so the list keeps one place per address and
   * doesn't tell the two cases apart.
   */
  #at(address: string): ContactSummary | null {
    const contact = contactAt(this.#services, this.#call.database, address);
    return contact && seesContact(this.#call, contact) ? toSummary(contact) : null;
  }

  /**
   * Finds the linked contact if the user may see it. Both mayRead and `whole` rely on this, so
   * access and display follow the same rule.
   */
  #contact(id: number | null): StoredContact | undefined {
    const contact = id === null ? undefined : contactRecords(this.#services).get(this.#call.database, id);
    return contact && seesContact(this.#call, contact) ? contact : undefined;
  }

  #deal(id: number | null): StoredDeal | undefined {
    const deal = id === null ? undefined : dealRecords(this.#services).get(this.#call.database, id);
    return deal && seesDeal(this.#services, this.#call, deal) ? deal : undefined;
  }
}

function toSummary(contact: StoredContact): ContactSummary {
  const { db_id, code, type, name, profile_image_url, tags, active } = contact;
  // The client chooses the contact's page by this tag.
  const kind = type === 'lead' ? 'lead' : 'contact';
  // The set removes a repeated tag if the contact already carries the one that is put first.
  return {
    db_id: String(db_id),
    code,
    type,
    name,
    fullname: type === 'organization' ? '' : name,
    profile_image_url,
    tags: [...new Set([kind, ...tags])],
    active,
    emails: emailsOf(contact),
    phone: phonesOf(contact)[0] ?? null,
  };
}
