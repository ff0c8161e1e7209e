/*
 * Defines the values of a quotation, checks them and turns them into the requests for the
 * partners. `quotationFault` is meant to run first, because the request builders copy the values
 * without checking them. The analysis request extends the plans request, so rent and charges are
 * the same in both. `reserveForLease` picks the reserve that a lease made from the quotation
 * starts with.
 */
import { type Contact, phoneOf } from '#contacts/contact';
import type { Day } from '#core/dates/day';
import type { PropertyReserve } from '#deals/property-reserve';
import { faultsOf } from '../../inputs/faults';
import type { CredPagoRequest, GuaranteeRequest } from '../../lease-answers';
import type { GuaranteePartner } from '../partners.service';

/** The data for a quotation before there is a lease. */
export interface Quotation {
  /**
   * 0 means not entered and is refused by `quotationFault`.
   */
  leaseValue: number;
  tenantDocument: string;
  startContract: Day;
  endContract: Day;
  /**
   * Required for the bond only; the plans and the analysis don't send it.
   */
  zipcode: string;
  tenantName: string;
  /**
   * Sent only if the property type is 'university_housing'.
   */
  studentName: string;
  propertyType: 'residential' | 'commercial' | 'university_housing';
  condominium: number;
  otherTaxes: number;
}

/** The translation key of the first fault. */
export function quotationFault(partner: GuaranteePartner, asked: Quotation): string | undefined {
  // The order decides which fault is reported: for 'credPago' with neither a name nor a document,
  // it is the missing name. A period that ends on its start day is invalid too.
  return faultsOf([
    [partner === 'credPago' && !asked.tenantName.trim(), 'tenant_name_missing'],
    [partner === 'migraSeguros' && !asked.zipcode, 'zipcode_missing'],
    [!asked.tenantDocument, 'tenant_document_missing'],
    [!asked.leaseValue, 'lease_value_higher_zero'],
    [!asked.startContract || asked.endContract <= asked.startContract, 'guarantee_period_invalid'],
  ])[0]?.message;
}

/**
 * Also serves to detect whether offers are outdated: a field added here makes a change of that
 * field clear the plans.
 */
export const plansRequest = ({ leaseValue, condominium, otherTaxes }: Quotation): CredPagoRequest => ({
  lease_value: leaseValue,
  condominium_value: condominium,
  other_taxes: otherTaxes,
});

/**
 * The safe period and the contract period get the same two days.
 */
export const bondQuotation = (asked: Quotation, deal_id: string): GuaranteeRequest => ({
  lease_value: asked.leaseValue,
  tenant_document: asked.tenantDocument,
  cep: asked.zipcode,
  deal_id,
  safe_start_at: asked.startContract,
  start_contract: asked.startContract,
  safe_end_at: asked.endContract,
  end_contract: asked.endContract,
});

/**
 * The name and document come from the form, but the email and phone from the contact. Without a
 * contact, or if it lacks them, they are sent as empty texts.
 */
export const analysisRequest = (asked: Quotation, deal_id: string, tenant?: Contact): CredPagoRequest => ({
  ...plansRequest(asked),
  tenant_document: asked.tenantDocument,
  tenant_name: asked.tenantName,
  tenant_email: tenant?.emails?.[0] ?? '',
  tenant_phone: (tenant && phoneOf(tenant)?.number) ?? '',
  property_type: asked.propertyType,
  deal_id,
  start_contract: asked.startContract,
  end_contract: asked.endContract,
  ...(asked.propertyType === 'university_housing' && { student_name: asked.studentName }),
});

/** The last proposal that is accepted or pending, else the deal's first reserve. */
export const reserveForLease = (reserves: readonly PropertyReserve[]): PropertyReserve | undefined =>
  reserves.findLast(({ proposal, status }) => proposal && (status === 'accepted' || status === 'pending')) ??
  reserves[0];
