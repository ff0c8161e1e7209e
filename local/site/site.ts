/*
 * Joins the parts of the site into one area of the local server. `register` hands the same
 * services to one part after another, and `letSiteFollow` gets them last, when the others are
 * registered. The demo data is written separately, through `demo`.
 */
import type { LocalArea } from '#local/services';
import { writeDemoSite } from './demo/demo-site.ts';
import { letSiteFollow } from './renamed.ts';
import { registerContentRevisions } from './revised-contents.ts';
import { registerSiteContents } from './site-contents.ts';
import { registerSiteFiles } from './site-files.ts';
import { registerSiteHighlights } from './highlight-places.ts';
import { registerSiteHome } from './site-home.ts';
import { registerSiteMenus } from './site-menus.ts';
import { registerSitePopups } from './site-popups.ts';

export const site: LocalArea = {
  register(services) {
    registerSiteHome(services);
    registerSiteHighlights(services);
    registerSiteContents(services);
    registerContentRevisions(services);
    registerSiteMenus(services);
    registerSitePopups(services);
    registerSiteFiles(services);
    letSiteFollow(services);
  },

  demo: writeDemoSite,
};
