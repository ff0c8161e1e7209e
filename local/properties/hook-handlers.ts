/*
 * Connects the properties to adverts, user rules and the hand-over from one user to another.
 * `registerHookHandlers` stores one handler per hook for the given services, and the handlers
 * share one set of property records. The other areas call them later with a database, so nothing
 * is read at registration.
 */
import type { AdvertFilter } from '#integrations/advert';
import { advertedProperties } from '#local/integrations/advert-records';
import type { Services } from '#local/services';
import { registerHandOverStep } from '#local/users/hand-over';
import { countedByRules } from '#local/users/user-rules';
import { askedRent } from '#properties/asked-rent';
import { countPending } from './property-lists.ts';
import { propertyRecords, replaceUsers, type StoredProperty } from './property-records.ts';
import { knownProperty, seesProperty } from './property-rights.ts';

/** Sets the hooks of other areas that need the properties. */
export function registerHookHandlers(services: Services): void {
  const records = propertyRecords(services);

  advertedProperties.set(services, (database, by, reader) => {
    const property = 'code' in by ? records.byCode(database, by.code) : records.get(database, by.db_id);
    // Users who manage adverts save whole lists of them, so no property may be missing there.
    const isKnown = !reader || reader.rules.adverts === true;
    // An unknown property and one that the reader may not see both give undefined, so the caller
    // can't tell them apart.
    if (!property || !(isKnown || seesProperty(reader, property))) return undefined;
    // Being listed doesn't lift the hiding of fields: a reader who manages adverts still gets the
    // property as `knownProperty` shows it. Without a reader the stored values are used.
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
  // Replaces the user in the links and leaves other users' links as they are. The returned number
  // is that of the properties found for `from`.
  registerHandOverStep(services, 'properties', ({ database, from, to }) => {
    const own = records.all(database, { users: { has: from } });
    for (const { db_id, links } of own)
      records.update(database, db_id, { links: replaceUsers(links, (uid) => (uid === from ? to : uid)) });
    countPending(services, database, ...own);
    return own.length;
  });
}

/** The adverts in which a property may appear: none after its sale, and only those for sale while it is let. */
function advertFilters(property: StoredProperty): AdvertFilter[] {
  const { sale_value, vacation_rental, stage, status } = property;
  // An empty list excludes the property even from the filter `all`.
  if (status === 'solded' || (status === 'rented' && !sale_value)) return [];
  // The Record type demands an entry for each filter, so a new AdvertFilter fails to compile until
  // it has a condition here.
  const passes: Record<AdvertFilter, boolean> = {
    all: true,
    rental: !!askedRent(property) && !vacation_rental,
    sale: !!sale_value,
    vacation: vacation_rental,
    launch: stage === 'pre_launch' || stage === 'launch',
  };
  return (Object.keys(passes) as AdvertFilter[]).filter((filter) => passes[filter]);
}
