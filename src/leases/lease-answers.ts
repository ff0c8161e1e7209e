import type { Day } from '#core/dates/day';
import type { CredPagoPlanOption } from './lease-guarantee';
import type { LeaseSummary, VacationRentalInstallment } from './lease';
import type { VacationRentalReceiptMethod } from './lease-enums';

interface LeaseSearchResult {
  leases: LeaseSummary[];
  /** Where the list goes on; empty when there are no further pages. */
  cursor: string;
}

export interface LeaseList extends LeaseSearchResult {
  count: number;
  /** Leases that were made online and wait for the agency. */
  count_lease_digital_real_estate: number;
  /** Of all pages: what the agency earns each month, and the rents. */
  management_fee_total: number;
  value_total: number;
}

/** What leases are searched by: a field such as "tenants.fullname", their "status", or nothing in particular. */
export interface LeaseSearch {
  search_text?: string;
  search_type?: string;
  /** The landlord whose leases are wanted. */
  owner_id?: string;
  owner_type?: string;
}

/** Income tax that the tenant withholds from the rent of one landlord; below zero, like every credit. */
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

/** What the tenant owes who moves out; below zero when rent was paid for days after that. */
export interface RescissionAnswer {
  /** Since the last invoiced day. */
  days: number;
  rental_value: number;
  /** What is left of the lease's items. */
  items_value: number;
  value: number;
}

/** A request for a surety bond: of a saved lease, or before there is one, of a deal. */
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
  /** With it the firm also says what it thinks of the tenant. */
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

/** Hires what was quoted, for a saved lease. */
export interface HireRequest {
  lease_id: string;
  insurance_type: 'fire_insurance' | 'bail_insurance' | 'credpago';
  [more: string]: unknown;
}
