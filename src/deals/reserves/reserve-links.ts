import type { PropertyReserve } from '../property-reserve';
import type { ReserveLink } from './reserve-link.component';
import { addressOf } from './reserve-rules';

/** `unseen` stands for the name of a contact whom the user may not see. */
export function linksOf(
  reserve: PropertyReserve,
  unseen: string,
): Record<'property' | 'contact' | 'deal' | 'user', ReserveLink | undefined> {
  const { property, contact_id, contact_name, contact_image_url, deal_id, deal_title, user_id } = reserve;
  const more = property?.address ? property.neighborhood : '';
  return {
    property: property ? { name: addressOf(property), more, picture: property.image_url, isProperty: true } : undefined,
    contact: contact_id ? { name: contact_name || unseen, picture: contact_image_url } : undefined,
    deal: deal_id ? { name: deal_title, icon: 'monetization_on' } : undefined,
    user: user_id ? { name: reserve.user_name, picture: reserve.user_image_url } : undefined,
  };
}
