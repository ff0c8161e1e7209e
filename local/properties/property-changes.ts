/*
 * Turns a property as a client sends it into a patch for the stored record, in which an absent key
 * means that the old value stays. Plain fields are converted first, since the building lookup
 * reads the name and kind from them. Owners, links, features and custom values follow, each only
 * if sent, and media come last. Bad statuses, numbers and owners are refused with 400.
 */
import { allFields, type FieldGroups, type CustomFieldValue } from '#core/fields/custom-field';
import { foldAccents } from '#core/texts/fold-accents';
import { contactRecords } from '#local/contacts/contact-records';
import { refuse } from '#local/refusal';
import type { Services } from '#local/services';
import { ownersPercentageIsValid } from '#properties/owner-shares';
import {
  type OwnerShare,
  type PropertyContactLink,
  type PropertyPhoto,
  propertyStatuses,
  type SentProperty,
} from '#properties/property';
import type { PropertyFeatureGroups } from '#settings/property-feature';
import { mediaChanges } from './property-media.ts';
import { newProperty } from './new-property.ts';
import { plainFields, propertyRecords, type StoredPhoto, type StoredProperty } from './property-records.ts';

/** A property as clients send it: photos, fields and features as lists, or grouped as the device stores them. */
export type AnyProperty = Omit<SentProperty, 'photos'> & {
  photos?: PropertyPhoto[] | Record<string, PropertyPhoto[]>;
  fields?: FieldGroups | null;
  features?: PropertyFeatureGroups;
};

/**
 * Plain fields that go through numberOf, so that "120" is stored as 120 and an empty input as
 * null. Other plain fields are taken as sent.
 */
const NUMBERS = new Set<string>([
  'area',
  'useful_area',
  'lot_area',
  'bedroom',
  'suite',
  'bathroom',
  'garage',
  'built',
  'sale_value',
  'rental_value',
  'vacation_rental_guests',
  'vacation_charge_additional_guests',
  'vacation_additional_value_guest',
  'service_fee',
]);

/** The changes that a request makes. Missing fields keep their values. */
export function changesOf(
  services: Services,
  database: string,
  sent: AnyProperty,
  before?: StoredProperty,
): Partial<StoredProperty> {
  const changes: Partial<StoredProperty> = {};
  // Supplies the defaults for fields sent as null, and stands in for the former record when the
  // media of a new property are worked out.
  const blank = newProperty({});
  // Undefined means not sent and leaves the field alone, whereas null clears it: number fields
  // become null, others return to the blank default.
  for (const field of plainFields)
    if (sent[field] !== undefined)
      Object.assign(changes, { [field]: NUMBERS.has(field) ? numberOf(sent[field]) : (sent[field] ?? blank[field]) });
  // A cleared coordinate becomes 0 rather than null.
  for (const field of ['latitude', 'longitude'] as const)
    if (sent[field] !== undefined) changes[field] = numberOf(sent[field]) ?? 0;
  if (changes.status && !propertyStatuses.includes(changes.status)) refuse(400, 'Invalid property status');
  // These states only follow from reserves and proposals. An older record may still name one that has ended.
  if (changes.status === 'reserved' || changes.status === 'with_proposal') delete changes.status;
  if (changes.nearby) changes.nearby = changes.nearby.filter((place) => place.trim());

  // The sent list replaces the former owners as a whole. An empty list counts as sent too, and
  // still has to pass the checks in ownersOf.
  if (sent.owners) changes.owners = ownersOf(services, database, sent.owners);
  if (sent.links) changes.links = sent.links.filter((link) => link.contact_type && link.contact_id).map(linkOf);
  const features = sent.features_values ?? (sent.features && Object.values(sent.features).flat());
  if (features) changes.features = features.map(({ db_id, name }) => ({ db_id: Number(db_id), name }));
  // The flat list wins over the grouped fields if both are sent.
  const values: CustomFieldValue[] | undefined =
    sent.field_values ??
    (sent.fields ? allFields(sent.fields).map(({ field_id, value }) => ({ field_id, value })) : undefined);
  if (values)
    changes.values = {
      ...before?.values,
      ...Object.fromEntries(values.map(({ field_id, value }) => [field_id, value ?? null])),
    };
  // The stored record fills in whichever of the two was not sent, so a request that changes only
  // one is still judged with the other.
  if (changes.building_name !== undefined || changes.building !== undefined)
    changes.building_id = buildingOf(services, database, { ...before, ...changes });

  const listed = sent.photos && (Array.isArray(sent.photos) ? sent.photos : Object.values(sent.photos).flat());
  // A new property has no photos yet. Those that the request names belong to the copied property.
  const photos = before
    ? listed
    : listed
        ?.filter((photo) => photo.action !== 'DELETE')
        .map((photo) => (photo.action === 'POST' ? photo : { ...photo, action: 'CLONE' as const }));
  // The lookup goes through the properties with photos, so it runs only when something is to be
  // copied.
  const source = photos?.some((photo) => photo.action === 'CLONE')
    ? photosToCopy(services, database, photos)
    : undefined;
  return { ...changes, ...mediaChanges(services, before ?? blank, { ...sent, photos }, source) };
}

/**
 * Empty text must be caught first, because Number('') is 0. "12" gives 12, while "abc" gives NaN
 * and is refused.
 */
function numberOf(value: unknown): number | null {
  if (value === null || value === '') return null;
  const number = Number(value);
  return Number.isFinite(number) ? number : refuse(400, 'Invalid number');
}

/**
 * Entries without a type or marked DELETE are dropped before the checks, so the percentages are
 * judged on the remaining owners alone. Each of these must exist as a contact.
 */
function ownersOf(services: Services, database: string, sent: readonly OwnerShare[]): StoredProperty['owners'] {
  const owners = sent
    .filter((owner) => owner.type && owner.action !== 'DELETE')
    .map(({ id, percentage }) => ({ id: Number(id), percentage: Number(percentage) }));
  if (owners.some((owner) => !contactRecords(services).get(database, owner.id))) refuse(400, 'ownerNotFound');
  return ownersPercentageIsValid(owners) ? owners : refuse(400, 'ownersNotWhole');
}

const linkOf = ({
  contact_id,
  contact_type,
  link_type = '',
}: PropertyContactLink): StoredProperty['links'][number] => ({
  contact_id: String(contact_id),
  contact_type,
  link_type,
});

/** The key of the building that a unit names. */
function buildingOf(
  services: Services,
  database: string,
  { building, building_name }: Partial<StoredProperty>,
): number | null {
  // A building belongs to no other building, and a name that matches none gives null, so the unit
  // keeps its name without a key.
  return building || !building_name ? null : (findBuilding(services, database, building_name)?.db_id ?? null);
}

/**
 * Trims the name and folds its accents before the search. If several buildings share the name, the
 * first one found is taken.
 */
export function findBuilding(services: Services, database: string, name: string): StoredProperty | undefined {
  return propertyRecords(services).all(database, { building: true, building_name: foldAccents(name.trim()) })[0];
}

/** The stored photos that the request asks to copy. Only users who may see a photo know its address. */
function photosToCopy(services: Services, database: string, photos: readonly PropertyPhoto[]): StoredPhoto[] {
  // Photos are matched by address alone, across the properties of this database. An address that
  // is not found is simply absent from the result.
  const wanted = new Set(photos.map((photo) => photo.url));
  const others = propertyRecords(services).all(database, { photos: { from: 1 } });
  return others.flatMap((property) => property.photos.filter((photo) => wanted.has(photo.url)));
}
