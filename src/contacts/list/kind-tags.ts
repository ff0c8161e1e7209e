import { hasProperties } from '#core/agency/has-properties';

/** The kinds of contact in the filter, with the tag of each. */
export const kindTags: Readonly<Record<string, string>> = {
  contacts: 'contact',
  property_owners: 'property-owner',
  customers: 'customer',
  renters: 'renter',
  providers: 'provider',
  guarantors: 'guarantor',
};

const FOR_SAAS = ['contacts', 'providers'];

export function kindNames(accountType: string): string[] {
  return Object.keys(kindTags).filter((name) => hasProperties(accountType) || FOR_SAAS.includes(name));
}
