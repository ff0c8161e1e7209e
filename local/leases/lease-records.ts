import type { Day } from '#core/dates/day';
import type { Stored } from '#local/store/collection';
import { fieldNames } from '#local/store/field-names';
import { openOnce } from '#local/store/open-once';
import type { Lease, LeaseBeneficiary } from '#leases/lease';
import { isOver } from '#leases/lease-enums';
import type { LeaseGuarantee } from '#leases/lease-guarantee';
import { leaseManagementValue } from '#leases/management-fee';
import { nextReadjustment } from '#leases/readjustment-day';
import { withIds } from './billing/coverage.ts';

/** Fields that the services set themselves, or that clients change by special rules. */
type RuledField =
  | 'beneficiaries'
  | 'code'
  | 'created_at'
  | 'db_id'
  | 'former_price'
  | 'guarantee'
  | 'has_invoice'
  | 'insurances'
  | 'items'
  | 'next_invoice'
  | 'next_invoice_value'
  | 'property'
  | 'reserve_id'
  | 'source'
  | 'tenants';

/** Fields that are stored as sent. A new field of `Lease` doesn't compile until it is here or above. */
export const plainFields = fieldNames<Exclude<keyof Lease, RuledField>>({
  lease_type: true,
  status: true,
  start_at: true,
  end_at: true,
  duration: true,
  duration_type: true,
  indeterminate: true,
  termination: true,
  value: true,
  daily_value: true,
  initial_value: true,
  in_progress: true,
  due_day: true,
  billing_mode: true,
  first_rental_in_next_invoice: true,
  annual_readjustment: true,
  last_annual_readjustment_at: true,
  receipt_method: true,
  fine_charge: true,
  fine_percent_late_payment: true,
  interest_charge: true,
  interest_percent_late_payment: true,
  nota_fiscal: true,
  irrf: true,
  irrf_simplified_discount: true,
  irrf_management_fee_discount: true,
  include_in_dimob: true,
  management_fee: true,
  first_rental_installment: true,
  next_rental_value: true,
  onlending: true,
  onlending_charge: true,
  create_onlending_item: true,
  guaranteed: true,
  guarantee_amount_months: true,
  notification: true,
  next_invoice_start_at: true,
  next_invoice_end_at: true,
  next_invoice_due_date: true,
  next_invoice_generate_in: true,
  next_invoice_generate_days_before: true,
  vacation_rental_receipt_option: true,
  guests: true,
  additional_guests: true,
  additional_value_guest: true,
  service_fee: true,
  files: true,
  checklist: true,
});

export interface StoredBeneficiary extends Pick<LeaseBeneficiary, 'percent' | 'split_pix'> {
  id: number;
  /** The id of the contact's bank account that receives the money. */
  bank_account: string | null;
}

/** A change of the rent by its price index, or by a user. */
export interface Readjustment {
  day: Day;
  index: string;
  percent: number;
  from: number;
  to: number;
  /** For a change by a user: the last yearly readjustment before it. */
  year_from?: Day;
}

/** A lease as it is stored, with the keys of contacts and properties instead of their data. */
export interface StoredLease
  extends Stored, Pick<Lease, (typeof plainFields)[number] | 'source' | 'has_invoice' | 'items' | 'insurances'> {
  property_id: number | null;
  /** The reserve or proposal that the lease was made from. */
  reserve_id?: number | null;
  /** The landlords of a lease that is over. Null while it runs: then the property's owners are the landlords. */
  owners: { id: number; percentage: number }[] | null;
  /** Set on an ended lease if the agency only found the tenant, who lives there now. */
  tenant_stays?: boolean | undefined;
  /** What was agreed for a stay that is over now. `items` are the keys of those that it had when it was canceled. */
  agreed?: (Pick<Lease, 'end_at' | 'duration'> & { items?: string[] }) | undefined;
  /** The keys of the debts that were entered while the lease was over. See `addedFor`. */
  added?: string[] | undefined;
  /** The key of the previous lease, if this one continues it with other landlords. */
  continues?: number;
  tenants: { id: number; payer: boolean }[];
  guarantee: Omit<LeaseGuarantee, 'sponsors'> & { sponsors: number[] };
  beneficiaries: StoredBeneficiary[];
  readjustments: Readjustment[];
  /** The user's uid. */
  created_by: string;
  created_at: string;
  updated_at: string;
}

export { isOver };

/** The agency's fee for lists. */
export const monthlyFee = (lease: StoredLease): number => leaseManagementValue(lease) ?? 0;

/**
 * The day on which the rent must be readjusted. It is earlier than the readjustment itself if the invoice for that
 * period is created earlier.
 */
export function newRentFrom(lease: StoredLease): Day | null {
  const day = nextReadjustment(lease);
  const { next_invoice_start_at: start, next_invoice_generate_in: written } = lease;
  return day && start && written && start >= day && written < day ? written : day;
}

/** The first day on which an insurance ends, looking only at the last one of each description. */
function insuredUntil({ insurances }: StoredLease): Day {
  const ends = new Map<string, Day>();
  for (const { description, end_at, status } of insurances)
    if (status !== 'canceled' && end_at > (ends.get(description) ?? '')) ends.set(description, end_at);
  return [...ends.values()].sort()[0] ?? '';
}

export const leaseRecords = openOnce<StoredLease>({
  name: 'lease',
  prepare: (lease) => ({ ...lease, items: withIds(lease.items) }),
  columns: {
    status: (lease) => lease.status,
    stay: (lease) => lease.lease_type === 'vacation_rental',
    online: (lease) => lease.source === 'digital_real_estate',
    property: (lease) => lease.property_id ?? 0,
    owners: (lease) => (lease.owners ?? []).map((owner) => String(owner.id)),
    tenants: (lease) => lease.tenants.map((tenant) => String(tenant.id)),
    sponsors: (lease) => lease.guarantee.sponsors.map(String),
    payees: (lease) => lease.beneficiaries.map((payee) => String(payee.id)),
    over: isOver,
    /** Without the time of vacation rentals. */
    start: (lease) => lease.start_at.slice(0, 10),
    end: (lease) => lease.end_at.slice(0, 10),
    /** Empty for leases that continue after their end. */
    billed_until: ({ lease_type, indeterminate, end_at }) =>
      lease_type === 'vacation_rental' || indeterminate ? '' : end_at.slice(0, 10),
    readjusted: (lease) => nextReadjustment(lease) ?? '',
    new_rent: (lease) => newRentFrom(lease) ?? '',
    follows_index: (lease) => lease.annual_readjustment.db_id !== null,
    guaranteed_until: (lease) => (lease.guarantee.guarantee_type === 'none' ? '' : lease.guarantee.end_at),
    insured_until: insuredUntil,
    invoice_in: (lease) => (lease.status === 'active' ? (lease.next_invoice_generate_in ?? '') : ''),
    unchecked: (lease) => lease.checklist.some((step) => !step.checked),
    value: (lease) => lease.value,
    /** The day from which `value` counts, if it has changed. */
    value_from: (lease) => lease.readjustments.at(-1)?.day ?? '',
    fee: monthlyFee,
    /** Sorts the newest first. */
    age: (lease) => -Date.parse(lease.created_at),
  },
  orders: [
    ...[
      ['property'],
      ['end'],
      ['readjusted'],
      ['new_rent'],
      ['guaranteed_until'],
      ['insured_until'],
      ['billed_until'],
      ['invoice_in'],
    ],
    // Covering indexes: lists, searches and their totals don't read the records.
    ['status', 'stay', 'age', 'db_id', 'online', 'value', 'fee', 'value_from'],
    ['age', 'db_id', 'property', 'tenants', 'code', 'value', 'fee', 'value_from'],
  ],
});
