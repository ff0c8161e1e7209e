import type { RealEstate } from '#core/agency/real-estate';
import { siteAddress } from '#core/utils/site-address';

/** "Rua Augusta, 100 - Consolação, São Paulo, SP". After a complement there is no dash. */
export function addressLine({ address, address_complement, neighborhood, city, state }: RealEstate): string {
  const street = address && [address, address_complement].filter(Boolean).join(', ');
  const place = [neighborhood, city, state].filter(Boolean).join(', ');
  const between = !address_complement ? ' - ' : neighborhood ? ' ' : ', ';
  return [street, place].filter(Boolean).join(between);
}

/** Other agencies typed these addresses. Invalid ones aren't linked. */
export function siteLink(site: string): string {
  const address = siteAddress(site);
  return URL.parse(address) ? address : '';
}
