import type { PropertyStatus } from '#properties/property';

/** A claim on a property: a record that holds it for a time, or a new one that asks for it. */
export interface Claim {
  /** "deal" is a won deal, "mark" a state set by hand, "calendar" a time that users have blocked. */
  by: 'deal' | 'lease' | 'contract' | 'proposal' | 'reserve' | 'mark' | 'calendar';
  use: 'sale' | 'rent' | 'stay';
  /** Local times at the property, "2026-03-01T14:00". Without an end it holds until its record changes. */
  start: string;
  end: string | null;
  /** The keys of the buyers, tenants or guests. */
  people: readonly number[];
  /** The key of its reserve or proposal. For a lease it is the one from which the lease was made. */
  reserve: number | null;
  /** The key of its record; 0 for marks and blocked times. */
  record: number;
  /** True for a tenant who has given notice: the property is offered again, but they live there until the end. */
  leaving?: boolean;
}

/** The later state wins: a property that is let and sold is "solded". */
const STRENGTH: readonly PropertyStatus[] = ['available', 'reserved', 'with_proposal', 'pending', 'rented', 'solded'];

const isSettled = ({ by }: Claim): boolean => by !== 'proposal' && by !== 'reserve';

const isAgreed = ({ by }: Claim): boolean => by === 'deal' || by === 'lease' || by === 'contract';

/**
 * Whether a deal, lease or contract gives the property the state that a user has set by hand. A tenant who moves in later doesn't:
 * another one may live there now.
 */
export const confirms = (claim: Claim, byHand: PropertyStatus | undefined, now: string): boolean =>
  isAgreed(claim) &&
  ((claim.use === 'sale' && byHand === 'solded') ||
    (claim.use === 'rent' && byHand === 'rented' && claim.start <= now && !claim.leaving));

function stateBy(claim: Claim): PropertyStatus {
  // A stay blocks days in the calendar, but doesn't change the state.
  if (claim.use === 'stay' || claim.leaving) return 'available';
  if (isSettled(claim)) return claim.use === 'sale' ? 'solded' : 'rented';
  return claim.by === 'proposal' ? 'with_proposal' : 'reserved';
}

/** The strongest of the state set by hand and those that follow from the claims. */
export function stateOf(claims: readonly Claim[], byHand: PropertyStatus = 'available'): PropertyStatus {
  const rank = Math.max(...[byHand, ...claims.map(stateBy)].map((state) => STRENGTH.indexOf(state)));
  return STRENGTH[rank]!;
}

/** The first claim of another record that excludes the wanted one. */
export function holderOf(wanted: Claim, claims: readonly Claim[]): Claim | undefined {
  const goesOn = holdsAlready(wanted, claims);
  return (
    claims
      .filter((claim) => !isSameRecord(claim, wanted))
      // A lease goes on although its property is sold or reserved after it, but not into days that guests have reserved.
      .filter((claim) => !goesOn || claim.use === 'stay' || (claim.use === 'rent' && isSettled(claim)))
      .find((claim) => (isSettled(claim) ? excludes(claim, wanted) : comesBefore(claim, wanted)))
  );
}

/** Whether the wanted claim is a lease that already holds the property, itself or through its won deal. */
const holdsAlready = (wanted: Claim, claims: readonly Claim[]): boolean =>
  wanted.by === 'lease' &&
  (!!wanted.leaving ||
    claims.some((claim) => (isSameRecord(claim, wanted) && !claim.leaving) || isLeaseOf(wanted, claim)));

/** Whether the lease was made for the won deal. */
export const isLeaseOf = (lease: Claim, deal: Claim): boolean =>
  deal.by === 'deal' && deal.use === lease.use && overlap(deal, lease) && isSameParty(deal, lease);

/** Leases and contracts have their own keys. All other claims with a record share the keys of reserves. */
const isSameRecord = (one: Claim, other: Claim): boolean =>
  !!one.record &&
  one.record === other.record &&
  (['lease', 'contract'] as const).every((by) => (one.by === by) === (other.by === by));

const overlap = (one: Claim, other: Claim): boolean =>
  (!one.end || one.end > other.start) && (!other.end || other.end > one.start);

/** Whether a won deal ends this reserve or proposal. */
export const isEndedBy = (claim: Claim, won: Claim): boolean =>
  won.use === 'sale' || (claim.use !== 'sale' && overlap(claim, won));

/** Whether a lease was made from the won deal, even if it has other days by now. */
export const isSameReserve = (one: Claim, other: Claim): boolean =>
  one.reserve !== null && one.reserve === other.reserve;

export const isSameParty = (one: Claim, other: Claim): boolean =>
  isSameReserve(one, other) || one.people.some((person) => other.people.includes(person));

/** Whether a settled claim excludes the wanted one: a property has one buyer, and one tenant at a time. */
function excludes(claim: Claim, wanted: Claim): boolean {
  // The user may have set the state by hand before entering the deal, lease or contract.
  if (claim.by === 'mark' && isAgreed(wanted) && claim.use === wanted.use) return false;
  // The contract of a sale belongs to the buyer's deal, whichever was entered first.
  const isContractOnce = (claim.by === 'contract') !== (wanted.by === 'contract');
  if (claim.use === 'sale') return !(wanted.use === 'sale' && isContractOnce && isSameParty(claim, wanted));
  // A property can be sold while it is let. The lease goes on.
  if (wanted.use === 'sale' || !overlap(claim, wanted)) return false;
  // The next tenant can be found before the present one leaves.
  if (claim.leaving && wanted.use === 'rent' && wanted.by !== 'lease') return false;
  // The deal and the lease of the same party belong together.
  return claim.by === wanted.by || !isSameParty(claim, wanted);
}

/** Whether an open proposal or reserve excludes the wanted claim. */
function comesBefore(claim: Claim, wanted: Claim): boolean {
  // A won deal ends proposals and reserves.
  if (wanted.by === 'deal') return false;
  const stays = [claim, wanted].filter(({ use }) => use === 'stay').length;
  // A stay and a sale don't exclude each other.
  if (stays === 1 && [claim, wanted].some(({ use }) => use === 'sale')) return false;
  const meet = overlap(claim, wanted);
  if (claim.by === 'proposal' && wanted.by === 'proposal') return meet || !stays;
  if (isSameParty(claim, wanted)) return false;
  // Reserves for different times are possible. A lease needs the property without other reserves.
  return meet || (wanted.by === 'lease' && !stays);
}
