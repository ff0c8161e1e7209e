import { partyName } from '#leases/inputs/cards/party-row.component';
import { joined, streetOf } from '#leases/inputs/property-lines';
import type { Contract } from './contract';

/** A one-line summary: the sold property's address, or the beginning of the description. */
export function subjectOf({ property, description }: Contract): string {
  if (property?.address) return joined(', ', streetOf(property), property.neighborhood);
  return (description ?? '')
    .replace(/<[^>]*>/g, ' ')
    .trim()
    .split('\n')[0]!;
}

/** Servers send the payer first. */
export const payerName = ({ contacts }: Contract): string => partyName(contacts?.[0]);
