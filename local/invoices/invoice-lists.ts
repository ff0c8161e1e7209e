/*
 * Answers the invoice list's query in one of two ways. With a readable `settled_on`, it returns
 * the open invoices that a payment of `settled_by` on that day would settle, all at once.
 * Otherwise it returns one page, latest due date first, with totals if asked for. Both ways share
 * the same conditions and search text, and one agency day serves for the statuses and the amounts
 * owed.
 */
import { readDay } from '#core/dates/day';
import { sumMoney, toCents } from '#core/money/money';
import { isOverdue, owedOn, settles } from '#invoices/invoice-amounts';
import type { InvoiceList, InvoiceTotals } from '#invoices/invoice.service';
import { agencyDay } from '#local/settings/agency-day';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import type { Conditions } from '#local/store/conditions';
import { invoiceRecords, OPEN, withStatus } from './invoice-records.ts';
import { InvoiceView } from './invoice-view.ts';

type Question = Pick<Call, 'database' | 'query'>;

const PAGE = 30;

export function listInvoices(services: Services, { database, query }: Question): InvoiceList {
  // A missing id sets no condition, but one that isn't a number, or is 0, becomes -1. The
  // condition thus stays in place, and a mistyped id doesn't count as if no id had been asked for.
  const key = (name: string): number | undefined => (query[name] ? Number(query[name]) || -1 : undefined);
  const [from, to] = [readDay(query['start_at']), readDay(query['end_at'])];
  const where: Conditions = {
    due: { ...(from && { from }), ...(to && { to }) },
    payer: key('contact_id'),
    lease: key('lease_id'),
    contract: key('contract_id'),
    property: key('property_id'),
    ...(query['without_deleted'] === 'true' && { status: { not: 'deleted' } }),
  };
  const search = query['search_text'] ?? '';
  const today = agencyDay();
  const records = invoiceRecords(services);
  const view = new InvoiceView(services, database);
  const settledOn = readDay(query['settled_on']);
  if (settledOn) {
    // The `status` here replaces the one in `where`, so it must come after the spread. The query's
    // own status, page and totals play no part in this branch.
    const open = records.all(database, { ...where, status: OPEN }, ['due'], { search });
    const settled = open.filter((invoice) => settles(invoice, settledOn, Number(query['settled_by'])));
    return { invoices: settled.map((invoice) => view.whole(invoice)), next_page: '', count: settled.length };
  }
  const page = records.page(database, {
    where,
    search,
    ...(query['status'] && { either: [withStatus(query['status'], today)] }),
    order: ['due'],
    descending: true,
    limit: PAGE,
    ...(query['page'] && { cursor: query['page'] }),
  });
  // Sums cover everything that matches the filters, not just the page, and leave out the status
  // the user has picked.
  const sum = (column: string, status: string): number =>
    records.sum(database, column, { where, search, either: [withStatus(status, today)] });
  /** The open amounts including today's fines and interest, as in the rows. */
  const owed = (status: string, overdue: boolean): number =>
    sumMoney(
      records
        .all(database, where, [], { search, either: [withStatus(status, today)] })
        .filter((invoice) => isOverdue(invoice, today) === overdue)
        .map((invoice) => owedOn(invoice, today)),
    );
  // Part-paid invoices count in two totals: with 300 received of 1000, the 300 goes to `received`
  // and the rest to `open` while not overdue. This is a function so that its queries run only when
  // totals are asked for.
  const totals = (): InvoiceTotals => ({
    received: toCents(sum('received', 'paid') + sum('received', 'partially_paid')),
    open: toCents(sum('value', 'pending') + owed('partially_paid', false)),
    overdue: owed('expired', true),
  });
  return {
    invoices: page.rows.map((invoice) => view.whole(invoice)),
    next_page: page.cursor,
    count: page.count,
    ...(query['with_totals'] === 'true' && { totals: totals() }),
  };
}
