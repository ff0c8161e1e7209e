/*
 * Builds the rows of the four money reports: cash book entries, leases, service contracts and
 * invoices. Each source takes a period and returns rows with three parts: `shown` holds the cells,
 * `keys` the values that the filter panel selects by, and `off` marks rows that nobody owes.
 * Entries, leases and contracts are first brought up to date in the store and then read, so these
 * reports write as well as read, and that order matters. Names and addresses are looked up through
 * small caches that live for one report.
 */
import { addYears, type Day } from '#core/dates/day';
import { sumMoney, toCents } from '#core/money/money';
import { contractStatuses } from '#contracts/contract-enums';
import { staysWithAgency } from '#leases/item-kinds';
import { leaseStatuses, leaseTypes } from '#leases/lease-enums';
import { contactRecords } from '#local/contacts/contact-records';
import { writeDueContractInvoices } from '#local/contracts/contract-invoices';
import { contractRecords, RUNNING as RUNNING_CONTRACTS } from '#local/contracts/contract-records';
import { continueSeries } from '#local/financial/cash-book';
import { categoryRecords } from '#local/financial/categories';
import { kindsFor } from '#local/financial/kinds';
import { signedValue, transactionRecords } from '#local/financial/transaction-records';
import { isOver, leaseRecords, monthlyFee } from '#local/leases/lease-records';
import { ownersOf, payerOf } from '#local/leases/billing/next-invoice';
import { readjustLeases, withPresentRent } from '#local/leases/billing/readjustment';
import { propertyRecords } from '#local/properties/property-records';
import type { Services } from '#local/services';
import { agencyDay } from '#local/settings/agency-day';
import { inEnglish, inPortuguese } from '#local/settings/starting-words';
import { isOverdue } from '#invoices/invoice-amounts';
import { invoiceStatuses } from '#invoices/invoice-enums';
import { addressLine } from '#properties/address-line';
import { billedTotals } from '#reports/view/tables/finance-lines';
import { type FinanceRow, type FinanceReportSource, reportedInvoices } from './finance-source.ts';
import { fields, groupedBy, onValue } from './report-source.ts';

/**
 * Overrides the defaults of `groupedBy`, which offers line charts and no combined ones.
 */
const charts = { graphic_line: false, graphic_combined: true };
const groups = (...names: string[]): ReturnType<typeof groupedBy>[] => names.map((name) => groupedBy(name, charts));

/**
 * Returns whether a category is that of the landlords' bills, which the agency only passes on. Reports leave them out unless
 * the user asks for them.
 */
export function managedIn(
  services: Pick<Services, 'db'>,
  database: string,
): (line: { category: string; subcategory?: string }) => boolean {
  const usual = 'Administração de terceiros';
  // The category can be stored under its Portuguese or its English name, so both are compared.
  // This list hides the function `names` of the module within this function.
  const names = [inPortuguese, inEnglish].map((say) => say(usual));
  // The agency may have renamed it, also like another category. What a line serves first is its own origin, the rest was moved
  // into it.
  const renamed = categoryRecords(services)
    .all(database, { kind: 'expense' })
    .filter(({ serves }) => serves?.[0]?.startsWith(`${usual}/`));
  // A renamed line must match in its subcategory too, since its category name may now be shared
  // with others. If it serves "Bills" with "Water", an entry of "Bills" with "Garden" isn't
  // managed. Without a subcategory in the question, the category name alone decides.
  return ({ category, subcategory }) =>
    names.includes(category) ||
    renamed.some((line) => line.name === category && line.subcategory === (subcategory ?? line.subcategory));
}

/** Reads each name once. */
function names(read: (id: number) => string | undefined): (id: number | null | undefined) => string {
  // A record that isn't found is remembered as an empty name, so it isn't looked up again either.
  // The cache is never emptied, so create a new reader for each report.
  const known = new Map<number, string>();
  return (id) => {
    if (!id) return '';
    if (!known.has(id)) known.set(id, read(id) ?? '');
    return known.get(id)!;
  };
}
const contactNames = (services: Services, database: string): ReturnType<typeof names> =>
  names((id) => contactRecords(services).get(database, id)?.name);
/** Contacts of the same name differ by their codes. Users have none. */
const personOf = (
  services: Services,
  database: string,
  id: number | string | null | undefined,
): FinanceRow['contact'] =>
  id ? { id: String(id), code: () => contactRecords(services).get(database, id)?.code ?? String(id) } : undefined;
const addresses = (services: Services, database: string): ReturnType<typeof names> =>
  names((id) => addressLine(propertyRecords(services).get(database, id)));

/** Creates the entries of endless repetitions up to the end of the asked period. */
export function writeAhead(services: Services, database: string, until: Day): void {
  const today = agencyDay();
  // Keeps the end between one and five years from today. A period that ends in three months still
  // writes one year ahead, one that ends in three years writes up to its end, and one that ends in
  // nine years stops at five. The upper bound keeps a far date from creating entries without end.
  const [soon, horizon] = [addYears(today, 1), addYears(today, 5)];
  continueSeries(services, database, until < soon ? soon : until < horizon ? until : horizon);
}

const finances: FinanceReportSource = {
  source: 'finances',
  area: 'finances',
  fields: fields(
    { date: 'due_date paid_at', currency: 'original_value total_value' },
    'due_date paid_at contact description category subcategory payment_method status original_value total_value',
  ),
  amounts: ['original_value', 'total_value'],
  filters: [onValue('transaction_type', ['income', 'expense']), onValue('status', ['paid', 'pending'])],
  groups: groups('contact', 'due_date', 'category', 'payment_method'),
  // `writeAhead` has to run before the read, or repetitions that aren't written yet would be
  // missing from a future period. The reader's rules decide which kinds of entries are read, and
  // transfers are left out. Unless `withManaged` is set, the landlords' bills are dropped as well.
  rows(services, { database, rules }, [from, to], withManaged) {
    writeAhead(services, database, to);
    const type = kindsFor({ rules }).filter((kind) => kind !== 'transference');
    const isManaged = managedIn(services, database);
    return transactionRecords(services)
      .all(database, { type, day: { from, to } }, ['day'])
      .filter((one) => withManaged || !isManaged(one))
      .map((one) => {
        const value = signedValue(one);
        const {
          db_id,
          code,
          due_date,
          paid,
          paid_at,
          contact,
          description,
          category,
          subcategory,
          payment_method,
          transaction_type,
          tags,
        } = one;
        // An entry knows two states here, which match the values of the status filter.
        const status = paid ? 'paid' : 'pending';
        const plain = {
          code,
          due_date,
          paid_at,
          description,
          category,
          subcategory,
          payment_method,
          transaction_type,
          status,
          paid,
          value,
        };
        // An unpaid entry of 300 shows 300 as its original value and 0 as its total, so the second
        // total adds up just what was paid. The other party goes into `user_id` if it is a user
        // and into `contact_id` otherwise, so the two filters don't mix. Both accounts of an entry
        // are keys, so it is found by its debit or its credit account.
        return {
          // The second amount is the paid one.
          shown: {
            ...plain,
            db_id: String(db_id),
            contact: contact?.name ?? '',
            original_value: value,
            total_value: paid ? value : 0,
          },
          contact: personOf(services, database, contact?.db_id),
          keys: {
            status: [status],
            account_id: [one.debit, one.credit],
            contact_id: contact?.type === 'user' ? [] : [contact?.db_id],
            user_id: contact?.type === 'user' ? [contact.db_id] : [],
            category: [category],
            subcategory: [subcategory],
            payment_method: [payment_method],
            tags,
          },
        };
      });
  },
};

/** The totals of leases and service contracts, which are billed every month. */
const billed = (value: number, items: number, fee: number, own: number): Record<string, number> => ({
  value,
  items_value: items,
  value_with_items: toCents(value + items),
  management_fee: toCents(fee),
  management_fee_with_items: toCents(fee + own),
});

/**
 * `everyTotal` adds up all the billed amounts, even those whose columns the user left out. The
 * columns and `amounts` share the list `billedTotals`, so the keys that `billed` returns have to
 * fit it.
 */
const leases: FinanceReportSource = {
  source: 'leases',
  area: 'lease_management',
  fields: fields(
    { date: 'start_at end_at', currency: billedTotals.join(' ') },
    `code status lease_type contact owners property_address start_at end_at due_day ${billedTotals.join(' ')}`,
  ),
  amounts: billedTotals,
  everyTotal: true,
  filters: [onValue('status', leaseStatuses), onValue('lease_type', leaseTypes)],
  groups: groups('status', 'contact', 'lease_type'),
  // Readjustments are written first so that the rents read afterwards include them. The query
  // keeps leases that start by the end of the period. Those that are over stay only if the tenant
  // moved out, or else the lease ended, on or after its first day; a lease that isn't over stays
  // even if its end date has passed.
  rows(services, { database }, [from, to]) {
    readjustLeases(services, database);
    const nameOf = contactNames(services, database);
    const addressOf = addresses(services, database);
    return leaseRecords(services)
      .all(database, { start: { to } }, ['age'])
      .filter((lease) => !isOver(lease) || (lease.termination.move_out_date ?? lease.end_at.slice(0, 10)) >= from)
      .map((lease) => withPresentRent(lease))
      .map((lease) => {
        const { db_id, code, status, lease_type, due_day, value, items, tenants } = lease;
        const owners = ownersOf(services, database, lease).map((owner) => owner.id);
        const own = items.filter(staysWithAgency);
        // With a rent of 1000, items of 200, of which 50 stay with the agency, and a fee of 100,
        // `billed` gives 1200 as the value with items and 150 as the fee with items.
        const [more, kept] = [items, own].map((list) => sumMoney(list.map((item) => item.value))) as [number, number];
        const plain = { db_id: String(db_id), code, status, lease_type, due_day, paid: false };
        // Stored ends are cut to the day. An indeterminate lease shows no end, whatever date is
        // stored.
        const days = {
          start_at: lease.start_at.slice(0, 10),
          end_at: lease.indeterminate ? null : lease.end_at.slice(0, 10),
        };
        const people = {
          contact: nameOf(payerOf(lease)),
          owners: owners.map(nameOf).join(', '),
          property_address: addressOf(lease.property_id),
        };
        // The column shows the one who pays, but the filter finds the lease by any of its tenants.
        // Likewise `owner_id` holds every owner.
        return {
          shown: { ...plain, ...days, ...people, value, ...billed(value, more, monthlyFee(lease), kept) },
          contact: personOf(services, database, payerOf(lease)),
          keys: {
            status: [status],
            lease_type: [lease_type],
            contact_id: tenants.map((tenant) => tenant.id),
            owner_id: owners,
          },
          // A lease that was ended early was billed until then.
          off: status === 'not_approved' || (status === 'canceled' && !lease.termination.move_out_date),
        };
      });
  },
};

const contracts: FinanceReportSource = {
  source: 'contracts',
  area: 'lease_management',
  fields: fields(
    { date: 'start_at end_at', currency: billedTotals.join(' ') },
    `code status contract_type description contact property_address start_at end_at due_day ${billedTotals.join(' ')}`,
  ),
  amounts: billedTotals,
  everyTotal: true,
  filters: [onValue('status', contractStatuses)],
  groups: groups('status', 'contact', 'contract_type'),
  // Due invoices of contracts are written before the contracts are read. A contract belongs to the
  // period if it starts by the last day and is either running or ends on or after the first day.
  // Running ones therefore stay in after their end date.
  rows(services, { database }, [from, to]) {
    writeDueContractInvoices(services, database);
    const nameOf = contactNames(services, database);
    const addressOf = addresses(services, database);
    return contractRecords(services)
      .all(database, {}, ['age'])
      .filter(
        ({ start_at, end_at, status }) =>
          start_at.slice(0, 10) <= to && (RUNNING_CONTRACTS.includes(status) || end_at.slice(0, 10) >= from),
      )
      .map((contract) => {
        const { db_id, code, status, contract_type, description, due_day, value, items, contacts, property_id } =
          contract;
        // Without a contact marked as payer, the first one counts. A contract without contacts
        // gets an empty name and no `contact`.
        const payer = contacts.find((contact) => contact.payer) ?? contacts[0];
        const days = {
          start_at: contract.start_at.slice(0, 10),
          end_at: contract.indeterminate ? null : contract.end_at.slice(0, 10),
        };
        const plain = { db_id: String(db_id), code, status, contract_type, description, due_day, paid: false };
        // Customers pay the agency for its own services, so there is no management fee.
        const sums = billed(value, sumMoney(items.map((item) => item.value)), 0, 0);
        // All contacts of the contract are keys for the filter, not just the payer whose name is
        // shown.
        return {
          shown: {
            ...plain,
            ...days,
            contact: nameOf(payer?.id),
            property_address: addressOf(property_id),
            value,
            ...sums,
          },
          contact: personOf(services, database, payer?.id),
          keys: { status: [status], contact_id: contacts.map((contact) => contact.id) },
          off: status === 'canceled',
        };
      });
  },
};

/**
 * `discount_value` is a column and a total but no field of the stored invoice. It is worked out
 * for each row.
 */
const invoices: FinanceReportSource = {
  source: 'invoices',
  area: 'invoices',
  fields: fields(
    { date: 'due_date paid_at', currency: 'original_value discount_value interest_value total_value' },
    'code contract_code contact description status due_date paid_at payment_method original_value discount_value interest_value total_value',
  ),
  amounts: ['original_value', 'discount_value', 'interest_value', 'total_value'],
  filters: [onValue('status', invoiceStatuses)],
  groups: groups('status', 'contact', 'paid_at', 'due_date'),
  // The invoices come through a hook, so this source needs no import from the code that reads
  // them. While no reader is set, the report is empty instead of failing.
  rows: (services, { database }, period) =>
    (reportedInvoices.get(services)?.(database, period) ?? []).map((invoice) => {
      const {
        invoice_id,
        code,
        contract_code,
        contact,
        description,
        status,
        due_date,
        paid_at,
        payment_method,
        category,
        subcategory,
      } = invoice;
      const { original_value, interest_value, total_value } = invoice;
      const plain = {
        code: code ?? '',
        contract_code,
        contact: contact?.name ?? '',
        description,
        status,
        due_date,
        paid_at,
        payment_method,
      };
      const paid = status === 'paid';
      // The discount is what is missing from the total: 1000 with 20 of interest and a total of
      // 970 gives 50. An overdue invoice has `expired` as a second status key, so it is found
      // under its own status and under that one. Canceled and deleted invoices stay in the list
      // but are marked `off`.
      return {
        shown: {
          db_id: invoice_id ?? '',
          ...plain,
          original_value,
          discount_value: sumMoney([original_value, interest_value, -total_value]),
          interest_value,
          total_value,
          created_at: invoice.created_at,
          value: original_value,
          paid,
        },
        contact: personOf(services, database, contact?.db_id),
        keys: {
          status: [status, isOverdue(invoice, agencyDay()) ? 'expired' : null],
          contact_id: [contact?.db_id],
          category: [category],
          subcategory: [subcategory],
          payment_method: [payment_method],
        },
        off: status === 'canceled' || status === 'deleted',
      };
    }),
};

export const moneySources: readonly FinanceReportSource[] = [finances, leases, contracts, invoices];
