/*
 * Computes simulated prices for a surety bond, a rent guarantee and a fire insurance from the body
 * of a calculation request. Each calculation first reads its amounts from the body and refuses
 * with status 400 what it can't quote. Prices are rounded per installment, and totals are derived
 * from the rounded installments. Nothing is stored here.
 */
import { addYears, daysBetween } from '#core/dates/day';
import { toCents } from '#core/money/money';
import { digitsOf } from '#core/texts/digits';
import { partnerRefusals } from '#leases/guarantee/server-refusals';
import { refuse } from '#local/refusal';
import type { CredPagoQuote, InsuranceQuote } from '#leases/lease-answers';
import type { GuaranteeQuote } from '#leases/lease-guarantee';
import { type CalculationBody, dayIn, numberIn } from './calculation-body.ts';

// Invented prices of the insurers and the guarantee firm.

/** From this monthly rent on, tenants are rejected. */
const RISKY_RENT = 20_000;

export function suretyBond(body: CalculationBody): GuaranteeQuote {
  const rent = numberIn(body, 'lease_value');
  if (rent > RISKY_RENT) refuse(400, 'tenantRejected');
  // Days are turned into months of 30.4 days and rounded, so 365 days give 12. A term of a few
  // days still counts as one month.
  const months = Math.max(Math.round(daysBetween(dayIn(body, 'safe_start_at'), dayIn(body, 'safe_end_at')) / 30.4), 1);
  const charges = ['iptu_value', 'condominium_value', 'water_value', 'light_value', 'gas_value'].reduce(
    (sum, field) => sum + numberIn(body, field),
    rent,
  );
  const option = (
    payment_condition: string,
    parts: number,
    rate: number,
  ): GuaranteeQuote['payment_options'][number] => {
    // With charges of 1,000 over 12 months, `a_vista` costs 1,000 × 12 × 0.075 = 900 at once, and
    // `parcelado` twelve parts of 83, in total 996.
    const recurrent_value = toCents((charges * months * rate) / parts);
    return {
      insurance_name: 'Porto Seguro',
      payment_condition,
      recurrent_total: parts,
      recurrent_value,
      value: toCents(recurrent_value * parts),
    };
  };
  const payment_options = [option('a_vista', 1, 0.075), option('parcelado', Math.min(months, 12), 0.083)];
  // `parcelado` stops at 12 parts, so a longer term also gets a plan with one part for each month.
  return {
    id: crypto.randomUUID(),
    payment_options: months > 12 ? [...payment_options, option('mensal', months, 0.09)] : payment_options,
    simulated: true,
  };
}

export function rentGuarantee(body: CalculationBody): CredPagoQuote {
  const monthly = numberIn(body, 'lease_value') + numberIn(body, 'other_taxes') + numberIn(body, 'condominium_value');
  if (!monthly) refuse(400, 'Informe o valor do aluguel');
  const plan = (name: string, rate: number, setup: number): CredPagoQuote['options'][number] => ({
    name,
    value: toCents(monthly * 12 * rate),
    max_installment: 12,
    setup: [{ value: setup, maxInstallment: 3 }],
  });
  const options = [plan('Fit', 0.08, 60), plan('Smart', 0.1, 120), plan('Plus', 0.12, 150)];
  // Without a tenant document only prices are returned, with no decision on credit, even if the
  // rent is above the limit.
  if (!body['tenant_document']) return { options, message: '', simulated: true };
  // The limit applies to rent, taxes and condominium together: 12,000 asks for a manual analysis,
  // as does exactly 20,000, and 20,001 is refused.
  if (monthly > RISKY_RENT) refuse(400, 'creditNotApproved');
  const message =
    monthly > RISKY_RENT / 2
      ? 'Será necessária uma análise manual. Envie os documentos do inquilino.'
      : 'Crédito aprovado para este aluguel.';
  return { options, message, simulated: true };
}

export function fireInsurance(body: CalculationBody): InsuranceQuote {
  const covered = numberIn(body, 'insured_value_for_fire');
  if (covered < 50_000) refuse(400, `O valor segurado não pode ser ${partnerRefusals.insuredTooLow}`);
  if (!digitsOf(body['tenant_document'])) refuse(400, `Params '${partnerRefusals.tenantDocumentMissing}' is required`);
  if (!digitsOf(body['zipcode'])) refuse(400, 'zipcodeMissing');
  const start = dayIn(body, 'start_at');
  const assistance = { basic: 18, intermediate: 46, complete: 92, yes: 60 }[String(body['assistance'])] ?? 0;
  // The minimum of 84 applies before the assistance is added: 50,000 × 0.0009 = 45 becomes 84, and
  // `basic` makes it 102.
  const premium = Math.max(covered * (body['insurance_category'] === 'business' ? 0.0021 : 0.0009), 84) + assistance;
  const recurrent_total = Math.min(Math.max(Math.trunc(numberIn(body, 'installments')), 1), 11);
  // Rounding can move the total away from the premium: 102 in 11 installments is 9.27 each, so
  // `value` is 101.97.
  const recurrent_value = toCents(premium / recurrent_total);
  return {
    value: toCents(recurrent_value * recurrent_total),
    recurrent_value,
    recurrent_total,
    values_simulated: { simulated: true, insurer: 'Porto Seguro', premium: toCents(premium) },
    start_at: start,
    end_at: addYears(start, 1),
  };
}
