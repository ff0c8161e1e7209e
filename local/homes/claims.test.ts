/*
 * Checks two decisions about claims on a property: which state follows from them, and whether one
 * claim stands in the way of another. A small builder supplies defaults, so each table row names
 * only what matters to its case. By default claims begin at the same time and belong to the same
 * person, so a row has to ask for another party or another time. The first table passes whole
 * lists of claims, the second sets one wanted claim against one holder.
 */
import type { PropertyStatus } from '#properties/property';
import { type Claim, holderOf, stateOf } from './claims.ts';

/**
 * Counts up for each claim, because claims with equal keys can be taken for the same record, and a
 * claim never excludes itself.
 */
let keys = 0;
/**
 * Stays, proposals and reserves end on March 10; the rest have no end and so overlap everything
 * later. The overrides come last, so a row can replace any default, even the key.
 */
const claim = (by: Claim['by'], use: Claim['use'], more: Partial<Claim> = {}): Claim => ({
  by,
  use,
  start: '2026-03-01T00:00',
  end: use === 'stay' || by === 'proposal' || by === 'reserve' ? '2026-03-10T00:00' : null,
  people: [1],
  reserve: null,
  record: ++keys,
  ...more,
});
/**
 * All of these share person 1, so the won rental and the lease count as one party's deal and its
 * lease, although their keys differ.
 */
const sold = claim('deal', 'sale');
const rented = claim('deal', 'rent');
const lease = claim('lease', 'rent');
const proposal = claim('proposal', 'sale');
const rentProposal = claim('proposal', 'rent');
const reserve = claim('reserve', 'rent');
const stay = claim('lease', 'stay');

// The strongest state wins, in the order available, reserved, with_proposal, pending, rented,
// solded. So "pending" set by hand beats a proposal but loses to a lease. Without a state set by
// hand, "available" is assumed, which is the weakest and changes nothing.
it.each<[holds: string, claims: Claim[], byHand: PropertyStatus | undefined, state: PropertyStatus]>([
  ['nothing', [], undefined, 'available'],
  ['a stay', [stay, claim('deal', 'stay'), claim('proposal', 'stay')], undefined, 'available'],
  ['a reserve', [reserve], undefined, 'reserved'],
  ['a reserve and a proposal', [reserve, proposal], undefined, 'with_proposal'],
  ['a proposal in a home that waits for a look', [proposal], 'pending', 'pending'],
  ['a rental that was won', [rented], undefined, 'rented'],
  ['a rental, its lease and a proposal to buy', [rented, lease, proposal], undefined, 'rented'],
  ['a lease in a home that was never checked', [lease], 'pending', 'rented'],
  ['a sale', [sold], undefined, 'solded'],
  ['a sale of a let home', [rented, lease, sold], undefined, 'solded'],
  ['a lease of a home that people have marked as sold', [lease], 'solded', 'solded'],
  ['a lease whose tenant has given notice', [{ ...lease, leaving: true }], undefined, 'available'],
  ['a reserve of a home that people have marked as let', [reserve], 'rented', 'rented'],
])('gives a home its state: %s', (_, claims, byHand, state) => {
  expect(stateOf(claims, byHand)).toBe(state);
  // The reversed list must give the same result, since the state depends on strength and not on
  // the order of the claims.
  expect(stateOf(claims.toReversed(), byHand)).toBe(state);
});

/**
 * Person 2 shares nobody with the default, so the parties differ unless both claims name the same
 * reserve, as the company's lease does with key 7.
 */
const other = { people: [2] };
/**
 * Begins ten days after the default end, so it meets only claims that are open-ended.
 */
const later = { start: '2026-03-20T00:00', end: '2026-03-25T00:00' };
/**
 * A mark has no people and no record, so it never counts as the same party or record as the wanted
 * claim. Its empty start sorts before every time, and without an end it overlaps everything.
 */
const marked = (use: Claim['use']): Claim => claim('mark', use, { people: [], record: 0, start: '' });

// The last column says whether the wanted claim is possible; if not, the result must be the very
// object given as the holder. Times that only touch don't overlap: a lease that starts on
// 2026-04-01T00:00 fits after one that ends then. Two proposals exclude each other even at
// different times, unless both are for stays.
it.each<[wanted: string, holds: string, Claim, Claim, free: boolean]>([
  ['a second sale', 'a sale', claim('deal', 'sale'), sold, false],
  ['a proposal', 'a sale', claim('proposal', 'rent', other), sold, false],
  ['a lease', 'a sale', claim('lease', 'rent', other), sold, false],
  ['a sale', 'a lease', claim('deal', 'sale', other), lease, true],
  ['a proposal to buy', 'a lease', claim('proposal', 'sale', other), lease, true],
  ['a proposal to rent', 'a lease', claim('proposal', 'rent', other), lease, false],
  ['a second rental', 'a rental', claim('deal', 'rent'), rented, false],
  ['the lease of a rental', 'that rental', claim('lease', 'rent'), rented, true],
  [
    'the lease of a company',
    'the rental of its employee',
    claim('lease', 'rent', { ...other, reserve: 7 }),
    { ...rented, reserve: 7 },
    true,
  ],
  ["another tenant's lease", 'a rental', claim('lease', 'rent', other), rented, false],
  ['the rental of a lease', 'that lease', claim('deal', 'rent'), lease, true],
  ['a second lease', 'a lease', claim('lease', 'rent'), lease, false],
  [
    'the next lease',
    'a lease',
    claim('lease', 'rent', { ...other, start: '2026-04-01T00:00' }),
    { ...lease, end: '2026-04-01T00:00' },
    true,
  ],
  ['a second proposal', 'a proposal', claim('proposal', 'sale', later), proposal, false],
  ['a reserve for later', 'a reserve', claim('reserve', 'rent', { ...other, ...later }), reserve, true],
  ['a reserve', 'a reserve', claim('reserve', 'rent', other), reserve, false],
  ['a proposal', "the contact's own reserve", claim('proposal', 'rent'), reserve, true],
  [
    'a reserve without a contact',
    'another one',
    claim('reserve', 'rent', { people: [] }),
    { ...reserve, people: [] },
    false,
  ],
  ['a lease that begins later', 'a proposal', claim('lease', 'rent', { ...other, ...later }), rentProposal, false],
  ['a lease', "the tenant's proposal", claim('lease', 'rent'), rentProposal, true],
  ['a win', "another's reserve", claim('deal', 'rent', other), reserve, true],
  ['a stay', 'a stay', claim('lease', 'stay', other), stay, false],
  ['a stay', 'a won stay', claim('lease', 'stay', other), claim('deal', 'stay'), false],
  ['a stay', 'a reserve for those days', claim('lease', 'stay', other), claim('reserve', 'stay'), false],
  ['a won stay', 'a stay', claim('deal', 'stay', other), stay, false],
  ['a proposal for a stay', 'a won stay', claim('proposal', 'stay', other), claim('deal', 'stay'), false],
  [
    'a proposal for a later stay',
    'a proposal for a stay',
    claim('proposal', 'stay', later),
    claim('proposal', 'stay'),
    true,
  ],
  ['a stay', 'a closed time', claim('lease', 'stay'), claim('calendar', 'stay', { people: [], record: 0 }), false],
  ['a lease', 'a booked stay', claim('lease', 'rent', other), stay, false],
  ['a proposal to buy', 'a reserve for a stay', claim('proposal', 'sale', other), claim('reserve', 'stay'), true],
  ['a win', 'the mark that was set for it', claim('deal', 'sale'), marked('sale'), true],
  ['a proposal', 'the mark that it is sold', claim('proposal', 'sale'), marked('sale'), false],
  ['the win of a rental', 'the mark that it is sold', claim('deal', 'rent'), marked('sale'), false],
  ['a lease', 'the mark that it is let', claim('lease', 'rent'), marked('rent'), true],
])('decides whether %s is possible beside %s', (_wanted, _holds, wanted, holds, free) =>
  expect(holderOf(wanted, [holds])).toBe(free ? undefined : holds),
);
