import { type Destination, destination } from '#core/navigation/destination';
import type { EntryDetails } from '../entry-details';
import type { TimelineLink } from '../timeline-item';

type Target = Destination | undefined;

/** All other types count as leads. Contacts that the user may not see have no code and open nothing. */
export function contactTarget(type = '', code = ''): Target {
  const kind = type.toLowerCase();
  if (!code) return undefined;
  return kind === 'person' || kind === 'organization'
    ? destination('contacts-page', { show: `${kind}-${code}` })
    : destination('leads-page', { code });
}

export const dealTarget = (deal_id?: string): Target =>
  deal_id ? destination('deal/details', { deal_id }) : undefined;
export const leaseTarget = (code?: string): Target => (code ? destination('leases-page', { code }) : undefined);

/** The deal, lease or contract that an activity is about. */
export function recordTarget({ type, link_id, link_code: code }: TimelineLink): Target {
  if (type === 'Deal') return dealTarget(link_id);
  if (type === 'Lease') return leaseTarget(code);
  return type === 'Contract' && code ? destination('contracts-page', { code }) : undefined;
}

/** The record of a system event. Only entries of a user's log have a type. */
export function eventTarget(type: string, details: EntryDetails, links?: TimelineLink): Target {
  const { code, database, db_id, invoice_id } = details;
  switch (type) {
    case 'person':
    case 'organization':
    case 'lead':
      return contactTarget(type, code);
    case 'property':
      return code ? destination('properties-page', { code, database, propertyDbId: db_id }) : undefined;
    case 'deal':
      return dealTarget(details.db_key);
    case 'site-highlights':
      return destination('adverts');
    case 'lease':
      return leaseTarget(details.lease_code);
  }
  if (invoice_id) return destination('InvoiceDetailsComponent', { invoice: { invoice_id } });
  if (links?.type === 'Lease') return leaseTarget(links.link_code);
  return links?.type === 'Property' && links.link_code
    ? destination('properties-page', { code: links.link_code })
    : undefined;
}
