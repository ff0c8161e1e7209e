import { addDays, addYears, type Day, lastDayOf } from '#core/dates/day';
import { percentOf } from '#core/money/money';
import type { DemoBook } from '#local/demo/book';
import type { StoredProperty } from '#local/properties/property-records';
import type { LeaseChecklistItem, ReadjustmentIndex } from '#leases/lease';
import { type LeaseGuarantee, fillLeaseInsurance, type LeaseInsurance } from '#leases/lease-guarantee';
import { defaultChecklist } from '../lease-words.ts';
import { newLease } from '../new-lease.ts';
import type { StoredLease } from '../lease-records.ts';
import { firstPeriod, isBeyond, periodAfter } from '../billing/invoice-periods.ts';
import { nextDates, periodTermsOf } from '../billing/next-invoice.ts';
import { readjustmentIndexes, readjustmentOn } from '../billing/readjustment.ts';

/** The fields in which demo leases differ. */
export interface DemoLease extends Partial<Omit<StoredLease, 'property_id' | 'tenants' | 'owners'>> {
  key: string;
  property: StoredProperty;
  tenants: number[];
  start: Day;
  months: number;
  /** The first rent. */
  rent: number;
  dueDay: number;
  /** In percent of the rent. */
  fee: number;
  /** The rent is readjusted each year. Otherwise it stays the same. */
  follows?: boolean;
  /** The number of checked steps in the checklist. */
  steps?: number;
  /** The demo user who created it. */
  by: string;
}

export const indexNamed = (name: string): ReadjustmentIndex =>
  readjustmentIndexes.find((index) => index.name === name)!;
const done = (steps = defaultChecklist.length): LeaseChecklistItem[] =>
  defaultChecklist.map((step, i) => ({ ...step, checked: i < steps }));

/** The lease as of today, with readjusted rent and past invoices. */
export function termsToday(plan: DemoLease, book: DemoBook): Omit<StoredLease, 'db_id' | 'code'> {
  const { key: _key, property, tenants, start, months, rent, dueDay, fee, follows, steps, by, ...more } = plan;
  const { daily_value } = more;
  const over = more.status === 'ended' || more.status === 'canceled';
  const end_at = more.end_at ?? lastDayOf(start, months);
  let value = rent;
  let last = start;
  const readjustments: StoredLease['readjustments'] = [];
  const annual_readjustment = more.annual_readjustment ?? indexNamed('IGP-M');
  const until = annual_readjustment.db_id ? (over ? end_at : book.today) : start;
  for (let day = addYears(start, 1); day <= until; day = addYears(day, 1)) {
    last = day;
    if (!follows) continue;
    const change = readjustmentOn({ annual_readjustment, value }, day);
    readjustments.push(change);
    value = change.to;
  }
  // Leases that start in the future were created in the last days.
  const signed = start <= book.today ? addDays(start, -4) : book.day(-1 - (dueDay % 6));
  const lease = newLease(
    {
      start_at: start,
      end_at,
      duration: months,
      value,
      ...(readjustments.length && { initial_value: rent }),
      due_day: String(dueDay),
      management_fee: {
        management_type: 'administration',
        percent: fee,
        value: percentOf(value, fee),
        // Vacation rentals have no separate fee on a first rent.
        first_rent_percent: daily_value ? 0 : 100,
        first_rent_value: daily_value ? 0 : rent,
      },
      annual_readjustment,
      last_annual_readjustment_at: last,
      fine_percent_late_payment: 10,
      interest_percent_late_payment: 0.033,
      include_in_dimob: true,
      next_invoice_generate_days_before: 10,
      property_id: property.db_id,
      ...(over && { owners: property.owners }),
      tenants: tenants.map((id, i) => ({ id, payer: !i })),
      checklist: done(steps),
      readjustments,
      created_by: by,
      ...more,
    },
    `${signed}T14:${String(10 + (dueDay % 40)).padStart(2, '0')}:00.000Z`,
  );
  return lease.lease_type === 'vacation_rental' ? lease : { ...lease, ...invoicedUpTo(lease, book.today) };
}

/** Marks all invoices up to today as created, and sets the next one. */
function invoicedUpTo(terms: Omit<StoredLease, 'db_id' | 'code'>, today: Day): Partial<StoredLease> {
  if (terms.status === 'in_progress' || terms.status === 'not_approved') return {};
  const lease = { ...terms, db_id: 0, code: '' };
  const periods = periodTermsOf(lease);
  let next = firstPeriod(periods);
  let has_invoice = false;
  while (!isBeyond(periods, next) && addDays(next.due, -lease.next_invoice_generate_days_before) <= today) {
    has_invoice = true;
    next = periodAfter(periods, next);
  }
  return { has_invoice, ...nextDates(lease, next) };
}

type Guarantee = StoredLease['guarantee'];

/** A guarantee for one year, or for the whole lease. */
export function guaranteeOf(
  type: LeaseGuarantee['guarantee_type'],
  start_at: Day,
  end_at: Day,
  sponsors: number[],
  details: Guarantee['details'],
): Guarantee {
  return { guarantee_type: type, start_at, end_at, sponsors, details };
}

/** Insures a hundred monthly rents against fire, for a year. */
export function fireInsurance(rent: number, start_at: Day, hired?: string): LeaseInsurance {
  const base_value = rent * 100;
  const value = percentOf(base_value, 0.09);
  return fillLeaseInsurance({
    description: 'Seguro incêndio',
    start_at,
    end_at: addYears(start_at, 1),
    base_value,
    value,
    ...(hired
      ? {
          source: 'migra',
          insurance_id: hired,
          status: 'active',
          installments: 1,
          installment_value: value,
          assistance: 'basic',
        }
      : {}),
    notes: 'Apólice na pasta do imóvel. Assistência 24 horas: assistencia.example.com',
  });
}
