import { toShareUrl } from '#core/utils/app-utils';
import type { Property } from '../property';

/** A stored address, with or without its scheme, as a link; nothing for one that doesn't lead to a web page. */
export function webAddress(stored: string | null | undefined): string {
  const address = toShareUrl(stored ?? '');
  return /^https?:\/\//i.test(address) ? address : '';
}

/** Where anybody can see the property: on the agency's site while it is published there, else on its shared page. */
export function getPropertyUrlShare({ site_publish, site_url, url_share }: Property): string {
  return (site_publish && webAddress(site_url)) || webAddress(url_share);
}
