/*
 * Gives tests as many free properties as they need, each copied from one stored rental that has an
 * owner.
 */
import { propertyRecords, type StoredProperty } from '#local/properties/property-records';
import type { Services } from '#local/services';

const AGENCY = 'serra-azul';

/** Returns a new free property at each call, for tests. */
export function freeHomes(services: Services): () => StoredProperty {
  const records = propertyRecords(services);
  // Key and code are taken out so that copies don't carry the model's. The agency's data must
  // contain a matching property, or this fails at once.
  const {
    db_id: _id,
    code: _code,
    ...like
  } = records
    .all(AGENCY, { status: 'available', active: true, building: false, for_rent: true, vacation: false })
    .find(({ owners }) => owners.length > 0)!;
  return () => records.insert(AGENCY, { ...like, set_status: 'available', property_calendar: [] });
}
