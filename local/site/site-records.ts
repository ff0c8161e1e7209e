import { propertyRecords } from '#local/properties/property-records';
import type { Services } from '#local/services';
import { fillSiteConfiguration, type SiteConfiguration, type SiteTexts } from '#site/home/site-configuration';
import type { SitePropertyDetails } from '#site/home/site-property-details';
import { stamped } from '#site/stamp';
import { agencyLanguage } from '#local/settings/parameters';
import { sayIn } from '#local/settings/starting-words';
import { usualTexts } from './site-words.ts';

/** The agency's web site, without its menus, pages, pop-ups and files. */
export interface StoredSite {
  home: SiteConfiguration;
  texts: SiteTexts;
  details: SitePropertyDetails;
  /** The keys of the properties on the home page, by section; null for empty places. */
  places: Record<string, (number | null)[]>;
  /** The last key that was given to a section, so that none is used twice. */
  last_section: number;
  /** Cached pages of the site that are older than this must not be served. */
  cache_cleared_at?: string;
}

/** The banner's places are stored under this name instead of a section's key. */
export const BANNER = 'banner';

/** The agency's site, or the default one if the agency has never changed it. */
export function siteOf({ documents }: Pick<Services, 'documents'>, database: string): StoredSite {
  const say = sayIn(agencyLanguage({ documents }, database));
  const usualHome = fillSiteConfiguration();
  const home = { ...usualHome, sections: usualHome.sections.map((one) => ({ ...one, name: say(one.name) })) };
  const usual = {
    home,
    texts: usualTexts(say),
    details: { property_details_background: 'full' as const },
    places: {},
    last_section: home.sections.length,
  };
  const site = { ...usual, ...documents.get<StoredSite>('sites', database) };
  return { ...site, home: stamped(site.home) };
}

/** Stores changes of the site, and updates the mark of properties that were added to or removed from the home page. */
export function keepSite(
  services: Pick<Services, 'db' | 'documents'>,
  database: string,
  changes: Partial<StoredSite>,
): StoredSite {
  const records = propertyRecords(services);
  return services.db.transaction(() => {
    const before = siteOf(services, database);
    const { home } = changes;
    const after = { ...before, ...changes, ...(home && { home: { ...home, stamp: crypto.randomUUID() } }) };
    services.documents.set('sites', database, after);
    const [gone, come] = [shownOn(before), shownOn(after)];
    for (const id of gone) if (!come.has(id)) records.update(database, id, { site_highlights_section: false });
    for (const id of come) if (!gone.has(id)) records.update(database, id, { site_highlights_section: true });
    return after;
  });
}

/** The properties in a section's places; null for empty places. */
export function placesOf({ home, places }: StoredSite, section: string): (number | null)[] {
  const total =
    section === BANNER
      ? home.banner.total
      : home.sections.find((one) => String(one.db_id) === section)?.highlight?.total;
  return Array.from({ length: total ?? 0 }, (_, i) => places[section]?.[i] ?? null);
}

function shownOn(site: StoredSite): Set<number> {
  const sections = Object.keys(site.places).filter((section) => section !== BANNER || site.home.search_type === BANNER);
  return new Set(sections.flatMap((section) => placesOf(site, section).filter((id) => id !== null)));
}
