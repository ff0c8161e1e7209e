import type { LeaseItemBehavior } from './lease-enums';

interface ItemKind {
  /** Credits lower the tenant's invoice; their values are negative. */
  credit: boolean;
  /**
   * Who gets the money of a charge, or bears the cost of a credit. "biller": the agency pays a third party's bill for
   * the tenant.
   */
  party: 'agency' | 'landlords' | 'biller';
  /**
   * What an item on several invoices is: an amount for each month, which ends with the rent, or a debt in parts, of which
   * the rest is due when the lease ends. See `isMonthlyKind`.
   */
  monthly: boolean;
}

/**
 * What each kind of item on a lease or invoice means, for client and services. The management fee and the DIMOB
 * declaration don't depend on the kind: users set them for each item.
 */
export const itemKinds: Readonly<Record<LeaseItemBehavior, ItemKind>> = {
  charge_tenant: { credit: false, party: 'agency', monthly: false },
  charge_tenant_and_real_estate_manage: { credit: false, party: 'biller', monthly: true },
  charge_tenant_and_onlend: { credit: false, party: 'landlords', monthly: true },
  credit_tenant: { credit: true, party: 'agency', monthly: true },
  credit_tenant_and_charge_landlord: { credit: true, party: 'landlords', monthly: true },
};

interface Kind {
  behavior: LeaseItemBehavior;
}

/** Words in descriptions that say more than the kind: users enter condominium fees and repairs as any kind. */
const DEBTS = /seguro|reparo|conserto|reforma|pintura|reembolso|adianta|multa|cau[cç][aã]o|insurance|repair|refund/i;
const OLD_DEBTS = /atras(o|ad)|d[ií]vida|d[ée]bito|^saldo|^acordo|parcelament|overdue|arrears|\bdebt/i;
const isDebtByName = (description: string): boolean => DEBTS.test(description) || OLD_DEBTS.test(description);
const MONTHLY = /condom[ií]n|iptu|\btaxas?\b|\btax(es)?\b|[aá]gua|energia|\bluz\b|\bg[aá]s\b/i;

/** Whether a repeated item is an amount for each month: as the services or the user have said, or else as its words and kind suggest. */
export const isMonthlyKind = ({
  behavior,
  description,
  monthly,
  ongoing,
}: Kind & { description: string; monthly?: boolean | undefined; ongoing?: boolean | undefined }): boolean =>
  monthly ?? (ongoing || (!isDebtByName(description) && (MONTHLY.test(description) || itemKinds[behavior].monthly)));

const CONDOMINIUM_FEE =
  /^(((taxa|cota|quota) )?((de |do )?condom[ií]nio|condominial)( mensal)?|condominium( fee)?|condo fee)$/i;
export const isCondominiumFee = ({ description }: { description: string }): boolean =>
  CONDOMINIUM_FEE.test(description.trim());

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
