import type { Frequency } from '#calendar/recurrence';
import { editsOf } from '#core/utils/edited-over';
import { fill } from '#core/utils/fill';
import type { ReportFilter } from './report-filter';

/** How a value is written: "currency", "date", "date_at_time", "birthday", "percentage", "period", "link", "number"; all else as it stands. */
export type ReportValueType =
  'currency' | 'date' | 'date_at_time' | 'birthday' | 'percentage' | 'period' | 'link' | 'number' | 'int' | 'string';

/** A column. Its name is also the key of its heading. */
export interface ReportField {
  name: string;
  value_type: ReportValueType;
}

export interface ReportFilterDefinition {
  field: string;
  /** The first is that of a new filter. */
  conditions: string[];
  value_type: string;
  /** What a "select" offers; the first is that of a new filter. The values of "pipeline_group" are keys. */
  values: string[];
}

/** A field that rows are grouped by, with the charts that can draw its groups. */
export interface ReportGroupOption {
  name: string;
  graphic_pizza: boolean;
  graphic_column: boolean;
  graphic_bar: boolean;
  graphic_line: boolean;
  graphic_combined: boolean;
}

/** What reports can be built on: one kind of record, with its fields. */
export interface ReportStructure {
  source: string;
  fields: ReportField[];
  filters: ReportFilterDefinition[];
  groups: ReportGroupOption[];
}

export const graphTypes = ['pizza', 'column', 'bar', 'line', 'combined'] as const;
/** The cash flow has a chart of its own, which nobody chooses. */
export type GraphType = (typeof graphTypes)[number] | 'bar_and_line';

/** When the server sends the report to its recipients. A month without the day has its last one instead. */
export interface ReportSchedule {
  freq: Frequency;
  /** 0 is Sunday. Weekly reports go by it. */
  week_day: number;
  /** Monthly and yearly ones go by the day, yearly ones by the month (1 is January), too. */
  day: number;
  month: number;
  /** "08:00", by the clock of who has made the report. */
  hour: string;
}

/** The definition of a report, which the server stores and runs. */
export interface Report {
  /** Null until the server knows the report. */
  db_id: string | null;
  title: string;
  /** Empty until somebody chooses; then the `source` of a structure. */
  source: string;
  fields: ReportField[];
  filters: ReportFilter[];
  /** The name of one of the fields, or empty. */
  group_by: string;
  order_by: string;
  order: 'asc' | 'desc';
  graph_type: GraphType;
  /** Null for a report that is never sent. */
  schedule: ReportSchedule | null;
  /** E-mail addresses. */
  recipients: string[];
  /** Whether the user may change and delete it. */
  editable: boolean;
}

/** What a report's page knows before any result. Only a public link tells the currency: its readers have no agency. */
export type ReportOutline = Pick<Report, 'title' | 'source' | 'fields' | 'filters' | 'group_by' | 'editable'> & {
  currency?: string;
};

/** The grouping that turns a report on finances into the cash flow. It is no field. */
export const CASH_FLOW = 'cash_flow';

/** The saved reports by their source. */
export type ReportGroups = Record<string, { reports: Report[] }>;

/** These show money in a table of their own, with totals. */
const financeSources = ['finances', 'leases', 'contracts', 'invoices'] as const;
export type FinanceSource = (typeof financeSources)[number];
export const isFinanceSource = (source: string): source is FinanceSource =>
  (financeSources as readonly string[]).includes(source);

/** They fit each other: a mixture of what two people have chosen might not. */
const CONTENT = ['source', 'fields', 'filters', 'group_by', 'order_by', 'order', 'graph_type'] as const;

/** What was edited of a stored report. A colleague may have changed the rest meanwhile. */
export function reportChanges(report: Report, before: Report): Partial<Report> & Pick<Report, 'db_id'> {
  if (!report.db_id) return report;
  const edits = editsOf(report, before);
  const content = CONTENT.some((name) => name in edits) && CONTENT.map((name) => [name, report[name]]);
  return { ...edits, ...(content && Object.fromEntries(content)), db_id: report.db_id };
}

/** A new report, or a given one with every known field. */
export function fillReport(given: Partial<Report> = {}): Report {
  return fill<Report>(
    {
      db_id: null,
      title: '',
      source: '',
      fields: [],
      filters: [],
      group_by: '',
      order_by: '',
      order: 'asc',
      graph_type: 'pizza',
      schedule: null,
      recipients: [],
      editable: true,
    },
    given,
  );
}
