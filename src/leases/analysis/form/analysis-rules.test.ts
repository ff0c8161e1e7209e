/*
 * Exercises the rules behind the analysis form without a component or server: the applicant list,
 * the merge with a newer version, income checks, fee, charges, deal terms, default name and
 * refusal texts. Stored applicants come from `stored`, which builds on `addSuitor`, so the cases
 * use the same shape as the form. Most rules are checked by tables whose rows spread a small
 * difference over that base, so a change to `NO_INCOME` or `snapshotOf` reaches many cases at
 * once.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { describe, expect, it } from 'vitest';
import { RequestError } from '#core/requests/request-error';
import { fillPropertyReserve, type PropertyReserve, type ReservedProperty } from '#deals/property-reserve';
import {
  AnalysisState,
  type CfAnalysis,
  type CfAnalysisFinancialProfile,
  type CfAnalysisSuitor,
  fillAnalysis,
} from '../../analysis';
import type { LeaseProperty, LeaseTenant } from '../../lease';
import { fillLeaseGuarantee } from '../../lease-guarantee';
import {
  analysisName,
  mergeAnalysis,
  calculateAnalysisFee,
  chargesOf,
  refusalNotice,
  termsOfDeal,
} from './analysis-rules';
import {
  addLeaseSuitors,
  addSuitor,
  changeSuitor,
  incomeFault,
  NO_INCOME,
  removeSuitor,
  withIncomeKind,
} from './suitors';

const ana = { db_id: '1', type: 'person', name: 'Ana' };
/** An applicant as the server stores it. */
const stored = (more: Partial<CfAnalysisSuitor> = {}, type = 'person'): CfAnalysisSuitor => {
  // Without an action the applicant counts as stored: `removeSuitor` then marks it DELETE instead
  // of dropping it, and `changeSuitor` sets PUT. With the type 'organization' it also has no
  // financial profile.
  const { action: _, ...suitor } = addSuitor([], { ...ana, type })[0]!;
  return { ...suitor, ...more };
};

describe('applicants', () => {
  it('takes one address and one phone, and gives only persons an income', () => {
    const phones = [{ number: '11 1' }, { number: '11 2' }] as never;
    const firm = { db_id: '2', contact_type: 'organization', emails: ['c@x'], image_url: 'logo' };
    // Ana's `email` is a list, so its first entry is taken. The firm has no `email`, `type` or
    // `profile_image_url`, so its values come from `emails`, `contact_type` and `image_url`.
    const [person, organization] = addSuitor(addSuitor([], { ...ana, email: ['a@x', 'b@x'], phones }), firm);
    expect(person).toMatchObject({ financial_profile: NO_INCOME, suitor: { email: 'a@x', phone: { number: '11 1' } } });
    expect(organization!.suitor).toMatchObject({ type: 'organization', email: 'c@x', profile_image_url: 'logo' });
    expect(organization).not.toHaveProperty('financial_profile');
  });

  it('adds no contact twice, even if only its snapshot has the key', () => {
    // The empty contact_id makes `suitorKey` fall back to the snapshot, where contact_id '1' goes
    // before db_id '77'. That matches Ana's db_id.
    const nested = stored({ contact_id: '', suitor: { ...stored().suitor, db_id: '77', contact_id: '1' } });
    for (const known of [stored(), nested]) expect(addSuitor([known], ana)).toEqual([known]);
  });

  it('restores a removed applicant without charging for the analysis again', () => {
    // Removal keeps the stored entry, so its status survives. `addSuitor` then replaces only the
    // role and the action, and `isChargeable` is false for 'analyzed'.
    const removed = removeSuitor([stored({ status: 'analyzed' })], '1');
    expect(removed).toMatchObject([{ action: 'DELETE' }]);
    expect(addSuitor(removed, ana, 'guarantor')).toMatchObject([
      { action: 'PUT', status: 'analyzed', suitor_type: 'guarantor' },
    ]);
  });

  it('keeps a changed new applicant marked as new, and drops it when removed', () => {
    // If the change turned POST into PUT, removal would leave a DELETE for an applicant that was
    // never stored.
    const changed = changeSuitor(addSuitor([], ana), '1', { suitor_type: 'others' });
    expect([changed[0]!.action, removeSuitor(changed, '1')]).toEqual(['POST', []]);
  });

  it.each([
    ['guarantor', ['tenant', 'guarantor']],
    ['bond_application', ['tenant']],
  ] as const)('of a lease guaranteed by %s are %j', (guarantee_type, roles) => {
    // Sponsor '1' is Ana, who is already in the list as tenant because tenants are added first. So
    // only sponsor '2' can become a guarantor, and under a bond none does.
    const guarantee = fillLeaseGuarantee({ guarantee_type, sponsors: [{ contact_id: '1' }, { contact_id: '2' }] });
    const suitors = addLeaseSuitors([], { tenants: [ana as LeaseTenant], guarantee });
    expect(suitors.map(({ suitor_type }) => suitor_type)).toEqual(roles);
  });
});

it("keeps a colleague's changes to an analysis that was edited here", () => {
  // They all carry Ana's snapshot and differ only in contact_id, which `suitorKey` reads first.
  const [bia, caio, davi] = ['2', '3', '4'].map((contact_id) => stored({ contact_id }));
  const eva = { ...ana, db_id: '5' };
  const before = fillAnalysis({ lease_value: 900, iptu_value: 50, suitors: [stored(), bia!, caio!] });
  // The user's side: the rent goes from 900 to 1000, applicant 2 is removed, 1 becomes guarantor
  // and 5 is new.
  const edited = {
    ...before,
    lease_value: 1000,
    suitors: addSuitor(changeSuitor(removeSuitor(before.suitors, '2'), '1', { suitor_type: 'guarantor' }), eva),
  };
  const income = { ...NO_INCOME, value: 7 };
  // The colleague's side: the tax goes from 50 to 80, applicant 1 gets an income, 3 is gone and 4
  // is new.
  const now = { ...before, iptu_value: 80, suitors: [stored({ financial_profile: income }), bia!, davi!] };
  const merged = mergeAnalysis(edited, before, now);
  // Each amount comes from the side that changed it, and the total is summed after the merge: 1000
  // + 80 = 1080.
  expect(merged).toMatchObject({ lease_value: 1000, iptu_value: 80, total_value: 1080 });
  // The order is that of `now`, followed by the user's new applicants. Applicant 3 is still in the
  // edited list but has no POST action, so it isn't brought back.
  expect(merged.suitors).toMatchObject([
    { action: 'PUT', suitor_type: 'guarantor', financial_profile: income },
    { action: 'DELETE', contact_id: '2' },
    { contact_id: '4' },
    { action: 'POST', contact_id: '5' },
  ]);
  // A property brings its own charges.
  const property = { db_id: '9', code: '9', address: '' };
  // Another property counts as relinking, so the amounts come from the edited version: 50 wins
  // over the newer 80, although the user didn't change that field.
  expect(mergeAnalysis({ ...before, property }, before, now)).toMatchObject({ property, iptu_value: 50 });
});

const reported = { income_filter: 'reported_income', source_income: 'retired', value: 900 } as const;

// A value of 0 or null counts as missing, except for an unreported income. The second value is
// asked for only once a second source is named, and a removed applicant isn't checked.
it.each<[Partial<CfAnalysisFinancialProfile>, Partial<CfAnalysisSuitor>, string | undefined]>([
  [{ value: null }, {}, undefined],
  [{ income_filter: 'bank_transition' }, {}, 'income_value_required'],
  [{ income_filter: 'bank_transition' }, { action: 'DELETE' }, undefined],
  [reported, {}, undefined],
  [{ ...reported, secondary_source_income: 'alimony' }, {}, 'secondary_value_required'],
])('the income %j of %j lacks %s', (income, more, fault) => {
  expect(incomeFault(stored({ financial_profile: { ...NO_INCOME, ...income }, ...more }))).toBe(fault);
});

// In the first row the source isn't a reported one, so the default source is set and null becomes
// 0. Switching to an unreported income drops the 900, while a credit card limit keeps it and
// clears only the second income of 50.
it.each<[Partial<CfAnalysisFinancialProfile>, CfAnalysisFinancialProfile['income_filter'], object]>([
  [{ value: null }, 'reported_income', { source_income: 'public_official_statutory', value: 0 }],
  [reported, 'reported_income', { source_income: 'retired', value: 900 }],
  [reported, 'unreported_income', { source_income: 'unreported_income', value: null }],
  [{ ...reported, secondary_value: 50 }, 'credit_card_limit', { value: 900, secondary_value: 0 }],
])('the income %j as %s is %j', (income, income_filter, expected) => {
  expect(withIncomeKind({ ...NO_INCOME, ...income }, income_filter)).toMatchObject({ income_filter, ...expected });
});

// In the first row three persons cost 3 × 29.9 = 89.7. The analyzed firm and the removed person
// are free, so the price for firms is 0 too. The comparison is exact, so the sum must not carry a
// floating-point remainder.
it.each<[CfAnalysisSuitor[], number[]]>([
  [
    [stored(), stored(), stored(), stored({ status: 'analyzed' }, 'organization'), stored({ action: 'DELETE' })],
    [29.9, 0, 89.7],
  ],
  [[stored({ status: 'reanalyze' }, 'organization')], [0, 50, 50]],
  [[stored({ status: 'analyzed' })], [0, 0, 0]],
])('charges only who is still to be analyzed (%#)', (suitors, [value, organization_value, total]) => {
  const fee = calculateAnalysisFee(suitors, { value: 29.9, organization_value: 50 });
  expect(fee).toEqual({ value, organization_value, total });
});

// The tax is yearly: 1000 / 12 is rounded to 83.33, while the condominium is taken as it is. A
// field with null gives 0, but a missing field gives no key, so spreading the result over an
// analysis keeps the old charge.
it.each([
  [
    { iptu: 1000, condominium: 650 },
    { iptu_value: 83.33, condominium_value: 650 },
  ],
  [{ iptu: null }, { iptu_value: 0 }],
  [{}, {}],
])('a property with %j charges %j a month', (values, charges) => {
  // Each field gets a group of its own, so the lookup has to go beyond the first group.
  const additional_values = Object.entries(values).map(([field_id, value]) => [{ field_id, value }]);
  expect(chargesOf({ fields: { additional_values } } as unknown as LeaseProperty)).toEqual(charges);
});

/**
 * Plain reserves get the value 2000 as well, so a missing rent shows that only proposals pass it
 * on.
 */
const hold = (code: string, status: PropertyReserve['status'], proposal = false): PropertyReserve =>
  fillPropertyReserve({ status, proposal, value: 2000, property: { code } as ReservedProperty });

// Proposal B wins although reserve A comes first. In the second row the canceled proposal is
// filtered out before the choice, which leaves B without a rent. In the last row nothing stands,
// so there are no terms.
it.each<[PropertyReserve[], string | undefined, number | undefined]>([
  [[hold('A', 'active'), hold('B', 'accepted', true)], 'B', 2000],
  [[hold('A', 'canceled', true), hold('B', 'active')], 'B', undefined],
  [[hold('A', 'expired'), hold('B', 'pending', true)], undefined, undefined],
])('a deal brings its standing proposal, else its reserve (%#)', (reserves, code, rent) => {
  const terms = termsOfDeal(reserves, ['active', 'accepted']);
  expect([terms?.property?.code, terms?.lease_value]).toEqual([code, rent]);
});

// The translation function returns its key, so names show which text was picked. A property goes
// before applicants, and a removed applicant doesn't give its name.
it.each<[Partial<CfAnalysis>, string]>([
  [{ property: { db_id: '1', code: '44', address: '' }, suitors: [stored()] }, 'analysis_property 44'],
  [{ suitors: [stored()] }, 'analysis_suitor Ana'],
  [{ suitors: [stored({ action: 'DELETE' })] }, 'analysis_draft'],
])('names an analysis by what it is about (%#)', (given, name) => {
  expect(analysisName(fillAnalysis(given), (key) => key)).toBe(name);
});

// The applicant refusal must match in full, so the capital letter in the second row makes it an
// unknown text, shown as it came. Field errors are looked up by the first one, so the cep behind
// 'nome' isn't reported. Without a text the message is just the status, and CREATE picks the save
// error.
it.each<[unknown, string]>([
  ['it is necessary to add at least one applicant', 'necessary_add_applicant'],
  ['It is necessary to add at least one applicant', 'It is necessary to add at least one applicant'],
  [{ cep: ['O campo locacao.endereco.cep é obrigatório'] }, 'zipcode_missing'],
  [{ cpf: ['O campo pretendente.cpf não é um CPF válido.'] }, 'invalid_cpf'],
  [{ nome: ['Falta'], cep: ['locacao.endereco.cep'] }, 'analysis_save_error'],
  [undefined, 'analysis_save_error'],
])('tells the refusal %j as %s', (message, text) => {
  const error = RequestError.from(new HttpErrorResponse({ status: 400, error: { message } }));
  expect(refusalNotice(error, AnalysisState.CREATE).text).toBe(text);
});
