import type { AdvertFilter } from '#integrations/advert';
import { advertedProperties } from '#local/integrations/advert-records';
import { Refusal, refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import type { LocalArea, Services } from '#local/services';
import { fieldDefinitions } from '#local/settings/custom-fields';
import { handsOver } from '#local/users/hand-over';
import { memberOf } from '#local/users/user-records';
import { countedByRules } from '#local/users/user-rules';
import type { PropertyListResult } from '#properties/property-answers';
import type { Property } from '#properties/property';
import type { SentPropertySearch } from '#properties/property-search';
import { registerBuildings } from './buildings.ts';
import { writeDemoProperties } from './demo/demo-properties.ts';
import type { AnyProperty } from './property-changes.ts';
import { registerPropertyFigures } from './property-figures.ts';
import { countPending, listProperties, propertiesOfUser, searchProperties, showsNetworks } from './property-lists.ts';
import { atAddress, suggest } from './property-lookups.ts';
import { registerPropertyPhotos } from './property-photos.ts';
import { propertyRecords, replaceUsers, type StoredProperty } from './property-records.ts';
import { knownProperty, levelOnProperty, requireOnProperty, seesProperty } from './property-rights.ts';
import { changeProperty, createProperty, removeProperty } from './property-saving.ts';
import { registerPropertyTexts } from './property-texts.ts';
import { PropertyView } from './property-view.ts';
import { letPropertiesFollow } from './renamed.ts';
import { networkProperties, rentsOfHomes } from './property-hooks.ts';

interface Searching {
  search?: SentPropertySearch;
  cursor?: string;
}

export const properties: LocalArea = {
  register(services) {
    const { api } = services;
    const records = propertyRecords(services);
    const found = (call: Call): StoredProperty => {
      const { id = '', code } = call.params;
      const property =
        (code ? records.byCode(call.database, code) : records.get(call.database, id)) ??
        refuse(404, 'propertyNotFound');
      requireOnProperty(call, property, 'read');
      return property;
    };
    const answer = (
      call: Call,
      { rows, cursor, count }: { rows: StoredProperty[]; cursor: string; count: number },
    ): PropertyListResult => {
      const view = new PropertyView(services, call);
      return {
        properties: rows.map((row) => view.row(row) as Property),
        cursor,
        count,
        database: call.database,
        networks: [],
      };
    };

    api.get('/properties', { area: 'property' }, (call) => {
      const { namespace } = call.query;
      if (namespace && namespace !== call.database) return sharedBy(services, call, namespace);
      const page = listProperties(services, call);
      const networks = showsNetworks(call) ? (networkProperties.get(services)?.groups(call.database) ?? []) : [];
      return { ...answer(call, page), count_pending: page.pending, count_review: page.review, networks };
    });
    api.get('/user/:uid/properties', { area: 'property' }, (call) =>
      answer(call, propertiesOfUser(services, call, memberOf(services, call).uid, call.query['cursor'])),
    );
    api.post<Searching>('/properties/search', { area: 'property', needs: 'read' }, (call) => {
      const { search = {}, cursor = '' } = call.body;
      if (search.database && search.database !== call.database)
        return sharedBy(services, call, search.database, search, cursor);
      const { bounds, limit } = call.query;
      const page = searchProperties(services, call, search, { cursor, bounds, limit: Number(limit) });
      const networks =
        call.query['show_network_properties'] === 'true' && !cursor
          ? (networkProperties.get(services)?.groups(call.database, search) ?? [])
          : [];
      return { ...answer(call, page), networks };
    });
    api.post<{ search?: { search_value?: string; only_buildings?: boolean } }>(
      '/property/search-suggestion',
      { area: 'property', needs: 'read' },
      (call) =>
        suggest(services, call, call.body.search?.search_value ?? '', call.body.search?.only_buildings === true),
    );
    api.get('/property/exists', { area: 'property' }, (call) => atAddress(services, call));
    api.get('/property-fields', {}, ({ database, query }) =>
      fieldDefinitions(services).grouped(database, 'properties', { withInactives: query['with_inactives'] === 'true' }),
    );

    const read = (call: Call): Property => {
      const { namespace, member_database } = call.query;
      const { id, code } = call.params;
      if (namespace && namespace !== call.database) {
        call.require('property', 'read');
        call.answerLevel('read');
        const by = id ? { db_id: id } : { code: code! };
        return (
          networkProperties.get(services)?.read(call.database, member_database || namespace, by) ??
          refuseUnshared(code ? records.byCode(namespace, code) : records.get(namespace, id!))
        );
      }
      const property = found(call);
      call.answerLevel(levelOnProperty(call, property));
      const rents = rentsOfHomes.get(services)?.(call.database, [property.db_id]);
      const shown = new PropertyView(services, call).whole(property);
      return { ...shown, ...(rents && !shown.withheld?.owners && { is_let: rents.size > 0 }) };
    };
    registerPropertyFigures(services, found);
    registerBuildings(services);
    registerPropertyPhotos(services);
    registerPropertyTexts(services);
    letPropertiesFollow(services);
    api.get('/property/code/:code', {}, read);
    api.get('/property/:id', {}, read);
    api.get('/property/:id/image', {}, (call) => {
      const { cover_photo, cover_photo_private } = found(call);
      return { url: (cover_photo_private ?? cover_photo)?.url ?? '' };
    });
    api.post<{ property?: AnyProperty }>('/properties', {}, (call) => {
      const { db_id, code } = createProperty(services, call, call.body.property ?? refuse(400, 'Invalid request'));
      return { db_id, code };
    });
    api.post<{ property?: AnyProperty }>('/property/:id', {}, (call) => {
      const before = records.get(call.database, call.params['id'] ?? '') ?? refuse(404, 'propertyNotFound');
      const { db_id, code } = changeProperty(
        services,
        call,
        before,
        call.body.property ?? refuse(400, 'Invalid request'),
      );
      return { db_id, code };
    });
    api.delete('/property/:id', {}, (call) => {
      removeProperty(services, call, found(call));
      return {};
    });

    advertedProperties.set(services, (database, by, reader) => {
      const property = 'code' in by ? records.byCode(database, by.code) : records.get(database, by.db_id);
      // Whoever manages adverts writes them whole, so that none of their places may be missing.
      const isKnown = !reader || reader.rules.adverts === true;
      if (!property || !(isKnown || seesProperty(reader, property))) return undefined;
      const { code, active, status, cover_photo, address, address_complement } = reader
        ? knownProperty(reader, property)
        : property;
      return {
        db_id: property.db_id,
        shown: {
          code,
          address,
          address_complement,
          active,
          status,
          cover_photo: cover_photo && { url: cover_photo.url },
        },
        passes: advertFilters(property),
      };
    });
    countedByRules.set(services, (database) => countPending(services, database));
    handsOver(services, 'properties', ({ database, from, to }) => {
      const own = records.all(database, { users: { has: from } });
      for (const { db_id, links } of own)
        records.update(database, db_id, { links: replaceUsers(links, (uid) => (uid === from ? to : uid)) });
      countPending(services, database, ...own);
      return own.length;
    });
  },

  demo: writeDemoProperties,
};

/** Whoever is sent another agency's property that no network shares can still see what has been published of it. */
function refuseUnshared(property: StoredProperty | undefined): never {
  const published = property?.active && property.site_publish && property.site_url;
  throw new Refusal(404, 'propertyNotFound', published ? { url_share: `https://${published}` } : undefined);
}

/** A further page of what one partner network shares. */
function sharedBy(
  services: Services,
  call: Call,
  namespace: string,
  search?: SentPropertySearch,
  cursor = call.query['cursor'] ?? '',
): PropertyListResult {
  const shared = networkProperties.get(services) ?? refuse(404, 'Not found');
  return { networks: [], ...shared.page(call.database, namespace, cursor, search) };
}

/** A sold home is advertised no more, and a let one only for sale. */
function advertFilters(property: StoredProperty): AdvertFilter[] {
  const { sale_value, rental_value, vacation_rental, stage, status } = property;
  if (status === 'solded' || (status === 'rented' && !sale_value)) return [];
  const passes: Record<AdvertFilter, boolean> = {
    all: true,
    rental: !!rental_value && !vacation_rental && status !== 'rented',
    sale: !!sale_value,
    vacation: vacation_rental,
    launch: stage === 'pre_launch' || stage === 'launch',
  };
  return (Object.keys(passes) as AdvertFilter[]).filter((filter) => passes[filter]);
}
