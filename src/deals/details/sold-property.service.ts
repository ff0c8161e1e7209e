import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { type Contact, contactName } from '#contacts/contact';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { LARGE_FORM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { agreementRights } from '#core/user/agreement-rights';
import type { LeaseSummary } from '#leases/lease';
import { LeaseService } from '#leases/lease.service';
import { addressLine } from '#properties/address-line';
import { PropertiesService } from '#properties/properties.service';
import type { OwnerShare } from '#properties/property';
import type { PropertyReserve } from '../property-reserve';

/** The buyer as the only owner. Leads can't own properties. */
function ownerOf(buyer: Contact | null): OwnerShare[] | undefined {
  if (!buyer || buyer.type === 'lead') return undefined;
  const { db_id: id, type, code, profile_image_url } = buyer;
  return [{ id, type, code, name: contactName(buyer), profile_image_url, rate: '0', percentage: 100 }];
}

/**
 * The tenant of a sold property stays, and the seller gets the rents until the buyer is entered as the owner. Offers to
 * do that after the win. If the tenant is the buyer, offers to end the lease instead.
 */
@Injectable({ providedIn: 'root' })
export class SoldProperty {
  readonly #properties = inject(PropertiesService);
  readonly #leases = inject(LeaseService);
  readonly #mayEndLeases = agreementRights().write;
  readonly #dialogs = inject(Dialogs);
  readonly #navigation = inject(Navigation);

  async offerNewOwner(sold: PropertyReserve | undefined, buyer: Contact | null): Promise<void> {
    if (!sold?.property || sold.status !== 'deal_win') return;
    const { code, db_id: dbId } = sold.property;
    const reading = firstValueFrom(this.#properties.getProperty(null, code, dbId)).catch(() => undefined);
    const { property, accessLevel } = (await this.#dialogs.during(reading, 'loading')) ?? {};
    if (!property?.is_let) return;
    const own = await this.#dialogs.during(this.#leaseOf(buyer, property.db_id), 'loading');
    if (own) return this.#offerEnd(own, addressLine(property), 'sold_property_to_tenant');
    const isBuyers = property.owners.some(({ id }) => String(id) === buyer?.db_id);
    if (isBuyers || accessLevel === 'read') return;
    const isTransferred = await this.#dialogs.confirm({
      title: 'sold_property_is_let',
      message: 'sold_property_is_let_message',
      params: { owners: property.owners.map(({ name }) => name).join(', ') },
      list: [addressLine(property)],
      yes: 'sold_property_change_owner',
      no: 'sold_property_later',
    });
    if (!isTransferred) return;
    const owners = ownerOf(buyer);
    await this.#navigation.openModal('property/edit', { form_type: 'edit', dbId, code, owners }, LARGE_FORM);
  }

  /** A tenant who has backed out after the lease was created is billed until it is ended. */
  async offerLeaseEnd(reserve: PropertyReserve | undefined, tenant: Contact | null): Promise<void> {
    if (!reserve?.property || reserve.finality !== 'rent') return;
    const lease = await this.#dialogs.during(this.#leaseOf(tenant, reserve.property.db_id), 'loading');
    if (lease) await this.#offerEnd(lease, addressLine(reserve.property), 'lost_deal_has_lease');
  }

  /** The active lease of the property if the contact is its tenant. Undefined also if the user may not end leases. */
  async #leaseOf(tenant: Contact | null, property: string | null): Promise<LeaseSummary | undefined> {
    if (!this.#mayEndLeases() || !tenant || tenant.type === 'lead') return undefined;
    const search = { search_text: contactName(tenant), search_type: 'tenants.fullname' };
    const found = await firstValueFrom(this.#leases.searchLeases(search)).catch(() => undefined);
    return found?.leases.find(
      (lease) =>
        lease.status === 'active' &&
        lease.property?.db_id === property &&
        lease.tenants.some(({ db_id }) => String(db_id) === tenant.db_id),
    );
  }

  async #offerEnd(
    { db_id, code }: LeaseSummary,
    address: string,
    title: 'sold_property_to_tenant' | 'lost_deal_has_lease',
  ): Promise<void> {
    const ends = await this.#dialogs.confirm({
      title,
      message: `${title}_message`,
      list: [address],
      yes: 'sold_property_end_lease',
      no: 'sold_property_later',
    });
    if (ends) await this.#navigation.openModal('LeaseFormComponent', { lease: { db_id, code } }, LARGE_FORM);
  }
}
