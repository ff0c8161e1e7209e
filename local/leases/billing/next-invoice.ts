/*
 * Works out what a lease is to be billed, without storing anything itself. nextInvoiceOf chooses
 * between an installment of a stay and a month of rent, pastInvoicesOf rebuilds earlier months,
 * and lastInvoiceOf makes one part of a settlement. Each path prepares a period, rent and items,
 * has sumsOf calculate the amounts and ends in toInvoice. Rents come from the stored value and
 * readjustments, so readjustLeases has to run before the lease is read. Days are compared as text,
 * which works because they are written year first.
 */
import { addDays, type Day } from '#core/dates/day';
import { shareOut, sumMoney } from '#core/money/money';
import { contactRecords } from '#local/contacts/contact-records';
import { agencyDay, writtenDay } from '#local/settings/agency-day';
import { propertyRecords } from '#local/properties/property-records';
import type { Services } from '#local/services';
import { agencyLanguage } from '#local/settings/parameters';
import { dayOf, type VacationRentalInstallment } from '#leases/lease';
import { type LeaseItem, partOfStay } from '#leases/lease-item';
import { coverageOf } from './coverage.ts';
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
import {
  type InvoiceSums,
  type InvoiceTerms,
  isFirstRent,
  type Landlord,
  type SummedItem,
  sumsOf,
} from './invoice-sums.ts';
import { standingInvoices } from '../lease-hooks.ts';
import type { StoredBeneficiary, StoredLease } from '../lease-records.ts';
import { billsToPay } from './home-bills.ts';
import { type BillTerms, chargedAt, itemsCharged, paidElsewhereFrom } from './items-charged.ts';
import { itemsOf } from './items-left.ts';
import { rentOn } from './readjustment.ts';
import type { Settlement } from './settlement.ts';

type Needs = Pick<Services, 'db' | 'documents'>;

/** An invoice to be created for a lease. */
export interface LeaseInvoice extends InvoicePeriod, InvoiceSums {
  lease: { db_id: number; code: string };
  property_id: number | null;
  /** The key of the tenant who pays, or null. */
  payer: number | null;
  /**
   * The rent text for a monthly invoice; otherwise the installment's own description or, without
   * one, the text with the lease code.
   */
  description: string;
  /** The lines for the rent, with their days. A stay has a price instead. */
  rents: Pick<SummedItem, 'description' | 'value' | 'covers'>[];
  /** The day on which the invoice is created. */
  generate_in: Day;
  /** The contacts that receive the landlords' money, with their shares. */
  payees: StoredBeneficiary[];
}

/** The owners of the property; for a lease that is over, those of that time. */
export function ownersOf(
  services: Needs,
  database: string,
  { owners, property_id }: Pick<StoredLease, 'owners' | 'property_id'>,
): { id: number; percentage: number }[] {
  // Only null or undefined falls back to the property. An empty stored list stays empty, and a
  // lease without a property has no owners.
  return owners ?? (property_id ? (propertyRecords(services).get(database, property_id)?.owners ?? []) : []);
}

export function landlordsOf(
  services: Needs,
  database: string,
  owners: readonly { id: number; percentage: number }[],
): Landlord[] {
  return owners.map(({ id, percentage }) => {
    const contact = contactRecords(services).get(database, id);
    // A contact that isn't found still gives a landlord, with blank code and name, and counts as a
    // person. The id becomes text here and toInvoice turns it back into a number.
    return {
      db_id: String(id),
      code: contact?.code ?? '',
      name: contact?.name ?? '',
      percentage,
      person: contact?.type !== 'organization',
    };
  });
}

/**
 * The first tenant marked as payer wins; without a mark it is the first tenant, and without
 * tenants null.
 */
export const payerOf = ({ tenants }: Pick<StoredLease, 'tenants'>): number | null =>
  (tenants.find((tenant) => tenant.payer) ?? tenants[0])?.id ?? null;

/**
 * The two dates must come after the spread, as they replace the stored ones. An indeterminate
 * lease gets no end here, even if a date is stored.
 */
export const periodTermsOf = (lease: StoredLease): PeriodTerms => ({
  ...lease,
  start_at: dayOf(lease.start_at),
  end_at: lease.indeterminate ? null : dayOf(lease.end_at),
});

/** What decides who pays for the monthly bills in the last month of a lease. */
export function billTermsOf(services: Needs, database: string, lease: StoredLease): BillTerms {
  const { next_invoice_start_at: start, next_invoice_end_at: end } = lease;
  // Without both stored dates there is no period to judge, so `paidFrom` stays undefined. Here too
  // the converted dates must override those of the lease.
  const paidFrom = start && end ? paidElsewhereFrom({ ...lease, ...periodTermsOf(lease) }, { start, end }) : undefined;
  return { paidFrom, toPay: billsToPay(services, database, lease) };
}

function termsOf(services: Needs, database: string, lease: StoredLease): InvoiceTerms {
  const payer = payerOf(lease);
  // The whole lease is spread first, so callers put their own `items` and `value` after this
  // result. `first` depends on the copy of the lease that is passed, which is why pastInvoicesOf
  // changes that copy for each period.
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

function toInvoice(
  lease: StoredLease,
  period: InvoicePeriod,
  sums: InvoiceSums,
  description: string,
  rents: LeaseInvoice['rents'] = [{ description, value: sums.rent }],
): LeaseInvoice {
  const { db_id, code, property_id } = lease;
  const owners = sums.landlords.map(({ db_id: id, percentage }) => ({ id: Number(id), percentage }));
  // Counts back from the due date: due on the 10th with 5 days before gives the 5th. If
  // nextPeriodOf has moved an overdue date to today, this day lies before today unless the number
  // of days is 0.
  const generate_in = addDays(period.due, -lease.next_invoice_generate_days_before);
  return {
    ...period,
    ...sums,
    lease: { db_id, code },
    property_id,
    payer: payerOf(lease),
    description,
    rents,
    generate_in,
    payees: payeesOf(lease, owners),
  };
}

/**
 * Any language that doesn't start with "en" gets the Portuguese text. returnedLines uses the same
 * wording for rent that is given back.
 */
export function rentText({ start, end }: Pick<InvoicePeriod, 'start' | 'end'>, language: string): string {
  const [from, to] = [writtenDay(start, language), writtenDay(end, language)];
  return language.startsWith('en') ? `Rent from ${from} to ${to}` : `Aluguel de ${from} a ${to}`;
}

/** What a line is for that has no description of its own. */
export const leaseText = ({ code }: Pick<StoredLease, 'code'>, language: string): string =>
  `${language.startsWith('en') ? 'Lease' : 'Locação'} ${code}`;

function rentInvoice(services: Needs, database: string, lease: StoredLease, period: InvoicePeriod): LeaseInvoice {
  const language = agencyLanguage(services, database);
  const { has_invoice, in_progress, items } = lease;
  const dates = periodTermsOf(lease);
  // The rent is the one that applies on the first day of the period. If it rises from 1000 to 1050
  // on 1 June, a period from 10 May to 9 June is still billed at 1000, and one that begins on 1
  // June at 1050.
  const terms = {
    ...termsOf(services, database, lease),
    value: rentOn(lease, period.start),
    items: itemsCharged(
      items.map((item) => ({ ...item, covers: coverageOf(item, period) })),
      { ...dates, has_invoice, in_progress },
      period,
      language,
      billsToPay(services, database, lease),
    ),
    followed: isFollowed(dates, period),
  };
  const [sums, description] = [sumsOf(terms, period), rentText(period, language)];
  const covers = { from: period.start, until: period.end };
  return toInvoice(lease, period, sums, description, [{ description, value: sums.rent, covers }]);
}

/** The next period: as stored in the lease, or calculated from its terms. */
export function nextPeriodOf(lease: StoredLease, today = agencyDay()): InvoicePeriod {
  const { next_invoice_start_at: start, next_invoice_end_at: end, next_invoice_due_date: due } = lease;
  const terms = periodTermsOf(lease);
  // The stored period counts only if all three dates are set. A due date in the past becomes
  // today, while start and end stay as they are.
  if (start && end && due) {
    return { ...period(terms, start, end), due: due < today ? today : due };
  }
  // A lease that has been billed or was already running continues with the period found from
  // today; any other begins with its first period.
  const next = lease.has_invoice || lease.in_progress ? periodDueFrom(terms, today) : firstPeriod(terms);
  return { ...next, due: next.due < today ? today : next.due };
}

/** Converts a fixed fee to a percentage of the rent, to apply it to other amounts. */
export function feePercentOf({ management_fee, value }: Pick<StoredLease, 'management_fee' | 'value'>): number {
  if (management_fee.management_type === 'own_properties') return 0;
  // A fee of 150 on a rent of 1500 gives 10. A rent of 0 gives 0 instead of a division by zero.
  return management_fee.percent || (value && (100 * management_fee.value) / value);
}

/**
 * Compares sizes without the sign, so that discounts work too: of -100 and -30 it returns -30.
 * With equal sizes the first one stays.
 */
const smaller = (one: number, other: number): number => (Math.abs(other) < Math.abs(one) ? other : one);

/** The next installment of a stay's price. */
function stayInvoice(services: Needs, database: string, lease: StoredLease): LeaseInvoice | undefined {
  const { installments } = lease.vacation_rental_receipt_option;
  // If all installments have an invoice, this is -1, `part` is undefined and the stay has no next
  // invoice.
  const place = installments.findIndex((one) => !one.invoice_id);
  const part = installments[place];
  if (!part) return undefined;
  const today = agencyDay();
  const due = part.due_date < today ? today : part.due_date;
  // Every installment covers the whole stay; only the due date differs.
  const period = { start: dayOf(lease.start_at), end: dayOf(lease.end_at), due };
  const lines = (standingInvoices.get(services)?.(database, lease.db_id) ?? []).flatMap((invoice) => invoice.items);
  // An invoice that was lowered may still charge its part of an item.
  const restOf = ({ id, value }: LeaseItem): number =>
    sumMoney([value, ...lines.map(({ covers, value: billed }) => (id && covers?.item?.id === id ? -billed : 0))]);
  // An item is charged its part for this installment, but no more than is left of it. If the part
  // is 100 and standing invoices have billed 250 of 300, only 50 is charged. Items without an id
  // can't be matched with billed lines, so their full value counts as left.
  const items = lease.items.map((item) => ({
    ...chargedAt(item, smaller(partOfStay(item, place, installments.length), restOf(item))),
    covers: { item: coverageOf(item, period).item! },
  }));
  return installmentOf(services, database, lease, period, part, [{ description: '', value: part.value }], items);
}

/** An invoice of a given amount of rent, with the usual fee. */
function installmentOf(
  services: Needs,
  database: string,
  lease: StoredLease,
  period: InvoicePeriod,
  { description }: Pick<VacationRentalInstallment, 'description'>,
  rents: LeaseInvoice['rents'],
  items: readonly SummedItem[],
  more: Partial<InvoiceTerms> = {},
): LeaseInvoice {
  const text = description || leaseText(lease, agencyLanguage(services, database));
  // Items with a value of 0 are dropped. `more` comes last so that the fee and returned taxes of a
  // settlement override what is set here.
  const terms = {
    ...termsOf(services, database, lease),
    items: items.filter((item) => item.value),
    management_fee: { ...lease.management_fee, percent: feePercentOf(lease) },
    irrf: lease.irrf && lease.lease_type !== 'vacation_rental',
    first: false,
    ...more,
  };
  // Unlike in rentInvoice, the rent is given: it is the sum of the lines, not a monthly value.
  const sums = sumsOf(terms, period, sumMoney(rents.map(({ value }) => value)));
  const lines = rents.map((rent) => ({ ...rent, description: rent.description || text }));
  return toInvoice(lease, period, sums, text, lines);
}

/** One of several last invoices, which all charge their part of the same lines. */
export function lastInvoiceOf(
  services: Needs,
  database: string,
  lease: StoredLease,
  { period, rents, items, fee, taxes }: Settlement,
  part: VacationRentalInstallment,
  [place, count]: readonly [place: number, count: number],
): LeaseInvoice {
  // Splits an amount into `count` equal shares and takes the one at `place`, which counts from 0
  // and must be below `count`. A line of 300 over three invoices charges 100 on each.
  const share = <T extends { value: number }>(line: T): T => ({
    ...line,
    value: shareOut(line.value, Array<number>(count).fill(1))[place]!,
  });
  const terms = { fee: { ...fee, amount: share({ value: fee.amount }).value }, returnedTaxes: taxes };
  return installmentOf(
    services,
    database,
    lease,
    { ...period, due: part.due_date },
    part,
    rents.map(share),
    items.map(share),
    terms,
  );
}

/** The next invoice of a lease; undefined if there are no more. */
export function nextInvoiceOf(services: Needs, database: string, lease: StoredLease): LeaseInvoice | undefined {
  // A stay can still be billed after it has ended, as installments may be open. Other leases are
  // billed only while active.
  if (lease.lease_type === 'vacation_rental' && (lease.status === 'active' || lease.status === 'ended'))
    return stayInvoice(services, database, lease);
  if (lease.status !== 'active') return undefined;
  const period = nextPeriodOf(lease);
  // rentInvoice charges the items it is handed, so they are narrowed with itemsOf first.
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
  // Stops before the stored next period, which isn't past. Without a stored start the comparison
  // is with an empty text, so there are no past periods.
  for (; next.start < (lease.next_invoice_start_at ?? ''); next = periodAfter(terms, next)) periods.push(next);
  // `i` and `back` are set before the list is cut and reversed, so they keep counting from the
  // lease's full list. `back` is the distance to the next invoice: 1 for the newest period.
  return periods
    .map((period, i) => ({ period, i, back: periods.length - i }))
    .slice(-count)
    .toReversed()
    .map(({ period, i, back }) => {
      // Winds the repetitions back to that time. With `back` at 2, an item now at 5 was at 3, and
      // one now at 2 is left out because it would be at 0.
      const items = itemsOf(lease)
        .filter((item) => item.recurrent && item.repeat_index > back)
        .map((item) => ({ ...item, repeat_index: item.repeat_index - back }));
      // Restores which installments of the first rent had been billed: those placed before this
      // period count as invoiced, the others as open.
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
  // nextPeriodOf reads the first three back and uses them only together, so they should be stored
  // together.
  return {
    next_invoice_start_at: next.start,
    next_invoice_end_at: next.end,
    next_invoice_due_date: next.due,
    next_invoice_generate_in: addDays(next.due, -next_invoice_generate_days_before),
  };
}
