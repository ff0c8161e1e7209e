import { ownersNameIsValid, ownersPercentageIsValid, presentOwners } from './owner-shares';
import type { OwnerShare, Property } from './property';

/** The reasons why a property can't be saved, which are also translation keys. */
export type PropertyFault =
  | 'property-type-subtype-required'
  | 'property-value-required'
  | 'digital_lease_value'
  | OwnersFault
  | 'property_link_field_required';
type OwnersFault = 'owner_name_not_set' | 'percentage_should_be_100' | 'percentage_should_not_be_0';

/** How long the notice "digital_lease_value" stays, in milliseconds: its text is long. */
export const DIGITAL_LEASE_NOTICE = 7000;

/** The owners, or none if a record has only the preset share. Rows that the user has added or emptied count. */
export function namedOwners(owners: readonly OwnerShare[]): OwnerShare[] {
  const present = presentOwners(owners);
  const [first] = present;
  const isPreset = present.length === 1 && Object.keys(first!).length === 1 && Number(first!.percentage) === 100;
  return isPreset ? [] : present;
}

/** Whether a property has an owner. Hidden owners count too. */
function hasOwner({ owners, withheld }: Pick<Property, 'owners' | 'withheld'>): boolean {
  return !!withheld?.owners || presentOwners(owners).some(({ name }) => name);
}

/** Whether renting online can be enabled. It needs a rent and an owner who gets it. */
function mayRentOnline(property: Pick<Property, 'rental_value' | 'owners' | 'withheld'>): boolean {
  return !!property.rental_value && hasOwner(property);
}

/** What renting online still needs, as translation keys. The guarantee is only a recommendation. */
export function missingForOnlineRental(property: Property): string[] {
  const hasGuarantee = !property.fields || property.fields['guarantee']?.some(([first]) => first?.value);
  const given = {
    property_owner: hasOwner(property),
    rent_value: property.rental_value,
    rental_guarantee_optional: hasGuarantee,
  };
  return Object.entries(given).flatMap(([key, there]) => (there ? [] : key));
}

function ownersFault(given: readonly OwnerShare[]): OwnersFault | undefined {
  const owners = namedOwners(given);
  if (!ownersNameIsValid(owners)) return 'owner_name_not_set';
  if (ownersPercentageIsValid(owners)) return undefined;
  return owners.some(({ percentage }) => !Number(percentage))
    ? 'percentage_should_not_be_0'
    : 'percentage_should_be_100';
}

/** The first fault of the record as a whole. */
export function propertyFault(property: Property): PropertyFault | undefined {
  if (!property.finality || !property.property_type) return 'property-type-subtype-required';
  if (!property.building && !property.rental_value && !property.sale_value) return 'property-value-required';
  if (property.available_digital_real_estate && !mayRentOnline(property)) return 'digital_lease_value';
  const linksAreWhole = property.links.every(({ name, link_type }) => name && link_type);
  return ownersFault(property.owners) ?? (linksAreWhole ? undefined : 'property_link_field_required');
}
