import type { PropertyFeatureGroups } from '#settings/property-feature';
import { fill } from '#core/utils/fill';

/** The site's menus, by the keys of their names. */
export const siteMenuKinds = ['main-menu', 'footer-menu'] as const;
export type SiteMenuKind = (typeof siteMenuKinds)[number];

export interface NeighborhoodGroup {
  city: string;
  neighborhoods: string[];
}

/** The properties that a link finds. Each key is there once somebody has chosen something for it. */
export interface SiteLinkQueryParams {
  availability?: string;
  neighborhood?: NeighborhoodGroup[];
  stage?: string;
  property_type?: string;
  order?: string;
  direction?: 'asc' | 'desc';
  feature?: PropertyFeatureGroups;
}

/** A search for properties, a page of the site, a window of the site, or an address outside it. */
export type SiteLinkType = 'property_filter' | 'page' | 'modal' | 'url';

/** Where a link of the site leads. */
export interface SiteCustomLink {
  /** Without it, what is filled in tells. */
  link_type?: SiteLinkType;
  query_params: SiteLinkQueryParams;
  modal: string;
  content_id?: number | null;
  url?: string;
}

/** An entry of one of the site's menus. The entry that stands for its whole group has no name in it. */
export interface SiteMenuEntry {
  /** Null until the server knows the entry. */
  db_id: number | null;
  menu: SiteMenuKind;
  group: string;
  group_item: string;
  /** From 1, among the groups of the menu or the entries of the group. */
  position: number;
  title: string;
  /** "linked_content" for a page of the site. */
  menu_type: 'linked_content' | 'custom_link' | 'external_link' | '';
  content_id: number | null;
  /** The page learns of the entry with the next save. */
  linked_content: boolean;
  link: SiteCustomLink | null;
  /** Outside the site. */
  url: string;
}

/** Every menu's groups by name, each with its entries. */
export type SiteMenus = Record<SiteMenuKind, Record<string, SiteMenuEntry[]>>;

export function fillSiteMenuEntry(given: Partial<SiteMenuEntry> = {}): SiteMenuEntry {
  return fill<SiteMenuEntry>(
    {
      db_id: null,
      menu: 'main-menu',
      group: '',
      group_item: '',
      position: 1,
      title: '',
      menu_type: '',
      content_id: null,
      linked_content: false,
      link: null,
      url: '',
    },
    given,
  );
}
