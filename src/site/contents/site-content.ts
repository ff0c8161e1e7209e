import { fill } from '#core/utils/fill';
import type { SiteMenuKind } from '../menus/site-menu';

/** A page of the agency's web site. */
export interface SiteContent {
  /** Null until the page is stored. */
  db_id: number | null;
  title: string;
  /** Shown by search engines below the title. */
  description: string;
  /** The last part of the page's address. */
  url: string;
  /** HTML from the text editor. */
  content: string;
  publish: boolean;
  /** The menu entries that link to the page, at most one for each menu. */
  menu_id: Partial<Record<SiteMenuKind, number>>;
  linked_menu: boolean;
  updated_at?: string;
}

export interface SiteContentList {
  contents: SiteContent[];
  /** Empty on the last page. */
  cursor: string;
}

export function fillSiteContent(given: Partial<SiteContent> = {}): SiteContent {
  return fill<SiteContent>(
    { db_id: null, title: '', description: '', url: '', content: '', publish: false, menu_id: {}, linked_menu: false },
    given,
  );
}
