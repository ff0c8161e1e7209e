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
  /** Only where the result is split by month or year. */
  periodicity?: 'month' | 'year';
  /** The columns of the plain table; the first is the record's key, which isn't shown. */
  labels: ReportField[];
  /** The columns of the grouped table. */
  group_labels: ReportField[];
}

/** The result of a report on deals, properties, contacts or activities. */
export interface TableReport extends ReportFrame {
  source: string;
  /** One list for each column of `labels`, under "items" or, for a line chart, under each of its series. */
  values: Record<string, ReportCell[][]>;
  /**
   * Under "items", one list for each column of `group_labels`. A line chart instead has an entry for each period
   * ("03-2026", "2026") with a single record: the number of rows of each group.
   */
  data: Record<string, { group_values: ReportCell[][] | Record<string, number>[] }>;
  /** For each group, the indexes of its rows in `values.items`. Missing in a shared report. */
  group_rows?: Record<string, number[]>;
}

/** The values of a row, by the names of their columns. */
export interface FinanceReportRow extends Record<string, unknown> {
  /** The key of the transaction, lease, contract or invoice. Missing in a shared report. */
  db_id?: string;
  code?: string;
  value: number;
  paid: boolean;
}

export interface FinanceReportRows {
  items: FinanceReportRow[];
  /**
   * One for each of the last columns. Leases and contracts always have these five: the value, their items, both
   * together, the management fee, and the fee with those items that the agency keeps.
   */
  total: number[];
}

export interface FinanceReport extends ReportFrame {
  source: FinanceSource;
  /** Under "items" and "total" if the result isn't grouped, otherwise under the names of the groups. */
  values: FinanceReportRows | Record<string, FinanceReportRows>;
  /** The totals of all groups, if they aren't the sum of the groups' totals. */
  totals?: number[];
  /** Some records are canceled. They only count in a group of canceled records. */
  without_canceled?: boolean;
  /** For the chart: the groups, their numbers of rows, and their amounts. */
  data: { items?: { group_values: ReportCell[][] } };
}

/** An amount, or the predicted and the realized one. */
export type CashFlowValue = number | [predicted: number, realized: number];

/** One of the transactions that an amount of the cash flow is made of. */
export interface CashFlowEntry {
  due_date: string;
  paid_at: string | null;
  contact: string;
  description: string;
  value: number;
  transaction_id: string;
}

export interface CashFlowSubcategory {
  values: CashFlowValue[];
  items: (CashFlowEntry[] | [predicted: CashFlowEntry[], realized: CashFlowEntry[]])[];
}

export interface CashFlowCategory {
  values: CashFlowValue[];
  subcategories?: Record<string, CashFlowSubcategory>;
  expanded?: boolean;
}

/**
 * Without `previous_balance` for users who may only see some of the transactions. Their `final_balance` is income less
 * expenses.
 */
type CashFlowBalances = Record<'total_incomes' | 'total_expenses' | 'final_balance', CashFlowValue[]> & {
  previous_balance?: CashFlowValue[];
};

/**
 * The cash flow, grouped by "cash_flow". After the first column, `group_labels` has one for each month ("03_2026"), or
 * for each year of a long period, and the column "total". Entries without a category stand under "none".
 */
export interface CashFlowReport extends ReportFrame {
  source: 'finances';
  group_by: 'cash_flow';
  values: CashFlowBalances & Record<'incomes' | 'expenses', Record<string, CashFlowCategory>>;
  data: CashFlowBalances;
}

/** The result of a report, as the server calculates it. */
export type ReportView = TableReport | FinanceReport | CashFlowReport;

export const isCashFlow = (view: ReportView): view is CashFlowReport => view.group_by === 'cash_flow';

export const isFinance = (view: ReportView): view is FinanceReport => isFinanceSource(view.source) && !isCashFlow(view);

export const isTable = (view: ReportView): view is TableReport => !isFinanceSource(view.source);

/** The parameters of a result. */
export type ReportQuestion = Record<string, string | boolean | readonly string[] | undefined>;

export interface OfferLetterRequest {
  /** Keys of properties. */
  properties_ids: (string | number)[];
  /** The letter names the user as contact instead of the property's listing broker. */
  with_my_user: boolean;
}
