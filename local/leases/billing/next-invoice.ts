import { addDays, type Day } from '#core/dates/day';
import { contactRecords } from '#local/contacts/contact-records';
import { agencyDay, writtenDay } from '#local/settings/agency-day';
import { propertyRecords } from '#local/properties/property-records';
import type { Services } from '#local/services';
import { agencyLanguage } from '#local/settings/parameters';
import type { VacationRentalInstallment } from '#leases/lease';
import { chargedAt, partOfStay } from '#leases/lease-item';
import {
  firstPeriod,
  type InvoicePeriod,
  isBeyond,
  isFollowed,
  period,
  periodAfter,
  periodDueFrom,
  type PeriodTerms,
} from './invoice-periods.ts';
import { type InvoiceSums, type InvoiceTerms, isFirstRent, type Landlord, sumsOf } from './invoice-sums.ts';
import { billedInvoices } from '../lease-hooks.ts';
import type { StoredBeneficiary, StoredLease } from '../lease-records.ts';
import { billsToPay } from './home-bills.ts';
import { itemsCharged } from './items-charged.ts';
import { itemsOf } from './items-left.ts';
import { type BillTerms, lastPeriod, paidElsewhereFrom, partOfEnd } from './last-invoices.ts';
import { rentOn } from './readjustment.ts';

type Needs = Pick<Services, 'db' | 'documents'>;

/** An invoice to be created for a lease. */
export interface LeaseInvoice extends InvoicePeriod, InvoiceSums {
  lease: { db_id: number; code: string };
  property_id: number | null;
  /** The key of the tenant who pays, or null. */
  payer: number | null;
  description: string;
  /** The day on which the invoice is created. */
  generate_in: Day;
  /** The contacts that receive the landlords' money, with their shares. */
  payees: StoredBeneficiary[];
}

const dayOf = (text: string): Day => text.slice(0, 10);

/** The owners of the property; for a lease that is over, those of that time. */
export function ownersOf(
  services: Needs,
  database: string,
  { owners, property_id }: Pick<StoredLease, 'owners' | 'property_id'>,
): { id: number; percentage: number }[] {
  return owners ?? (property_id ? (propertyRecords(services).get(database, property_id)?.owners ?? []) : []);
}

export function landlordsOf(
  services: Needs,
  database: string,
  owners: readonly { id: number; percentage: number }[],
): Landlord[] {
  return owners.map(({ id, percentage }) => {
    const contact = contactRecords(services).get(database, id);
    return {
      db_id: String(id),
      code: contact?.code ?? '',
      name: contact?.name ?? '',
      percentage,
      person: contact?.type !== 'organization',
    };
  });
}

export const payerOf = ({ tenants }: Pick<StoredLease, 'tenants'>): number | null =>
  (tenants.find((tenant) => tenant.payer) ?? tenants[0])?.id ?? null;

export const periodTermsOf = (lease: StoredLease): PeriodTerms => ({
  ...lease,
  start_at: dayOf(lease.start_at),
  end_at: lease.indeterminate ? null : dayOf(lease.end_at),
});

/** What decides who pays for the monthly bills in the last month of a lease. */
export function billTermsOf(services: Needs, database: string, lease: StoredLease): BillTerms {
  const { next_invoice_start_at: start, next_invoice_end_at: end } = lease;
  const paidFrom = start && end ? paidElsewhereFrom({ ...lease, ...periodTermsOf(lease) }, { start, end }) : undefined;
  return { paidFrom, toPay: billsToPay(services, database, lease) };
}

function termsOf(services: Needs, database: string, lease: StoredLease): InvoiceTerms {
  const payer = payerOf(lease);
  return {
    ...lease,
    first: isFirstRent(lease),
    landlords: landlordsOf(services, database, ownersOf(services, database, lease)),
    company_pays: payer !== null && contactRecords(services).get(database, payer)?.type === 'organization',
  };
}

/** The beneficiaries of the lease, or else the owners. */
export const payeesOf = (
  { beneficiaries }: Pick<StoredLease, 'beneficiaries'>,
  owners: readonly { id: number; percentage: number }[],
): StoredBeneficiary[] =>
  beneficiaries.length
    ? beneficiaries
    : owners.map(({ id, percentage: percent }) => ({ id, percent, bank_account: null, split_pix: null }));

function toInvoice(lease: StoredLease, period: InvoicePeriod, sums: InvoiceSums, description: string): LeaseInvoice {
  const { db_id, code, property_id } = lease;
  const owners = sums.landlords.map(({ db_id: id, percentage }) => ({ id: Number(id), percentage }));
  const generate_in = addDays(period.due, -lease.next_invoice_generate_days_before);
  return {
    ...period,
    ...sums,
    lease: { db_id, code },
    property_id,
    payer: payerOf(lease),
    description,
    generate_in,
    payees: payeesOf(lease, owners),
  };
}

function rentInvoice(services: Needs, database: string, lease: StoredLease, period: InvoicePeriod): LeaseInvoice {
  const language = agencyLanguage(services, database);
  const { has_invoice, in_progress, items } = lease;
  const dates = periodTermsOf(lease);
  const terms = {
    ...termsOf(services, database, lease),
    value: rentOn(lease, period.start),
    items: itemsCharged(
      items,
      { ...dates, has_invoice, in_progress },
      period,
      language,
      billsToPay(services, database, lease),
    ),
    followed: isFollowed(dates, period),
  };
  const [from, to] = [writtenDay(period.start, language), writtenDay(period.end, language)];
  const inEnglish = language.startsWith('en');
  const description = inEnglish ? `Rent from ${from} to ${to}` : `Aluguel de ${from} a ${to}`;
  return toInvoice(lease, period, sumsOf(terms, period), description);
}

/** The next period: as stored in the lease, or calculated from its terms. */
export function nextPeriodOf(lease: StoredLease, today = agencyDay()): InvoicePeriod {
  const { next_invoice_start_at: start, next_invoice_end_at: end, next_invoice_due_date: due } = lease;
  const terms = periodTermsOf(lease);
  if (start && end && due) {
    return { ...period(terms, start, end), due: due < today ? today : due };
  }
  const next = lease.has_invoice || lease.in_progress ? periodDueFrom(terms, today) : firstPeriod(terms);
  return { ...next, due: next.due < today ? today : next.due };
}

/** The installments that are billed separately: of a stay's price, or of what is owed at the end of a lease. */
export function installmentsOf(lease: StoredLease): VacationRentalInstallment[] {
  if (lease.status === 'canceled') return lease.termination.installments;
  return lease.lease_type === 'vacation_rental' ? lease.vacation_rental_receipt_option.installments : [];
}

/** Converts a fixed fee to a percentage of the rent, to apply it to other amounts. */
export function feePercentOf({ management_fee, value }: Pick<StoredLease, 'management_fee' | 'value'>): number {
  if (management_fee.management_type === 'own_properties') return 0;
  return management_fee.percent || (value && (100 * management_fee.value) / value);
}

function installmentInvoice(
  services: Needs,
  database: string,
  lease: StoredLease,
  fresh: readonly string[],
): LeaseInvoice | undefined {
  const all = installmentsOf(lease);
  const place = all.findIndex((one) => !one.invoice_id);
  const part = all[place];
  if (!part) return undefined;
  const term =
    lease.status === 'canceled' ? lastPeriod(lease) : { start: dayOf(lease.start_at), end: dayOf(lease.end_at) };
  const period = { ...term, due: part.due_date };
  const { rent, items } =
    lease.status === 'canceled'
      ? partOfEnd(lease, place, agencyLanguage(services, database), fresh, {
          ...billTermsOf(services, database, lease),
          // Each installment charges its part of the same items.
          invoices: (billedInvoices.get(services)?.(database, lease.db_id) ?? []).filter(
            ({ db_id }) => !all.some((one) => one.invoice_id === String(db_id)),
          ),
        })
      : {
          rent: part.value,
          items: lease.items.map((item) => chargedAt(item, partOfStay(item, place, all.length))),
        };
  const management_fee = { ...lease.management_fee, percent: feePercentOf(lease) };
  const terms = {
    ...termsOf(services, database, lease),
    items: items.filter((item) => item.value),
    management_fee,
    irrf: lease.irrf && lease.lease_type !== 'vacation_rental',
    first: false,
  };
  return toInvoice(lease, period, sumsOf(terms, period, rent), part.description || `Locação ${lease.code}`);
}

/** The next invoice of a lease; undefined if there are no more. `fresh` names the items that the user has just added. */
export function nextInvoiceOf(
  services: Needs,
  database: string,
  lease: StoredLease,
  fresh: readonly string[] = [],
): LeaseInvoice | undefined {
  const stay = lease.lease_type === 'vacation_rental' && (lease.status === 'active' || lease.status === 'ended');
  if (stay || lease.status === 'canceled') return installmentInvoice(services, database, lease, fresh);
  if (lease.status !== 'active') return undefined;
  const period = nextPeriodOf(lease);
  return isBeyond(periodTermsOf(lease), period)
    ? undefined
    : rentInvoice(services, database, { ...lease, items: itemsOf(lease) }, period);
}

/** The past invoices of a lease, newest first, recalculated from its terms. */
export function pastInvoicesOf(
  services: Needs,
  database: string,
  lease: StoredLease,
  count = Infinity,
): LeaseInvoice[] {
  if (!lease.has_invoice || lease.lease_type === 'vacation_rental') return [];
  const terms = periodTermsOf(lease);
  const periods: InvoicePeriod[] = [];
  let next = lease.in_progress ? periodDueFrom(terms, dayOf(lease.created_at)) : firstPeriod(terms);
  for (; next.start < (lease.next_invoice_start_at ?? ''); next = periodAfter(terms, next)) periods.push(next);
  return periods
    .map((period, i) => ({ period, i, back: periods.length - i }))
    .slice(-count)
    .toReversed()
    .map(({ period, i, back }) => {
      const items = itemsOf(lease)
        .filter((item) => item.recurrent && item.repeat_index > back)
        .map((item) => ({ ...item, repeat_index: item.repeat_index - back }));
      const first_rental_installment = lease.first_rental_installment.map((part, place) => ({
        ...part,
        invoice_id: place < i ? 'earlier' : null,
      }));
      return rentInvoice(services, database, { ...lease, items, first_rental_installment, has_invoice: i > 0 }, period);
    });
}

/** The fields of a lease that store the next period. */
export function nextDates(
  { next_invoice_generate_days_before }: Pick<StoredLease, 'next_invoice_generate_days_before'>,
  next: InvoicePeriod,
): Pick<
  StoredLease,
  'next_invoice_start_at' | 'next_invoice_end_at' | 'next_invoice_due_date' | 'next_invoice_generate_in'
> {
  return {
    next_invoice_start_at: next.start,
    next_invoice_end_at: next.end,
    next_invoice_due_date: next.due,
    next_invoice_generate_in: addDays(next.due, -next_invoice_generate_days_before),
  };
}
