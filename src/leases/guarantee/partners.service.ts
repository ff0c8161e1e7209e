/*
 * Tells whether a partner's integration is on, offers to switch it on, and supplies the agency
 * contact that stands for the partner. `activated` reports a refused right or an error to the user
 * itself, so callers just stop on false. `sponsor` looks for an existing contact and creates one
 * if the search is empty; both ways end in `toSponsor`, so the result has the same fields. The map
 * of running searches is shared by all callers of the service and keeps two simultaneous calls
 * from creating the same contact twice.
 */
import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { type ContactLink, fillContact } from '#contacts/contact';
import type { ContactKind } from '#contacts/contact-enums';
import { ContactsService } from '#contacts/contacts.service';
import { NoticeService } from '#core/notices/notice.service';
import { AgencyIntegrations } from '#integrations/agency-integrations.service';
import { IntegrationOffer } from '#integrations/integration-offer.service';
import { settings } from '#platform/settings';

export type GuaranteePartner = 'migraSeguros' | 'credPago';

const TEXTS = {
  migraSeguros: {
    missing: 'first_activate_migra_alert',
    question: { title: 'migra_activate_alert_title', message: 'migra_activate_alert_subtitle' },
  },
  credPago: {
    missing: 'first_activate_credpago_alert',
    question: { title: 'credpago_activate_alert_title', message: 'credpago_activate_alert_subtitle' },
  },
};

export type Named = Pick<ContactLink, 'db_id' | 'code' | 'name' | 'fullname' | 'profile_image_url'> & { type?: string };

/** The fields of a contact that a guarantee stores. */
export function toSponsor(contact: Named): ContactLink {
  const { db_id, code, name, fullname, profile_image_url } = contact;
  // `contact_id` and `db_id` get the same value. The type is cast and not checked, so the caller
  // has to pass a valid contact kind.
  return { contact_id: db_id, db_id, code, type: contact.type as ContactKind, name, fullname, profile_image_url };
}

/** The insurance broker and the guarantee firm: their integrations, and their contacts in the agency. */
@Injectable({ providedIn: 'root' })
export class Partners {
  readonly #known = inject(AgencyIntegrations);
  readonly #offer = inject(IntegrationOffer);
  readonly #contacts = inject(ContactsService);
  readonly #notices = inject(NoticeService);
  readonly #searches = new Map<GuaranteePartner, Promise<ContactLink | undefined>>();

  isActive(partner: GuaranteePartner): boolean {
    return this.#known.isActive(partner);
  }

  /** If the integration is off, offers to switch it on. Resolves with false if it stays off. */
  async activated(partner: GuaranteePartner): Promise<'on' | 'switched_on' | false> {
    if (this.isActive(partner)) return 'on';
    try {
      const state = await this.#offer.switchOn(partner, TEXTS[partner].question);
      // Only a missing right gets this notice. If the state is neither 'on' nor 'switched_on', the
      // result is false without a further message.
      if (state === 'forbidden') this.#notices.error(TEXTS[partner].missing, { duration: 8000 });
      return (state === 'on' || state === 'switched_on') && state;
    } catch {
      this.#notices.error('partner_integration_error');
      return false;
    }
  }

  /** Finds the partner's contact in the agency, or creates it. Resolves with undefined if that fails. */
  sponsor(partner: GuaranteePartner): Promise<ContactLink | undefined> {
    // Callers that come while a search is running get the same promise. A failure becomes
    // undefined, so nobody has to catch it, and the entry is dropped at the end, so a later call
    // searches again.
    const search =
      this.#searches.get(partner) ??
      this.#find(partner)
        .catch(() => undefined)
        .finally(() => this.#searches.delete(partner));
    // The entry is stored before `finally` can delete it, since promise callbacks wait until the
    // current code has ended.
    this.#searches.set(partner, search);
    return search;
  }

  async #find(partner: GuaranteePartner): Promise<ContactLink> {
    // An agency can have its own default contact for the guarantee firm, which takes precedence
    // over a search by name.
    const named = partner === 'credPago' && this.#known.all().credPago?.organization_default;
    if (named) {
      const reading = this.#contacts.getContactWs('', named.db_id, named.contact_type as ContactKind);
      return toSponsor((await firstValueFrom(reading)).contact);
    }
    const name = partner === 'credPago' ? 'CredPago' : 'Porto Seguro';
    const search = this.#contacts.getContactsFromSearch('name_begins_with', name, {}, 'organization');
    // The first contact whose name begins with the text is taken. An empty list leaves `found`
    // undefined and leads to `#create`.
    const [found] = (await firstValueFrom(search)).contacts;
    return toSponsor(found ?? (await this.#create(partner, name)));
  }

  async #create(partner: GuaranteePartner, name: string): Promise<Named> {
    // Without settings for the partner, the contact is created with its name, no phone, no email
    // and no picture.
    const { email, phone, picture } = settings.guaranteeFirms[partner] ?? {};
    const phones = phone ? [{ country_code: '+55', alpha2Code: 'br', number: phone, type: '' }] : [];
    // Loaded here because the form code is needed only when a contact has to be created.
    const { listField } = await import('#contacts/form/quick-contact');
    const firm = { type: 'organization', name, profile_image_url: picture ?? null } as const;
    const fields = { group_contact: [[listField('phone', phones)], [listField('email', email ? [email] : [])]] };
    const keys = await firstValueFrom(this.#contacts.insertContactWS(fillContact({ ...firm, fields }), firm.type));
    return { ...firm, ...keys };
  }
}
