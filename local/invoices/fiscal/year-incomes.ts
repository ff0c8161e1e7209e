import { shareOut, sumMoney, toCents } from '#core/money/money';
import type { LeaseIncome, MonthIncome, TaxPayer } from '#invoices/federal-income';
import { contactRecords } from '#local/contacts/contact-records';
import type { Services } from '#local/services';
import { invoiceRecords, type StoredInvoice } from '../invoice-records.ts';
import { documentOf, placeOf } from '../invoice-saving.ts';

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

/** Each landlord's rent with the items that are declared like it. The rent stands first among an invoice's items. */
function declaredShares({ shares, items }: StoredInvoice): number[] {
  const more = sumMoney(items.slice(1).flatMap((item) => (item.include_in_dimob ? item.value : [])));
  const rents = shares.map((share) => share.rent);
  const parts = shareOut(more, sumMoney(rents) ? rents : shares.map(() => 1));
  return rents.map((rent, i) => toCents(rent + parts[i]!));
}

/** What landlords have earned by their leases in a year: rents count for the month in which they were paid. */
export function incomesOf(
  services: Pick<Services, 'db'>,
  database: string,
  year: number,
  declared: boolean,
): LeaseIncome[] {
  const paid = invoiceRecords(services).all(
    database,
    { status: 'paid', lease: { not: 0 }, paid: { from: `${year}-01-01`, to: `${year}-12-31` } },
    ['paid'],
  );
  const people = new Map<number, TaxPayer>();
  const person = (id: number): TaxPayer => {
    const contact = contactRecords(services).get(database, id);
    const known = people.get(id) ?? {
      db_id: String(id),
      type: contact?.type ?? 'person',
      name: contact?.name ?? '',
      document: documentOf(services, database, id),
    };
    people.set(id, known);
    return known;
  };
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
