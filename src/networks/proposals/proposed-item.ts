import type { ChatMessageItem } from '#chat/chat-message';
import type { Deal } from '#deals/deal';
import type { Property } from '#properties/property';

type Shown = Pick<ChatMessageItem, 'type' | 'title' | 'profile_image_url' | 'sale_value' | 'rental_value'>;

/**
 * The details of a partner's property for the card in the chat. The street is left out, because it may still be hidden.
 */
export function propertyInChat({ neighborhood, city, cover_photo, sale_value, rental_value }: Property): Shown {
  return {
    type: 'property',
    title: [neighborhood, city].filter(Boolean).join(', '),
    profile_image_url: cover_photo?.url ?? '',
    ...(sale_value && { sale_value }),
    ...(rental_value && { rental_value }),
  };
}

export function dealInChat({ title, contact, value, interest }: Deal): Shown {
  return {
    type: 'deal',
    title,
    profile_image_url: contact?.image_url ?? '',
    ...(value && (interest === 'buy' ? { sale_value: value } : { rental_value: value })),
  };
}
