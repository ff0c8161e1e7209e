import type { RentalParameters } from '#core/agency/agency-parameters';
import { addDays, type Day, daysBetween, lastDayOf } from '#core/dates/day';
import { findField } from '#core/fields/custom-field';
import { toCents } from '#core/money/money';
import type { Property } from '#properties/property';
import type { Lease } from '../lease';
import type { GuaranteeRequest } from '../lease-answers';
import type { GuaranteeType } from '../lease-enums';
import type {
  BrokerPaymentOption,
  CredPagoPlanOption,
  LeaseGuarantee,
  LeaseGuaranteeDetails as Details,
} from '../lease-guarantee';
import { sponsorLabel } from './guarantee-faults';

type WithFields = Partial<Pick<Property, 'fields'>> | null | undefined;

export const COVERAGES = ['property_damage', 'indoor_painting', 'external_painting', 'contract_fine'] as const;
export const CHARGES = ['iptu_value', 'condominium_value', 'water_value', 'light_value', 'gas_value'] as const;

/** The data that the insurer needs for a surety bond. Charges are per month. */
export type HiringData = Record<(typeof CHARGES)[number], number> &
  Record<(typeof COVERAGES)[number], boolean> & { tenant_mother_name: string };

export const additionalValue = (property: WithFields, field: string): number =>
  Number(findField(property?.fields, field)?.value) || 0;

/** Takes each value from the guarantee's details, else from the property or the agency's parameters. */
export function hiringValues(
  details: Details | undefined,
  parameters: Partial<RentalParameters> | undefined,
  property: WithFields,
): HiringData {
  const covered = (name: (typeof COVERAGES)[number]): boolean => (details ?? parameters)?.[name] ?? true;
  return {
    iptu_value: details?.iptu_value || toCents(additionalValue(property, 'iptu') / 12),
    condominium_value: details?.condominium_value || additionalValue(property, 'condominium'),
    water_value: details?.water_value || additionalValue(property, 'water'),
    light_value: details?.light_value || additionalValue(property, 'light'),
    gas_value: details?.gas_value || additionalValue(property, 'gas'),
    property_damage: covered('property_damage'),
    indoor_painting: covered('indoor_painting'),
    external_painting: covered('external_painting'),
    contract_fine: covered('contract_fine'),
    tenant_mother_name: details?.tenant_mother_name ?? '',
  };
}

const isOfPartner = (kind: string): boolean => kind === 'migra_surety_bond' || kind === 'credpago';
const isOwn = (kind: string): boolean => !isOfPartner(kind) && kind !== 'none';

const DESCRIBED: readonly string[] = ['guarantor', 'bail', 'kavori'] satisfies GuaranteeType[];

/** The fields that a deposit, a guarantor and a plain guarantee have in common, for another kind of them. */
function sharedDetails({ guarantee_type: before, details }: LeaseGuarantee, kind: GuaranteeType): Details {
  if (!DESCRIBED.includes(before) || !DESCRIBED.includes(kind)) return {};
  const { value = 0, description } = details;
  const type = details[before === 'bail' ? 'bail_type' : 'guarantor_type'];
  return {
    value,
    ...(description !== undefined && { description }),
    ...(type !== undefined && kind !== 'kavori' && { [kind === 'bail' ? 'bail_type' : 'guarantor_type']: type }),
  };
}

/**
 * The guarantee without a partner that the user has left last, with all sponsors: kinds that show none, or only the first
 * one, leave the others alone.
 */
export function latestOwn(left: LeaseGuarantee, latest: LeaseGuarantee | undefined): LeaseGuarantee | undefined {
  const { guarantee_type: kind, sponsors } = left;
  if (!isOwn(kind)) return latest;
  const isKept = !sponsorLabel(kind) || (kind !== 'guarantor' && sponsors[0]?.db_id === latest?.sponsors[0]?.db_id);
  return latest && isKept ? { ...left, sponsors: latest.sponsors } : left;
}

/** Starts another kind of guarantee. Partners have their own sponsor, so sponsors are kept only between other kinds. */
export function withKind(
  lease: Lease,
  kind: GuaranteeType,
  parameters: Partial<RentalParameters>,
  today: Day,
): LeaseGuarantee {
  const { guarantee: before, property } = lease;
  const begun = { guarantee_type: kind, sponsors: [], start_at: today, end_at: lease.end_at.slice(0, 10) };
  if (kind === 'migra_surety_bond') return { ...begun, details: hiringValues(undefined, parameters, property) };
  if (kind === 'credpago') {
    const condominium_value = additionalValue(property, 'condominium');
    const details = { condominium_value, other_taxes: 0, guarantee_installment: 1, setup_installment: 1 };
    return { ...begun, end_at: lastDayOf(today, 12), details };
  }
  const byHand = isOwn(before.guarantee_type);
  const { value = 0 } = byHand ? before.details : {};
  return {
    ...begun,
    ...(byHand ? { start_at: before.start_at, end_at: before.end_at } : { start_at: lease.start_at.slice(0, 10) }),
    sponsors: byHand && sponsorLabel(kind) ? before.sponsors.slice(0, kind === 'guarantor' ? undefined : 1) : [],
    details: kind === 'none' ? {} : { value, ...sharedDetails(before, kind) },
  };
}

/** The guarantee of a kind that the user chooses again: `filled` as it was left, and `begun` by `withKind`. */
export function resumed(filled: LeaseGuarantee, begun: LeaseGuarantee, latest: LeaseGuarantee): LeaseGuarantee {
  const { guarantee_type: kind } = begun;
  if (!kind || !isOwn(kind)) return filled;
  return { ...begun, details: { ...filled.details, ...sharedDetails(latest, kind) } };
}

export const isHiredBond = ({ guarantee_type, details }: LeaseGuarantee): boolean =>
  guarantee_type === 'migra_surety_bond' && !!details.surety_bond_number;

export function bondRequest({ db_id, value, guarantee: { start_at, end_at, details } }: Lease): GuaranteeRequest {
  return {
    lease_value: value,
    lease_id: db_id ?? undefined,
    ...Object.fromEntries([...CHARGES, ...COVERAGES].map((name) => [name, details[name]])),
    safe_start_at: start_at,
    safe_end_at: end_at,
  };
}

/** Estimates the price of a bond for an agency that can't ask the insurer yet. */
export function simulatedOption(rent: number, start: Day, end: Day, insurance_name: string): BrokerPaymentOption {
  const months = Math.max(Math.trunc(daysBetween(start, end) / 30), 1);
  const value = toCents(rent * months * 0.08);
  const recurrent_value = Math.trunc(toCents(value / months));
  return { insurance_name, payment_condition: 'simulated', recurrent_total: months, recurrent_value, value };
}

/** The bond for the year after the hired one. */
export function renewedBond(bond: LeaseGuarantee): LeaseGuarantee {
  const start_at = addDays(bond.end_at, 1);
  const unhired = { surety_bond_number: '', id: null, contract_id: null, last_quote: null, payment_condition: '' };
  return {
    ...bond,
    start_at,
    end_at: lastDayOf(start_at, 12),
    details: { ...bond.details, ...unhired, value: 0, recurrent_total: 0, recurrent_value: 0 },
  };
}

export const installmentsWithin = (count: number, most: number): number =>
  Math.min(Math.max(Math.trunc(count) || 1, 1), most);

/** Older records have it as a text, "R$ 150". */
export const setupValue = ({ setup_value }: Details): number =>
  Number(String(setup_value ?? '').replace(/^R\$\s*/, '')) || 0;

export const setupAmounts = (plan: string | undefined): number[] => [
  ...(plan === 'Fit' ? [0, 30, 60] : []),
  ...[120, 150, 180, 230],
];

export function withInstallments(plan: CredPagoPlanOption, count: number): Details {
  const guarantee_installment = installmentsWithin(count, plan.max_installment);
  return { guarantee_installment, guarantee_installment_value: toCents(plan.value / guarantee_installment) };
}

/**
 * Applies a plan's terms. If the plan was already chosen, only its price is updated. The price is stored in two fields.
 */
export function withPlan(details: Details, plan: CredPagoPlanOption): Details {
  const same = details.credpago_type === plan.name;
  const [setup] = plan.setup;
  return {
    credpago_type: plan.name,
    value: plan.value,
    guarantee_value: plan.value,
    ...withInstallments(plan, (same && details.guarantee_installment) || plan.max_installment),
    ...(!same && { setup_value: setup?.value ?? 0, setup_installment: setup?.maxInstallment ?? 1 }),
  };
}
