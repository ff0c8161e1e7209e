/*
 * Collects what is wrong with the first step's entries as one flat list of faults. Small functions
 * each check one part of the lease, turning pairs of condition and message key into faults through
 * faultsOf, and firstStepFaults joins their lists. Nothing here changes the lease, and a separate
 * function decides whether income tax is withheld.
 */
import { type Day, readDay } from '#core/dates/day';
import { ownersNameIsValid, ownersPercentageIsValid } from '#properties/owner-shares';
import { guaranteeFaults, insuranceFaults } from '../../guarantee/guarantee-faults';
import { type Fault, faultsOf } from '../../inputs/faults';
import { lacksOwners } from '../../inputs/parties/parties';
import type { Lease, LeaseOwner } from '../../lease';
import { dueDays } from '../../lease-enums';
import { addsUpTo } from './installments';

/** The faults that keep the user on the first step, in the order in which they are shown. */
export function firstStepFaults(
  lease: Lease,
  owners: readonly LeaseOwner[],
  today: Day,
  ofGuarantee = guaranteeFaults(lease),
): Fault[] {
  const { value, vacation_rental_receipt_option: payment } = lease;
  // Just a stay has its installments compared with the price. Both sides are rounded to whole
  // units, so parts of 99.40 count as 99 and fail against a price of 100.
  const stay = lease.lease_type === 'vacation_rental';
  return [
    ...dateFaults(lease),
    ...valueFaults(lease),
    ...partyFaults(lease, owners),
    ...ofGuarantee,
    ...insuranceFaults(lease),
    ...(lease.status === 'canceled' ? endFaults(lease, today) : []),
    ...ownerFaults(owners),
    ...faultsOf([[stay && !addsUpTo(payment.installments, value), 'installments_sum_invalid']]),
    ...sponsorFaults(lease),
  ];
}

/**
 * A negated comparison such as !(duration >= 1) also catches undefined and NaN, which duration < 1
 * would let through. Days compare as text, and an end equal to the start passes.
 */
function dateFaults({ start_at, end_at, duration }: Lease): Fault[] {
  return faultsOf([
    [!readDay(start_at), 'lease_start_missing'],
    [!(duration >= 1), 'lease_duration_missing', 'duration'],
    [!readDay(end_at), 'lease_end_missing'],
    [readDay(end_at) && end_at < start_at, 'lease_end_before_start'],
  ]);
}

function valueFaults(lease: Lease): Fault[] {
  const stay = lease.lease_type === 'vacation_rental';
  // Compared as text: '1999-12-31' fails, and so does a missing date.
  const readjusted = lease.last_annual_readjustment_at;
  return [
    ...faultsOf([
      [!(lease.value >= 1), 'lease_value_higher_zero', 'value'],
      [stay && !(lease.daily_value >= 1), 'daily_value_higher_zero', 'daily_value'],
      [!lease.annual_readjustment.name, 'annual_readjustment_missing', 'annual_readjustment'],
      [lease.in_progress && !(lease.initial_value > 0), 'initial_value_higher_zero', 'initial_value'],
      [lease.in_progress && !(readjusted >= '2000'), 'last_annual_reajustment_must_be_greater_than'],
    ]),
    ...(stay ? paymentFaults(lease) : []),
    ...faultsOf([
      [!dueDays.includes(lease.due_day), 'due_day_missing', 'due_day'],
      [!['normal', 'early'].includes(lease.billing_mode), 'billing_mode_missing', 'billing_mode'],
    ]),
  ];
}

/**
 * Without a property just its absence is reported. The owners passed in take the place of the
 * property's own for the check.
 */
function partyFaults({ property, tenants }: Lease, owners: readonly LeaseOwner[]): Fault[] {
  return faultsOf([
    [!property, 'property_missing'],
    [property && lacksOwners({ ...property, owners: [...owners] }), 'missing_property_owner'],
    [!tenants.length, 'lease_tenant_missing'],
  ]);
}

function endFaults({ termination }: Lease, today: Day): Fault[] {
  // Installments that already have an invoice are left out, so their past due dates block nothing.
  // An open one must be due after today: on 2026-12-28 that same day fails and 2026-12-29 passes.
  // An empty date sorts before today and fails too.
  const open = termination.installments.filter((part) => !part.invoice_id);
  return faultsOf([
    [!termination.move_out_date, 'termination_date_missing'],
    [open.some((part) => part.due_date <= today), 'termination_installment_due_date_greater'],
  ]);
}

function ownerFaults(owners: readonly LeaseOwner[]): Fault[] {
  // Picks the message: one share of 0 or without a number asks for shares above 0, otherwise the
  // sum is at fault.
  const shared = owners.every(({ percentage }) => Number(percentage));
  return faultsOf([
    [!ownersPercentageIsValid(owners), shared ? 'percentage_should_be_100' : 'percentage_should_not_be_0'],
    [!ownersNameIsValid(owners), 'owner_name_not_set'],
  ]);
}

function paymentFaults({ vacation_rental_receipt_option: { method, installments } }: Lease): Fault[] {
  return faultsOf([
    [method !== 'in_cash' && method !== 'installments', 'method_must_be_cash_installments'],
    [!installments.length, 'installments_must_be_greater_equal_one'],
    [installments.some((part) => !part.invoice_id && !(part.value > 0)), 'installment_value_missing'],
    [installments.some((part) => !part.due_date), 'installment_due_date_missing'],
  ]);
}

function sponsorFaults({ guarantee: { guarantee_type, sponsors } }: Lease): Fault[] {
  // An empty list leaves first undefined, which gives no fault here.
  const [first] = sponsors;
  return faultsOf([[guarantee_type !== 'none' && first && !(first.db_id && first.type), 'sponsor_invalid']]);
}

/** Companies must withhold income tax from rent that they pay to persons. */
export function withholdingApplies({ lease_type, tenants }: Lease, owners: readonly LeaseOwner[]): boolean {
  // The first tenant stands in if none is marked as payer. With no tenants the payer is undefined
  // and the answer is false.
  const payer = tenants.find((tenant) => tenant.payer) ?? tenants[0];
  const toPerson = owners.some(({ type }) => type !== 'organization');
  return lease_type !== 'vacation_rental' && payer?.type === 'organization' && toPerson;
}
