import type { RealEstate } from './real-estate';

/** A user as settings name one. */
export interface NamedUser {
  db_id: string;
  fullname: string;
}

/** A category of financial entries. */
interface CategoryChoice {
  name: string;
  subcategory: string;
}

/** A text template that an agreement is written from. */
export interface AgreementChoice {
  text_template_key: string;
  title: string;
}

/** What new leases start with, and how their money is booked. */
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
  /** A fire insurance covers this many rents. */
  insurance_base_value: number;
  property_damage: boolean;
  indoor_painting: boolean;
  external_painting: boolean;
  contract_fine: boolean;
}

export interface InvoiceParameters {
  /** How tenants may pay in installments; "disabled" when they may not. */
  installment: string;
}

/** What new service contracts start with. */
export interface ContractParameters {
  interest_percent: number;
  late_payment_fine_percent: number;
  billing_days: number;
  /** After so many overdue days no further invoice is sent. */
  invoice_sending_suspend_days: number;
  transference_data: string;
  email: string;
  user_default: NamedUser | null;
}

type GuaranteeAgreement =
  `agreement_${'residential' | 'commercial'}_${'guarantor' | 'bail' | 'credpago' | 'porto'}_default`;

/** Renting online: who answers, which agreements are signed and when rents fall due. */
export interface DigitalRealEstateParameters extends Record<GuaranteeAgreement, AgreementChoice | null> {
  active: boolean;
  user_default: NamedUser | null;
  agreement_residential_default: AgreementChoice | null;
  agreement_commercial_default: AgreementChoice | null;
  take_off_keys_text: string;
  credit_approval_rate: number;
  /** How many rents are deposited; 0 when deposits aren't taken. */
  bail_guarantee: number;
  manual_surety_bond: string;
  /** "all" alone, or days from "1" to "30" and "last_day_of_the_month". */
  allowed_billing_days: string[];
}

export interface CodeParameters {
  /** "property" for the codes of properties. */
  code_type: string;
  /** The server counts the codes; nobody types them. */
  auto_generate: boolean;
}

export interface WatermarkParameters {
  /** Where on the photo the mark stands, such as "BOTTOM_RIGHT". */
  position: string;
  /** How much of the photo shows through, in percent. */
  density: number;
  /** Each photo is also kept without the mark. */
  save_original: boolean;
}

/** The settings of the agency's web site, which its builder owns. */
export interface SiteParameters {
  /** Stands between the site's domain and a property's address. */
  site_url_addition?: string;
  site_layout?: string;
  site_script?: { script_head: string; script_body: string };
  /** Another one with each save, so that nobody overwrites what they haven't seen. */
  stamp?: string;
  [more: string]: unknown;
}

/** The agency's settings as the server keeps them. A group that the agency never saved is absent. */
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
  /** A contact with the phone or e-mail of another is refused. */
  block_duplicate_contacts?: boolean;
  /** Only an agency that says no keeps no activity of what was sent. */
  save_calendar_when_send_whatsapp?: boolean;
}
