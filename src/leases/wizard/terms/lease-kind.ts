import type { RentalParameters } from '#core/agency/agency-parameters';
import { readDay } from '#core/dates/day';
import { toCents } from '#core/money/money';
import { type Lease, type LeaseProperty, WITHOUT_READJUSTMENT } from '../../lease';
import type { LeaseStatus, LeaseType } from '../../lease-enums';
import { isWithholding } from '../../lease-item';
import { CHECK_IN, CHECK_OUT, momentOf } from './lease-term';

type Rental = Partial<RentalParameters>;

const STAY_NIGHTS = 7;
const LEASE_MONTHS = 30;

/**
 * The changes that make a lease a vacation rental, which is counted in nights and has no index, withheld tax or fee on
 * a first rent.
 */
export function stayDefaults(lease: Lease, rental: Rental): Partial<Lease> {
  return {
    lease_type: 'vacation_rental',
    duration_type: 'day',
    indeterminate: false,
    in_progress: false,
    first_rental_in_next_invoice: false,
    annual_readjustment: WITHOUT_READJUSTMENT,
    irrf: false,
    items: lease.items.filter((item) => !isWithholding(item)),
    management_fee: { ...lease.management_fee, first_rent_percent: 0, first_rent_value: 0 },
    first_rental_installment: [],
    ...stayExtras(lease, lease.property, rental),
  };
}

function stayExtras(lease: Lease, property: LeaseProperty | null, rental: Rental): Partial<Lease> {
  return {
    service_fee: property?.service_fee || lease.service_fee || rental.default_service_fee || null,
    additional_value_guest: property?.vacation_additional_value_guest || lease.additional_value_guest,
  };
}

/** The property's price: per month, or per night for a stay. Changes nothing if the property has no price. */
function askingValues(lease: Lease, property: LeaseProperty | null, rental: Rental): Partial<Lease> {
  const asked = Number(property?.rental_value) || 0;
  if (lease.lease_type !== 'vacation_rental') return asked ? { value: asked } : {};
  const price = asked ? { daily_value: asked, value: toCents(asked * lease.duration) } : {};
  return { ...price, ...stayExtras(lease, property, rental) };
}

/** The price after a choice of property. The one that the former property has set doesn't count for one without a price. */
export function pricedBy(lease: Lease, property: LeaseProperty, rental: Rental, former: number): Partial<Lease> {
  const price = lease.lease_type === 'vacation_rental' ? lease.daily_value : lease.value;
  return { ...(price === former && { value: 0, daily_value: 0 }), ...askingValues(lease, property, rental) };
}

/** Changes the kind of lease. The price is reset only when the lease becomes a vacation rental or stops being one. */
export function withKind(lease: Lease, lease_type: LeaseType, rental: Rental): Partial<Lease> {
  const toStay = lease_type === 'vacation_rental';
  if (toStay === (lease.lease_type === 'vacation_rental')) return { lease_type };
  const [start, end] = [readDay(lease.start_at), readDay(lease.end_at)];
  const changes: Partial<Lease> = toStay
    ? {
        ...stayDefaults(lease, rental),
        start_at: momentOf(start, CHECK_IN),
        end_at: momentOf(end, CHECK_OUT),
        duration: STAY_NIGHTS,
      }
    : {
        lease_type,
        start_at: start ?? '',
        end_at: end ?? '',
        duration: LEASE_MONTHS,
        duration_type: 'month',
        indeterminate: true,
        management_fee: { ...lease.management_fee, first_rent_percent: rental.first_management_fee_percent ?? 0 },
        vacation_rental_receipt_option: { method: 'in_cash', installments: [] },
      };
  const unpriced = { ...changes, value: 0, daily_value: 0 };
  return { ...unpriced, ...askingValues({ ...lease, ...unpriced }, lease.property, rental) };
}

/** Only a stored lease can be canceled, and only one that waits for approval can be rejected. */
export function statusChoices(status: LeaseStatus, saved: boolean): LeaseStatus[] {
  const usual: LeaseStatus[] = ['active', 'ended', saved ? 'canceled' : 'in_progress', 'suspended'];
  return status === 'in_progress' ? [...usual, 'not_approved'] : usual;
}
