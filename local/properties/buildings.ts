/*
 * Registers the routes that search buildings by name, report on the units of one building and
 * create units or copies from a property. The report reads the units the caller may see, groups
 * them by block and adds up their prices, with figures for proposals and rents from hooks that may
 * be absent. Cloning works out the unit numbers first, drops those already taken and then writes
 * the rest in one transaction.
 */
import { sumMoney } from '#core/money/money';
import { foldAccents } from '#core/texts/fold-accents';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import { unitComplement } from '#properties/address-line';
import type {
  BuildingName,
  PropertyCloneSettings,
  ReportTable,
  SalesMirror,
  StatusCount,
} from '#properties/property-answers';
import { withCode, withoutCode } from '#properties/site-url';
import { newProperty } from './new-property.ts';
import { findBuilding } from './property-changes.ts';
import { copyPicture } from './property-media.ts';
import { plainAddress, propertyRecords, type StoredProperty, wordsOf } from './property-records.ts';
import { requireOnProperty, seesProperty, visibleTo } from './property-rights.ts';
import { tellCreated } from './property-saving.ts';
import { countUnits, PropertyView } from './property-view.ts';
import { proposalsOfUnits, rentsOfHomes } from './property-hooks.ts';
import { unitNumbers, wholeCount } from './unit-numbers.ts';

const MOST_UNITS = 1000;

export function registerBuildings(services: Services): void {
  const { api } = services;
  const records = propertyRecords(services);

  api.get('/buildings', { area: 'property' }, (call): BuildingName[] => {
    const { database, query } = call;
    // When visibleTo gives conditions, they narrow the search itself, so the limit of 20 counts
    // buildings the caller may see. Without conditions the search has no such restriction.
    const seen = visibleTo(call);
    return records
      .page(database, {
        where: { building: true, active: true },
        ...(seen && { either: seen }),
        search: wordsOf('building', query['name'] ?? ''),
        order: ['building_name'],
        limit: 20,
      })
      .rows.map(({ db_id, code, building_name }) => ({ db_id: String(db_id), code, name: building_name }));
  });
  api.get('/building/sales-mirror', { area: 'property' }, (call) => {
    const { building_id = '', building_name = '' } = call.query;
    // The id is tried first and the name second, so a caller may send either. If both are sent and
    // the id is known, the name is ignored.
    const building =
      records.get(call.database, building_id) ??
      findBuilding(services, call.database, building_name) ??
      refuse(404, 'Not found');
    // This covers the building alone. salesMirror checks the units one by one and leaves out those
    // the caller may not see.
    requireOnProperty(call, building, 'read');
    return salesMirror(services, call, building);
  });
  api.post<Partial<PropertyCloneSettings>>('/property/:id/clone', {}, (call) => {
    const property = records.get(call.database, call.params['id'] ?? '') ?? refuse(404, 'Not found');
    requireOnProperty(call, property, 'read_write');
    return { created: cloneProperty(services, call, property, call.body) };
  });
}

function salesMirror(services: Services, call: Call, building: StoredProperty): SalesMirror {
  const units = propertyRecords(services)
    .all(call.database, { building_id: building.db_id })
    .filter((unit) => seesProperty(call, unit));
  const view = new PropertyView(services, call);
  const blocks = new Map<string, StoredProperty[]>();
  // A Map keeps the order of insertion, so blocks appear in the order in which their first unit
  // was read.
  for (const unit of units) blocks.set(unit.property_block, [...(blocks.get(unit.property_block) ?? []), unit]);
  // Without a registered hook this is undefined. Sale income then falls back on the prices stored
  // with the units, and the proposal tables are empty.
  const proposals = proposalsOfUnits.get(services)?.(
    call,
    units.map((unit) => unit.db_id),
  );
  // The preview is the income of the whole building, including units that are sold or let. Prices per night don't count.
  const rentOf = (unit: StoredProperty): number | null => (unit.vacation_rental ? 0 : unit.rental_value);
  // Inactive units are left out here, whatever their status, while the sale income below counts
  // sold units without looking at active.
  const preview = (valueOf: (unit: StoredProperty) => number | null): number =>
    sumMoney(units.filter((unit) => unit.active).map(valueOf));
  const rents = rentsOfHomes.get(services)?.(
    call.database,
    units.map((unit) => unit.db_id),
  );
  // For a sold unit the price agreed in its proposal comes first, then sold_value, then the asking
  // price. With 480,000 agreed and 500,000 asked, 480,000 is counted. A price of 0 counts as a
  // price, since ?? passes over null and undefined alone.
  return {
    units_status: statusCounts(units),
    units_grouped: [...blocks].map(([property_block, properties]) => ({
      property_block,
      units_status: statusCounts(properties),
      total: properties.length,
      properties: properties.map((unit) => view.unit(unit)),
    })),
    sale_preview_income: preview((unit) => unit.sale_value),
    sale_income: sumMoney(
      units
        .filter((unit) => unit.status === 'solded')
        .map((unit) => proposals?.soldFor.get(unit.db_id) ?? unit.sold_value ?? unit.sale_value),
    ),
    rent_preview_income: preview(rentOf),
    rent_income: sumMoney(rents?.values() ?? []),
    proposals_sale: proposals?.sale ?? noProposals(),
    proposals_rent: proposals?.rent ?? noProposals(),
  };
}

function statusCounts(units: readonly StoredProperty[]): StatusCount[] {
  // The total has to go, because each remaining key becomes a status in the answer.
  const { total: _, ...counts } = countUnits(units);
  return Object.entries(counts).map(([status, count]) => ({ status: status as StatusCount['status'], count }));
}

function noProposals(): ReportTable {
  return { source: 'proposal', title: 'proposals', grouped: false, labels: [], values: { items: [[]] } };
}

/** Creates a building's units, or copies of a property. Skips unit numbers that exist already. */
function cloneProperty(
  services: Services,
  { database, user }: Pick<Call, 'database' | 'user'>,
  source: StoredProperty,
  settings: Partial<PropertyCloneSettings>,
): number {
  // With no settings at all this makes one unit, on one floor, numbered from 1. The defaults
  // replace missing values, not null.
  const {
    complement = 'Apto.',
    property_block = '',
    availability,
    unit_per_floor = 1,
    floor_quantity = 1,
    start_from_number = 1,
  } = settings;
  // Checked before any numbers are generated or pictures copied. 25 floors of 40 units make 1000
  // and pass; 1001 units are refused.
  if (wholeCount(unit_per_floor) * wholeCount(floor_quantity) > MOST_UNITS) refuse(400, 'tooManyClones');
  const records = propertyRecords(services);
  // A building becomes the parent of its new units. Any other source passes on its own building,
  // if it has one, so the copies become its siblings.
  const building = source.building ? source.db_id : source.building_id;
  // Without a building, existing units are looked for among the properties at the same address and
  // city that are not buildings themselves.
  const place = { address: plainAddress(source.address), city: foldAccents(source.city), building: false };
  // Limited to the block asked for, since the same unit number may exist in another block.
  const taken = new Set(
    records
      .all(database, building ? { building_id: building } : place)
      .filter((unit) => unit.property_block === property_block)
      .map((unit) => unit.property_unity),
  );
  // The numbers become text because property_unity is text, and a Set would not find the number 11
  // among strings.
  const numbers = unitNumbers({
    ...(availability && { availability }),
    unit_per_floor,
    floor_quantity,
    start_from_number,
  }).map(String);
  // These fields belong to one record. Left in, they would give each copy the identity and dates
  // of the source.
  const { db_id: _id, code: _code, client_id: _client, created_at: _at, updated_at: _touched, ...shared } = source;
  const free = numbers.filter((number) => !taken.has(number));
  // One transaction holds the inserts and the later address updates, so the database does not keep
  // half of a series when one of them fails.
  return services.db.transaction(() => {
    for (const property_unity of free) {
      // Pictures are copied anew for each unit, so the units do not share the source's files.
      const photos = source.photos.map((photo) => ({ ...photo, ...copyPicture(services, photo) }));
      // The cover is matched by the photo's db_id but takes the url of the copy. A source without
      // a cover gives null.
      const cover = photos.find((photo) => photo.db_id === source.cover_photo?.db_id);
      const inner = photos.find((photo) => photo.db_id === source.cover_photo_private?.db_id);
      // The fields after the shared ones override them: a copy of a sold property starts out
      // active and available, with an empty calendar.
      const { db_id, code } = records.insert(
        database,
        newProperty({
          ...shared,
          alternative_code: '',
          // The form generates them for each unit.
          site_title: '',
          site_meta_description: '',
          building: false,
          building_id: building,
          property_block,
          property_unity,
          address_complement: unitComplement({ property_block, property_unity }, complement),
          photos,
          cover_photo: cover ? { db_id: cover.db_id, url: cover.url } : null,
          cover_photo_private: inner ? { db_id: inner.db_id, url: inner.url } : null,
          send_owner_property_review: settings.send_property_review === true,
          property_calendar: [],
          owner_changes: false,
          site_highlights_section: false,
          active: true,
          status: 'available',
          set_status: 'available',
        }),
      );
      // A property's address on the site ends in its code.
      const site_url = withCode(withoutCode(source.site_url, source.code), code);
      // The code is known only after the insert, which is why the address needs a second write.
      if (site_url) records.update(database, db_id, { site_url });
      tellCreated(services, database, db_id, user.uid);
    }
    // Numbers skipped as taken are not counted: asking for 10 units of which 3 exist returns 7.
    return free.length;
  });
}
