import type { IntegrationStatus } from './integration-kinds';

/** How a stored key begins when the server shows it. */
export const HIDDEN_KEY = '••••••••';

/** The agency's connection to a partner service. Each kind adds what its partner needs. */
export interface Integration {
  /** Its translation key, and the name of its picture. */
  name: string;
  active: boolean;
  /** The partner's key; empty while there is none, and for users who may not change the entry. */
  api_key: string;
  /** Whether the signed-in user may change the entry. The server says it. */
  admin: boolean;
}

export interface DevolusVistoria extends Integration {
  sync_type: 'sync_properties_with_lease' | 'sync_all_properties';
  /** Asks for the properties to be sent now. */
  sync_devolus: boolean;
}

export interface GoogleAnalytics extends Integration {
  property_id: string;
  measurement_id: string;
  tag_manager_id: string;
  /** Who must be let into the agency's statistics. */
  service_account_email: string;
}

export interface MailChimp extends Integration {
  audience_id: string;
  server_prefix: string;
}

/** A financial account of the agency, as entries link one. */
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
  /** By purpose: "bank_fee". */
  categories: Record<string, { name: string; [more: string]: unknown } | null>;
}

export interface CredPago extends Integration {
  /** The firm among the agency's contacts. */
  organization_default: { db_id: string; contact_type: string; name?: string } | null;
}

/** What the insurer registers an agency with. */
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
  /** How signers prove who they are. */
  embed_methodauth: 'email' | 'sms' | 'whats';
}

/** The numbering of the invoices that a city hall receives. */
export interface ENotasSettings {
  sequencialLoteNFe: number;
  sequencialNFe: number;
  serieNFe: string;
  /** The agency's login, at a city hall that asks for one. */
  usuarioAcessoProvedor: string;
  senhaAcessoProvedor: string;
  tokenAcessoProvedor: string;
}

/** The names are the provider's. */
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
  /** Its password goes to the provider with the file, and is kept nowhere. */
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

/** Which messages the agency sends by WhatsApp. A count or a number of days of 0 means none. */
export interface Whatsapp extends Integration {
  property_owner_review: boolean;
  property_match_buy: number;
  property_match_rent: number;
  property_match_vacation_rental: number;
  visit_notification_checked: boolean;
  /** Uids, or "all" alone. */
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

/** A network of new buildings whose properties come into the agency's own list. */
export interface ListingNetwork extends Integration {
  /** Stands before the codes of the network's properties. */
  description_key: string;
  site_publish: boolean;
  video_insert: boolean;
}

/** What sends one user to the sign-in of the network of buildings. */
export interface OruloDetails {
  client_id: string;
  /** Hidden: it only tells that there is one. */
  client_secret: string;
  /** Tells our service, on the way back, who it is. */
  token_params: string;
  authorized_at?: string | null;
}

export interface KavoriBankSlip extends Integration {
  status: IntegrationStatus;
  /** Asks for the approval with this write. */
  request_authorization: boolean;
  bank_slip_fee: number;
  bank_slip_split: number;
  pix: { pix_key_type: 'cpf_cnpj' | 'phone' | 'email' | 'key_random'; pix_key: string };
  name_or_company_name: string;
  cpf_cnpj: string;
  account: LinkedAccount | null;
}

/** The text template that one of a property's texts is written with. */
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
  /** The agency's place at the support-chat service; empty until the two are linked. */
  website_id: string;
}

export interface ProfilePicture extends Integration {
  /** Counted by the server. */
  contacts_without_profile_image: number;
  /** Looks up the pictures of all contacts with this write. */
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

/** The agency's integrations by kind. One that is missing counts as not set up. */
export type Integrations = Partial<IntegrationEntries>;
