import { toShareUrl } from '#core/utils/app-utils';
import type { Property } from '../property';

/**
 * A stored address as a link, with its scheme added if needed; empty when it is no web address. Properties of an agency
 * that has no site yet have only a path.
 */
export function webAddress(stored: string | null | undefined): string {
  const address = stored?.startsWith('/') ? '' : toShareUrl(stored ?? '');
  return /^https?:\/\//i.test(address) ? address : '';
}

/** The property's public page: on the agency's site if it is published there, else the shared page. */
export function getPropertyUrlShare({ site_publish, site_url, url_share }: Property): string {
  return (site_publish && webAddress(site_url)) || webAddress(url_share);
}
