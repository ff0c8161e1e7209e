/*
 * Serves and edits the home page's places, kept for each section as a list of property ids.
 * Reading turns the ids into property rows. Both kinds of edit go through change, which checks the
 * right, loads the section's places, applies the edit and stores the new list beside the other
 * sections. Positions in requests count from 1, array indexes from 0.
 */
import { propertyRecords, type StoredProperty } from '#local/properties/property-records';
import { PropertyView } from '#local/properties/property-view';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import type { Property } from '#properties/property';
import type { SiteHighlights, SiteHighlightSection } from '#site/highlights/site-highlights';
import { BANNER, keepSite, placesOf, siteOf } from './site-records.ts';

interface Move {
  property_id?: number;
  /** The property's previous place; undefined for a new one. */
  before_position?: number;
  /**
   * Counts from 1; if left out it becomes 0 and is refused.
   */
  position?: number;
}

/**
 * One element for each place, with null for an empty one.
 */
type Places = (number | null)[];

/** Chooses the properties for the places of the home page. This needs the right to manage adverts. */
export function registerSiteHighlights(services: Services): void {
  const { api } = services;
  const records = propertyRecords(services);
  const manages = ({ agency, rules }: Pick<Call, 'agency' | 'rules'>): boolean =>
    agency.admin || rules.adverts === true;
  // An edit returns a new list of the same length. If it refuses, keepSite is not reached and
  // nothing is stored.
  const change = (
    call: Pick<Call, 'agency' | 'rules' | 'database' | 'params'>,
    edit: (places: Places) => Places,
  ): object => {
    if (!manages(call)) refuse(403, 'notPermitted');
    const { database, params } = call;
    const section = params['section'] ?? '';
    const site = siteOf(services, database);
    const places = placesOf(site, section);
    if (!places.length) refuse(404, 'Not found');
    keepSite(services, database, { places: { ...site.places, [section]: edit(places) } });
    return {};
  };

  api.get('/site-highlights', { area: 'property' }, (call): SiteHighlights => {
    const { database, agency } = call;
    call.answerLevel(agency.admin ? 'admin' : manages(call) ? 'true' : 'without_permission');
    const site = siteOf(services, database);
    const view = new PropertyView(services, call);
    // A place whose property no longer exists is shown as empty.
    const shown = (stored: StoredProperty | undefined): Property | null =>
      stored ? (view.row(stored) as Property) : null;
    const slots = (section: string): SiteHighlightSection => ({
      properties: placesOf(site, section).map((id) => ({
        property: id === null ? null : shown(records.get(database, id)),
      })),
    });
    const sections: SiteHighlights['sections'] = {};
    for (const { type, name, db_id } of site.home.sections) {
      if (type !== 'highlights') continue;
      // Two sections may have the same name.
      let key = name;
      // A second 'Casas' becomes 'Casas (2)'; under the same key it would replace the first.
      for (let n = 2; key in sections; n++) key = `${name} (${n})`;
      sections[key] = { db_id: db_id!, highlight: slots(String(db_id)) };
    }
    return { sitePages: { search_type: site.home.search_type, banner: slots(BANNER) }, sections };
  });

  api.post<Move>('/site-highlight/:section', {}, (call) => {
    const { property_id: id = 0, before_position: from, position: to = 0 } = call.body;
    return change(call, (places) => {
      if (!Number.isInteger(to) || to < 1 || to > places.length) refuse(400, 'Invalid position');
      // A move takes the property out before inserting it, so those in between shift: with 7, 8,
      // 9, moving 7 from 1 to 3 gives 8, 9, 7. If another id holds the old place, the request is
      // refused.
      if (from !== undefined)
        return places[from - 1] === id
          ? places.toSpliced(from - 1, 1).toSpliced(to - 1, 0, id)
          : refuse(409, 'Property has moved');
      // A new property replaces whatever holds its place: adding 7 at 3 to 7, 8, 9 gives null, 8,
      // 7.
      if (!records.get(call.database, id)) refuse(404, 'propertyNotFound');
      // A property has only one place in a section.
      return places.map((one) => (one === id ? null : one)).with(to - 1, id);
    });
  });
  // Ids are compared as text because path parameters are strings. The place stays, emptied.
  api.delete('/site-highlight/:section/:property', {}, (call) =>
    change(call, (places) => places.map((id) => (String(id) === call.params['property'] ? null : id))),
  );
}
