/*
 * Turns the planned invoice of a lease or a contract into the input from which an invoice is
 * saved. Both paths build their lines with `toItem`, which fills in defaults, and get their
 * category from `categoryFor`. For a lease, the amounts come from the plan, while terms such as
 * fines, receipt method and notifications are read from the stored lease. A contract's plan
 * already carries its terms, so no record is looked up for them.
 */
import { addMonths, type Day } from '#core/dates/day';
import type { InvoiceItem } from '#invoices/invoice';
import { isManaged, kindWithoutLandlords } from '#leases/item-kinds';
import type { LeaseItem } from '#leases/lease-item';
import type { ContractInvoice } from '#local/contracts/contract-invoices';
import { landlordAccountOf } from '#local/financial/landlords/landlord-book';
import { leaseRecords, type StoredLease } from '#local/leases/lease-records';
import { billIn } from '#local/leases/billing/invoice-periods';
import type { LeaseInvoice } from '#local/leases/billing/next-invoice';
import type { Services } from '#local/services';
import { agencyParameters } from '#local/settings/parameters';
import { categoryFor } from './category-for.ts';
import { invoiceRecords } from './invoice-records.ts';
import type { InvoiceInput } from './invoice-saving.ts';

/**
 * Copies only the fields named here, so anything else on a lease item, such as its own billing
 * day, is lost unless the caller adds it again. Optional fields are left out when empty instead of
 * being stored as undefined or as an empty list.
 */
const toItem = ({
  description,
  value,
  behavior = 'charge_tenant',
  until_due_date = false,
  include_in_dimob = false,
  charge_management_fee = false,
  contact,
  bar_code,
  landlords = [],
  covers,
}: Partial<LeaseItem>): InvoiceItem => ({
  description: description ?? '',
  value: value ?? 0,
  behavior,
  until_due_date,
  include_in_dimob,
  charge_management_fee,
  ...(contact && { contact }),
  ...(bar_code && { bar_code }),
  ...(landlords.length && { landlords }),
  ...(covers && { covers }),
});

/**
 * Credits the tenant with the tax and charges it to this one landlord, so each landlord's tax
 * needs its own line.
 */
export const taxItem = (description: string, value: number, landlord: string): InvoiceItem =>
  toItem({ description, value, behavior: 'credit_tenant_and_charge_landlord', landlords: [landlord] });

/**
 * Gives the payment fields that `toItem` drops. `fromLease` spreads them over the finished line,
 * for managed items only.
 */
const billOf = (item: Partial<LeaseItem>, invoice: LeaseInvoice): Partial<InvoiceItem> => ({
  due_date: billIn(item, invoice).due_date,
  ...(item.autopay_on_due_date && { autopay_on_due_date: true }),
});

/**
 * Whether the rent is guaranteed. The agreed months count from the first guaranteed invoice; without a number there is
 * no end.
 */
function isGuaranteed(services: Services, database: string, lease: StoredLease, due: Day): boolean {
  const { db_id, guaranteed, guarantee_amount_months: months } = lease;
  // Without a number of months the flag alone decides, and no earlier invoices need to be read.
  if (!guaranteed || !months) return guaranteed;
  const leases = [db_id];
  // Include previous leases, which ended only because their landlords changed.
  for (let last = lease.continues; last; last = leaseRecords(services).get(database, last)?.continues)
    leases.push(last);
  const before = invoiceRecords(services).all(database, { lease: leases });
  const first = before.filter((invoice) => invoice.guaranteed).map((invoice) => invoice.due_date);
  // Days are ISO text, so sorting puts the earliest first. If that is 2024-01-10 and 12 months are
  // agreed, the limit is 2025-01-10: an invoice due on 2024-12-10 is still guaranteed, one due on
  // the limit itself isn't. If no invoice was guaranteed yet, the months start with this one's due
  // date.
  return due < addMonths(first.sort()[0] ?? due, months);
}

/** The invoice of a lease: rent, items and withheld taxes. */
export function fromLease(services: Services, database: string, invoice: LeaseInvoice): InvoiceInput {
  // The lease must still exist; there is no fallback for a missing one.
  const lease = leaseRecords(services).get(database, invoice.lease.db_id)!;
  const chosen = agencyParameters(services, database).rental?.categories?.['rent_receipt'];
  // The fixed fields come after the spread, so they win over whatever the rent line says: it is
  // passed on to the landlords, bears the management fee and follows the lease's DIMOB setting.
  const rents = invoice.rents.map((rent) =>
    toItem({
      ...rent,
      behavior: 'charge_tenant_and_onlend',
      include_in_dimob: lease.include_in_dimob,
      charge_management_fee: true,
    }),
  );
  const taxes = invoice.federal_income_tax.map(({ description, value, owner }) =>
    taxItem(description, value, owner.db_id),
  );
  // A rent of 0 is dropped if there are other items, but stays if there are none: rent 0 with an
  // item of 80 gives just the item, while rent 0 alone gives a line of 0. Taxes don't count as
  // items here. Fine and interest are 0 if the lease doesn't charge them, even if it has a
  // percentage stored.
  return {
    description: invoice.description,
    start_at: invoice.start,
    end_at: invoice.end,
    due_date: invoice.due,
    items: [
      ...rents.filter(({ value }) => value || !invoice.items.length),
      ...invoice.items.map((item) => ({ ...toItem(item), ...(isManaged(item) && billOf(item, invoice)) })),
      ...taxes,
    ],
    payer: invoice.payer,
    property_id: invoice.property_id,
    lease: invoice.lease,
    fine_percent: lease.fine_charge ? lease.fine_percent_late_payment : 0,
    interest_percent: lease.interest_charge ? lease.interest_percent_late_payment : 0,
    receipt_method: lease.receipt_method,
    ...categoryFor(services, database, 'revenue', 'Locação', 'Aluguel recebido', chosen),
    include_in_dimob: lease.include_in_dimob,
    nota_fiscal: lease.nota_fiscal,
    guaranteed: isGuaranteed(services, database, lease, invoice.due),
    send_by_email: lease.notification.send_invoice_to_tenant,
    send_by_whatsapp: lease.notification.send_invoice_to_tenant_whatsapp,
    fee_terms: invoice.fee_terms,
    shares: invoice.landlords.map(
      ({ db_id, percentage, rent: part, items, withheld, fee, discount, fee_discount }) => ({
        account: landlordAccountOf(services, database, Number(db_id)).db_id,
        contact: Number(db_id),
        percentage,
        rent: part,
        items,
        withheld,
        fee,
        discount,
        fee_discount,
      }),
    ),
    payees: invoice.payees.map(({ id, percent, bank_account, split_pix }) => ({
      id,
      percent,
      bank_account,
      split_pix,
    })),
  };
}

/**
 * Takes no category from the settings, unlike the rent in `fromLease`.
 */
export const categoryOfContracts = (services: Pick<Services, 'db'>, database: string): ReturnType<typeof categoryFor> =>
  categoryFor(services, database, 'revenue', 'Receitas', 'Mensalidade de contrato');

export function fromContract(services: Pick<Services, 'db'>, database: string, invoice: ContractInvoice): InvoiceInput {
  const {
    contract,
    payer,
    property_id,
    receipt_method,
    include_in_dimob,
    nota_fiscal,
    fine_percent,
    interest_percent,
    send_by_email,
    send_by_whatsapp,
    description,
  } = invoice;
  // The first line bills the contract's own value under the invoice's description, with the
  // default behavior of charging the tenant. Further items lose their own behavior and get one
  // chosen by their value, since no landlords take part. For the same reason this input has no
  // shares, payees or guarantee.
  return {
    description,
    start_at: invoice.start,
    end_at: invoice.end,
    due_date: invoice.due,
    items: [
      toItem({ description, value: invoice.value, include_in_dimob }),
      ...invoice.items.map((item) =>
        toItem({ ...item, behavior: kindWithoutLandlords(item.value) } as Partial<LeaseItem>),
      ),
    ],
    payer,
    property_id,
    contract,
    receipt_method,
    include_in_dimob,
    nota_fiscal,
    fine_percent,
    interest_percent,
    send_by_email,
    send_by_whatsapp,
    ...categoryOfContracts(services, database),
  };
}
