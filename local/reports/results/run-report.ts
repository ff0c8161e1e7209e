/*
 * Decides which report sources a reader may use, and runs a saved report on the one that it names.
 * runReport checks the right first, then takes one of three paths: a table of records, the cash
 * flow, or a report on money. Each path loads its rows with the reader's rights and passes them on
 * to be filtered and totalled. The two lists of sources also feed the structures offered to the
 * reader, so a source added to a list is both offered and runnable.
 */
import { kindsFor } from '#local/financial/kinds';
import { refuse } from '#local/refusal';
import { allows, type RuledArea, levelOn } from '#local/rest/rights';
import type { Services } from '#local/services';
import { agencyDay } from '#local/settings/agency-day';
import { CASH_FLOW, isFinanceSource, type ReportStructure } from '#reports/report';
import type { ReportView } from '#reports/report-view';
import { calendarSource } from '../sources/calendar-source.ts';
import { cashFlow } from './cash-flow.ts';
import { contactSource } from '../sources/contact-source.ts';
import { dealSource } from '../sources/deal-source.ts';
import { type FinanceAsked, financeReport, listAsked } from './finance-report.ts';
import { managedIn, moneySources } from '../sources/finance-sources.ts';
import { propertySource } from '../sources/property-source.ts';
import { reportLinks, EVERYWHERE, type StoredReport } from '../report-records.ts';
import { type ReportQuery, periodAsked } from './report-rows.ts';
import { groupedBy, type Reader, type ReportSource } from '../sources/report-source.ts';
import { wordsFor } from '../files/report-words.ts';
import { tableReport } from './table-report.ts';

const tableSources: readonly ReportSource[] = [dealSource, propertySource, contactSource, calendarSource];

/** The cash flow has a chart of its own. */
const cashFlowGroup = groupedBy(CASH_FLOW, {
  graphic_pizza: false,
  graphic_column: false,
  graphic_bar: false,
  graphic_line: false,
});

/**
 * Links each source's name to the area whose rights govern it, for both kinds of sources.
 */
const areas = new Map<string, RuledArea>([...tableSources, ...moneySources].map(({ source, area }) => [source, area]));

/** A report needs the right to read the records that it shows. */
export function mayRead({ rules }: Pick<Reader, 'rules'>, source: string): boolean {
  // A source that isn't in the map has no area, so it counts as not readable.
  const area = areas.get(source);
  return !!area && allows(levelOn(rules, area), 'read');
}

/** The sources, fields and filters that the reader can build reports on. */
export function structuresFor(reader: Pick<Reader, 'rules'>): ReportStructure[] {
  // These kinds only trim the choices offered for the transaction_type filter. The other filters
  // are passed on as they are.
  const kinds: readonly string[] = kindsFor(reader);
  return [...tableSources, ...moneySources]
    .filter(({ source }) => mayRead(reader, source))
    .map(({ source, fields, filters, groups }) => ({
      source,
      fields: fields.map(({ name, value_type }) => ({ name, value_type })),
      filters: filters.map((filter) =>
        filter.field === 'transaction_type'
          ? { ...filter, values: filter.values.filter((kind) => kinds.includes(kind)) }
          : filter,
      ),
      groups: source === 'finances' ? [...groups, cashFlowGroup] : [...groups],
    }));
}

/** Works out the result with the reader's rights; null when there is nothing to show. */
export function runReport(
  services: Services,
  reader: Reader,
  report: StoredReport,
  asked: FinanceAsked,
  shared = false,
): ReportView | null {
  if (!mayRead(reader, report.source)) refuse(403, 'notPermitted');
  const day = agencyDay();
  // A run through the public link is shared by definition. Otherwise the report counts as shared
  // once it has at least one link.
  const report_shared = shared || reportLinks(services).count(EVERYWHERE, { report: report.db_id }) > 0;
  const { source, title } = report;
  if (!isFinanceSource(source)) {
    const table = tableSources.find((one) => one.source === source)!;
    const viewing = { asked: asked as ReportQuery, today: day, shared, word: wordsFor(reader.user) };
    const view = tableReport(table, table.rows(services, reader), report, viewing);
    // A null view means that no row fits, and it is passed on as null rather than spread into an
    // empty report.
    return view && { ...view, report_shared };
  }
  const period = periodAsked(asked as ReportQuery, report.filters, day);
  if (report.group_by === CASH_FLOW) {
    // A missing or unreadable account gives NaN, and an empty one gives 0. Both become undefined,
    // which means that no account was chosen.
    const account = Number(asked['account_id']) || undefined;
    return {
      ...cashFlow(services, reader, period, {
        title,
        account,
        both: asked['cash_flow_type'] === 'realized_and_predicted',
        shared,
      }),
      report_shared,
    };
  }
  // Only finance sources get this far, as the others have returned above.
  const money = moneySources.find((one) => one.source === source)!;
  // Viewers who choose the category of the landlords' bills want to see these bills.
  const isManaged = managedIn(services, reader.database);
  const isAsked = listAsked(asked, 'category').some((category) => isManaged({ category }));
  // The landlords' bills are left out of a shared report whatever its viewer asks for, since
  // shared is tested first.
  const withManaged = !shared && (asked['show_category_third_administration'] === 'true' || isAsked);
  const rows = money.rows(services, reader, period, withManaged);
  return { ...financeReport(money, rows, report, asked, shared), report_shared };
}
