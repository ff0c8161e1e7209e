/*
 * Holds the rules for a lease's insurances as functions that return new values and leave the lease
 * they get unchanged. `newInsurance` starts an entry, `withInsurance` edits it together with its
 * charge, `insuranceRequest` builds what the broker needs for a quote, and `insuranceHire` builds
 * the order once the lease has a `db_id`. An insurance is addressed by its `place`, the index in
 * `lease.insurances` with removed entries counted. The lease type decides the category, the
 * assistance choices and whether there is a company type.
 */
import type { RentalParameters } from '#core/agency/agency-parameters';
import type { Day } from '#core/dates/day';
import { toCents } from '#core/money/money';
import { digitsOf } from '#core/texts/digits';
import { plainTaxNumber } from '#core/validation/tax-number';
import { yearFrom } from '../../inputs/insurances/insurance-term';
import { isKept } from '../../inputs/items/item-rules';
import type { Lease, LeaseTenant } from '../../lease';
import type { HireRequest, InsuranceRequest } from '../../lease-answers';
import { fillLeaseInsurance, type LeaseInsurance } from '../../lease-guarantee';
import { followInsurance } from '../../wizard/charges/lease-items';
import { additionalValue } from '../guarantee-rules';

export const FIRE_INSURANCE = 'migra_fire_insurance';
/** Suggestions for the description: translation keys. */
export const insuranceTypes = [FIRE_INSURANCE, 'fire_insurance', 'insurance'];

export const isResidential = ({ lease_type }: Pick<Lease, 'lease_type'>): boolean => lease_type === 'residential';
/**
 * Anything but exactly `residential` counts as business, also for the choices in `assistances` and
 * `fittingChoices`.
 */
const categoryOf = (lease: Lease): 'residential' | 'business' => (isResidential(lease) ? 'residential' : 'business');
/**
 * The first tenant marked as payer wins. Without a mark it is the first tenant, so the result is
 * undefined only for a lease without tenants.
 */
export const payerOf = ({ tenants }: Pick<Lease, 'tenants'>): LeaseTenant | undefined =>
  tenants.find(({ payer }) => payer) ?? tenants[0];

/** The sum insured: the agency's number of monthly rents, else the property's value. */
export const baseFireInsurance = ({ value, property }: Lease, rental: Partial<RentalParameters>): number =>
  toCents(value * (rental.insurance_base_value ?? 0)) || additionalValue(property, 'value_to_fire_insurance');

/**
 * `action: 'POST'` marks the entry as new. `withInsurance` keeps that mark through later edits,
 * unless the edit brings its own action.
 */
export const newInsurance = (lease: Lease, rental: Partial<RentalParameters>, today: Day): LeaseInsurance =>
  fillLeaseInsurance({
    ...yearFrom(today),
    action: 'POST',
    base_value: baseFireInsurance(lease, rental),
    company_type: isResidential(lease) ? '' : 'service',
  });

/** Replaces choices that aren't offered for the lease's kind by the default ones. */
export function fittingChoices(lease: Lease, { assistance, company_type }: LeaseInsurance): Partial<LeaseInsurance> {
  // The first choice is the default: an insurance with `complete` on a lease that becomes a
  // business lease gets `yes`, and one with `no` on a residential lease gets `basic`.
  const choices = assistances(lease);
  return {
    assistance: choices.includes(assistance) ? assistance : choices[0]!,
    company_type: isResidential(lease) ? '' : company_type || 'service',
  };
}

export const assistances = (lease: Lease): LeaseInsurance['assistance'][] =>
  isResidential(lease) ? ['basic', 'intermediate', 'complete', 'no_assistance'] : ['yes', 'no'];

/** The request to the broker, or the translation key of what is missing. The insurance can't start before today. */
export function insuranceRequest(lease: Lease, insurance: LeaseInsurance, today: Day): InsuranceRequest | string {
  // The checks run in this order and stop at the first gap, so the caller gets one key at a time.
  // A string result means that no request was built.
  const [payer, { property }] = [payerOf(lease), lease];
  if (!payer) return 'tenants_missing';
  if (!property) return 'property_missing';
  const phone = payer.phone ?? payer.phones?.[0];
  if (!phone?.number) return 'tenant_phone_missing';
  return {
    property_type: property.property_type,
    insured_value_for_fire: insurance.base_value,
    insurance_category: categoryOf(lease),
    installments: insurance.installments,
    company_type: insurance.company_type,
    email: payer.emails?.[0] ?? payer.email,
    person_type: payer.type,
    phone: digitsOf(phone.number),
    tenant_document: plainTaxNumber(payer.type === 'organization' ? payer.cnpj : payer.cpf),
    zipcode: property.zipcode ?? '',
    assistance: insurance.assistance,
    start_at: insurance.start_at < today ? today : insurance.start_at,
  };
}

/** `index_to_save` skips removed insurances, because the server doesn't store them. */
export function insuranceHire(lease: Lease, place: number): HireRequest {
  // The `!` requires a valid `place` and, below, a stored lease. With the insurance at place 0
  // removed, the one at place 2 gets `index_to_save` 1.
  const { assistance, installments, installment_value, base_value, company_type, start_at } = lease.insurances[place]!;
  return {
    lease_id: lease.db_id!,
    insurance_type: 'fire_insurance',
    insurance_category: categoryOf(lease),
    assistance,
    installments_number: installments,
    installment_value,
    base_value,
    company_type,
    start_at,
    index_to_save: lease.insurances.slice(0, place).filter(isKept).length,
    renew: false,
  };
}

/** Changes one insurance, and the item that charges it. */
export function withInsurance(
  { insurances, items }: Lease,
  place: number,
  changes: Partial<LeaseInsurance>,
): Partial<Lease> {
  const before = insurances[place]!;
  // The changes come last, so `{ action: 'DELETE' }` replaces a `POST`, while a change of the
  // notes leaves it. An entry without an action becomes `PUT`.
  const after = { ...before, action: before.action ?? 'PUT', ...changes };
  // Without a charged item there is nothing to keep in step, so the result leaves `items` out.
  if (!before.item_created) return { insurances: insurances.with(place, after) };
  // `followInsurance` compares both states of the insurance. Its `item_created` belongs in the
  // insurance, the rest of its result in the lease.
  const { item_created, ...charge } = followInsurance(items, before, after);
  return { ...charge, insurances: insurances.with(place, { ...after, item_created }) };
}
