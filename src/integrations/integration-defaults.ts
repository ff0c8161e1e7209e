/*
 * Supplies complete entries for the agency's integrations, so that forms and lists need not deal
 * with missing fields. A table holds one blank entry per kind, built from small shared pieces.
 * fillIntegration lays given data over the blank entry of a kind, and newENotas uses it to start
 * the invoice settings from the agency's own data. The blank entries are module-wide objects that
 * callers can receive directly, so they must be copied before a change and never altered in place.
 */
import { fill } from '#core/utils/fill';
import type { RealEstate } from '#core/agency/real-estate';
import type {
  ENotas,
  ENotasSettings,
  Integration,
  IntegrationEntries,
  IntegrationName,
  ListingNetwork,
} from './integration';
import type { IntegrationKind } from './integration-kinds';

/**
 * The fields that all kinds share. The name is not the kind: the entry under mailChimp is named
 * "mailchimp". Both flags start as false, so a blank entry counts as inactive and as one that the
 * user may not change.
 */
const entry = (name: IntegrationName): Integration => ({ name, active: false, api_key: '', admin: false });
/**
 * The spread creates a new object for each call, so the two networks, orulo and dwv, don't share
 * an entry.
 */
const network = (name: IntegrationName): ListingNetwork => ({
  ...entry(name),
  description_key: '',
  site_publish: false,
  video_insert: false,
});
/**
 * One object stands for both the homologacao and the producao settings of the blank eNotas entry.
 * A change in place to one would show up in the other.
 */
const numbering: ENotasSettings = {
  sequencialLoteNFe: 1,
  sequencialNFe: 1,
  serieNFe: 'NF',
  usuarioAcessoProvedor: '',
  senhaAcessoProvedor: '',
  tokenAcessoProvedor: '',
};
/**
 * Shared by all four templates of the blank openai entry, so it must be replaced as a whole and
 * not edited.
 */
const noTemplate = { name: '', db_key: '' };

/** The initial state of each integration. */
export const newIntegrations: IntegrationEntries = {
  devolusVistoria: { ...entry('devolus_vistoria'), sync_type: 'sync_properties_with_lease', sync_devolus: false },
  googleAnalytics: {
    ...entry('google_analytics'),
    property_id: '',
    measurement_id: '',
    tag_manager_id: '',
    service_account_email: '',
  },
  googleMaps: entry('google_maps'),
  kavoriERP: entry('kavori_erp'),
  mailChimp: { ...entry('mailchimp'), audience_id: '', server_prefix: '' },
  PJBank: {
    ...entry('PJBank'),
    credential: '',
    webhook_key: '',
    transference_fee: 4,
    transference_split: 1.5,
    account: null,
    account_type: 'digital_account',
    categories: {},
  },
  credPago: { ...entry('credpago'), organization_default: null },
  migraSeguros: {
    ...entry('migraseguros'),
    system_id: '13',
    broker_id: '1',
    installments_number: 3,
    assistance_default: 'basic',
    company_name: '',
    company_type: null,
    company_register_number: '',
    company_phone_ddd: 11,
    company_phone_number: '',
    company_email: '',
    business_type: 'IMOB',
    secovi: 'N',
    company_address: '',
    company_address_number: '',
    company_zipcode: '',
    company_neighborhood: '',
    company_city: '',
    company_state: '',
    company_patrimony: 0,
    company_main_activity: '',
    company_state_registration: '',
    owner_name: '',
    owner_cpf: '',
    owner_email: '',
    owner_phone_ddd: null,
    owner_phone_number: '',
    bank_holder: '',
    bank_code: '',
    bank_agency: '',
    bank_account: '',
    bank_account_digit: '',
    bank_account_type: 'J',
    bank_owner_document: '',
    bank_owner: 10,
    payment_day: 5,
  },
  d4sign: { ...entry('d4sign'), docauth: false, docauthandselfie: false, embed_methodauth: 'email' },
  eNotas: {
    ...entry('eNotas'),
    producao: false,
    email: null,
    telefoneComercial: null,
    razaoSocial: null,
    nomeFantasia: null,
    cnpj: null,
    inscricaoMunicipal: null,
    endereco: {
      cep: null,
      logradouro: null,
      complemento: null,
      bairro: null,
      cidade: null,
      uf: null,
      codigoIbgeUf: 0,
      codigoIbgeCidade: 0,
      pais: 'Brasil',
    },
    configuracoesNFSeHomologacao: numbering,
    configuracoesNFSeProducao: numbering,
    certificadoDigital: {},
    emissaoTipo: 'repasse',
    enviarEmailCliente: false,
    permiteCancelamento: false,
    regimeEspecialTributacao: null,
    descricaoServico: '',
    codigoServicoMunicipal: '',
    itemListaServicoLC116: '',
    aliquotaIss: 0,
    valorIr: 0,
    valorCofins: 0,
    valorPis: 0,
    valorCsll: 0,
    valorInss: 0,
  },
  whatsapp: {
    ...entry('whatsapp'),
    property_owner_review: false,
    property_match_buy: 0,
    property_match_rent: 0,
    property_match_vacation_rental: 0,
    visit_notification_checked: false,
    users_allowed_send_notification_visit: ['all'],
    send_invoice_to_tenant: false,
    notification_overdue_invoice_to_tenant: 0,
    notification_overdue_invoice_to_sponsor: 0,
    notification_guarantee_renovation: false,
    notification_insurance_renovation: false,
    notification_landlord_onlend: false,
    notification_readjustment_sale_contract: false,
    notification_readjustment_monthly_contract: false,
    notification_readjustment_lease: false,
  },
  orulo: network('orulo'),
  kavoriBankSlip: {
    ...entry('kavori_bank_slip'),
    status: 'inactive',
    request_authorization: false,
    bank_slip_fee: 0,
    bank_slip_split: 0,
    pix: { pix_key_type: 'cpf_cnpj', pix_key: '' },
    name_or_company_name: '',
    cpf_cnpj: '',
    account: null,
  },
  dwv: network('dwv'),
  openai: {
    ...entry('openai'),
    template_description: noTemplate,
    template_site_description: noTemplate,
    template_site_title: noTemplate,
    template_site_meta_description: noTemplate,
  },
  crisp: { ...entry('crisp'), website_id: '' },
  profile_picture: { ...entry('profile_picture'), contacts_without_profile_image: 0, sync_all: false },
};

/** An entry with all fields filled in, for its form. */
export function fillIntegration<K extends IntegrationKind>(
  kind: K,
  given: Partial<IntegrationEntries[K]> = {},
): IntegrationEntries[K] {
  // The blank entry decides which defaults apply. With kind "migraSeguros" and only company_name
  // "Serra" given, the result keeps "Serra" and takes payment_day 5 from here.
  const blank = newIntegrations[kind];
  // The first pass covers the entry's own fields, and its nested objects are the input of the
  // second pass below. That pass picks its groups by the blank value: pix and endereco qualify,
  // but account, which is null in the blank entry, and the list
  // users_allowed_send_notification_visit don't. These stay as this line returns them.
  const filled = fill(blank, given);
  // Fill in nested objects, such as an address, in the same way.
  const groups = Object.entries(blank)
    .filter(([, value]) => value && typeof value === 'object' && !Array.isArray(value))
    .map(([name, group]) => [name, fill(group as object, filled[name as keyof typeof filled] as object)]);
  // The groups must be spread last, so that each completed group replaces the possibly incomplete
  // one in filled. The result is a new object, and the blank entry keeps its own values.
  return { ...filled, ...Object.fromEntries(groups) };
}

/** The initial settings for service invoices, with the agency's data filled in. */
export function newENotas(agency: RealEstate | undefined): ENotas {
  // Without agency data this returns the shared blank entry itself, not a copy.
  if (!agency) return newIntegrations.eNotas;
  // Looks up a legal detail by its exact name, including accents and capitals. A missing list, a
  // missing name and a missing value all give null, which is also the blank value of these fields.
  const legal = (name: string): string | null =>
    agency.legal_information?.find((one) => one.name === name)?.value ?? null;
  // Only the first email address and the first phone number are used, and an empty list gives
  // null. Partial makes only the top-level fields optional, so endereco must already be a complete
  // address; the inner fill provides that. With only zip_code "01424-001" known, cep gets that
  // value, while cidade stays null and pais stays "Brasil".
  return fillIntegration('eNotas', {
    email: agency.email?.[0] ?? null,
    telefoneComercial: agency.phone?.[0]?.number ?? null,
    razaoSocial: agency.company_name ?? null,
    nomeFantasia: agency.trade_mark ?? null,
    cnpj: legal('CNPJ'),
    inscricaoMunicipal: legal('Inscrição Municipal'),
    endereco: fill(newIntegrations.eNotas.endereco, {
      cep: agency.zip_code,
      logradouro: agency.address,
      complemento: agency.address_complement,
      bairro: agency.neighborhood,
    }),
  });
}
