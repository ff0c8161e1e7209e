/*
 * Makes properties restorable, with their owners, photos, building and units. A restore drops
 * references to things that no longer exist, keeps some present values, writes the property and
 * then lets dependent records follow. The home state is applied after that, so the record is read
 * once more before it is counted and stored as a revision.
 */
import { contactRecords } from '#local/contacts/contact-records';
import { applyHomeState } from '#local/homes/home-state';
import { countPending } from '#local/properties/property-lists';
import { covers } from '#local/properties/property-media';
import {
  propertyRecords,
  replaceUsers,
  type StoredPhoto,
  type StoredProperty,
} from '#local/properties/property-records';
import { letUnitsFollow } from '#local/properties/property-saving';
import { PropertyView } from '#local/properties/property-view';
import { letOthersFollowOwners, tellsVisitors } from '#local/properties/property-hooks';
import { renamedInProperty } from '#local/properties/renamed';
import type { Services } from '#local/services';
import { successorOf } from '#local/users/hand-over';
import { tellHistory } from './history.ts';
import { keepRevision, registerRevisedRecords } from './revisions.ts';

/**
 * Joins the address and its complement with a comma and leaves out an empty one. The building's
 * name is used only if both are empty.
 */
const placeOf = ({ address, address_complement, building_name }: StoredProperty): string =>
  [address, address_complement].filter(Boolean).join(', ') || building_name;

export function registerPropertyRevisions(services: Services): void {
  const records = propertyRecords(services);
  registerRevisedRecords<StoredProperty>(services, 'property', {
    title: placeOf,
    // A value of 0 becomes null, because the list would otherwise write it as an amount of money.
    columns: (property) => ({
      code: property.code,
      address: placeOf(property),
      status: property.active ? property.status : 'inactive',
      sale_value: property.sale_value || null,
      rental_value: property.rental_value || null,
    }),
    show: (call, property) => new PropertyView(services, call).whole(property),
    renamed: renamedInProperty,
    restore: ({ database, user }, state) => {
      const before = records.get(database, state.db_id);
      const photos = state.photos.filter((photo) => isKept(services, photo));
      const owners = state.owners.filter((owner) => contactRecords(services).get(database, owner.id));
      const building = state.building_id ? records.get(database, state.building_id) : undefined;
      // The order of the spreads matters: "pending" must come after the present values, which also
      // set the status. It applies only if the state had owners and none is left; with one of two
      // remaining, there is just a remark.
      const kept = records.putBack(database, {
        ...state,
        ...(before && asToday(state, before)),
        owners,
        links: replaceUsers(state.links, (uid) => successorOf(services, database, uid)),
        // A property without an owner can't be sold or let, so it waits for a review.
        ...(!owners.length && state.owners.length && { set_status: 'pending' }),
        photos,
        ...covers(photos, state),
        building_id: building?.db_id ?? null,
        building_name: building?.building_name ?? state.building_name,
        updated_at: new Date().toISOString(),
      });
      const units = letUnitsFollow(services, database, kept, before);
      // Other records and visitors are told only about a property that still existed; a deleted
      // one has no former owners or values to compare.
      if (before) {
        letOthersFollowOwners(services, database, kept, before.owners, user.uid);
        tellsVisitors.get(services)?.(database, [before, ...units], user.uid);
      }
      applyHomeState(services, database, state.db_id);
      // Not the same as the record put back above, since applying the home state may have changed
      // it. The count and the revision need the final one.
      const after = records.get(database, state.db_id)!;
      countPending(services, database, before, after);
      keepRevision(services, database, { kind: 'property', id: after.db_id, before, after, by: user.uid });
      tellHistory(services, database, {
        of: [['property', after.db_id]],
        type: 'system',
        details: { title: 'revision_restored' },
        by: user.uid,
      });
      const remarks = [
        ...(owners.length < state.owners.length ? [{ text: 'revision_without_owners', names: [] }] : []),
        ...(photos.length < state.photos.length ? [{ text: 'revision_without_photos', names: [] }] : []),
      ];
      return { type: 'property', details: { code: after.code, ...(remarks.length && { remarks }) } };
    },
  });
}

/** The fields that keep their present value: the calendar, an owner's unread changes, and a status set by a user. */
function asToday(then: StoredProperty, now: StoredProperty): Partial<StoredProperty> {
  // An earlier mark of "available" or "pending" is restored, and a missing one counts as
  // "available". For any other mark, today's status stands. A deleted property has no present
  // values, so the caller skips this.
  const { property_calendar, owner_changes, set_status } = now;
  const { set_status: marked = 'available' } = then;
  return {
    property_calendar,
    owner_changes,
    // Don't reuse the keys of newer photos.
    last_media: Math.max(now.last_media, then.last_media),
    set_status: marked === 'available' || marked === 'pending' ? marked : set_status,
  };
}

/** Whether the photo's file still exists. Pictures outside "properties/" are shared and never deleted. */
function isKept({ files }: Services, { image_key, url }: StoredPhoto): boolean {
  // The second argument is the key in the picture's address: "?key=ab-1" gives "ab-1".
  return !image_key.startsWith('properties/') || !!files.get(image_key, /[?&]key=([\w-]+)/.exec(url)?.[1] ?? '');
}
