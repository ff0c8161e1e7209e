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

/** The contact with this address; somebody who is more than a lead comes first. */
export function contactAt(
  services: Pick<Services, 'db'>,
  database: string,
  address: string,
): StoredContact | undefined {
  const wanted = address.toLowerCase();
  const has = (contact: StoredContact): boolean => emailsOf(contact).some((email) => email.toLowerCase() === wanted);
  const found = contactRecords(services).page(database, { search: wanted, limit: 20 }).rows.filter(has);
  return found.find((contact) => contact.type !== 'lead' && contact.active) ?? found[0];
}

/** E-mails as a user's screens show them. */
export class MailView {
  readonly #services: Services;
  readonly #call: Caller;

  constructor(services: Services, call: Caller) {
    this.#services = services;
    this.#call = call;
  }

  /** One's own e-mails, and what the history of a record tells to everybody who may read the record. */
  mayRead(email: StoredEmail, inHistory: boolean): boolean {
    if (email.uid === this.#call.user.uid) return true;
    if (!inHistory || email.told === null || this.#isWithHiddenOwner(email)) return false;
    if (email.area && !allows(levelOn(this.#call.rules, email.area), 'read')) return false;
    return !!this.#contact(email.contact_id) || !!this.#deal(email.deal_id);
  }

  /** Letters to and from the owner of a property tell whose it is. */
  #isWithHiddenOwner({ contact_id, properties }: StoredEmail): boolean {
    return properties.some((id) => {
      const property = propertyRecords(this.#services).get(this.#call.database, id);
      const owns = property?.owners.some((owner) => owner.id === contact_id);
      return !!property && !!owns && hiddenFrom(this.#call, property).owners;
    });
  }

  row(email: StoredEmail): Email {
    return { ...this.whole(email), body: '' };
  }

  whole(email: StoredEmail): Email {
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
    const own = uid === this.#call.user.uid;
    return {
      ...(own ? kept : this.#known(kept, email)),
      // Whom the sender has left unnamed stays so.
      bcc: own ? email.bcc : [],
      user_mail_key: own ? code : toldKey(code),
      label: [folder, ...(sent && email.email_status.startsWith('failed') ? ['rejected'] : [])],
      contact: contact ? toSummary(contact) : null,
      deal: deal ? { db_key: String(deal.db_id), title: deal.title } : null,
      links,
      ...(!own && { of_others: true }),
    };
  }

  /** A colleague's e-mail without the names, addresses and streets that the user may not see. */
  #known<T extends Partial<StoredEmail>>(kept: T, { contact_id, properties }: StoredEmail): T {
    return withoutWords(kept, hiddenWords(this.#services, this.#call, { contacts: [contact_id], properties }));
  }

  details(email: StoredEmail, inHistory: boolean): EmailDetails {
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
    const where = { conversation: conversationOf(email), uid: email.uid };
    return emailRecords(this.#services)
      .all(this.#call.database, where, ['at'])
      .filter((one) => one.received_at < email.received_at && one.folder !== 'deleted' && this.mayRead(one, inHistory))
      .toReversed()
      .map((one) => this.whole(one));
  }

  #at(address: string): ContactSummary | null {
    const contact = contactAt(this.#services, this.#call.database, address);
    return contact && seesContact(this.#call, contact) ? toSummary(contact) : null;
  }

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
  // Screens tell by the tag which page opens the contact.
  const kind = type === 'lead' ? 'lead' : 'contact';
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
