/*
 * Describes properties to the report builder and turns stored properties into rows. `rows` first
 * collects the records in pages, limited to what the reader may see, and then passes each one
 * through `knownProperty` before any cell is read from it. Prices per area are worked out here,
 * and groups show their mean. Names of owners and brokers come from caches that last for one
 * report.
 */
import { wordsOf } from '#core/markup/words-of';
import { contactRecords } from '#local/contacts/contact-records';
import { propertyRecords, type StoredProperty, usersOf } from '#local/properties/property-records';
import { knownProperty, visibleTo } from '#local/properties/property-rights';
import { addressLine } from '#properties/address-line';
import { propertyStatuses } from '#properties/property';
import { propertyFinalities } from '#settings/property-type';
import { namesOfUsers } from './report-people.ts';
import { fields, groupedBy, onAmount, onDate, onValue, onWord, type ReportSource } from './report-source.ts';

/**
 * Takes the first area that is neither empty nor 0. A plot with just a lot area of 300 is measured
 * by 300, though its column `useful_area` still shows the stored value.
 */
const sizeOf = (property: StoredProperty): number => property.useful_area || property.area || property.lot_area || 0;

export const propertySource: ReportSource = {
  source: 'property',
  area: 'property',
  fields: fields(
    {
      currency: 'sale_value rental_value sale_measure_value rental_measure_value',
      date_at_time: 'created_at updated_at',
      number: 'useful_area',
      int: 'bedroom suite bathroom garage photos_count',
      string: '!status !finality',
    },
    'code property_type finality status address neighborhood city buildings sale_value rental_value sale_measure_value rental_measure_value useful_area bedroom suite bathroom garage owners listing_broker photos_count features created_at updated_at site_title description',
  ),
  filters: [
    onDate('created_at'),
    onDate('updated_at'),
    onValue('status', [...propertyStatuses, 'inactive']),
    onValue('finality', propertyFinalities),
    onAmount('sale_value'),
    onAmount('rental_value'),
    onWord('property_type'),
    onWord('neighborhood'),
    onWord('city'),
  ],
  groups: ['status', 'property_type', 'finality', 'neighborhood', 'city', 'listing_broker'].map((name) =>
    groupedBy(name),
  ),
  measures: [
    { name: 'sale_measure_value', value_type: 'currency', how: 'mean' },
    { name: 'rental_measure_value', value_type: 'currency', how: 'mean' },
  ],
  rows(services, reader) {
    const { database } = reader;
    const nameOf = namesOfUsers(services);
    const contacts = contactRecords(services);
    const owners = new Map<number, string>();
    // An owner with several properties is read once. An owner who isn't found gets an empty name,
    // which is remembered too.
    const ownerName = (id: number): string => {
      if (!owners.has(id)) owners.set(id, contacts.get(database, id)?.name ?? '');
      return owners.get(id)!;
    };
    // If this gives no condition, the query below isn't narrowed by rights and reads all
    // properties that aren't buildings.
    const seen = visibleTo(reader);
    const rows: StoredProperty[] = [];
    // The first request has no cursor, and an empty cursor ends the loop. With 500 records a page,
    // 1200 properties take at least three requests.
    for (let cursor: string | undefined; cursor !== '';) {
      const page = propertyRecords(services).page(database, {
        // Inactive ones count as well, so that past figures don't change.
        where: { building: false },
        ...(seen && { either: seen }),
        limit: 500,
        ...(cursor && { cursor }),
      });
      rows.push(...page.rows);
      cursor = page.cursor;
    }
    return rows.map((row) => {
      // Cells must be read from `property`, not from `row`, so that they hold what the reader may
      // know.
      const property = knownProperty(reader, row);
      const size = sizeOf(property);
      // Rounds to cents: 500000 for an area of 70 gives 7142.86. Without a price or an area the
      // result is null, which keeps the row out of the group's mean and avoids dividing by 0.
      const perMeasure = (price: number | null): number | null =>
        price && size ? Math.round((price / size) * 100) / 100 : null;
      // For this type of link, `contact_id` is used as the uid of a user. The column names the
      // first listing broker, or stays empty if there is none.
      const brokers = property.links
        .filter((link) => link.link_type === 'listing broker')
        .map((link) => link.contact_id);
      // Inactive properties show `inactive` in place of their stored status, which is why the
      // status filter offers that value as well. Vacation rentals have no rent per area, so they
      // don't count in that mean.
      return {
        id: property.db_id,
        code: property.code,
        property_type: property.property_type,
        finality: property.finality,
        status: property.active ? property.status : 'inactive',
        address: addressLine(property),
        neighborhood: property.neighborhood,
        city: property.city,
        buildings: property.building_name,
        sale_value: property.sale_value,
        rental_value: property.rental_value,
        sale_measure_value: perMeasure(property.sale_value),
        rental_measure_value: property.vacation_rental ? null : perMeasure(property.rental_value),
        useful_area: property.useful_area,
        bedroom: property.bedroom,
        suite: property.suite,
        bathroom: property.bathroom,
        garage: property.garage,
        owners: property.owners.map((owner) => ownerName(owner.id)),
        listing_broker: nameOf(brokers[0]),
        user_id: usersOf(property),
        photos_count: property.photos.length,
        features: property.features.map((feature) => feature.name),
        created_at: property.created_at,
        updated_at: property.updated_at,
        site_title: property.site_title,
        description: wordsOf(property.description),
      };
    });
  },
};
