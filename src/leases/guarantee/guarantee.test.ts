/*
 * Checks the rules for guarantees and fire insurances as plain functions on one small lease,
 * without Angular or a server. The cases run from the faults of a stored guarantee, through
 * changes of its kind and the terms of partners, to the reading of refusals and the choice of a
 * reserve. The fixtures at the top are shared, so the expected amounts and dates follow from them.
 * The day is passed in as `TODAY` where a rule needs one, which keeps the results independent of
 * the clock.
 */
import { describe, expect, it } from 'vitest';
import { RequestError } from '#core/requests/request-error';
import type { PropertyReserve } from '#deals/property-reserve';
import { fillLease, type Lease, type LeaseProperty, type LeaseTenant } from '../lease';
import { fillLeaseGuarantee, fillLeaseInsurance, type LeaseGuarantee } from '../lease-guarantee';
import { guaranteeFaults, insuranceFaults } from './guarantee-faults';
import {
  hiringValues,
  renewedBond,
  setupValue,
  latestOwn,
  resumed,
  simulatedOption,
  withInstallments,
  withKind,
  withPlan,
} from './guarantee-rules';
import { baseFireInsurance, fittingChoices, insuranceHire, insuranceRequest } from './insurance/insurance-rules';
import { type PartnerRequest, refusalKey, requiredData } from './partner-refusals';
import { reserveForLease } from './quotation/quotation';

const TODAY = '2024-03-10';
/**
 * The IPTU is per year and becomes 100 per month in a bond; the condominium is already monthly.
 * The last amount is what a fire insurance covers when the agency sets no number of rents.
 */
const values = { iptu: 1200, condominium: 650, value_to_fire_insurance: 80_000 };
/**
 * Has just what the rules under test read, hence the cast. Each additional value sits in an inner
 * list of its own.
 */
const property = {
  zipcode: '01424-001',
  owners: [],
  fields: { additional_values: Object.entries(values).map(([field_id, value]) => [{ field_id, value }]) },
} as unknown as LeaseProperty;
/**
 * Both ids are equal, because `guaranteeFaults` looks at `contact_id` first while `latestOwn`
 * compares `db_id`.
 */
const sponsors = ['1', '2', '3'].map((id) => ({ contact_id: id, db_id: id }));
/**
 * `more` is spread last, so it can replace the dates, the property or even the guarantee.
 */
const leaseWith = (guarantee: Partial<LeaseGuarantee>, more: Partial<Lease> = {}): Lease =>
  fillLease({
    start_at: '2024-04-01',
    end_at: '2026-09-30',
    property,
    guarantee: fillLeaseGuarantee(guarantee),
    ...more,
  });

// An undefined message stands for no fault at all. A `guarantor_type` doesn't satisfy a bail,
// which needs its own `bail_type`. A value of 0 is accepted, since just negative ones count as
// missing, whereas an application number of 0 is refused for having no digit from 1 to 9.
it.each<[Partial<LeaseGuarantee>, Partial<Lease>, string | undefined]>([
  [{ guarantee_type: 'guarantor' }, {}, 'responsible_sponsor_missing'],
  [{ guarantee_type: 'guarantor', end_at: '' }, { status: 'in_progress' }, undefined],
  [{ guarantee_type: 'kavori', end_at: '' }, {}, undefined],
  [{ guarantee_type: 'bond_application' }, {}, 'insurer_sponsor_missing'],
  [{ guarantee_type: 'credpago' }, {}, 'organization_default_credpago_sponsor_missing'],
  [{ guarantee_type: 'migra_surety_bond', sponsors }, {}, 'insurer_sponsor_missing'],
  [{ guarantee_type: 'migra_surety_bond', sponsors }, { db_id: '4' }, undefined],
  [{ guarantee_type: 'bail', sponsors, end_at: '' }, {}, 'guarantee_start_date_missing'],
  [{ guarantee_type: 'bail', sponsors, details: { guarantor_type: 'x' } }, {}, 'guarantee_guarantor_type_missing'],
  [{ guarantee_type: 'bail', sponsors, details: { bail_type: 'x', value: 0 } }, {}, undefined],
  [{ guarantee_type: 'surety_bond', sponsors }, {}, 'surety_bond_policy_number_missing'],
  [
    { guarantee_type: 'bond_application', sponsors, details: { bond_application_number: 0 } },
    {},
    'surety_bond_application_number_missing',
  ],
])('the guarantee %j of a lease %j lacks %s', (guarantee, more, message) => {
  // Compares the first fault alone, so the order in `guaranteeFaults` matters: a guarantee without
  // a sponsor may have further faults that no row mentions.
  expect(guaranteeFaults(leaseWith(guarantee, more))[0]?.message).toBe(message);
});

describe('another kind of guarantee', () => {
  // The starting point of the cases below: three sponsors, of which a bail takes one, and a type
  // that has to move to another field.
  const guarantors = leaseWith({ guarantee_type: 'guarantor', sponsors, details: { value: 900, guarantor_type: 'x' } });

  it('keeps one sponsor, the value and what is alike, and nothing of a partner', () => {
    // The 'x' was a `guarantor_type`; `sharedDetails` carries it over under the name that a bail
    // uses.
    const details = { value: 900, bail_type: 'x' };
    expect(withKind(guarantors, 'bail', {}, TODAY)).toMatchObject({ sponsors: [sponsors[0]], details });
    // A surety bond is not among the kinds that share a description and type, so the value alone
    // remains. `toEqual` would reveal a leftover `guarantor_type`.
    expect(withKind(guarantors, 'surety_bond', {}, TODAY).details).toEqual({ value: 900 });
    // The 900 is a partner's price here and not an amount that the user typed, so it must not
    // become the guarantor's value.
    const bond = leaseWith({ guarantee_type: 'migra_surety_bond', sponsors, details: { value: 900, id: 'q' } });
    // Coming from a partner, the dates are taken from the lease, and sponsors and value start
    // empty and at 0.
    expect(withKind(bond, 'guarantor', {}, TODAY)).toEqual({
      guarantee_type: 'guarantor',
      start_at: '2024-04-01',
      end_at: '2026-09-30',
      sponsors: [],
      details: { value: 0 },
    });
  });

  it('takes over what the user has changed meanwhile, but no sponsors that another kind only hides', () => {
    /** Chooses one kind after the other, with the sponsor that the user picks for it. */
    const chosen = (...kinds: [LeaseGuarantee['guarantee_type'], string?][]): string[] => {
      // With nothing remembered yet, `latestOwn` returns the guarantee that it is given, so
      // `latest` is defined from here on.
      let [guarantee, latest] = [guarantors.guarantee, latestOwn(guarantors.guarantee, undefined)];
      for (const [kind, sponsor] of kinds) {
        // Starts from `latest` and not from the guarantee just shown, since that one may be a
        // partner's or have its sponsors cut to one.
        guarantee = withKind({ ...guarantors, guarantee: latest! }, kind as 'bail', {}, TODAY);
        if (sponsor) guarantee = { ...guarantee, sponsors: [{ contact_id: sponsor, db_id: sponsor }] };
        // Must follow the choice of the sponsor: `latestOwn` compares the first sponsor with the
        // remembered one to tell a new choice from a shortened list.
        latest = latestOwn(guarantee, latest);
      }
      return guarantee.sponsors.map(({ db_id }) => String(db_id));
    };
    // The bail shows sponsor 1 alone, but its first sponsor is unchanged, so all three stay
    // remembered and return.
    expect(chosen(['bail'], ['guarantor'])).toEqual(['1', '2', '3']);
    // Sponsor 7 differs from the remembered 1, so the bail's list replaces the three.
    expect(chosen(['bail', '7'], ['guarantor'])).toEqual(['7']);
    // Kavori has no sponsors and leaves the 7 alone. Credpago and none aren't the user's own
    // kinds, so `latestOwn` passes over them and the 9 is forgotten.
    expect(chosen(['bail', '7'], ['kavori'], ['credpago', '9'], ['none'], ['guarantor'])).toEqual(['7']);
    // The user returns to the guarantor after typing 5 and 'y' in a bail. These win over the 900
    // and 'x' that the guarantor was left with.
    const typed = fillLeaseGuarantee({ guarantee_type: 'bail', details: { value: 5, bail_type: 'y' } });
    const begun = withKind({ ...guarantors, guarantee: typed }, 'guarantor', {}, TODAY);
    expect(resumed(guarantors.guarantee, begun, typed).details).toEqual({ value: 5, guarantor_type: 'y' });
  });

  it("starts today for a partner, with the property's charges and the agency's coverages", () => {
    // Credpago runs for twelve months from today, up to the day before the anniversary, whatever
    // the lease's end.
    expect(withKind(guarantors, 'credpago', {}, TODAY)).toMatchObject({
      end_at: '2025-03-09',
      details: { condominium_value: 650 },
    });
    // This bond ends with the lease instead. The agency switches off one coverage, and those that
    // it doesn't mention are on.
    expect(withKind(guarantors, 'migra_surety_bond', { contract_fine: false }, TODAY)).toMatchObject({
      start_at: TODAY,
      end_at: '2026-09-30',
      details: { iptu_value: 100, contract_fine: false, property_damage: true },
    });
    // With details present the agency's parameters aren't consulted, so `contract_fine` is true in
    // spite of the false given here.
    expect(hiringValues({ iptu_value: 70 }, { contract_fine: false }, property)).toMatchObject({
      iptu_value: 70,
      contract_fine: true,
    });
  });
});

// Months are whole blocks of 30 days, at least one: 365 days give 12, 59 give 1, and 10 would give
// 0 but are raised to 1. The price is 8% of the rent for each month, so 2000 × 12 × 0.08 = 1920,
// or 160 a month.
it.each([
  ['2025-03-10', 12, 1920, 160],
  ['2024-05-08', 1, 160, 160],
  ['2024-03-20', 1, 160, 160],
])('a bond on 2,000 until %s is estimated for %d months', (end, recurrent_total, value, recurrent_value) => {
  expect(simulatedOption(2000, TODAY, end, '')).toMatchObject({ recurrent_total, value, recurrent_value });
});

it('a new bond begins the day after the hired one, without its policy', () => {
  // The mother's name describes the tenant and not the policy, so it has to survive the renewal.
  const details = { surety_bond_number: '7', id: 'q', value: 900, tenant_mother_name: 'Ana' };
  expect(renewedBond(fillLeaseGuarantee({ end_at: '2025-02-28', details }))).toMatchObject({
    start_at: '2025-03-01',
    end_at: '2026-02-28',
    details: { surety_bond_number: '', id: null, value: 0, tenant_mother_name: 'Ana' },
  });
});

it("a plan's new price leaves the agreed terms, and another plan brings its own", () => {
  // The agency can split this plan into 12 installments at most, and its setup into 3.
  const fit = { name: 'Fit', value: 1000, max_installment: 12, setup: [{ value: 60, maxInstallment: 3 }] };
  const agreed = { credpago_type: 'Fit', guarantee_installment: 3, setup_value: 'R$ 150' };
  // `withPlan` returns changes to be merged. For the same plan it omits the setup fields, so the
  // text 'R$ 150' stays, and the price is split by the agreed 3: 1000 / 3 = 333.33.
  expect({ ...agreed, ...withPlan(agreed, fit) }).toEqual({
    ...agreed,
    value: 1000,
    guarantee_value: 1000,
    guarantee_installment_value: 333.33,
  });
  // Another name means another plan: the agreed 3 installments give way to the plan's maximum, and
  // the setup comes from its first option.
  expect(withPlan(agreed, { ...fit, name: 'Plus' })).toMatchObject({ guarantee_installment: 12, setup_value: 60 });
  // Counts are forced into the range from 1 to the plan's maximum.
  expect([0, 20].map((count) => withInstallments(fit, count).guarantee_installment)).toEqual([1, 12]);
  expect(setupValue(agreed)).toBe(150);
});

describe('a fire insurance', () => {
  const tenant = { type: 'organization', cnpj: '11.222.333/0001-81', phones: [{ number: '(11) 3062-9000' }] };
  // Begins before `TODAY` and has an assistance that a business isn't offered, so that the request
  // below has something to correct.
  const insurance = fillLeaseInsurance({ start_at: '2024-01-01', assistance: 'complete' });
  const shop = leaseWith({}, { lease_type: 'commercial', value: 1500, tenants: [tenant as LeaseTenant] });

  it("covers the agency's number of rents, or what the property says", () => {
    // 40 rents of 1500 make 60,000; with 0 rents the property's own 80,000 applies.
    expect([40, 0].map((rents) => baseFireInsurance(shop, { insurance_base_value: rents }))).toEqual([60_000, 80_000]);
  });

  it('is asked for from today on, with the choices that a business has', () => {
    // The fitting choices are merged in first, as the component does before it asks. Document and
    // phone are expected as bare digits.
    expect(insuranceRequest(shop, { ...insurance, ...fittingChoices(shop, insurance) }, TODAY)).toMatchObject({
      insurance_category: 'business',
      company_type: 'service',
      assistance: 'yes',
      tenant_document: '11222333000181',
      phone: '1130629000',
      start_at: TODAY,
    });
    // Without a phone the result is a translation key instead of a request, which callers tell
    // apart by its type.
    const unreachable = { ...shop, tenants: [{ ...tenant, phones: [] } as unknown as LeaseTenant] };
    expect(insuranceRequest(unreachable, insurance, TODAY)).toBe('tenant_phone_missing');
  });

  it('is hired by its position without removed ones, which have no faults', () => {
    const named = { ...insurance, description: 'Seguro' };
    // The middle one is marked as removed but still takes a position in the draft, so position 2
    // there is index 1 among the kept ones.
    const lease = { ...shop, insurances: [named, { ...insurance, action: 'DELETE' as const }, named] };
    expect(insuranceHire(lease, 2)['index_to_save']).toBe(1);
    // The removed insurance has no description and would be a fault if it weren't skipped, as the
    // next check shows.
    expect(insuranceFaults(lease)).toEqual([]);
    expect(insuranceFaults({ insurances: [insurance] })[0]?.message).toBe('insurance_description_missing');
  });
});

// The same kind of failure reads differently per request, so each row names the request too.
// Undefined means that no key fits the partner's message.
it.each<[PartnerRequest, number, string, string | undefined]>([
  ['bondQuote', 400, 'Recusado pela Análise de Risco', 'rejected_by_risk_analysis'],
  ['bondQuote', 500, '500', 'temporary_error_in_the_insurance_company'],
  ['bondQuote', 400, 'CEP fora da área atendida', undefined],
  ['bondHire', 400, '400', 'surety_bond_contract_error'],
  ['fireQuote', 400, 'não pode ser inferior a 50.000,00', 'insurance_minimum_base_value'],
  ['fireHire', 400, 'migraseguros_not_enabled!', 'migra_not_enabled_alert'],
  ['credPago', 0, '0', 'temporary_error_in_credpago_credit_analysis'],
  ['credPago', 400, 'tenant birthday is required!', 'tenant_birthday_missing'],
])('%s refused with %d "%s" says %s', (request, status, message, key) => {
  expect(refusalKey(request, new RequestError(status, message))).toBe(key);
});

// Parts of an address collapse into one `full_address`. The first message also names an owner's
// field, yet the tenant's alone are expected; the owner is reported when no tenant's field is
// named. Spaces and a trailing semicolon do no harm.
it.each([
  [
    'rg_Proprietario;dataNascimento_Principal;cpfCnpj_Principal;cep_Principal;cidade_Principal',
    { of: 'tenant', fields: ['date_birth', 'CPF/CNPJ', 'full_address'] },
  ],
  ['rg_Proprietario; bairro_Proprietario;', { of: 'owner', fields: ['rg', 'full_address'] }],
  ['Proposta vencida', undefined],
])('the insurer misses of "%s"', (message, missing) => {
  expect(requiredData(message)).toEqual(missing);
});

it('a lease is made from the last active proposal, or else the first reserve', () => {
  const reserves = [
    { proposal: false, status: 'active' },
    { proposal: true, status: 'accepted' },
    { proposal: true, status: 'canceled' },
  ] as PropertyReserve[];
  // The canceled proposal comes last but is passed over in both cases. `toSpliced` returns a copy
  // without the accepted one, so `reserves` itself stays intact for the comparison.
  expect([reserveForLease(reserves), reserveForLease(reserves.toSpliced(1, 1))]).toEqual([reserves[1], reserves[0]]);
});
