import type { Property } from '../../../property';
import { webAddress } from '../../share-address';

export const SocialShareType = { Facebook: 'Facebook', Instagram: 'Instagram', Twitter: 'Twitter' } as const;
export type SocialShareType = keyof typeof SocialShareType;

/** The web pages of a published property, with the translation keys of their names. */
export function siteLinks({
  network,
  site_url,
  site_url_member,
  building_site_url,
  url_share,
}: Property): { name: string; address: string }[] {
  const own = webAddress(site_url) || url_share;
  const rows =
    network || site_url_member
      ? { view_on_advertise_site: webAddress(site_url_member) || own, view_on_portal: site_url_member && own }
      : { view_on_site: own, view_building_on_site: building_site_url };
  return Object.entries(rows)
    .map(([name, stored]) => ({ name, address: webAddress(stored) }))
    .filter(({ address }) => address);
}

/** The social network's page for a new post with the link. Instagram has none. */
export function postAddress(kind: 'Facebook' | 'Twitter', url: string, text: string): string {
  return kind === SocialShareType.Facebook
    ? `https://www.facebook.com/sharer/sharer.php?${new URLSearchParams({ u: url })}`
    : `https://twitter.com/intent/tweet?${new URLSearchParams({ url, text })}`;
}
