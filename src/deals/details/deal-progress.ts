import type { Contact } from '#contacts/contact';
import { daysBetween, readDay } from '#core/dates/day';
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

/** What a lease takes over from its deal. A stay lasts a day at least. */
export function leaseStart(
  deal: Deal,
  dealContact: Contact | null,
  propertyReserve: PropertyReserve | undefined,
): LeaseFromDeal {
  const start = { dealValue: deal.value, dealContact, ...(propertyReserve && { propertyReserve }) };
  if (deal.interest !== 'vacation_rental') return start;
  const [first, last] = [readDay(deal.vacation_start), readDay(deal.vacation_end)];
  const days = first && last ? daysBetween(first, last) : 0;
  return { ...start, dealStartDate: first, dealEndDate: last, dealDuration: Math.max(1, days) };
}
