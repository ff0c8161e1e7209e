import type { KeyPart, TextKey } from '#core/language/key-part';
import type { IntegrationStatus } from './integration-kinds';

/** The server replaces the beginning of stored keys with this text. */
export const HIDDEN_KEY = '••••••••';

/** The translation key of a partner's name, and the name of its picture. Its description has the suffix "_summary". */
export type IntegrationName = TextKey & KeyPart<'', '_summary'>;

/** The agency's connection to a partner service. Each kind adds the fields that its partner needs. */
export interface Integration {
  name: IntegrationName | (string & {});
  active: boolean;
  /** The partner's key. Empty if there is none, and for users who may not change the entry. */
  api_key: string;
  /** Whether the signed-in user may change the entry. Set by the server. */
  admin: boolean;
}

export interface DevolusVistoria extends Integration {
  sync_type: 'sync_properties_with_lease' | 'sync_all_properties';
  /** Sends the properties with this save. */
  sync_devolus: boolean;
}

export interface GoogleAnalytics extends Integration {
  property_id: string;
  measurement_id: string;
  tag_manager_id: string;
  /** The account to which the agency must give access to its statistics. */
  service_account_email: string;
}

export interface MailChimp extends Integration {
  audience_id: string;
  server_prefix: string;
}

/** A financial account of the agency that an integration uses. */
export interface LinkedAccount {
  db_id: string | number;
  name: string;
}

export interface PJBank extends Integration {
  credential: string;
  webhook_key: string;
  transference_fee: number;
  transference_split: number;
  account: LinkedAccount | null;
  account_type: 'digital_account' | 'receipt_account';
  /** By purpose, such as "bank_fee". */
  categories: Record<string, { name: string; [more: string]: unknown } | null>;
}

export interface CredPago extends Integration {
  /** The company's record among the agency's contacts. */
  organization_default: { db_id: string; contact_type: string; name?: string } | null;
}

/** The data with which the agency is registered at the insurer. */
export interface MigraSeguros extends Integration {
  system_id: string;
  broker_id: string;
  installments_number: number;
  assistance_default: string;
  company_name: string;
  company_type: string | null;
  company_register_number: string;
  company_phone_ddd: number | null;
  company_phone_number: string;
  company_email: string;
  business_type: string;
  secovi: string;
  company_address: string;
  company_address_number: string;
  company_zipcode: string;
  company_neighborhood: string;
  company_city: string;
  company_state: string;
  company_patrimony: number;
  company_main_activity: string;
  company_state_registration: string;
  owner_name: string;
  owner_cpf: string;
  owner_email: string;
  owner_phone_ddd: number | null;
  owner_phone_number: string;
  bank_holder: string;
  bank_code: string;
  bank_agency: string;
  bank_account: string;
  bank_account_digit: string;
  bank_account_type: string;
  bank_owner_document: string;
  bank_owner: number;
  payment_day: number;
}

export interface D4sign extends Integration {
  docauth: boolean;
  docauthandselfie: boolean;
  /** How signers prove their identity. */
  embed_methodauth: 'email' | 'sms' | 'whats';
}

/** The numbers of the invoices that are sent to the city hall. */
export interface ENotasSettings {
  sequencialLoteNFe: number;
  sequencialNFe: number;
  serieNFe: string;
  /** The agency's login, for city halls that need one. */
  usuarioAcessoProvedor: string;
  senhaAcessoProvedor: string;
  tokenAcessoProvedor: string;
}

/** The field names are those of the provider. */
export interface ENotas extends Integration {
  producao: boolean;
  email: string | null;
  telefoneComercial: string | null;
  razaoSocial: string | null;
  nomeFantasia: string | null;
  cnpj: string | null;
  inscricaoMunicipal: string | null;
  endereco: {
    cep: string | null;
    logradouro: string | null;
    complemento: string | null;
    bairro: string | null;
    cidade: string | null;
    uf: string | null;
    codigoIbgeUf: number;
    codigoIbgeCidade: number;
    pais: string;
  };
  configuracoesNFSeHomologacao: ENotasSettings;
  configuracoesNFSeProducao: ENotasSettings;
  /** The password is only sent to the provider with the file, and never stored. */
  certificadoDigital: { nome?: string; blob_key?: string; recusado?: boolean };
  emissaoTipo: string;
  enviarEmailCliente: boolean;
  permiteCancelamento: boolean;
  regimeEspecialTributacao: string | null;
  descricaoServico: string;
  codigoServicoMunicipal: string;
  itemListaServicoLC116: string;
  aliquotaIss: number;
  valorIr: number;
  valorCofins: number;
  valorPis: number;
  valorCsll: number;
  valorInss: number;
}

/** The messages that the agency sends by WhatsApp. 0 switches off a message with a number of properties or days. */
export interface Whatsapp extends Integration {
  property_owner_review: boolean;
  property_match_buy: number;
  property_match_rent: number;
  property_match_vacation_rental: number;
  visit_notification_checked: boolean;
  /** Uids, or only "all". */
  users_allowed_send_notification_visit: string[];
  send_invoice_to_tenant: boolean;
  notification_overdue_invoice_to_tenant: number;
  notification_overdue_invoice_to_sponsor: number;
  notification_guarantee_renovation: boolean;
  notification_insurance_renovation: boolean;
  notification_landlord_onlend: boolean;
  notification_readjustment_sale_contract: boolean;
  notification_readjustment_monthly_contract: boolean;
  notification_readjustment_lease: boolean;
}

/** Whether the agency tells contacts of this user's appointments by WhatsApp. */
export function tellsByWhatsApp(integration: Whatsapp | undefined, uid = ''): boolean {
  const { active, visit_notification_checked, users_allowed_send_notification_visit } = integration ?? {};
  const allowed = users_allowed_send_notification_visit?.some((one) => one === 'all' || one === uid);
  return !!(active && visit_notification_checked && allowed);
}

/** A network of new buildings, whose properties are added to the agency's own list. */
export interface ListingNetwork extends Integration {
  /** The prefix for the codes of the network's properties. */
  description_key: string;
  site_publish: boolean;
  video_insert: boolean;
}

/** The data for signing a user in to the network of buildings. */
export interface OruloDetails {
  client_id: string;
  /** Hidden: it only shows that there is one. */
  client_secret: string;
  /** Identifies the user when the network redirects back to our service. */
  token_params: string;
  authorized_at?: string | null;
}

export interface KavoriBankSlip extends Integration {
  status: IntegrationStatus;
  /** Requests the bank's approval with this save. */
  request_authorization: boolean;
  bank_slip_fee: number;
  bank_slip_split: number;
  pix: { pix_key_type: 'cpf_cnpj' | 'phone' | 'email' | 'key_random'; pix_key: string };
  name_or_company_name: string;
  cpf_cnpj: string;
  account: LinkedAccount | null;
}

/** The text template for one of a property's texts. */
interface AiTemplateChoice {
  name: string;
  db_key: string;
}

export interface OpenAi extends Integration {
  template_description: AiTemplateChoice;
  template_site_description: AiTemplateChoice;
  template_site_title: AiTemplateChoice;
  template_site_meta_description: AiTemplateChoice;
}

export interface Crisp extends Integration {
  /** The agency's key at the support-chat service. Empty until it is linked. */
  website_id: string;
}

export interface ProfilePicture extends Integration {
  /** Counted by the server. */
  contacts_without_profile_image: number;
  /** Searches for pictures of all contacts with this save. */
  sync_all: boolean;
}

export interface IntegrationEntries {
  devolusVistoria: DevolusVistoria;
  googleAnalytics: GoogleAnalytics;
  googleMaps: Integration;
  kavoriERP: Integration;
  mailChimp: MailChimp;
  PJBank: PJBank;
  credPago: CredPago;
  migraSeguros: MigraSeguros;
  d4sign: D4sign;
  eNotas: ENotas;
  whatsapp: Whatsapp;
  orulo: ListingNetwork;
  kavoriBankSlip: KavoriBankSlip;
  dwv: ListingNetwork;
  openai: OpenAi;
  crisp: Crisp;
  profile_picture: ProfilePicture;
}

/** The agency's integrations by kind. A missing one was never set up. */
export type Integrations = Partial<IntegrationEntries>;
