import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { type Contact, contactName } from '#contacts/contact';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { LARGE_FORM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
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
 * do that after the win.
 */
@Injectable({ providedIn: 'root' })
export class SoldProperty {
  readonly #properties = inject(PropertiesService);
  readonly #dialogs = inject(Dialogs);
  readonly #navigation = inject(Navigation);

  async offerNewOwner(sold: PropertyReserve | undefined, buyer: Contact | null): Promise<void> {
    if (!sold?.property || sold.status !== 'deal_win') return;
    const { code, db_id: dbId } = sold.property;
    const reading = firstValueFrom(this.#properties.getProperty(null, code, dbId)).catch(() => undefined);
    const { property, accessLevel } = (await this.#dialogs.during(reading, 'loading')) ?? {};
    const isBuyers = property?.owners.some(({ id }) => String(id) === buyer?.db_id);
    if (!property?.is_let || isBuyers || accessLevel === 'read') return;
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
}
