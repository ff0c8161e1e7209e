import type { Day } from '#core/dates/day';
import type { RuledArea } from '#local/rest/rights';
import type { Services } from '#local/services';
import { Hook } from '#local/store/hook';
import type { FinanceSource as SourceName } from '#reports/report';
import type { InvoiceStatus } from '#invoices/invoice-enums';
import type { Period } from '#reports/report-filter';
import type { FinanceReportRow } from '#reports/report-view';
import type { Reader, ReportSource } from './report-source.ts';

/** A row, with the values that the filter panel selects it by. */
export interface FinanceRow {
  shown: FinanceReportRow;
  keys: Partial<Record<FinanceKey, readonly (string | number | null | undefined)[]>>;
  /** The contact in the column "contact". Its code tells contacts of the same name apart. */
  contact?: { id: string; code: () => string } | undefined;
  /** It was canceled, so nobody owes it. */
  off?: boolean;
}

/** The filters of the panel that select rows, as a request names them. */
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

/** A kind of record with amounts that reports can be built on. */
export interface FinanceReportSource extends Omit<ReportSource, 'rows' | 'source' | 'measures'> {
  source: SourceName;
  area: RuledArea;
  /** The columns with amounts. They come last, and each has a total. */
  amounts: readonly string[];
  /** Also adds up the amounts whose columns the user hasn't chosen. */
  everyTotal?: boolean;
  rows: (services: Services, reader: Reader, period: Period, withManaged: boolean) => FinanceRow[];
}

/** The fields of an invoice that reports need. */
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

/** Reads the invoices that are due in a period. Set by the invoices area. */
export const reportedInvoices = new Hook<(database: string, period: Period) => ReportedInvoice[]>();
