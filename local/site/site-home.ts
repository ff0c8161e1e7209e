/*
 * Reads and changes the home page, the texts and the property page of a site, which are parts of
 * one stored site. Each write works out a partial change and hands it to `keepSite`, which merges
 * it into the current state. Changes of the home page are the strictest: they must be based on the
 * current state, keep the sections that can't be deleted and use known kinds and valid addresses.
 */
import { refuse } from '#local/refusal';
import type { Services } from '#local/services';
import {
  fillSiteConfiguration,
  highlightTotals,
  type HomeSection,
  isSiteAddress,
  sectionKinds,
  type SiteConfiguration,
  type SiteImage,
  siteImages,
  type SiteTextField,
  type SiteTexts,
} from '#site/home/site-configuration';
import type { SitePropertyDetails } from '#site/home/site-property-details';
import { isOutdated } from '#site/stamp';
import { keepSite, siteOf, type StoredSite } from './site-records.ts';
import { requireSite } from './site-rights.ts';

export function registerSiteHome(services: Services): void {
  const { api } = services;

  api.get('/site-configuration', {}, (call) => {
    requireSite(call, 'pages');
    return siteOf(services, call.database).home;
  });
  api.get('/site-configuration/texts', {}, (call) => {
    requireSite(call, 'pages');
    return siteOf(services, call.database).texts;
  });
  api.post<Partial<SiteConfiguration> | SiteTexts>('/site-configuration', {}, (call) => {
    requireSite(call, 'pages');
    const { database, body } = call;
    const site = siteOf(services, database);
    // The property `sections` alone decides how the body is read. A configuration sent without it
    // would be taken for texts.
    keepSite(
      services,
      database,
      'sections' in body ? homeChanges(site, body as Partial<SiteConfiguration>) : { texts: changedTexts(site, body) },
    );
    return {};
  });

  api.delete('/site-cache', {}, (call) => {
    requireSite(call, 'settings');
    // Only the time is stored, and no cached page is deleted here. As `home` isn't among the
    // changes, it gets no new stamp.
    keepSite(services, call.database, { cache_cleared_at: new Date().toISOString() });
    return {};
  });

  api.get('/site-details-page', {}, (call) => {
    requireSite(call, 'pages');
    return siteOf(services, call.database).details;
  });
  api.post<SitePropertyDetails>('/site-details-page', {}, (call) => {
    requireSite(call, 'pages');
    const { database, body } = call;
    // The background must come with each request, even if only other details change. Those may be
    // left out and then keep their stored values.
    if (!['full', 'partial', 'none'].includes(body.property_details_background)) refuse(400, 'Invalid request');
    return keepSite(services, database, { details: { ...siteOf(services, database).details, ...body } }).details;
  });
}

function homeChanges(site: StoredSite, sent: Partial<SiteConfiguration>): Partial<StoredSite> {
  // The sent list of sections replaces the stored one, so a request based on an older state would
  // undo what was saved meanwhile.
  if (isOutdated(sent, site.home)) refuse(409, 'writtenMeanwhile');
  // With 5 as the last key, two new sections get 6 and 7, and 7 is stored as the last key. A sent
  // key counts only if the site already has it.
  let last = site.last_section;
  const known = new Set(site.home.sections.map((section) => section.db_id));
  const sections = (sent.sections ?? []).map((section, i): HomeSection => {
    // An own property is required, so inherited names such as "constructor" don't pass as kinds.
    if (!Object.hasOwn(sectionKinds, section.type)) refuse(400, 'Invalid section');
    if (section.button_url && !isSiteAddress(section.button_url)) refuse(400, 'Invalid address');
    return {
      ...section,
      ...placesFor(section),
      db_id: known.has(section.db_id) ? section.db_id! : ++last,
      position: i + 1,
    };
  });
  const kept = new Set(sections.map((section) => section.db_id));
  // Only sections of a kind marked `own` may be missing from the request.
  if (site.home.sections.some(({ db_id, type }) => !sectionKinds[type].own && !kept.has(db_id)))
    refuse(400, "Section can't be deleted");
  const { header_background, search_type, banner, home_button } = fillSiteConfiguration({ ...site.home, ...sent });
  if (home_button?.link?.url && !isSiteAddress(home_button.link.url)) refuse(400, 'Invalid address');
  // An empty string passes `??`, so a client can clear a picture, while an absent field keeps the
  // stored address.
  const images = Object.fromEntries(
    siteImages.map((image) => [image, String(sent[image] ?? site.home[image])]),
  ) as Record<SiteImage, string>;
  return { home: { ...images, header_background, search_type, banner, home_button, sections }, last_section: last };
}

/** The kind of highlights decides how many places they have. */
function placesFor({ type, highlight_type }: HomeSection): Pick<HomeSection, 'highlight'> {
  // The result is spread over the sent section, so a client can't choose its own total for
  // highlights.
  if (type !== 'highlights') return {};
  if (!highlight_type || !Object.hasOwn(highlightTotals, highlight_type)) refuse(400, 'Invalid section');
  return { highlight: { total: highlightTotals[highlight_type] } };
}

/** Clients can change the texts of a site, but not add or remove any. */
function changedTexts({ texts }: StoredSite, sent: object): SiteTexts {
  const groups = sent as Record<string, SiteTextField[] | undefined>;
  return Object.fromEntries(
    Object.entries(texts).map(([group, fields]) => {
      // A field that is sent without a value becomes empty, while one that isn't sent keeps its
      // text. Unknown keys are never looked up, so they have no effect.
      const values = new Map((groups[group] ?? []).map((field) => [field.field_id, String(field.value ?? '')]));
      return [group, fields.map((field) => ({ ...field, value: values.get(field.field_id) ?? field.value }))];
    }),
  );
}
