/*
 * Keeps the site's search links working after a rename. A listener goes through the agency's menu
 * entries and the home page's button, rewrites the old name in each link's query and stores only
 * what has changed.
 */
import { differ } from '#core/utils/differ';
import { features } from '#local/deals/renamed';
import { cityOf } from '#local/properties/renamed';
import type { Services } from '#local/services';
import { registerRenames, type Renaming } from '#local/settings/renames';
import type { SiteCustomLink } from '#site/menus/site-menu';
import { siteMenuEntries } from './menu-entries.ts';
import { keepSite, siteOf } from './site-records.ts';

/**
 * Works on a shallow copy of the query and replaces its nested lists, so the caller can still
 * compare the result with the old link.
 */
function renamedInLink(link: SiteCustomLink, renaming: Renaming): SiteCustomLink {
  const { kind, from, to } = renaming;
  const query = { ...link.query_params };
  if (kind === 'property_type' && query.property_type === from) query.property_type = to;
  // Cities can share a neighborhood name, so only the group of the renamed neighborhood's city
  // changes.
  if (kind === 'neighborhood' && query.neighborhood)
    query.neighborhood = query.neighborhood.map((group) =>
      group.city === cityOf(renaming)
        ? { ...group, neighborhoods: group.neighborhoods.map((name) => (name === from ? to : name)) }
        : group,
    );
  if (kind === 'property_feature' && query.feature)
    query.feature = Object.fromEntries(
      Object.entries(query.feature).map(([category, all]) => [category, features(all, renaming)]),
    );
  return { ...link, query_params: query };
}

/**
 * The site's links search for properties by type, feature and neighborhood, so they are updated when one is renamed.
 */
export function letSiteFollow(services: Services): void {
  const entries = siteMenuEntries(services);
  registerRenames(services, (renaming) => {
    const { database } = renaming;
    for (const { db_id, link } of entries.all(database)) {
      const renamed = link && renamedInLink(link, renaming);
      // An entry without a link passes through unchanged and is not written.
      if (differ(renamed, link)) entries.update(database, db_id, { link: renamed });
    }
    const { home } = siteOf(services, database);
    const button = home.home_button && { ...home.home_button, link: renamedInLink(home.home_button.link, renaming) };
    // The rest of the home page is spread in again, so only the button differs.
    if (differ(button, home.home_button)) keepSite(services, database, { home: { ...home, home_button: button } });
  });
}
