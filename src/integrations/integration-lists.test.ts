/*
 * Checks how integrations, webhooks and adverts are completed and listed, mostly by passing small
 * literals to plain functions and comparing the result. The last test instead runs
 * OfferedIntegrations with replaced services, because it is about when a stream completes and not
 * about its values alone.
 */
import type { RealEstate } from '#core/agency/real-estate';
import { advertFor, fillAdvert, shownPlans } from './advert';
import type { Integrations } from './integration';
import { fillIntegration, newENotas } from './integration-defaults';
import { separateIntegrations, withInsuranceOwner, withOfferedIntegrations } from './integration-lists';
import { fillWebhook, withWebhookNames } from './webhook';
import { TestBed } from '@angular/core/testing';
import { concat, last, NEVER, of } from 'rxjs';
import { ParametersService } from '#core/agency/parameters.service';
import { CurrentUserService } from '#core/user/current-user.service';
import { IntegrationsService } from './integrations.service';
import { OfferedIntegrations } from './offered-integrations.service';

/**
 * Builds a set with one active integration. The flag comes after the spread because the filled
 * entry brings its own active: false.
 */
const on = <K extends keyof Integrations>(kind: K): Integrations => ({
  [kind]: { ...fillIntegration(kind), active: true },
});

it('lists the integrations that all agencies can have after those that the agency has', () => {
  const offered = withOfferedIntegrations(
    { ...on('whatsapp'), migraSeguros: fillIntegration('migraSeguros', { company_name: 'Serra' }) },
    {},
  );
  // The order matters. whatsapp and migraSeguros come from the agency and keep their places, while
  // eNotas and PJBank are new keys and so are added at the end.
  expect(separateIntegrations(offered, 'estate_agent')).toEqual({
    active: ['whatsapp'],
    inactive: ['migraSeguros', 'eNotas', 'PJBank'],
  });
  // The agency's own entry wins over the blank one, and payment_day comes from the defaults.
  expect(offered.migraSeguros).toMatchObject({ company_name: 'Serra', payment_day: 5 });
  // The profile has no cpf, so the owner's field becomes an empty string and not undefined.
  expect(withInsuranceOwner(offered, { fullname: 'Ana Martins' }).migraSeguros).toMatchObject({
    company_name: 'Serra',
    owner_name: 'Ana Martins',
    owner_cpf: '',
  });
});

it('lists only useful integrations for agencies of the type "saas"', () => {
  const all = withOfferedIntegrations({ ...on('orulo'), ...on('whatsapp') }, {});
  // orulo is left out although it is active, and migraSeguros although it is offered to all: the
  // account type filters the kinds before they are split by state.
  expect(separateIntegrations(all, 'saas')).toEqual({ active: ['whatsapp'], inactive: ['eNotas', 'PJBank'] });
});

// The cases cover no agency at all, empty lists of emails and phones, and an agency with several
// emails, of which the first is taken. The expected objects name only some fields, since
// toMatchObject ignores the rest.
it.each<[RealEstate | undefined, object]>([
  [undefined, { email: null, cnpj: null, endereco: { cep: null, pais: 'Brasil' } }],
  [
    { company_name: 'Serra Ltda.', email: [], phone: [] },
    { email: null, telefoneComercial: null, razaoSocial: 'Serra Ltda.', cnpj: null },
  ],
  [
    {
      zip_code: '01424-001',
      email: ['a@b.c', 'd@e.f'],
      legal_information: [{ name: 'CNPJ', value: '12', company_type: 'all' }],
    },
    { email: 'a@b.c', cnpj: '12', endereco: { cep: '01424-001', cidade: null, codigoIbgeCidade: 0, pais: 'Brasil' } },
  ],
])("fills in the settings for service invoices with the agency's data: %j", (agency, expected) => {
  expect(newENotas(agency)).toMatchObject(expected);
});

it('numbers webhooks without a name, with a leading 0', () => {
  const names = (given: string[]): string[] =>
    withWebhookNames(given.map((name) => fillWebhook({ name }))).map((webhook) => webhook.name);
  // Only webhooks without a name are counted, so the third one gets number 2.
  expect(names(['', 'Leads', ''])).toEqual(['Webhook 01', 'Leads', 'Webhook 02']);
  // The 0 is a fixed prefix and not padding to two digits, so the tenth webhook is "010".
  expect(names(Array<string>(10).fill('')).at(-1)).toBe('Webhook 010');
});

it("creates an advert with a portal's plans and fields, and shows the plans with places", () => {
  const field = (name: string, type: string, position: number) => ({
    name,
    type,
    value: null,
    required: false,
    position,
  });
  // The plans are given out of order on purpose: Ouro has position 3 and Prata position 1.
  const fields = [field('Ouro', 'plan', 3), field('Email', 'text', 2), field('Prata', 'plan', 1)];
  const settings = { fields, integration_type: 'xml', unlimited_plan: true, only_unlimited_plan: true };
  const portal = { db_id: 7, name: 'Portal', active: true, inactive: false, default: true, type: 'portal', settings };
  const advert = advertFor(portal, { status: 'sale' });
  // The number 7 becomes the text "7". Only the field of type "text" stays among the settings,
  // because the two of type "plan" turn into the advert's plans.
  expect(advert).toMatchObject({
    db_key: null,
    media_source_id: '7',
    unlimited_plan: true,
    settings: { filters: { status: 'sale' }, fields: [fields[1]] },
  });
  // Sorted by position, so Prata comes before Ouro.
  expect(advert.advert_plans.map((plan) => plan.name)).toEqual(['Prata', 'Ouro']);

  const plans = [
    { name: 'a', quantity: 0 },
    { name: 'b', quantity: 2, default: true },
    { name: 'c', quantity: 1 },
  ];
  const shown = (all_properties: boolean): string[] =>
    shownPlans(fillAdvert({ unlimited_plan: true, all_properties, advert_plans: plans })).map((plan) => plan.name);
  // Plan a has no places and is missing from both lists. The default plan b is shown only while
  // the advert doesn't cover all properties.
  expect([shown(true), shown(false)]).toEqual([['c'], ['b', 'c']]);
});

it("complete, though the administrator's profile continues to emit", () => {
  // Emits one profile and then stays open without completing.
  const profile = concat(of({ fullname: 'Ana' }), NEVER);
  TestBed.configureTestingModule({
    providers: [
      { provide: IntegrationsService, useValue: { getIntegrations: () => of({}) } },
      { provide: ParametersService, useValue: { getParameters: () => of({ namespace_administrator: 'ana' }) } },
      { provide: CurrentUserService, useValue: { getProfileById: () => profile } },
    ],
  });
  let owner: string | undefined;
  // last() emits only once its source completes. If read() waited for the profile to complete,
  // owner would remain undefined. The replaced services emit synchronously, so the check below can
  // follow at once.
  TestBed.inject(OfferedIntegrations)
    .read()
    .pipe(last())
    .subscribe(({ migraSeguros }) => (owner = migraSeguros?.owner_name));
  expect(owner).toBe('Ana');
});
