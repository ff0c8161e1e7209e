/*
 * Fills a demo agency with integrations, an application, webhooks and portal adverts, as far as
 * its story asks for them. Entries go through `saveIntegration` and adverts through `storeAdvert`,
 * the functions that requests use too, so they get the same defaults and derived values. Adverts
 * come last and need the agency's media sources to be stored already, since each portal is looked
 * up there by name.
 */
import { type Advert, advertFor, type AdvertPlan } from '#integrations/advert';
import type { IntegrationEntries } from '#integrations/integration';
import type { IntegrationKind } from '#integrations/integration-kinds';
import type { DemoAgency } from '#local/demo/agencies';
import type { Services } from '#local/services';
import { mediaSources } from '#local/settings/media-sources';
import type { PortalMediaSource } from '#settings/media-source';
import { storeAdvert } from '../advert-records.ts';
import { saveIntegration } from '../entries.ts';
import { thirdPartyApps } from '../third-party-apps.ts';
import { webhooks } from '../webhooks.ts';

/** Adds integrations in all states: active, inactive and never set up. */
export function writeDemoIntegrations(services: Services, { database, realEstate, story }: DemoAgency): void {
  // This story gets no integrations at all.
  if (story === 'crowd') return;
  // Entries may be partial: `saveIntegration` fills the other fields with the defaults of the
  // kind. `K` ties the fields to the kind, so a field of another integration doesn't compile.
  const save = <K extends IntegrationKind>(kind: K, entry: Partial<IntegrationEntries[K]>): void =>
    saveIntegration(services, database, kind, entry);
  // Made from the database name, so each agency has its own.
  const api_key = `simulado-${database}`;
  save('whatsapp', {
    active: true,
    visit_notification_checked: true,
    send_invoice_to_tenant: true,
    notification_overdue_invoice_to_tenant: 3,
    notification_landlord_onlend: true,
    notification_readjustment_monthly_contract: true,
  });
  save('profile_picture', { active: true });
  save('d4sign', { active: true, api_key, docauth: true, embed_methodauth: 'whats' });
  // Shared by the bank slip and insurance entries. Data that the agency lacks becomes an empty
  // string.
  const company = {
    name_or_company_name: realEstate.company_name ?? '',
    cpf_cnpj: realEstate.legal_information?.[0]?.value ?? '',
  };
  // This story ends here, with an active bank slip but without applications, webhooks or adverts.
  if (story === 'services') {
    save('kavoriBankSlip', { active: true, status: 'active', ...company });
    return;
  }
  // Only the company's data is given, so `active` and `status` keep the defaults of a new entry.
  save('kavoriBankSlip', company);
  save('googleMaps', { active: true, api_key });
  save('openai', { active: true, api_key });
  save('crisp', { active: true, website_id: `simulado-${database}` });
  save('credPago', { active: true, api_key });
  // The form has separate fields for street and number, so the street is what comes before the
  // first comma of the agency's address: "Rua A, 10" gives "Rua A".
  save('migraSeguros', {
    active: true,
    company_name: company.name_or_company_name,
    company_register_number: '12345678000195',
    company_email: 'contato@serraazul.exemplo',
    company_phone_number: '30629000',
    company_zipcode: '01424001',
    company_address: realEstate.address?.split(',')[0] ?? '',
    company_address_number: '1050',
    company_neighborhood: realEstate.neighborhood ?? '',
    company_city: realEstate.city ?? '',
    company_state: realEstate.state ?? '',
    owner_name: 'Ana Martins',
    owner_cpf: '11144477735',
    owner_email: 'ana@serraazul.exemplo',
    bank_holder: company.name_or_company_name,
    bank_owner_document: '12345678000195',
    bank_code: '237',
    bank_agency: '0186',
    bank_account: '45210',
    bank_account_digit: '7',
  });
  // Has a key but doesn't set `active`, unlike the entries around it.
  save('devolusVistoria', { api_key });
  save('orulo', { active: true, api_key, site_publish: true });

  // Nobody has the key of this application.
  const app = {
    name: 'Painel de vendas',
    active: true,
    key_hint: 'q7Zk',
    key_hash: '',
    created_at: '2025-09-12T14:20:00.000Z',
  };
  thirdPartyApps(services).insert(database, app);
  const hooks = webhooks(services);
  hooks.insert(database, {
    name: 'Leads para o plantão',
    active: true,
    url: 'https://plantao.serraazul.exemplo/leads',
    entity: 'lead',
    event: 'create',
  });
  // The counterpart of the webhook above: switched off and without a name, so that clients have
  // both cases to show.
  hooks.insert(database, {
    name: '',
    active: false,
    url: 'https://contabilidade.exemplo/faturas',
    entity: 'invoice',
    event: 'update',
  });
  writeDemoAdverts(services, database);
}

interface DemoAdvert extends Partial<Pick<Advert, 'description' | 'status' | 'all_properties'>> {
  /**
   * How many places each plan has, by plan name. These are quantities, unlike the `places` of a
   * stored plan, which are property keys.
   */
  places?: Record<string, number>;
  /**
   * What the agency has filled in, by the name of the portal's field.
   */
  values?: Record<string, string>;
  /**
   * Only takes effect on an active advert, because `storeAdvert` keeps leads off for any other
   * status.
   */
  leads?: boolean;
}

/**
 * Keys must equal the names of the media sources, and those in `places` the names of the portal's
 * plans. A portal that isn't found is skipped, and a plan that isn't found has no effect.
 */
const ADVERTS: Record<string, DemoAdvert> = {
  ZAP: {
    description: 'Contrato anual, renova em março',
    places: { Padrão: 30, Destaque: 5, 'Super destaque': 1 },
    leads: true,
  },
  Imovelweb: {
    description: 'Plano mensal',
    places: { Simples: 15, Destacado: 2 },
    values: { 'Código do cliente': '48213' },
    leads: true,
  },
  'Olho Mágico': { all_properties: true, values: { Email: 'contato@serraazul.exemplo' } },
  VivaReal: { status: 'deleted', places: { Padrão: 10 } },
};

/**
 * Inserts new adverts without looking for existing ones, so it should run once per agency. The
 * check for duplicates belongs to the route, not to `storeAdvert`.
 */
function writeDemoAdverts(services: Services, database: string): void {
  for (const [name, { places = {}, values = {}, leads, ...own }] of Object.entries(ADVERTS)) {
    const portal = mediaSources(services)
      .all(database, { portal: true })
      .find((source) => source.name === name) as PortalMediaSource | undefined;
    if (!portal) continue;
    const advert = advertFor(portal);
    // Plans that the table doesn't name get 0. For ZAP, "Destaque" gets 5.
    const plans = advert.advert_plans.map((plan): AdvertPlan => ({
      ...plan,
      quantity: places[plan.name] ?? 0,
    }));
    // Fields without a demo value keep what the portal proposes.
    const fields = advert.settings.fields.map((field) => ({ ...field, value: values[field.name] ?? field.value }));
    // Order matters: `own` replaces the portal's defaults, then the plans and settings worked out
    // above replace both. Without `leads` the action is null, which leaves leads off on a new
    // advert.
    const whole: Advert = {
      ...advert,
      ...own,
      advert_plans: plans,
      settings: { ...advert.settings, fields },
      lead_integration_action: leads ? 'enabled' : null,
    };
    storeAdvert(services, database, whole, portal.settings.integration_type);
  }
}
