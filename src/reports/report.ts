import type { Frequency } from '#calendar/recurrence';
import { editsOf } from '#core/utils/edited-over';
import { fill } from '#core/utils/fill';
import type { ReportFilter } from './report-filter';

/** How a value is written. Types that aren't known here are written as they are. */
export type ReportValueType =
  'currency' | 'date' | 'date_at_time' | 'birthday' | 'percentage' | 'period' | 'link' | 'number' | 'int' | 'string';

/** A column. `name` is also part of the translation key of its heading. */
export interface ReportField {
  name: string;
  value_type: ReportValueType;
}

export interface ReportFilterDefinition {
  field: string;
  /** The first one is preselected in a new filter. */
  conditions: string[];
  value_type: string;
  /** The choices of a "select"; the first one is preselected in a new filter. Those of "pipeline_group" are keys. */
  values: string[];
}

/** A field to group by, with the charts that can show its groups. */
export interface ReportGroupOption {
  name: string;
  graphic_pizza: boolean;
  graphic_column: boolean;
  graphic_bar: boolean;
  graphic_line: boolean;
  graphic_combined: boolean;
}

/** A kind of record that reports can be built on, with its fields. */
export interface ReportStructure {
  source: string;
  fields: ReportField[];
  filters: ReportFilterDefinition[];
  groups: ReportGroupOption[];
}

export const graphTypes = ['pizza', 'column', 'bar', 'line', 'combined'] as const;
/** Users can't choose "bar_and_line": the cash flow always has it. */
export type GraphType = (typeof graphTypes)[number] | 'bar_and_line';

/** When the server e-mails the report. In a month without that day it uses the last one. */
export interface ReportSchedule {
  freq: Frequency;
  /** For weekly reports. 0 is Sunday. */
  week_day: number;
  /** For monthly and yearly reports. Yearly ones also use `month` (1 is January). */
  day: number;
  month: number;
  /** "08:00", in the time zone of the report's owner. */
  hour: string;
}

/** The saved definition of a report. */
export interface Report {
  /** Null until the report is stored. */
  db_id: string | null;
  title: string;
  /** The `source` of a structure; empty until the user chooses one. */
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
  /** Whether the user may change and delete the report. */
  editable: boolean;
}

/**
 * What a report's page needs before the first result. Only public links include the currency, because their readers
 * have no agency.
 */
export type ReportOutline = Pick<Report, 'title' | 'source' | 'fields' | 'filters' | 'group_by' | 'editable'> & {
  currency?: string;
};

/** Grouping by this name, which is no field, turns a report on finances into the cash flow. */
export const CASH_FLOW = 'cash_flow';

/** The saved reports by their source. */
export type ReportGroups = Record<string, { reports: Report[] }>;

/** Reports on these sources show money, in a table of their own with totals. */
const financeSources = ['finances', 'leases', 'contracts', 'invoices'] as const;
export type FinanceSource = (typeof financeSources)[number];
export const isFinanceSource = (source: string): source is FinanceSource =>
  (financeSources as readonly string[]).includes(source);

/** Saved together: a mixture of two users' choices might not be a valid report. */
const CONTENT = ['source', 'fields', 'filters', 'group_by', 'order_by', 'order', 'graph_type'] as const;

/** The edited parts of a stored report, so that a colleague's simultaneous changes to other parts are kept. */
export function reportChanges(report: Report, before: Report): Partial<Report> & Pick<Report, 'db_id'> {
  if (!report.db_id) return report;
  const edits = editsOf(report, before);
  const content = CONTENT.some((name) => name in edits) && CONTENT.map((name) => [name, report[name]]);
  return { ...edits, ...(content && Object.fromEntries(content)), db_id: report.db_id };
}

/** A new report, or the given one with all missing fields filled in. */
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
