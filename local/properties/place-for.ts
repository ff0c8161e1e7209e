import type { UserProfile } from '#core/user/user-profile';
import type { Services } from '#local/services';
import { rulesIn } from '#local/users/user-records';
import { addressLine } from '#properties/address-line';
import type { StoredProperty } from './property-records.ts';
import { knownProperty } from './property-rights.ts';

/** A property's place in a notification: the street, or the type and code if the user may not see the street. */
export function placeFor(services: Services, database: string, uid: string, property: StoredProperty): string {
  const user = services.documents.get<UserProfile>('usersProfile', uid);
  const address = user && addressLine(knownProperty({ user, rules: rulesIn(services, user, database) }, property));
  const { property_type, code, neighborhood } = property;
  return [address || `${property_type} ${code}`, neighborhood].filter(Boolean).join(' · ');
}
