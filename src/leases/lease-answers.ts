import type { Day } from '#core/dates/day';
import type { CredPagoPlanOption } from './lease-guarantee';
import type { LeaseSummary, VacationRentalInstallment } from './lease';
import type { VacationRentalReceiptMethod } from './lease-enums';

interface LeaseSearchResult {
  leases: LeaseSummary[];
  /** The start of the next page; empty on the last one. */
  cursor: string;
}

export interface LeaseList extends LeaseSearchResult {
  count: number;
  /** The number of leases that were made online and wait for the agency's approval. */
  count_lease_digital_real_estate: number;
  /** Sums over all pages: the agency's monthly fees, and the rents. */
  management_fee_total: number;
  value_total: number;
}

/** `search_type` is a field such as "tenants.fullname", or "status"; without it, all fields are searched. */
export interface LeaseSearch {
  search_text?: string;
  search_type?: string;
  /** Only this landlord's leases. */
  owner_id?: string;
  owner_type?: string;
}

/** Income tax that the tenant withholds from one landlord's rent. The value is negative, as for every credit. */
export interface WithheldTax {
  description: string;
  value: number;
  owner: { code: string; db_id: string };
}

export interface NextInvoiceAnswer {
  next_invoice_value: number;
  next_invoice_due_date: Day;
  next_invoice_start_at: Day;
  next_invoice_end_at: Day;
  next_invoice_generate_in: Day;
  federal_income_tax: WithheldTax[];
}

export interface InstallmentsAnswer {
  installments: VacationRentalInstallment[];
  method: VacationRentalReceiptMethod;
}

/** What a tenant owes when moving out. Negative for what the tenant gets back. */
export interface LeaseEndAnswer {
  /** The last day, if the request left it open. */
  last_day?: Day;
  value: number;
  /** The lines of the last invoice. */
  lines?: { description: string; value: number }[];
  /** Open invoices that are lowered to this amount, or canceled if it is 0. */
  invoices?: { code: string | null; value: number }[];
}

/** A request for a surety bond, for a saved lease (`lease_id`) or for a deal. */
export interface GuaranteeRequest {
  lease_value: number;
  safe_start_at: Day;
  safe_end_at: Day;
  lease_id?: string;
  tenant_document?: string;
  [more: string]: unknown;
}

export interface CredPagoRequest {
  lease_value: number;
  other_taxes: number;
  condominium_value: number;
  /** With it, the answer also says how the firm rates the tenant. */
  tenant_document?: string;
  [more: string]: unknown;
}

export interface CredPagoQuote {
  options: CredPagoPlanOption[];
  message: string;
  simulated?: boolean;
}

export interface InsuranceRequest {
  insured_value_for_fire: number;
  insurance_category: 'residential' | 'business';
  installments: number;
  tenant_document: string;
  zipcode: string;
  assistance: string;
  start_at: Day;
  [more: string]: unknown;
}

export interface InsuranceQuote {
  value: number;
  recurrent_value: number;
  recurrent_total: number;
  values_simulated: unknown;
  start_at: Day;
  end_at: Day;
}

/** Hires a quoted insurance or guarantee for a saved lease. */
export interface HireRequest {
  lease_id: string;
  insurance_type: 'fire_insurance' | 'bail_insurance' | 'credpago';
  [more: string]: unknown;
}
