import type { Contact } from '#contacts/contact';
import { type Day, daysBetween } from '#core/dates/day';
import { readClock } from '#core/dates/instant';
import type { LeaseFromDeal } from '#leases/names';
import type { Deal } from '../deal';
import type { DealStatusText } from '../deal-enums';
import type { DealLoss } from '../pipelines/deal-lost-reason';
import { dealCode } from '../inputs/deal-card';
import type { Pipeline } from '../pipelines/pipeline';
import { HOLDING, type PropertyReserve, PropertyReserveStatus, type ReserveStatus } from '../property-reserve';

const NO_LOSS: DealLoss = { lost_reason: '', lost_comment: '' };
/** The reserve of a won deal stands, too. */
const STANDING: readonly ReserveStatus[] = [...HOLDING, 'deal_win'];

/** The code of a deal, such as "VND-12". Whole deals have the group's key in `pipeline_group`. */
export function fullCode({ code, pipeline_group, pipeline_group_key }: Deal): string {
  return dealCode({ code, pipeline_group_key: pipeline_group?.description_key || pipeline_group_key });
}

/** The position of the deal's stage; 0 if it isn't among `pipelines`. */
export function stagePosition({ stage }: Pick<Deal, 'stage'>, pipelines: readonly Pipeline[]): number {
  return pipelines.findLast(({ db_id }) => String(db_id) === String(stage))?.position ?? 0;
}

/** All fields that change with the status. Only lost deals have a reason. */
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

/** The latest proposal that still holds its property. */
export function standingProposal(reserves: readonly PropertyReserve[]): PropertyReserve | undefined {
  return reserves.findLast(({ proposal, status }) => proposal && STANDING.includes(status));
}

/** The reserve whose property the lease is for. Never a canceled one, and an expired one only if no other holds. */
export function reserveForLease(reserves: readonly PropertyReserve[]): PropertyReserve | undefined {
  return (
    standingProposal(reserves) ??
    reserves.find(({ status }) => STANDING.includes(status)) ??
    reserves.find(({ status }) => status !== PropertyReserveStatus.Canceled)
  );
}

/** The first and last day of a stay in the user's time zone, and the number of nights. */
export function stayOf(
  { vacation_start, vacation_end }: Pick<Deal, 'vacation_start' | 'vacation_end'>,
  timeZone?: string,
): { first: Day | null; last: Day | null; days: number } {
  const [first = null, last = null] = [vacation_start, vacation_end].map((at) => readClock(at, timeZone)?.day);
  return { first, last, days: first && last ? Math.abs(daysBetween(first, last)) : 0 };
}

/** The values that a lease takes from its deal. Stays last at least one day. */
export function leaseStart(
  deal: Deal,
  dealContact: Contact | null,
  propertyReserve: PropertyReserve | undefined,
  timeZone?: string,
): LeaseFromDeal {
  // The deal's value may have changed after the proposal.
  const agreed = deal.status === 'win' && { value: deal.value };
  const start = {
    dealValue: deal.value,
    dealContact,
    ...(propertyReserve && { propertyReserve: { ...propertyReserve, ...agreed } }),
  };
  if (deal.interest !== 'vacation_rental')
    return { ...start, ...(deal.commission && deal.generate_financial_income && { dealBooksCommission: true }) };
  const { first, last, days } = stayOf(deal, timeZone);
  return { ...start, dealStartDate: first, dealEndDate: last, dealDuration: Math.max(1, days) };
}
