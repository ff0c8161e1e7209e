import { hasProperties } from '#core/agency/has-properties';
/** The kinds of contact that a filter offers by name, and the tag that each has. */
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
