/*
 * Turns a reserve into the data of its four link rows, with undefined where the reserve has no
 * such record.
 */
import type { PropertyReserve } from '../property-reserve';
import type { ReserveLink } from './reserve-link.component';
import { placeOf } from './reserve-rules';

/** `textOf` returns the text shown for contacts and deals that the user may not see. */
export function linksOf(
  reserve: PropertyReserve,
  textOf: (key: string) => string,
): Record<'property' | 'contact' | 'deal' | 'user', ReserveLink | undefined> {
  const { property, contact_id, contact_name, contact_image_url, deal_id, deal_title, user_id } = reserve;
  // The ids decide whether there is a contact, deal or user, not the names. A contact with an id
  // but no name therefore still gets a row, with the substitute text. It has either a picture or
  // an icon, since an icon would hide the picture.
  return {
    property: property ? { name: placeOf(property), picture: property.image_url, isProperty: true } : undefined,
    contact: contact_id
      ? {
          name: contact_name || textOf('contact_unseen'),
          ...(contact_image_url ? { picture: contact_image_url } : { icon: 'person' }),
        }
      : undefined,
    deal: deal_id ? { name: deal_title || textOf('deal_unseen'), icon: 'monetization_on' } : undefined,
    user: user_id ? { name: reserve.user_name, picture: reserve.user_image_url } : undefined,
  };
}
