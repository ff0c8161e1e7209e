/*
 * Builds a one-line label for a lease from two lookups in the agency's database, the paying
 * contact and the property, with empty text for what isn't found.
 */
import { contactRecords } from '#local/contacts/contact-records';
import { propertyRecords } from '#local/properties/property-records';
import type { Services } from '#local/services';
import { payerOf } from './billing/next-invoice.ts';
import type { StoredLease } from './lease-records.ts';

/** The tenant and the address, such as "Helena Prado, Rua Aspicuelta, 300, Apto. 12". */
export function nameOfLease(services: Pick<Services, 'db'>, database: string, lease: StoredLease): string {
  // Without a payer the lookup uses key 0. If it finds no contact, the label begins with the
  // comma.
  const tenant = contactRecords(services).get(database, payerOf(lease) ?? 0)?.name ?? '';
  const { address = '', address_complement } =
    (lease.property_id && propertyRecords(services).get(database, lease.property_id)) || {};
  return `${tenant}, ${[address, address_complement].filter(Boolean).join(', ')}`;
}
