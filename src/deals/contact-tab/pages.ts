/*
 * Registers the block of a contact's deals, whose component loads on demand.
 */
import type { BlockEntry } from '#core/navigation/area';

export const contactDeals: BlockEntry[] = [
  { name: 'contact-deals', load: () => import('./contact-deals.component').then((m) => m.ContactDealsComponent) },
];
