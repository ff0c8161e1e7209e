import { shareOut, sumMoney, toCents } from '#core/money/money';
import type { LeaseIncome, MonthIncome, SaleIncome, TaxPayer } from '#invoices/federal-income';
import { isDiscount } from '#invoices/invoice';
import { amountDueOn, receivedFor } from '#invoices/invoice-amounts';
import { contactRecords } from '#local/contacts/contact-records';
import { propertyRecords } from '#local/properties/property-records';
import type { Services } from '#local/services';
import type { Conditions } from '#local/store/conditions';
import { invoiceRecords, type StoredInvoice } from '../invoice-records.ts';
import { documentOf, placeOf } from '../invoice-saving.ts';
import { partsOfItem } from '../invoice-shares.ts';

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

/** Each landlord's rent with the items that are declared like it. The rent stands first, where an invoice has one. */
function declaredShares(invoice: StoredInvoice): number[] {
  const { shares, items, paid_at } = invoice;
  const hasRent = shares.some((share) => share.rent);
  const lapsed = !amountDueOn(invoice, paid_at!).discount;
  const parts = shares.map(({ contact, rent }) => ({ contact, weight: hasRent ? rent : 1 }));
  const more = items
    .slice(hasRent ? 1 : 0)
    .filter((item) => item.include_in_dimob && !(lapsed && isDiscount(item)))
    .map((item) => partsOfItem(item, parts));
  return shares.map(({ rent }, i) => sumMoney([rent, ...more.map((values) => values[i])]));
}

const paidIn = (services: Pick<Services, 'db'>, database: string, year: number, of: Conditions): StoredInvoice[] =>
  invoiceRecords(services).all(
    database,
    { status: 'paid', ...of, paid: { from: `${year}-01-01`, to: `${year}-12-31` } },
    ['paid'],
  );

/** People as the tax office knows them; each is looked up once. */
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

/** What was paid in a year for properties whose sale is declared, by owner and buyer. */
export function salesOf(services: Pick<Services, 'db'>, database: string, year: number): SaleIncome[] {
  const person = taxPayers(services, database);
  const sales = new Map<string, SaleIncome>();
  for (const invoice of paidIn(services, database, year, { contract: { not: 0 } })) {
    const { contract, property_id, payer } = invoice;
    const home = property_id ? propertyRecords(services).get(database, property_id) : undefined;
    if (!invoice.include_in_dimob || !home) continue;
    const received = toCents(receivedFor(invoice) - invoice.interest_value);
    const parts = shareOut(
      received,
      home.owners.map((owner) => owner.percentage),
    );
    for (const [i, { id }] of home.owners.entries()) {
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

/** What landlords have earned by their leases in a year: rents count for the month in which they were paid. */
export function incomesOf(
  services: Pick<Services, 'db'>,
  database: string,
  year: number,
  declared: boolean,
): LeaseIncome[] {
  const paid = paidIn(services, database, year, { lease: { not: 0 } });
  const person = taxPayers(services, database);
  const incomes = new Map<string, LeaseIncome>();
  for (const invoice of paid) {
    if (declared && !invoice.include_in_dimob) continue;
    const rents = declaredShares(invoice);
    for (const [i, { contact, fee, withheld }] of invoice.shares.entries()) {
      const key = `${invoice.lease!.db_id}:${contact}:${invoice.payer ?? 0}`;
      const income = incomes.get(key) ?? {
        lease: invoice.lease!,
        property_address: placeOf(services, database, invoice.property_id).property_address,
        landlord: person(contact),
        tenant: person(invoice.payer ?? 0),
        months: [],
        rent: 0,
        fee: 0,
        withheld: 0,
      };
      incomes.set(key, income);
      const month = Number(invoice.paid_at!.slice(5, 7));
      const before = income.months.find((one) => one.month === month);
      const sum = totals([...(before ? [before] : []), { month, rent: rents[i]!, fee, withheld }]);
      income.months = [...income.months.filter((one) => one !== before), { ...sum, month }];
    }
  }
  return [...incomes.values()].map((income) => {
    const { month: _, ...sums } = totals(income.months);
    return { ...income, ...sums };
  });
}
