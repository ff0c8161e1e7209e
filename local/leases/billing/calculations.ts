import { addDays, addMonths, type Day, lastDayOf, readDay } from '#core/dates/day';
import { shareOut, sumMoney } from '#core/money/money';
import { agencyDay } from '#local/settings/agency-day';
import { propertyRecords } from '#local/properties/property-records';
import { refuse } from '#local/refusal';
import type { Services } from '#local/services';
import { agencyLanguage, agencyParameters } from '#local/settings/parameters';
import { sumsOfItems } from '#invoices/invoice';
import type { Lease, LeaseTenant } from '#leases/lease';
import { isWithholding } from '#leases/lease-item';
import type { InstallmentsAnswer, LeaseEndAnswer, NextInvoiceAnswer } from '#leases/lease-answers';
import type { VacationRentalReceiptMethod } from '#leases/lease-enums';
import { agreedFor } from './agreed-stay.ts';
import { withIds } from './coverage.ts';
import {
  dueDateOf,
  firstPeriod,
  type InvoicePeriod,
  isBeyond,
  isFollowed,
  monthFrom,
  period,
  periodAfter,
  periodDueFrom,
  type PeriodTerms,
} from './invoice-periods.ts';
import { itemsCharged } from './items-charged.ts';
import { itemsOf } from './items-left.ts';
import { isFirstRent, sumsOf } from './invoice-sums.ts';
import { type CalculationBody, dayIn, itemsIn, numberIn } from '../calculation-body.ts';
import { type SentLease, toShares } from '../lease-changes.ts';
import { GOES_ON, linesOf, settlementsOf, usualLastDay } from '../lease-ending.ts';
import { isOver, leaseRecords, type StoredLease } from '../lease-records.ts';
import { landlordsOf, leaseText, ownersOf, periodTermsOf } from './next-invoice.ts';
import { rentOn, withPrice } from './readjustment.ts';

/** The longest lease, in months, years or nights. Far later days aren't in the calendar. */
const LONGEST = 1200;
const durationIn = (body: CalculationBody): number => Math.min(Math.trunc(numberIn(body, 'duration')), LONGEST);

/** Leases last for months or years, up to the day before; vacation rentals are counted in nights. */
function monthsIn(duration: number, type: unknown): number | undefined {
  return type === 'month' ? duration : type === 'year' ? duration * 12 : undefined;
}

export function endDate(body: CalculationBody): { end_at: Day } {
  const [start, duration] = [dayIn(body, 'start_at'), durationIn(body)];
  const months = monthsIn(duration, body['duration_type']);
  if (months === undefined) return { end_at: addDays(start, duration) };
  return { end_at: months > 0 ? lastDayOf(start, months) : start };
}

export function startDate(body: CalculationBody): { start_at: Day } {
  const [end, duration] = [dayIn(body, 'end_at'), durationIn(body)];
  const months = monthsIn(duration, body['duration_type']);
  if (months === undefined) return { start_at: addDays(end, -duration) };
  return { start_at: months > 0 ? addMonths(addDays(end, 1), -months) : end };
}

/** Equal monthly installments. A payment in cash is due today. */
export function stayInstallments(body: CalculationBody, today = agencyDay()): InstallmentsAnswer {
  const method = (body['method'] === 'installments' ? 'installments' : 'in_cash') satisfies VacationRentalReceiptMethod;
  const amount =
    method === 'in_cash' ? 1 : Math.min(Math.max(Math.trunc(numberIn(body, 'installments_amount')), 1), 60);
  const due_day = String(body['due_day'] ?? '1');
  const dueAfter = (day: Day): Day => dueDateOf({ due_day, billing_mode: 'normal' }, day, day);
  let due = method === 'in_cash' ? today : dueAfter(addDays(today, -1));
  const installments = shareOut(numberIn(body, 'value'), Array<number>(amount).fill(1)).map((value, i) => {
    if (i) due = dueAfter(due);
    return { value, due_date: due, description: '', invoice_id: null };
  });
  return { installments, method };
}

type Rents = Pick<StoredLease, 'value' | 'readjustments'>;

/** The present and former rents of a lease that is being edited. */
function rentsIn(body: CalculationBody, stored: StoredLease | undefined): Rents {
  const value = numberIn(body, 'value');
  if (!stored) return { value, readjustments: [] };
  return stored.value === value ? stored : { value, ...withPrice(stored, value) };
}

/** The stored lease that a calculation names by its code. */
export const storedIn = (services: Services, database: string, body: CalculationBody): StoredLease | undefined =>
  body['lease_code'] ? leaseRecords(services).byCode(database, String(body['lease_code'])) : undefined;

/**
 * What a tenant owes who moves out on a day, with the lines of the last invoice. A lease that is "ended" ends on its usual last
 * day.
 */
export function leaseEnd(services: Services, database: string, body: CalculationBody): LeaseEndAnswer {
  const stored = storedIn(services, database, body) ?? refuse(404, 'leaseNotFound');
  const items = itemsIn(body as Partial<Lease>).filter((item) => item.action !== 'DELETE' && !isWithholding(item));
  const canceled: Partial<StoredLease> = {
    ...rentsIn(body, stored),
    status: 'canceled',
    ...(body['items'] !== undefined && { items: withIds(items) }),
  };
  const lease = { ...stored, ...canceled, ...agreedFor(stored, canceled) };
  const isOpen = body['status'] === 'ended';
  const last = isOpen ? usualLastDay(services, database, stored) : dayIn(body, 'rescission_date');
  const byDays = body['calculate_proportional_days'] !== false;
  const settlements = settlementsOf(services, database, lease, { last, byDays, charges: true });
  const lines = settlements.flatMap(linesOf).map(({ description, value }) => ({
    description: description || leaseText(stored, agencyLanguage(services, database)),
    value,
  }));
  return {
    last_day: last,
    value: sumMoney(lines.map(({ value }) => value)),
    lines,
    invoices: settlements
      .flatMap(({ open }) => open)
      .flatMap(({ invoice: { code, isOpen, recount }, items: kept }) => {
        const taxed = [...kept.filter((line) => !isWithholding(line)), ...recount(kept).taxes];
        return isOpen ? { code, value: sumsOfItems(taxed).original_value } : [];
      }),
  };
}

export function generateNextInvoiceNow(
  services: Services,
  database: string,
  body: CalculationBody,
): { generate_next_invoice_now: boolean } {
  const due = readDay(String(body['next_invoice_due_date'] ?? ''));
  return { generate_next_invoice_now: !!due && addDays(due, -billingDays(services, database)) <= agencyDay() };
}

const billingDays = (services: Services, database: string): number =>
  agencyParameters(services, database).rental?.billing_days ?? 0;

/** Calculates the next invoice of a lease that is being edited in the wizard. */
export function nextInvoice(services: Services, database: string, body: CalculationBody): NextInvoiceAnswer {
  const sent = body as Partial<Lease> & { reference_date?: Day };
  const stored = storedIn(services, database, body);
  // A lease that runs again keeps what nobody has paid back yet.
  const known = stored && {
    ...stored,
    ...(isOver(stored) && settlementsOf(services, database, stored, GOES_ON).at(-1)!.unbilled),
  };
  const start_at = dayIn(body, 'start_at');
  const end_at = dayIn(body, 'end_at');
  const terms: PeriodTerms = {
    start_at,
    end_at: (sent.indeterminate ?? known?.indeterminate ?? end_at <= start_at) ? null : end_at,
    due_day: String(sent.due_day ?? '1'),
    billing_mode: sent.billing_mode ?? 'normal',
    first_rental_in_next_invoice: sent.first_rental_in_next_invoice === true,
  };
  const next = periodOf(terms, sent, known);
  const today = agencyDay();
  const billed = { has_invoice: sent.has_invoice === true, in_progress: sent.in_progress === true };
  if (next.due < today) next.due = today;

  const tenants = (sent.tenants ?? []) as Partial<LeaseTenant>[];
  const property = sent.property?.db_id ? propertyRecords(services).get(database, sent.property.db_id) : undefined;
  const given = toShares((body['owners'] as SentLease['owners']) ?? []);
  const current =
    known && known.property_id === property?.db_id ? ownersOf(services, database, known) : (property?.owners ?? []);
  const owners = given.length ? given : current;
  const first_rental_installment = sent.first_rental_installment ?? known?.first_rental_installment ?? [];
  const items = itemsOf({ items: itemsIn(sent), lease_type: 'residential', end_at, next_invoice_start_at: next.start });
  const sums = sumsOf(
    {
      value: rentOn(rentsIn(body, known), next.start),
      management_fee: {
        management_type: '',
        value: 0,
        percent: 0,
        first_rent_value: 0,
        first_rent_percent: 0,
        ...sent.management_fee,
      },
      first_rental_installment,
      irrf: sent.irrf === true,
      irrf_simplified_discount: sent.irrf_simplified_discount === true,
      irrf_management_fee_discount: sent.irrf_management_fee_discount === true,
      first: isFirstRent({ ...billed, first_rental_installment }),
      items: itemsCharged(items, { ...terms, ...billed }, next, agencyLanguage(services, database)),
      landlords: landlordsOf(services, database, owners),
      followed: isFollowed(terms, next),
      company_pays: (tenants.find((tenant) => tenant.payer) ?? tenants[0])?.type === 'organization',
    },
    next,
  );
  const days = known?.next_invoice_generate_days_before ?? billingDays(services, database);
  return {
    // The lease has no further rent, but the client needs the dates to calculate a refund.
    next_invoice_value: isBeyond(terms, next) ? 0 : sums.total,
    next_invoice_due_date: next.due,
    next_invoice_start_at: next.start,
    next_invoice_end_at: next.end,
    next_invoice_generate_in: addDays(next.due, -days),
    federal_income_tax: sums.federal_income_tax,
  };
}

/**
 * The period to calculate: after `reference_date` the one that follows the sent period, else the sent period, else the
 * one that follows from the lease's terms.
 */
function periodOf(
  terms: PeriodTerms,
  sent: Partial<Lease> & { reference_date?: Day },
  known: StoredLease | undefined,
): InvoicePeriod {
  const { next_invoice_start_at: start, next_invoice_end_at: end, reference_date } = sent;
  if (reference_date && start && end) return periodAfter(terms, { start, end });
  if (start && end) return period(terms, start, end);
  // Earlier periods of a lease that had started before it was registered were billed elsewhere.
  const follows = sent.has_invoice || (sent.in_progress && known?.in_progress);
  if (follows && known?.next_invoice_start_at && known.next_invoice_end_at) {
    const { next_invoice_start_at: from, next_invoice_end_at: to } = known;
    // If the period was cut by the end of the lease and the lease now continues, it is a whole month again.
    const goesOn = to === periodTermsOf(known).end_at && (!terms.end_at || terms.end_at > to);
    return goesOn ? monthFrom(terms, from) : period(terms, from, to);
  }
  return sent.in_progress || sent.has_invoice ? periodDueFrom(terms, agencyDay()) : firstPeriod(terms);
}
