import type { Day } from '#core/dates/day';
import type { RuledArea } from '#local/rest/rights';
import type { Services } from '#local/services';
import { Hook } from '#local/store/hook';
import type { FinanceSource as SourceName } from '#reports/report';
import type { InvoiceStatus } from '#invoices/invoice-enums';
import type { Period } from '#reports/report-filter';
import type { FinanceReportRow } from '#reports/report-view';
import type { Reader, ReportSource } from './report-source.ts';

/** A row with the keys that the filter panel chooses it by. */
export interface FinanceRow {
  shown: FinanceReportRow;
  keys: Partial<Record<FinanceKey, readonly (string | number | null | undefined)[]>>;
  /** The key of the person in the column "contact", and what tells namesakes apart. */
  contact?: { id: string; code: () => string } | undefined;
  /** It was called off, so that nobody owes it. */
  off?: boolean;
}

/** The choices of the filter panel that select rows, by their names in a request. */
export const financeKeys = [
  'status',
  'lease_type',
  'contact_id',
  'owner_id',
  'user_id',
  'account_id',
  'category',
  'subcategory',
  'tags',
  'payment_method',
] as const;
export type FinanceKey = (typeof financeKeys)[number];

/** One kind of record that reports on money are built on. */
export interface FinanceReportSource extends Omit<ReportSource, 'rows' | 'source' | 'measures'> {
  source: SourceName;
  area: RuledArea;
  /** The amounts, which stand last; each has a total. */
  amounts: readonly string[];
  /** Also the amounts that nobody has chosen have their totals. */
  everyTotal?: boolean;
  rows: (services: Services, reader: Reader, period: Period, withManaged: boolean) => FinanceRow[];
}

/** What a report knows of an invoice. */
export interface ReportedInvoice {
  invoice_id: string | null;
  code: string | null;
  contract_code: string;
  contact: { db_id: string; name: string } | null;
  description: string;
  status: InvoiceStatus;
  due_date: Day;
  paid_at: Day | null;
  created_at?: string | null;
  payment_method: string;
  category: string;
  subcategory: string;
  original_value: number;
  interest_value: number;
  total_value: number;
}

/** The invoices that fall due in a period, as clients know them. Set by the invoices area. */
export const reportedInvoices = new Hook<(database: string, period: Period) => ReportedInvoice[]>();
