import type { Contact } from '#contacts/contact';
import { type Day, daysBetween } from '#core/dates/day';
import { readClock } from '#core/dates/instant';
import type { LeaseFromDeal } from '#leases/names';
import type { Deal } from '../deal';
import type { DealStatusText } from '../deal-enums';
import type { DealLoss } from '../pipelines/deal-lost-reason';
import { dealCode } from '../inputs/deal-card';
import type { Pipeline } from '../pipelines/pipeline';
import type { PropertyReserve, ReserveStatus } from '../property-reserve';

const NO_LOSS: DealLoss = { lost_reason: '', lost_comment: '' };
/** What belongs to a won deal holds for good. */
const HOLDING: readonly ReserveStatus[] = ['active', 'pending', 'accepted', 'deal_win'];

/** The code of a whole deal, which names its group's key within the group. */
export function fullCode({ code, pipeline_group, pipeline_group_key }: Deal): string {
  return dealCode({ code, pipeline_group_key: pipeline_group?.description_key || pipeline_group_key });
}

/** 0 when the deal stands on none of the stages. */
export function stagePosition({ stage }: Pick<Deal, 'stage'>, pipelines: readonly Pipeline[]): number {
  return pipelines.findLast(({ db_id }) => String(db_id) === String(stage))?.position ?? 0;
}

/** Everything that changes with a status. Only a loss has a reason, and each loss its own. */
export function statusChange(
  status: DealStatusText,
  pipelines: readonly Pipeline[],
  loss = NO_LOSS,
  now = new Date(),
): Partial<Deal> {
  if (status === 'in progress') return { status, date_close: '', ...NO_LOSS };
  const closed = { status, date_close: now.toISOString(), favorite: false };
  if (status === 'lost') return { ...closed, ...loss };
  const last = pipelines.at(-1);
  return { ...closed, ...NO_LOSS, ...(last && { stage: last.db_id }) };
}

/** The latest proposal that still stands. */
export function standingProposal(reserves: readonly PropertyReserve[]): PropertyReserve | undefined {
  return reserves.findLast(({ proposal, status }) => proposal && HOLDING.includes(status));
}

/** What names the property of a lease. What was canceled never does, and what is over only when nothing holds. */
export function reserveForLease(reserves: readonly PropertyReserve[]): PropertyReserve | undefined {
  return (
    standingProposal(reserves) ??
    reserves.find(({ status }) => HOLDING.includes(status)) ??
    reserves.find(({ status }) => status !== 'canceled')
  );
}

/** The days of a wanted stay, by the user's clock, and how many lie between them. */
export function stayOf(
  { vacation_start, vacation_end }: Pick<Deal, 'vacation_start' | 'vacation_end'>,
  timeZone?: string,
): { first: Day | null; last: Day | null; days: number } {
  const [first = null, last = null] = [vacation_start, vacation_end].map((at) => readClock(at, timeZone)?.day);
  return { first, last, days: first && last ? Math.abs(daysBetween(first, last)) : 0 };
}

/** What a lease takes over from its deal. A stay lasts a day at least. */
export function leaseStart(
  deal: Deal,
  dealContact: Contact | null,
  propertyReserve: PropertyReserve | undefined,
  timeZone?: string,
): LeaseFromDeal {
  const start = { dealValue: deal.value, dealContact, ...(propertyReserve && { propertyReserve }) };
  if (deal.interest !== 'vacation_rental') return start;
  const { first, last, days } = stayOf(deal, timeZone);
  return { ...start, dealStartDate: first, dealEndDate: last, dealDuration: Math.max(1, days) };
}
