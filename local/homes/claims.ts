import type { PropertyStatus } from '#properties/property';

/** Something that holds a home, or that wants to. */
export interface Claim {
  /** A "deal" is a won one, a "mark" the state that people have set by hand, and "calendar" a time that they have closed. */
  by: 'deal' | 'lease' | 'proposal' | 'reserve' | 'mark' | 'calendar';
  use: 'sale' | 'rent' | 'stay';
  /** By the clock at the home, "2026-03-01T14:00". A claim without an end holds until a change of its record ends it. */
  start: string;
  end: string | null;
  /** Keys of the contacts that it is for. */
  people: readonly number[];
  /** The reserve or proposal that it is, was won with, or that its lease was written from. */
  reserve: number | null;
  /** The key of its record; 0 for marks and closed times. */
  record: number;
}

/** From the weakest to the strongest: a home that is let and sold is sold. */
const STRENGTH: readonly PropertyStatus[] = ['available', 'reserved', 'with_proposal', 'pending', 'rented', 'solded'];

const isSettled = ({ by }: Claim): boolean => by !== 'proposal' && by !== 'reserve';

function stateBy(claim: Claim): PropertyStatus {
  // A stay takes some days of a home, never the home.
  if (claim.use === 'stay') return 'available';
  if (isSettled(claim)) return claim.use === 'sale' ? 'solded' : 'rented';
  return claim.by === 'proposal' ? 'with_proposal' : 'reserved';
}

/** The state of a home: the strongest of what people have set by hand and what follows from its claims. */
export function stateOf(claims: readonly Claim[], byHand: PropertyStatus = 'available'): PropertyStatus {
  const rank = Math.max(...[byHand, ...claims.map(stateBy)].map((state) => STRENGTH.indexOf(state)));
  return STRENGTH[rank]!;
}

/** The first claim of another record that leaves no room for the wanted one. */
export function holderOf(wanted: Claim, claims: readonly Claim[]): Claim | undefined {
  return claims
    .filter((claim) => !isSameRecord(claim, wanted))
    .find((claim) => (isSettled(claim) ? excludes(claim, wanted) : comesBefore(claim, wanted)));
}

/** Proposals, reserves and won deals are records of one kind. */
const isSameRecord = (one: Claim, other: Claim): boolean =>
  !!one.record && one.record === other.record && (one.by === 'lease') === (other.by === 'lease');

const overlap = (one: Claim, other: Claim): boolean =>
  (!one.end || one.end > other.start) && (!other.end || other.end > one.start);

/** Whether a won deal leaves no room for what others had reserved or proposed. */
export const isEndedBy = (claim: Claim, won: Claim): boolean =>
  won.use === 'sale' || (claim.use !== 'sale' && overlap(claim, won));

export function isSameParty(one: Claim, other: Claim): boolean {
  return (
    (one.reserve !== null && one.reserve === other.reserve) ||
    one.people.some((person) => other.people.includes(person))
  );
}

/** One home has one buyer and, for the same days, one tenant. */
function excludes(claim: Claim, wanted: Claim): boolean {
  // People may have marked a home for the very deal or lease that is written down now.
  if (claim.by === 'mark' && (wanted.by === 'deal' || wanted.by === 'lease') && claim.use === wanted.use) return false;
  if (claim.use === 'sale') return true;
  // A home that is let can be sold, and its lease goes on.
  if (wanted.use === 'sale' || !overlap(claim, wanted)) return false;
  // A lease follows the deal that was won for it, or the deal its lease.
  return claim.by === wanted.by || !isSameParty(claim, wanted);
}

/** What a proposal or a reserve that still holds keeps from others. */
function comesBefore(claim: Claim, wanted: Claim): boolean {
  // A win ends them.
  if (wanted.by === 'deal') return false;
  const stays = [claim, wanted].filter(({ use }) => use === 'stay').length;
  // Guests take nothing from buyers, and buyers nothing from guests.
  if (stays === 1 && [claim, wanted].some(({ use }) => use === 'sale')) return false;
  const meet = overlap(claim, wanted);
  if (claim.by === 'proposal' && wanted.by === 'proposal') return meet || !stays;
  if (isSameParty(claim, wanted)) return false;
  // Reserves may follow one another; a lease takes the home that they hold.
  return meet || (wanted.by === 'lease' && !stays);
}
