/*
 * Opens the store of menu entries, with columns for listing them by menu and position or by linked
 * page.
 */
import type { Stored } from '#local/store/collection';
import { openOnce } from '#local/store/open-once';
import type { SiteMenuEntry } from '#site/menus/site-menu';

export type StoredMenuEntry = Stored & Omit<SiteMenuEntry, 'db_id'>;

export const siteMenuEntries = openOnce<StoredMenuEntry>({
  name: 'site_menu_entry',
  columns: {
    menu: (entry) => entry.menu,
    group: (entry) => entry.group,
    position: (entry) => entry.position,
    // Entries without a linked page share the value 0.
    content: (entry) => entry.content_id ?? 0,
  },
  orders: [['menu', 'position'], ['content']],
});
