import type { Property } from '../../../property';
import { webAddress } from '../../share-address';

export const SocialShareType = { Facebook: 'Facebook', Instagram: 'Instagram', Twitter: 'Twitter' } as const;
export type SocialShareType = keyof typeof SocialShareType;

/** The web pages of a published property, with the translation keys of their names. An unknown address is empty. */
export function siteLinks({
  network,
  site_url,
  site_url_member,
  building_site_url,
  url_share,
}: Property): { name: string; address: string }[] {
  const own = webAddress(site_url) || webAddress(url_share);
  if (network || site_url_member)
    return [
      { name: 'view_on_advertise_site', address: webAddress(site_url_member) || own },
      ...(site_url_member ? [{ name: 'view_on_portal', address: own }] : []),
    ];
  return [
    { name: 'view_on_site', address: own },
    ...(building_site_url ? [{ name: 'view_building_on_site', address: webAddress(building_site_url) }] : []),
  ];
}

/** The social network's page for a new post with the link. Instagram has none. */
export function postAddress(kind: 'Facebook' | 'Twitter', url: string, text: string): string {
  return kind === SocialShareType.Facebook
    ? `https://www.facebook.com/sharer/sharer.php?${new URLSearchParams({ u: url })}`
    : `https://twitter.com/intent/tweet?${new URLSearchParams({ url, text })}`;
}
