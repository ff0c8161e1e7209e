import { leaseRecords } from '#local/leases/lease-records';
import { propertyRecords, type StoredProperty } from '#local/properties/property-records';
import { reserveRecords } from '#local/deals/reserves/reserve-records';
import type { Services } from '#local/services';

const AGENCY = 'serra-azul';

/** Returns a different free property at each call, for tests. */
export function freeHomes(services: Services): () => StoredProperty {
  const used = new Set<number>();
  return () => {
    const home = propertyRecords(services)
      .all(AGENCY, { status: 'available', active: true, building: false, for_rent: true, vacation: false })
      .find(
        ({ db_id, owners }) =>
          !used.has(db_id) &&
          owners.length > 0 &&
          !leaseRecords(services).count(AGENCY, { property: db_id }) &&
          !reserveRecords(services).count(AGENCY, { property: db_id }),
      )!;
    used.add(home.db_id);
    return home;
  };
}
