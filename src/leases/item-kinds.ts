import type { LeaseItemBehavior } from './lease-enums';

interface ItemKind {
  /** Credits lower the tenant's invoice; their values are negative. */
  credit: boolean;
  /**
   * Who gets the money of a charge, or bears the cost of a credit. "biller": the agency pays a third party's bill for
   * the tenant.
   */
  party: 'agency' | 'landlords' | 'biller';
}

/**
 * What each kind of item on a lease or invoice means, for client and services. The management fee and the DIMOB
 * declaration don't depend on the kind: users set them for each item.
 */
export const itemKinds: Readonly<Record<LeaseItemBehavior, ItemKind>> = {
  charge_tenant: { credit: false, party: 'agency' },
  charge_tenant_and_real_estate_manage: { credit: false, party: 'biller' },
  charge_tenant_and_onlend: { credit: false, party: 'landlords' },
  credit_tenant: { credit: true, party: 'agency' },
  credit_tenant_and_charge_landlord: { credit: true, party: 'landlords' },
};

interface Kind {
  behavior: LeaseItemBehavior;
}

export const isKnownKind = ({ behavior }: Partial<Kind>): boolean => Object.hasOwn(itemKinds, behavior ?? '');

export const isCredit = ({ behavior }: Kind): boolean => itemKinds[behavior].credit;

/** True for bills that the agency pays with the tenant's money. */
export const isManaged = ({ behavior }: Kind): boolean => itemKinds[behavior].party === 'biller';

export const staysWithAgency = (item: Kind): boolean => itemKinds[item.behavior].party === 'agency' && !isCredit(item);

/** The kind of an item that doesn't concern the landlords: a negative value is a credit. */
export const kindWithoutLandlords = (value: number): LeaseItemBehavior =>
  value < 0 ? 'credit_tenant' : 'charge_tenant';

/** True if the landlords get the money of a charge, or bear the cost of a credit. */
export const concernsLandlords = ({ behavior }: Kind): boolean => itemKinds[behavior].party === 'landlords';
