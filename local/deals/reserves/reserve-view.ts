/*
 * Turns a stored reserve into the shape sent to clients. Names and cards come from a deal view
 * that is built once with the services and the call, so one instance can serve a whole list. What
 * the caller may not see is blanked rather than refused, which means that whether the reserve
 * itself may be shown has to be decided before.
 */
import type { PropertyReserve } from '#deals/property-reserve';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import { seesClient, seesDeal } from '../deal-access.ts';
import { DealView } from '../deal-view.ts';
import { dealOf, type StoredReserve } from './reserve-records.ts';

/** Converts reserves for replies, with the names of their people and properties. */
export class ReserveView {
  readonly #services: Services;
  readonly #call: Pick<Call, 'database' | 'user' | 'rules'>;
  readonly #names: DealView;

  constructor(services: Services, call: Pick<Call, 'database' | 'user' | 'rules'>) {
    this.#services = services;
    this.#call = call;
    this.#names = new DealView(services, call);
  }

  show(stored: StoredReserve): PropertyReserve {
    // Takes out the internal fields, and those that are sent in another form. Everything else goes
    // into the reply through the rest object, so a new stored field reaches clients unless it is
    // listed here.
    const {
      property_id,
      contact_id,
      deal_id: _deal,
      user,
      created_at: _created,
      offered_at: _offered,
      priced_at: _priced,
      agreed_end: _agreed,
      ended: _ended,
      ...reserve
    } = stored;
    const property = this.#names.property(property_id);
    const contact = this.#names.contactCard(contact_id);
    const deal = dealOf(this.#services, this.#call.database, stored);
    // Without the right to see the client, the name and image are left blank, while the id and
    // type of the contact are still sent.
    const client = seesClient(this.#services, this.#call, stored) ? contact : undefined;
    const broker = this.#names.user(user);
    return {
      ...reserve,
      property_id,
      property: property
        ? {
            db_id: String(property_id),
            code: property.code,
            address: property.address,
            address_complement: property.address_complement,
            neighborhood: property.neighborhood,
            city: property.city,
            image_url: property.cover_photo?.url ?? '',
            available_digital_real_estate: property.available_digital_real_estate,
            status: property.status,
            property_situation: property.property_situation,
          }
        : null,
      contact_id: contact?.db_id ?? null,
      contact_type: contact?.contact_type ?? '',
      contact_name: client?.name ?? '',
      contact_image_url: client?.image_url ?? null,
      deal_id: deal ? String(deal.db_id) : '',
      deal_title: deal && seesDeal(this.#services, this.#call, deal) ? deal.title : '',
      user_id: user,
      user_name: broker?.name ?? '',
      user_image_url: broker?.image_url ?? null,
    };
  }
}
