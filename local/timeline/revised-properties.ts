import { letPropertyFollow } from '#local/deals/reserves/reserve-changes';
import { HOLDING, reserveRecords } from '#local/deals/reserves/reserve-records';
import { leaseRecords } from '#local/leases/lease-records';
import { countPending } from '#local/properties/property-lists';
import { covers } from '#local/properties/property-media';
import { propertyRecords, type StoredPhoto, type StoredProperty } from '#local/properties/property-records';
import { letUnitsFollow } from '#local/properties/property-saving';
import { PropertyView } from '#local/properties/property-view';
import type { Services } from '#local/services';
import { tellHistory } from './history.ts';
import { keepRevision, revises } from './revisions.ts';

const placeOf = ({ address, address_complement, building_name }: StoredProperty): string =>
  [address, address_complement].filter(Boolean).join(', ') || building_name;

export function revisesProperties(services: Services): void {
  const records = propertyRecords(services);
  revises<StoredProperty>(services, 'property', {
    title: placeOf,
    columns: (property) => ({
      code: property.code,
      address: placeOf(property),
      status: property.active ? property.status : 'inactive',
      sale_value: property.sale_value || null,
      rental_value: property.rental_value || null,
    }),
    show: (call, property) => new PropertyView(services, call).whole(property),
    restore: ({ database, user }, state) => {
      const before = records.get(database, state.db_id);
      const photos = state.photos.filter((photo) => isKept(services, photo));
      const building = state.building_id ? records.get(database, state.building_id) : undefined;
      const kept = records.putBack(database, {
        ...state,
        ...(before && asToday(services, database, state, before)),
        photos,
        ...covers(photos, state),
        building_id: building?.db_id ?? null,
        building_name: building?.building_name ?? state.building_name,
        updated_at: new Date().toISOString(),
      });
      letUnitsFollow(services, database, kept);
      // Somebody may hold it now who didn't then.
      letPropertyFollow(services, database, state.db_id);
      const after = records.get(database, state.db_id)!;
      countPending(services, database, before, after);
      keepRevision(services, database, { kind: 'property', id: after.db_id, before, after, by: user.uid });
      tellHistory(services, database, {
        of: [['property', after.db_id]],
        type: 'system',
        details: { title: 'revision_restored' },
        by: user.uid,
      });
      return { type: 'property', details: { code: after.code } };
    },
  });
}

/**
 * What stays as it is now: when guests stay, what an owner has just sent, and whether the home is to be had.
 * An old state neither frees a home that somebody has taken, nor takes one that is free.
 */
function asToday(
  services: Services,
  database: string,
  then: StoredProperty,
  now: StoredProperty,
): Partial<StoredProperty> {
  const { db_id: property, property_calendar, owner_changes } = now;
  const isTaken =
    reserveRecords(services).count(database, { property, status: [...HOLDING, 'deal_win'] }) > 0 ||
    leaseRecords(services).count(database, { property, over: false, stay: false }) > 0;
  const wasFree = then.status === 'available' || then.status === 'pending';
  return {
    property_calendar,
    owner_changes,
    // Keys of photos that were added since aren't given again.
    last_media: Math.max(now.last_media, then.last_media),
    ...((isTaken || !wasFree) && { status: now.status }),
  };
}

/** The files of deleted photos are gone; those that several homes share stay. */
function isKept({ files }: Services, { image_key, url }: StoredPhoto): boolean {
  return !image_key.startsWith('properties/') || !!files.get(image_key, /[?&]key=([\w-]+)/.exec(url)?.[1] ?? '');
}
