import type { LeaseItemBehavior } from './lease-enums';

interface ItemKind {
  /** A credit lowers what the tenant pays; its value is below zero. */
  credit: boolean;
  /** Who gets a charge, or bears a credit. The agency pays a biller's bill for the tenant. */
  party: 'agency' | 'landlords' | 'biller';
}

/**
 * What the kind of an item on a lease or an invoice means, for the client and the services. Whether the fee is taken
 * on an item and whether it is declared doesn't follow from its kind: users choose that for each item.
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

/** The agency pays a bill with what the tenant pays. */
export const isManaged = ({ behavior }: Kind): boolean => itemKinds[behavior].party === 'biller';

export const staysWithAgency = (item: Kind): boolean => itemKinds[item.behavior].party === 'agency' && !isCredit(item);

/** The kind of an item that only the payer and the agency know, by its sign. */
export const kindWithoutLandlords = (value: number): LeaseItemBehavior =>
  value < 0 ? 'credit_tenant' : 'charge_tenant';

/** The landlords get the money, or bear it. */
export const concernsLandlords = ({ behavior }: Kind): boolean => itemKinds[behavior].party === 'landlords';
