/*
 * Registers the routes for an agency's properties and turns stored records into the answers they
 * send. Reads of one property go through findProperty, which joins the lookup to the check of the
 * reader's rights, while lists become rows in showPage. A namespace or search database that
 * differs from the caller's own leads to a partner's shared properties through networkProperties.
 * That service may be absent: the agency's own lists then carry no partner groups, and a request
 * for a partner's page gets a 404.
 */
import { tagsPeople } from '#local/contacts/new-clients';
import { refuse, Refusal } from '#local/refusal';
import type { Call } from '#local/rest/api';
import type { LocalArea, Services } from '#local/services';
import { fieldDefinitions } from '#local/settings/custom-fields';
import type { Page } from '#local/store/collection';
import { memberOf } from '#local/users/user-records';
import type { PropertyListResult } from '#properties/property-answers';
import type { Property } from '#properties/property';
import type { SentPropertySearch } from '#properties/property-search';
import { registerBuildings } from './buildings.ts';
import { writeDemoProperties } from './demo/demo-properties.ts';
import { registerHookHandlers } from './hook-handlers.ts';
import type { AnyProperty } from './property-changes.ts';
import { registerPropertyFigures } from './property-figures.ts';
import { listProperties, propertiesOfUser, searchProperties, showsNetworks } from './property-lists.ts';
import { atAddress, suggest, suggestShared } from './property-lookups.ts';
import { registerPropertyPhotos } from './property-photos.ts';
import { propertyRecords, type StoredProperty } from './property-records.ts';
import { levelOnProperty, requireOnProperty } from './property-rights.ts';
import { changeProperty, createProperty, removeProperty } from './property-saving.ts';
import { registerPropertyTexts } from './property-texts.ts';
import { PropertyView } from './property-view.ts';
import { letPropertiesFollow } from './renamed.ts';
import { networkProperties } from './property-hooks.ts';

/**
 * Both parts are optional: without them search runs with no filters and an empty cursor, which
 * stands for the first page.
 */
interface Searching {
  search?: SentPropertySearch;
  cursor?: string;
}

interface Suggesting {
  search?: { search_value?: string; only_buildings?: boolean; database?: string };
}

interface Sent {
  property?: AnyProperty;
}

export const properties: LocalArea = {
  register(services) {
    const { api } = services;
    // The read check is part of this lookup, so the handlers that use it need none of their own
    // for reading.
    const found = (call: Call): StoredProperty => findProperty(services, call);

    api.get('/properties', { area: 'property' }, (call) => showList(services, call));
    api.get('/user/:uid/properties', { area: 'property' }, (call) => showListOfUser(services, call));
    api.post<Searching>('/properties/search', { area: 'property', needs: 'read' }, (call) =>
      search(services, call, call.body),
    );
    // Only a database other than the caller's own leads to the partner lookup; an absent or empty
    // one stays with the agency. The only_buildings filter applies to the agency's own suggestions
    // and isn't passed on for a partner.
    api.post<Suggesting>('/property/search-suggestion', { area: 'property', needs: 'read' }, (call) => {
      const { search_value = '', only_buildings, database } = call.body.search ?? {};
      if (database && database !== call.database) return suggestShared(services, call, database, search_value);
      return suggest(services, call, search_value, only_buildings === true);
    });
    api.get('/property/exists', { area: 'property' }, (call) => atAddress(services, call));
    api.get('/property-fields', {}, ({ database, query }) =>
      fieldDefinitions(services).grouped(database, 'properties', { withInactives: query['with_inactives'] === 'true' }),
    );
    tagsPeople(services, propertyRecords(services), 'property-owner', ({ owners }) => owners.map(({ id }) => id));
    registerPropertyFigures(services, found);
    registerBuildings(services);
    registerPropertyPhotos(services);
    registerPropertyTexts(services);

    // No area is named here because the right depends on the property: findProperty checks it once
    // the record is known, and showShared asks for the general read right.
    api.get('/property/code/:code', {}, (call) => showProperty(services, call));
    api.get('/property/:id', {}, (call) => showProperty(services, call));
    // The private cover wins over the public one. With no private cover and a public one at
    // 'a.jpg' the answer is 'a.jpg'; with neither it is an empty string, not a 404.
    api.get('/property/:id/image', {}, (call) => {
      const { cover_photo, cover_photo_private } = found(call);
      return { url: (cover_photo_private ?? cover_photo)?.url ?? '' };
    });
    api.post<Sent>('/properties', {}, (call) => keysOf(createProperty(services, call, sentIn(call.body))));
    // The stored record is fetched first, so an unknown key answers 404 even when the body has no
    // property either. changeProperty gets that record as the state before the change.
    api.post<Sent>('/property/:id', {}, (call) => {
      const before =
        propertyRecords(services).get(call.database, call.params['id'] ?? '') ?? refuse(404, 'propertyNotFound');
      return keysOf(changeProperty(services, call, before, sentIn(call.body)));
    });
    // The lookup runs before removeProperty is entered, so an unknown or unreadable property is
    // refused with nothing removed.
    api.delete('/property/:id', {}, (call) => {
      removeProperty(services, call, found(call));
      return {};
    });

    letPropertiesFollow(services);
    registerHookHandlers(services);
  },

  demo: writeDemoProperties,
};

/**
 * A missing or null property is refused with 400, but an empty object passes and is left to the
 * saving functions.
 */
const sentIn = ({ property }: Sent): AnyProperty => property ?? refuse(400, 'Invalid request');
/**
 * Picks the two keys out, so that a save doesn't send the whole stored record back.
 */
const keysOf = ({ db_id, code }: StoredProperty): Pick<StoredProperty, 'db_id' | 'code'> => ({ db_id, code });

/** The agency's property that the path names by its key or code. */
function findProperty(services: Services, call: Call): StoredProperty {
  const records = propertyRecords(services);
  // Routes fill either id or code. A code takes precedence, and the empty default keeps the lookup
  // by key valid when neither is there.
  const { id = '', code } = call.params;
  const property =
    (code ? records.byCode(call.database, code) : records.get(call.database, id)) ?? refuse(404, 'propertyNotFound');
  // Rights are judged on the record itself, so this has to follow the lookup; an unknown property
  // has already ended in 404.
  requireOnProperty(call, property, 'read');
  return property;
}

function showList(services: Services, call: Call): PropertyListResult {
  const { namespace } = call.query;
  if (namespace && namespace !== call.database) return sharedBy(services, call, namespace);
  const page = listProperties(services, call);
  const networks = showsNetworks(call) ? (networkProperties.get(services)?.groups(call.database) ?? []) : [];
  // The page is spread first because showPage sets networks to an empty list, which the groups
  // found here must replace.
  return { ...showPage(services, call, page), count_pending: page.pending, count_review: page.review, networks };
}

function showListOfUser(services: Services, call: Call): PropertyListResult {
  const { uid } = memberOf(services, call);
  return showPage(services, call, propertiesOfUser(services, call, uid, call.query['cursor']));
}

function search(services: Services, call: Call, { search = {}, cursor = '' }: Searching): PropertyListResult {
  const { database, query } = call;
  if (search.database && search.database !== database) return sharedBy(services, call, search.database, search, cursor);
  const { bounds, limit } = query;
  // The limit arrives as text: '20' becomes 20, and an absent one reaches searchProperties as NaN.
  const page = searchProperties(services, call, search, { cursor, bounds, limit: Number(limit) });
  // Partner groups come with the first page only. An empty cursor with the parameter at 'true'
  // asks for them; any later cursor gives an empty list, so they aren't repeated while paging.
  const showsPartners = query['show_network_properties'] === 'true' && !cursor;
  const networks = showsPartners ? (networkProperties.get(services)?.groups(database, search) ?? []) : [];
  return { ...showPage(services, call, page), networks };
}

function showPage(services: Services, call: Call, { rows, cursor, count }: Page<StoredProperty>): PropertyListResult {
  // One view serves all rows of the answer.
  const view = new PropertyView(services, call);
  return {
    properties: rows.map((row) => view.row(row) as Property),
    cursor,
    count,
    database: call.database,
    networks: [],
  };
}

function showProperty(services: Services, call: Call): Property {
  const { namespace } = call.query;
  if (namespace && namespace !== call.database) return showShared(services, call, namespace);
  const property = findProperty(services, call);
  // The level is the caller's level on this property, so it can be set only after the record is
  // found.
  call.answerLevel(levelOnProperty(call, property));
  return new PropertyView(services, call).whole(property);
}

/** A partner's property. If it isn't shared, the refusal has the address of its public page, where there is one. */
function showShared(services: Services, call: Call, namespace: string): Property {
  // There is no record of the agency's own to judge here, so the general read right on properties
  // is required, and the level is fixed at read.
  call.require('property', 'read');
  call.answerLevel('read');
  const { id = '', code } = call.params;
  // An empty member_database also falls back to the namespace, which is why this isn't a check for
  // null alone.
  const from = call.query['member_database'] || namespace;
  const shared = networkProperties.get(services)?.read(call.database, from, code ? { code } : { db_id: id });
  if (shared) return shared;
  // From here on the request ends in a refusal. The partner's record is read only to learn its
  // public address, and nothing else of it goes into the answer.
  const records = propertyRecords(services);
  const property = code ? records.byCode(namespace, code) : records.get(namespace, id);
  // Agencies without a site have only a path here.
  const published =
    property?.active && property.site_publish && !property.site_url.startsWith('/') && property.site_url;
  throw new Refusal(404, 'propertyNotFound', published ? { url_share: `https://${published}` } : undefined);
}

/** A further page of the properties that one partner shares. */
function sharedBy(
  services: Services,
  call: Call,
  namespace: string,
  search?: SentPropertySearch,
  cursor = call.query['cursor'] ?? '',
): PropertyListResult {
  // Unlike the agency's own lists, which just go without partner groups, a page of a partner can't
  // be answered without the service. The cursor falls back to the query only when none is passed;
  // search passes an empty string, which stays the first page.
  const shared = networkProperties.get(services) ?? refuse(404, 'Not found');
  // The empty networks list is a default that comes first, so a list in the shared page would
  // replace it.
  return { networks: [], ...shared.page(call.database, namespace, cursor, search) };
}
