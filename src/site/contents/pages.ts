/*
 * Lists the screens for the site's pages, whose components are imported only on loading; only the
 * list of pages has an address.
 */
import type { ScreenEntry } from '#core/navigation/area';

export const siteContentScreens: ScreenEntry[] = [
  {
    name: 'site-contents',
    address: 'site/pages',
    load: () => import('./site-contents.component').then((m) => m.SiteContentsComponent),
  },
  {
    name: 'SiteContentEditorComponent',
    load: () => import('./site-content-editor.component').then((m) => m.SiteContentEditorComponent),
  },
];
