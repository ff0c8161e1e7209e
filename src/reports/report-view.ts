import { type FinanceSource, type GraphType, isFinanceSource, type ReportField } from '#reports/report';

/** A value, or several, such as the phones of a contact. */
export type ReportCell = string | number | null | string[];

interface ReportFrame {
  title: string;
  /** The report has a public link. */
  report_shared: boolean;
  /** Only grouped results have a chart. */
  grouped: boolean;
  view_mode: 'data' | 'graph' | 'graph_and_data';
  graph_type: GraphType;
  /** Empty when the result isn't grouped. */
  group_by: string;
  /** Only where the result follows the calendar. */
  periodicity?: 'month' | 'year';
  /** The columns of the plain table; the first is the record's key, which isn't shown. */
  labels: ReportField[];
  /** The columns of the grouped table. */
  group_labels: ReportField[];
}

/** The result of a report on deals, properties, contacts or activities. */
export interface TableReport extends ReportFrame {
  source: string;
  /** Under "items", or under each series of a line chart: one list for each column of `labels`. */
  values: Record<string, ReportCell[][]>;
  /**
   * Under "items" one list for each column of `group_labels`. A line chart has an entry for each
   * period instead ("03-2026", "2026"), whose only record counts the rows of each group.
   */
  data: Record<string, { group_values: ReportCell[][] | Record<string, number>[] }>;
  /** For each group, which rows of `values.items` it is made of. A shared report doesn't tell. */
  group_rows?: Record<string, number[]>;
}

/** A row by its columns. */
export interface FinanceReportRow extends Record<string, unknown> {
  /** The key of the transaction, lease, contract or invoice; none in a shared report. */
  db_id?: string;
  code?: string;
  value: number;
  paid: boolean;
}

export interface FinanceReportRows {
  items: FinanceReportRow[];
  /**
   * One for each of the last columns. Of leases and contracts these five: the value, its items, both
   * together, the management fee, and the fee with the items that are the agency's.
   */
  total: number[];
}

export interface FinanceReport extends ReportFrame {
  source: FinanceSource;
  /** Under "items" and "total" when the result isn't grouped, else by the names of the groups. */
  values: FinanceReportRows | Record<string, FinanceReportRows>;
  /** Of all groups together, where that isn't the sum of theirs. */
  totals?: number[];
  /** Some of the records were canceled, and count only in a group of their like. */
  without_canceled?: boolean;
  /** For the chart: the groups, how many rows they have, and their amounts. */
  data: { items?: { group_values: ReportCell[][] } };
}

/** An amount; or what was planned and what has moved. */
export type CashFlowValue = number | [predicted: number, realized: number];

/** What stands behind an amount of the cash flow. */
export interface CashFlowEntry {
  due_date: string;
  paid_at: string | null;
  contact: string;
  description: string;
  value: number;
  transaction_id: string;
}

interface CashFlowSubcategory {
  values: CashFlowValue[];
  items: (CashFlowEntry[] | [predicted: CashFlowEntry[], realized: CashFlowEntry[]])[];
}

export interface CashFlowCategory {
  values: CashFlowValue[];
  subcategories: Record<string, CashFlowSubcategory>;
  expanded: boolean;
}

export const cashFlowBalances = ['previous_balance', 'total_incomes', 'total_expenses', 'final_balance'] as const;
/** Who may see a part of the transactions gets no balance before them, and what they have left. */
type CashFlowBalances = Record<'total_incomes' | 'total_expenses' | 'final_balance', CashFlowValue[]> & {
  previous_balance?: CashFlowValue[];
};

/**
 * The cash flow, grouped by "cash_flow". After its first column `group_labels` has one for each month,
 * named by its number and year ("03_2026"), or of a long time for each year, and the column "total". Entries without a category stand
 * under "none".
 */
export interface CashFlowReport extends ReportFrame {
  source: 'finances';
  group_by: 'cash_flow';
  values: CashFlowBalances & Record<'incomes' | 'expenses', Record<string, CashFlowCategory>>;
  data: CashFlowBalances;
}

/** The result of a report, as the server has worked it out. */
export type ReportView = TableReport | FinanceReport | CashFlowReport;

export const isCashFlow = (view: ReportView): view is CashFlowReport => view.group_by === 'cash_flow';

export const isFinance = (view: ReportView): view is FinanceReport => isFinanceSource(view.source) && !isCashFlow(view);

export const isTable = (view: ReportView): view is TableReport => !isFinanceSource(view.source);

/** What a result is asked for with, by the names of a query. An export is asked for with the same. */
export type ReportQuestion = Record<string, string>;

export interface OfferLetterRequest {
  /** Keys of properties. */
  properties_ids: (string | number)[];
  /** The user stands in the letter instead of the broker who has listed the property. */
  with_my_user: boolean;
}
