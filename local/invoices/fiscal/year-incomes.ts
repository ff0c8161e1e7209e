import type { Day } from '#core/dates/day';
import { shareOut, sumMoney, toCents } from '#core/money/money';
import type { LeaseIncome, MonthIncome, SaleIncome, TaxPayer } from '#invoices/federal-income';
import { isDiscount, rentItemOf } from '#invoices/invoice';
import { receivedFor } from '#invoices/invoice-amounts';
import { isWithholding } from '#leases/lease-item';
import { contactRecords } from '#local/contacts/contact-records';
import { entriesOfInvoice } from '#local/financial/landlords/landlord-book';
import { rentsWith } from '#local/leases/billing/landlord-shares';
import { contractRecords } from '#local/contracts/contract-records';
import { leaseRecords } from '#local/leases/lease-records';
import { propertyRecords } from '#local/properties/property-records';
import type { Services } from '#local/services';
import type { Conditions } from '#local/store/conditions';
import { earnsDiscount, invoiceRecords, type StoredInvoice } from '../invoice-records.ts';
import { documentOf } from '../invoice-saving.ts';
import { feeFrom, hasLeft, placeOf } from '../invoice-books.ts';
import { landlordsIn, rentLinesOf } from '../invoice-shares.ts';
import { type ByDay, byPayments } from './receipts.ts';
import { type DayIncome, returnsRent, withoutReturned } from './returned-income.ts';

const totals = (months: readonly MonthIncome[]): MonthIncome => ({
  month: 0,
  rent: sumMoney(months.map((one) => one.rent)),
  fee: sumMoney(months.map((one) => one.fee)),
  withheld: sumMoney(months.map((one) => one.withheld)),
});

export const totalsOf = (incomes: readonly LeaseIncome[]): Omit<MonthIncome, 'month'> => {
  const { month: _, ...sums } = totals(incomes.map((one) => ({ ...one, month: 0 })));
  return sums;
};

/** The rent of each landlord, including items that are declared with it. */
function declaredShares(invoice: StoredInvoice): number[] {
  const { shares, items } = invoice;
  const lapsed = !earnsDiscount(invoice);
  const rents = shares.some((share) => share.rent) ? rentLinesOf(items) : [];
  const more = items.filter(
    (item) => !rents.includes(item) && item.include_in_dimob && !isWithholding(item) && !(lapsed && isDiscount(item)),
  );
  return rentsWith(shares, more, landlordsIn(shares));
}

const paidIn = (services: Pick<Services, 'db'>, database: string, year: number, of: Conditions): StoredInvoice[] =>
  invoiceRecords(services).all(
    database,
    { status: 'paid', ...of, paid: { from: `${year}-01-01`, to: `${year}-12-31` } },
    ['paid'],
  );

/** Looks up contacts with their CPF or CNPJ, each once. */
function taxPayers(services: Pick<Services, 'db'>, database: string): (id: number) => TaxPayer {
  const people = new Map<number, TaxPayer>();
  return (id) => {
    const before = people.get(id);
    if (before) return before;
    const contact = contactRecords(services).get(database, id);
    const person: TaxPayer = {
      db_id: String(id),
      type: contact?.type ?? 'person',
      name: contact?.name ?? '',
      document: documentOf(services, database, id),
    };
    people.set(id, person);
    return person;
  };
}

/**
 * Whether the DIMOB includes an invoice, by the present setting of its lease or sale. Users notice a missing rent only
 * when they declare the year. Invoices for single charges have their own setting.
 */
function isDeclared(
  services: Pick<Services, 'db'>,
  database: string,
  { lease, contract, items, include_in_dimob }: StoredInvoice,
): boolean {
  if (contract) return contractRecords(services).get(database, contract.db_id)?.include_in_dimob ?? include_in_dimob;
  if (!lease || !rentItemOf(items)) return include_in_dimob;
  return leaseRecords(services).get(database, lease.db_id)?.include_in_dimob ?? include_in_dimob;
}

/** The amounts paid in a year for sold properties by owner and buyer, either of the declared sales or of the others. */
export function salesOf(
  services: Pick<Services, 'db'>,
  database: string,
  year: number,
  declared: boolean,
): SaleIncome[] {
  const person = taxPayers(services, database);
  const sales = new Map<string, SaleIncome>();
  for (const invoice of paidIn(services, database, year, { contract: { not: 0 } })) {
    const { contract, property_id, payer } = invoice;
    const home = property_id ? propertyRecords(services).get(database, property_id) : undefined;
    if (isDeclared(services, database, invoice) !== declared || !home) continue;
    const terms = contractRecords(services).get(database, contract!.db_id);
    if (!declared && terms?.contract_type !== 'sale') continue;
    const sellers = terms?.sellers ?? home.owners;
    const received = toCents(receivedFor(invoice) - invoice.interest_value);
    const parts = shareOut(
      received,
      sellers.map((seller) => seller.percentage),
    );
    for (const [i, { id }] of sellers.entries()) {
      const key = `${contract!.db_id}:${id}:${payer ?? 0}`;
      const before = sales.get(key);
      sales.set(key, {
        contract: contract!,
        property_address: placeOf(services, database, property_id).property_address,
        owner: person(id),
        buyer: person(payer ?? 0),
        value: sumMoney([before?.value, parts[i]]),
      });
    }
  }
  return [...sales.values()];
}

/** Invoices of leases with payments or guaranteed payouts in the year. */
function earning(services: Pick<Services, 'db'>, database: string, year: number): StoredInvoice[] {
  const [records, lease] = [invoiceRecords(services), { not: 0 }];
  return [
    ...records.all(database, { status: 'paid', lease, paid: { from: `${year}-01-01` } }, ['paid']),
    ...records
      .all(database, { status: ['partially_paid', 'pending'], lease }, ['due'])
      .filter((invoice) => invoice.payments.length || invoice.guaranteed),
  ];
}

/**
 * The day on which a guaranteed rent was paid out, if the tenant hadn't paid by then. The income counts from that day.
 */
function paidAhead(
  services: Pick<Services, 'db'>,
  database: string,
  { db_id, guaranteed, paid_at }: StoredInvoice,
  account: number,
): Day | undefined {
  if (!guaranteed) return undefined;
  const payouts = entriesOfInvoice(services, database, db_id).filter((one) => one.account === account && hasLeft(one));
  const [first] = payouts.map((payout) => payout.paid_at).sort();
  return first && (!paid_at || first < paid_at) ? first : undefined;
}

/** The income of each landlord from an invoice, by the day on which the tenant paid. */
function incomesIn(services: Pick<Services, 'db'>, database: string, invoice: StoredInvoice): DayIncome[] {
  const [rents, paid] = [declaredShares(invoice), byPayments(invoice)];
  const entries = entriesOfInvoice(services, database, invoice.db_id);
  return invoice.shares.flatMap((share, i) => {
    const ahead = paidAhead(services, database, invoice, share.account);
    const byDay: ByDay = ahead ? (value) => [{ day: ahead, value }] : paid;
    const [fees, withheld] = [byDay(feeFrom(invoice, share, entries)), byDay(share.withheld)];
    const own = byDay(rents[i]!).map(({ day, value: rent }, at) => {
      return { invoice, share, day, rent, fee: fees[at]!.value, withheld: withheld[at]!.value };
    });
    // Fines and interest for the landlord come with the last payment.
    return share.late
      ? [...own, { invoice, share, day: invoice.paid_at!, rent: share.late, fee: 0, withheld: 0 }]
      : own;
  });
}

/** The incomes from these invoices of one lease. If it has returned rent, this may have been paid in an earlier year. */
function incomesOfLease(
  services: Pick<Services, 'db'>,
  database: string,
  invoices: readonly StoredInvoice[],
  earlier: () => readonly StoredInvoice[],
): DayIncome[] {
  const earned = (all: readonly StoredInvoice[]): DayIncome[] =>
    all.flatMap((invoice) => incomesIn(services, database, invoice));
  const incomes = earned(invoices);
  return incomes.some(returnsRent) ? withoutReturned([...earned(earlier()), ...incomes]) : incomes;
}

/** The landlords' incomes in a year: all, or only those that the DIMOB includes or leaves out. */
export function incomesOf(
  services: Pick<Services, 'db'>,
  database: string,
  year: number,
  declared?: boolean,
): LeaseIncome[] {
  const person = taxPayers(services, database);
  const incomes = new Map<string, LeaseIncome>();
  const isAsked = (invoice: StoredInvoice): boolean =>
    declared === undefined || isDeclared(services, database, invoice) === declared;
  const asked = earning(services, database, year).filter(isAsked);
  for (const [lease, invoices] of Map.groupBy(asked, (invoice) => invoice.lease!.db_id)) {
    const earlier = (): StoredInvoice[] =>
      invoiceRecords(services)
        .all(database, { status: 'paid', lease, paid: { to: `${year - 1}-12-31` } })
        .filter(isAsked);
    for (const { invoice, share, day, ...earned } of incomesOfLease(services, database, invoices, earlier)) {
      if (!day.startsWith(String(year))) continue;
      const key = `${invoice.lease!.db_id}:${share.contact}:${invoice.payer ?? 0}`;
      const income = incomes.get(key) ?? {
        lease: invoice.lease!,
        property_address: placeOf(services, database, invoice.property_id).property_address,
        landlord: person(share.contact),
        tenant: person(invoice.payer ?? 0),
        months: [],
        rent: 0,
        fee: 0,
        withheld: 0,
      };
      incomes.set(key, income);
      const month = Number(day.slice(5, 7));
      const before = income.months.find((one) => one.month === month);
      const sum = { ...totals([...(before ? [before] : []), { month, ...earned }]), month };
      income.months = [...income.months.filter((one) => one !== before), sum].sort((a, b) => a.month - b.month);
    }
  }
  return [...incomes.values()].map((income) => {
    const { month: _, ...sums } = totals(income.months);
    return { ...income, ...sums };
  });
}
