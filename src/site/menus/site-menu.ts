import type { PropertyFeatureGroups } from '#settings/property-feature';
import { fill } from '#core/utils/fill';

/** The site's menus. Their names are also the translation keys. */
export const siteMenuKinds = ['main-menu', 'footer-menu'] as const;
export type SiteMenuKind = (typeof siteMenuKinds)[number];

export interface NeighborhoodGroup {
  city: string;
  neighborhoods: string[];
}

/** The filters of a search for properties. Only chosen filters are included. */
export interface SiteLinkQueryParams {
  availability?: string;
  neighborhood?: NeighborhoodGroup[];
  stage?: string;
  property_type?: string;
  order?: string;
  direction?: 'asc' | 'desc';
  feature?: PropertyFeatureGroups;
}

/** A search for properties, a page of the site, a dialog of the site, or an external address. */
export type SiteLinkType = 'property_filter' | 'page' | 'modal' | 'url';

/** A link on the site. */
export interface SiteCustomLink {
  /** Without it, the type depends on which values are filled in. */
  link_type?: SiteLinkType;
  query_params: SiteLinkQueryParams;
  modal: string;
  content_id?: number | null;
  url?: string;
}

/** An entry of a menu. The entry that represents a whole group has an empty `group_item`. */
export interface SiteMenuEntry {
  /** Null until the entry is stored. */
  db_id: number | null;
  menu: SiteMenuKind;
  group: string;
  group_item: string;
  /** Starts at 1, among the menu's groups or the group's entries. */
  position: number;
  title: string;
  /** "linked_content" for a page of the site. */
  menu_type: 'linked_content' | 'custom_link' | 'external_link' | '';
  content_id: number | null;
  /** The page must be linked to this entry after saving. */
  linked_content: boolean;
  link: SiteCustomLink | null;
  /** An address outside the site. */
  url: string;
}

/** The groups of all menus by name, each with its entries. */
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
