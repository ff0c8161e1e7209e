import type { RealEstate } from './real-estate';

/** A user, as the settings refer to one. */
export interface NamedUser {
  db_id: string;
  fullname: string;
}

/** A category of financial entries. */
interface CategoryChoice {
  name: string;
  subcategory: string;
}

/** The text template of an agreement. */
export interface AgreementChoice {
  text_template_key: string;
  title: string;
}

/** Defaults of new leases, and the categories that book their payments. */
export interface RentalParameters {
  interest_percent: number;
  late_payment_fine_percent: number;
  management_fee_percent: number;
  first_management_fee_percent: number;
  default_service_fee: number;
  /** How many days before its due date an invoice is made. */
  billing_days: number;
  guarantee_expiring_notify_days: number;
  insurance_expiring_notify_days: number;
  user_default: NamedUser | null;
  /** Keys of users, or "all" alone. */
  users_to_vacation_rental: string[];
  /** By kind of entry: "rent_receipt", "rent_onlending", "managed_expenses", "managed_expenses_refund". */
  categories: Record<string, CategoryChoice>;
  onlending_report_auto_send_by_email: boolean;
  /** How many rents the fire insurance covers. */
  insurance_base_value: number;
  property_damage: boolean;
  indoor_painting: boolean;
  external_painting: boolean;
  contract_fine: boolean;
}

export interface InvoiceParameters {
  /** How tenants may pay in installments, or "disabled". */
  installment: string;
}

/** Defaults of new service contracts. */
export interface ContractParameters {
  interest_percent: number;
  late_payment_fine_percent: number;
  billing_days: number;
  /** No more invoices are sent after this many days overdue. */
  invoice_sending_suspend_days: number;
  transference_data: string;
  email: string;
  user_default: NamedUser | null;
}

type GuaranteeAgreement =
  `agreement_${'residential' | 'commercial'}_${'guarantor' | 'bail' | 'credpago' | 'porto'}_default`;

/** Online renting: who is responsible, which agreements are signed, and when rents fall due. */
export interface DigitalRealEstateParameters extends Record<GuaranteeAgreement, AgreementChoice | null> {
  active: boolean;
  user_default: NamedUser | null;
  agreement_residential_default: AgreementChoice | null;
  agreement_commercial_default: AgreementChoice | null;
  take_off_keys_text: string;
  credit_approval_rate: number;
  /** How many rents the deposit is; 0 when the agency takes no deposits. */
  bail_guarantee: number;
  manual_surety_bond: string;
  /** "all" alone, or days from "1" to "30" and "last_day_of_the_month". */
  allowed_billing_days: string[];
}

export interface CodeParameters {
  /** "property" for the codes of properties. */
  code_type: string;
  /** The server generates the codes; users can't type them. */
  auto_generate: boolean;
}

export interface WatermarkParameters {
  /** Position of the watermark on the photo, such as "BOTTOM_RIGHT". */
  position: string;
  /** Transparency of the watermark in percent. */
  density: number;
  /** Store each photo without the watermark, too. */
  save_original: boolean;
}

/** Settings of the agency's web site. The site builder writes them. */
export interface SiteParameters {
  /** The part of the address between the site's domain and the property. */
  site_url_addition?: string;
  site_layout?: string;
  site_script?: { script_head: string; script_body: string };
  /** Changes with each save, so that a save based on an old copy can be refused. */
  stamp?: string;
  [more: string]: unknown;
}

/** The agency's settings as the server stores them. Groups that the agency has never saved are missing. */
export interface AgencyParameters {
  database?: string;
  /** The user id of the agency's administrator. */
  namespace_administrator?: string;
  real_estate_data?: RealEstate;
  codes?: CodeParameters[];
  rental?: Partial<RentalParameters>;
  invoice?: Partial<InvoiceParameters>;
  contract?: Partial<ContractParameters>;
  digital_real_estate?: Partial<DigitalRealEstateParameters>;
  site_params?: SiteParameters;
  watermark?: Partial<WatermarkParameters>;
  /** Refuse a contact whose phone or e-mail belongs to another contact. */
  block_duplicate_contacts?: boolean;
  /** Add an activity for each message sent. Only false turns this off. */
  save_calendar_when_send_whatsapp?: boolean;
}
