import type { RentalParameters } from '#core/agency/agency-parameters';
import { type Day, daysBetween, readDay } from '#core/dates/day';
import { toCents } from '#core/money/money';
import { type PropertyReserve, reserveGuarantees } from '#deals/property-reserve';
import { withKind } from '../guarantee/guarantee-rules';
import { fillLease, type Lease, leaseNotices, type LeaseParty, type LeaseProperty } from '../lease';
import { fillLeaseItem } from '../lease-item';
import { feeOn } from '../management-fee';
import { followOwners } from './management/beneficiaries';
import { stayDefaults } from './terms/lease-kind';
import { CHECK_IN, CHECK_OUT, momentOf } from './terms/lease-term';

/** The values that a new lease takes from a won deal. */
export interface DealValues {
  value: number;
  /** The deal has its own commission, so the first rent has no fee. */
  booksCommission?: boolean | undefined;
  property?: LeaseProperty;
  tenant?: LeaseParty;
  reserve_id?: number | null;
  /** The guarantees that the proposal offers. */
  guarantee?: PropertyReserve['guarantee'];
  startDate?: string | null;
  endDate?: string | null;
  duration?: number | null;
}

/** A new lease with the agency's default parameters. */
export function newLease(rental: Partial<RentalParameters>, today: Day): Lease {
  const lease = fillLease({ start_at: today });
  return {
    ...lease,
    guarantee: { ...lease.guarantee, start_at: today, end_at: today },
    interest_percent_late_payment: rental.interest_percent ?? 0,
    fine_percent_late_payment: rental.late_payment_fine_percent ?? 0,
    next_invoice_generate_days_before: rental.billing_days ?? 0,
    management_fee: {
      ...lease.management_fee,
      management_type: 'administration',
      percent: rental.management_fee_percent ?? 0,
      first_rent_percent: rental.first_management_fee_percent ?? 0,
    },
    notification: { ...leaseNotices, send_onlending_to_landlord: rental.onlending_report_auto_send_by_email ?? true },
  };
}

/** Uses the price agreed in the deal instead of the property's. A deal with both dates becomes a vacation rental. */
export function withDeal(lease: Lease, deal: DealValues, rental: Partial<RentalParameters>): Lease {
  const { value, booksCommission, property = null, tenant, reserve_id = null } = deal;
  const filled: Lease = {
    ...lease,
    value,
    property,
    ...(booksCommission && { management_fee: { ...lease.management_fee, first_rent_percent: 0 } }),
    ...(reserve_id && { reserve_id }),
    tenants: tenant ? [{ ...tenant, payer: true }] : [],
    beneficiaries: followOwners([], [], property?.owners ?? []),
  };
  const [start, end] = [readDay(deal.startDate), readDay(deal.endDate)];
  const offered = reserveGuarantees.find((kind) => deal.guarantee?.[kind]);
  if (!start || !end)
    return offered ? { ...filled, guarantee: withKind(filled, offered, rental, filled.start_at) } : filled;
  const duration = deal.duration || Math.max(daysBetween(start, end), 1);
  return {
    ...filled,
    ...stayDefaults(filled, rental),
    start_at: momentOf(start, CHECK_IN),
    end_at: momentOf(end, CHECK_OUT),
    last_annual_readjustment_at: start,
    duration,
    daily_value: toCents(value / duration),
  };
}

/** Fills the fields of a stored lease that the steps need. */
export function toEdit(stored: Partial<Lease>): Lease {
  const lease = fillLease({ vacation_rental_receipt_option: { method: 'installments', installments: [] }, ...stored });
  const { management_fee: fee, value } = lease;
  const isStay = lease.lease_type === 'vacation_rental';
  return {
    ...lease,
    next_invoice: '',
    daily_value: lease.daily_value || (isStay ? toCents(value / (lease.duration || 1)) : 0),
    initial_value: lease.in_progress ? lease.initial_value || value : lease.initial_value,
    items: lease.items.map((item) => fillLeaseItem(item)),
    beneficiaries: followOwners(lease.beneficiaries, [], lease.property?.owners ?? []),
    management_fee: {
      ...fee,
      management_type: fee.management_type || 'administration',
      // Recalculate the amount: a readjustment changes the rent but not this field, and the percentage is what is
      // billed.
      value: feeOn(value, fee),
    },
  };
}
