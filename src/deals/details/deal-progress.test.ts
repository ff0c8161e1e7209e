/*
 * Checks the calculations behind a deal's progress, its closing and the lease that follows.
 * `DealClosing` uses three of them in turn: `statusChange` makes the changes to save,
 * `reserveForLease` picks a reserve, and `leaseStart` turns deal, contact and reserve into the
 * parameters of the leases page. Records are filled with defaults, so a case names only the fields
 * that matter to it.
 */
import { addDays } from '#core/dates/day';
import { type Deal, fillDeal } from '../deal';
import { fillPipeline } from '../pipelines/pipeline';
import { fillPropertyReserve, type PropertyReserve, type ReserveStatus } from '../property-reserve';
import { stagePercentage } from '../inputs/stage-percentage';
import { leaseStart, reserveForLease, stagePosition, statusChange } from './deal-progress';

/**
 * The keys 11 to 13 differ from the positions 1 to 3, so a mix-up of the two would show.
 */
const stages = [11, 12, 13].map((db_id, i) => fillPipeline({ db_id, position: i + 1 }));

// The rows follow 90 − (count − position) × 100 / count, rounded. Position 2 of 7 gives 90 − 5 ×
// 14.29 = 18.6, so 19. The last stage stays at 90, because 100 is for won deals.
it.each([
  [3, [23, 57, 90]],
  [4, [15, 40, 65, 90]],
  [7, [4, 19, 33, 47, 61, 76, 90]],
  [1, [90]],
])('calculates the progress through %i stages', (count, percentages) => {
  expect(percentages.map((_, i) => stagePercentage('in progress', i + 1, count))).toEqual(percentages);
});

it('shows full progress for a won deal, the last one for a lost deal, and none without a stage', () => {
  expect([stagePercentage('win', 1, 4), stagePercentage('lost', 2, 4)]).toEqual([100, 40]);
  // A stage key given as text still finds its stage. An unknown key gives position 0, which counts
  // as no progress below.
  expect([stagePosition({ stage: '12' }, stages), stagePosition({ stage: 99 }, stages)]).toEqual([2, 0]);
  // The first of 20 stages would come to 90 − 19 × 5 = −5, so the result has to stop at 0.
  expect([stagePercentage('in progress', 0, 3), stagePercentage('in progress', 1, 20)]).toEqual([0, 0]);
});

it('clears the reason of a loss when the deal is reopened, won or lost again', () => {
  const now = new Date('2026-03-01T12:00:00Z');
  const lost = { ...fillDeal(), ...statusChange('lost', stages, { lost_reason: 'Preço', lost_comment: 'Caro' }, now) };
  expect(lost).toMatchObject({ date_close: now.toISOString(), lost_comment: 'Caro', stage: null });
  const clean = { lost_reason: '', lost_comment: '' };
  // `statusChange` returns only the changed fields. Spread over the lost deal, it must name the
  // reason and the comment, or the old ones would survive.
  expect({ ...lost, ...statusChange('in progress', stages) }).toMatchObject({ ...clean, date_close: '' });
  expect({ ...lost, ...statusChange('win', stages) }).toMatchObject({ ...clean, stage: 13, favorite: false });
  // `DealClosing` carries an earlier comment over before it calls `statusChange`, so here the
  // empty comment has to replace "Caro".
  const again = { lost_reason: 'Prazo', lost_comment: '' };
  expect({ ...lost, ...statusChange('lost', stages, again) }).toMatchObject(again);
});

const reserve = (status: ReserveStatus): PropertyReserve => fillPropertyReserve({ status });
const proposal = (status: ReserveStatus): PropertyReserve => fillPropertyReserve({ status, proposal: true });

it.each<[string, PropertyReserve[], number]>([
  ['the last proposal that stands', [reserve('active'), proposal('accepted'), proposal('pending')], 2],
  ['an active proposal', [reserve('active'), proposal('active'), proposal('canceled')], 1],
  ['the proposal of a won deal', [reserve('canceled'), proposal('deal_win')], 1],
  ['the first reserve that holds', [reserve('canceled'), reserve('expired'), reserve('active'), reserve('active')], 2],
  ['one that is over, when nothing holds', [proposal('canceled'), reserve('expired')], 1],
  ['nothing that was canceled', [reserve('canceled'), proposal('canceled')], -1],
])('chooses the reserve for a lease: %s', (_, reserves, place) => {
  // `toBe` asks for the same object, not an equal one, which matters where two reserves are both
  // active. Place −1 reads undefined from the array, meaning no reserve.
  expect(reserveForLease(reserves)).toBe(reserves[place]);
});

// The day of departure isn't counted: the 10th to the 17th makes 7. A stay with equal days or
// without an end still lasts 1.
it.each([
  ['2026-01-10', '2026-01-17', 7],
  ['2026-01-10', '2026-01-10', 1],
  ['2026-01-10', null, 1],
  // Arrival and departure in the evening, which is the next day in UTC.
  ['2026-01-11T01:00:00.000Z', '2026-01-13T01:00:00.000Z', 2],
])('passes a stay from %s to %s to the lease', (start, end, dealDuration) => {
  const stay = fillDeal({ interest: 'vacation_rental', value: 900, vacation_start: start, vacation_end: end });
  // 01:00 UTC on the 11th is 22:00 on the 10th in São Paulo, so times are expected one day
  // earlier. Plain days and null stay as they are.
  const [vacation_start, vacation_end] = [start, end].map(
    (at) => at && (at.includes('T') ? addDays(at.slice(0, 10), -1) : at),
  );
  // `toEqual` ignores keys whose value is undefined, so other parameters may be present without a
  // value.
  expect(leaseStart(stay, null, undefined, 'America/Sao_Paulo')).toEqual({
    dealValue: 900,
    dealContact: null,
    dealStartDate: vacation_start,
    dealEndDate: vacation_end,
    dealDuration,
  });
});

it('passes the value to the lease at which the deal was won, not that of its proposal', () => {
  const proposed = { ...proposal('active'), value: 5000 };
  const valueFor = (status: 'in progress' | 'win'): number | undefined =>
    leaseStart(fillDeal({ interest: 'rent', value: 4200, status }), null, proposed).propertyReserve?.value;
  // Before the win the proposal's 5000 stands. Afterwards the deal's 4200 replaces it in the
  // reserve that the lease gets.
  expect([valueFor('in progress'), valueFor('win')]).toEqual([5000, 4200]);
});

it('tells the lease whether the deal books its commission', () => {
  // It takes both a commission and the flag for financial income; `fillDeal` sets the one left out
  // to 0 or false. `!!` lets a missing answer count as no.
  const books = (more: Partial<Deal>): boolean =>
    !!leaseStart(fillDeal({ interest: 'rent', value: 2200, ...more }), null, undefined).dealBooksCommission;
  const [commission, generate_financial_income] = [2200, true];
  expect([{ commission }, { generate_financial_income }, { commission, generate_financial_income }].map(books)).toEqual(
    [...[false, false, true]],
  );
});
