import { escapeHtml } from '#core/markup/escape-html';
import type { Services } from '#local/services';
import { notify } from '#local/notifications/notifications';
import { placeFor } from '#local/properties/place-for';
import { countPending } from '#local/properties/property-lists';
import { propertyRecords, type StoredProperty } from '#local/properties/property-records';
import { dealRecords, type StoredDeal } from '../deal-records.ts';
import { pipelineStages } from '../pipelines/pipeline-records.ts';
import { forgetReserve, letHistoriesFollow } from './reserve-histories.ts';
import { HOLDING, reserveRecords, type StoredReserve } from './reserve-records.ts';

/** What reserves and proposals say of a property; what people have decided otherwise stays. */
const FOLLOWS: readonly StoredProperty['status'][] = ['available', 'reserved', 'with_proposal'];

/** A property is held as long as somebody holds it. */
export function letPropertyFollow(services: Services, database: string, id: number): void {
  const property = propertyRecords(services).get(database, id);
  // A stay takes some days of a holiday home, never the home.
  if (!property || property.vacation_rental || !FOLLOWS.includes(property.status)) return;
  const holding = reserveRecords(services).all(database, { property: id, status: HOLDING });
  const status = holding.some((reserve) => reserve.proposal)
    ? 'with_proposal'
    : holding.length
      ? 'reserved'
      : 'available';
  if (status !== property.status) setStatus(services, database, id, status);
}

function setStatus(services: Services, database: string, id: number, status: StoredProperty['status']): void {
  const before = propertyRecords(services).get(database, id);
  propertyRecords(services).update(database, id, { status, updated_at: new Date().toISOString() });
  countPending(services, database, before);
}

function end(
  services: Services,
  database: string,
  reserve: StoredReserve,
  status: 'canceled' | 'deal_win',
  by: number,
): void {
  const ended = { by, was: reserve.status };
  const after = reserveRecords(services).update(database, reserve.db_id, { status, ended })!;
  letHistoriesFollow(services, database, reserve, after);
}

/** What of the reserves that hold a property leaves no room for another; its guests may follow one another. */
export function clashOf(
  { proposal, contact_id, start, end }: Pick<StoredReserve, 'proposal' | 'contact_id' | 'start' | 'end'>,
  holding: readonly StoredReserve[],
  takesGuests: boolean,
): 'proposal' | 'period' | undefined {
  const during = holding.filter((other) => other.start < end && other.end > start);
  if (proposal && (takesGuests ? during : holding).some((other) => other.proposal)) return 'proposal';
  // Whoever has reserved a property may make a proposal for it.
  return during.some((other) => !other.contact_id || other.contact_id !== contact_id) ? 'period' : undefined;
}

/** Whether a reserve that had ended can hold again: its property is still to be had, and nobody has come in between. */
function isFree(services: Services, database: string, reserve: StoredReserve): boolean {
  const property = propertyRecords(services).get(database, reserve.property_id);
  const deal = reserve.deal_id ? dealRecords(services).get(database, reserve.deal_id) : undefined;
  if (!property || !FOLLOWS.includes(property.status) || (deal && deal.status !== 'in progress')) return false;
  const holding = reserveRecords(services).all(database, { property: reserve.property_id, status: HOLDING });
  return !clashOf(reserve, holding, property.vacation_rental);
}

/** Whether a later deal has sold or let the property once more. */
function hasGoneOn(services: Services, database: string, { db_id, property_id, start }: StoredReserve): boolean {
  const won = reserveRecords(services).all(database, { property: property_id, status: 'deal_win' });
  return won.some((other) => other.db_id !== db_id && other.start > start);
}

/** Gives a reopened deal what its end has taken from it, and then from others. */
function giveBack(services: Services, database: string, deal: StoredDeal, properties: number[]): void {
  const ended = reserveRecords(services)
    .all(database, { property: properties, status: ['deal_win', 'canceled'] }, ['start'])
    .filter((one) => (one.ended?.by ?? (one.status === 'deal_win' && one.deal_id)) === deal.db_id);
  const isOwn = (reserve: StoredReserve): boolean => reserve.deal_id === deal.db_id;
  for (const reserve of [...ended.filter(isOwn), ...ended.filter((one) => !isOwn(one))]) {
    if (reserve.status === 'deal_win' && deal.interest !== 'vacation_rental' && !hasGoneOn(services, database, reserve))
      setStatus(services, database, reserve.property_id, 'available');
    if (!isFree(services, database, reserve)) continue;
    const status = reserve.ended?.was ?? 'active';
    const after = reserveRecords(services).update(database, reserve.db_id, { status, ended: undefined })!;
    letHistoriesFollow(services, database, reserve, after);
  }
}

/** Of a deal's proposals and reserves, the one that it is won with: what was accepted, then what was proposed last. */
function winning(reserves: readonly StoredReserve[]): StoredReserve | undefined {
  const rank = ({ proposal, status }: StoredReserve): number => (status === 'accepted' ? 2 : 0) + (proposal ? 1 : 0);
  return reserves.reduce<StoredReserve | undefined>(
    (best, reserve) => (!best || rank(reserve) >= rank(best) ? reserve : best),
    undefined,
  );
}

/** A won deal takes its property, a lost one lets go of it, and a reopened one holds it again. */
export function letReservesFollow(services: Services, database: string, deal: StoredDeal): void {
  const records = reserveRecords(services);
  const own = records.all(database, { deal: deal.db_id }, ['start']);
  const holding = own.filter((reserve) => HOLDING.includes(reserve.status));
  const won = deal.status === 'win' ? winning(holding) : undefined;
  for (const reserve of deal.status === 'in progress' ? [] : holding)
    end(services, database, reserve, reserve === won ? 'deal_win' : 'canceled', deal.db_id);
  if (won && deal.interest !== 'vacation_rental') {
    for (const other of records.all(database, { property: won.property_id, status: HOLDING }))
      end(services, database, other, 'canceled', deal.db_id);
    setStatus(services, database, won.property_id, deal.interest === 'buy' ? 'solded' : 'rented');
  }
  const properties = [...new Set(own.map((reserve) => reserve.property_id))];
  if (deal.status === 'in progress') giveBack(services, database, deal, properties);
  for (const id of properties) letPropertyFollow(services, database, id);
}

/** Ends what is over. Readers call it first, so that nobody sees a reserve that no longer holds. */
export function expireReserves(services: Services, database: string, now = new Date()): void {
  const over = reserveRecords(services).all(database, { status: HOLDING, end: { to: now.toISOString() } });
  services.db.forEach(over, (reserve) => {
    const deal = reserve.deal_id ? dealRecords(services).get(database, reserve.deal_id) : undefined;
    if (deal && pipelineStages(services).get(database, deal.stage)?.not_expires_reserves) return;
    reserveRecords(services).update(database, reserve.db_id, { status: 'expired' });
    letPropertyFollow(services, database, reserve.property_id);
    const property = propertyRecords(services).get(database, reserve.property_id);
    if (reserve.user)
      notify(services, database, reserve.user, {
        type: 'reserve_expired',
        title: reserve.proposal ? 'proposal_expired' : 'reserve_expired',
        description: escapeHtml(property ? placeFor(services, database, reserve.user, property) : ''),
        link: { type: 'PropertyReserve', db_id: reserve.db_id },
      });
  });
}

export function removeReserve(services: Services, database: string, reserve: StoredReserve): void {
  forgetReserve(services, database, reserve);
  reserveRecords(services).remove(database, reserve.db_id);
  letPropertyFollow(services, database, reserve.property_id);
}
