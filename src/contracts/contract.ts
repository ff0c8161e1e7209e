import type { EntryAction } from '#contacts/contact';
import type { ContactKind } from '#contacts/contact-enums';
import { hasProperties } from '#core/agency/has-properties';
import { addYears, type Day, partsOf } from '#core/dates/day';
import { today } from '#core/dates/instant';
import type { PhoneEntry } from '#core/user/user-profile';
import { fill } from '#core/utils/fill';
import type { Property } from '#properties/property';
import type {
  ContractBillingModeEnum,
  ContractNextInvoiceEnum,
  ContractReceiptMethod,
  ContractStatus,
  ContractType,
} from './contract-enums';
import { firstReference } from '#contracts/next-invoice';

/** A customer of a contract. */
export interface ContractContact {
  db_id: string;
  code: string;
  type: ContactKind;
  name: string;
  fullname: string;
  email: string;
  profile_image_url: string | null;
  phone: Pick<PhoneEntry, 'country_code' | 'number'>[];
  /** Of persons and of organizations, as people write them. */
  cpf?: string;
  cnpj?: string;
  /** Pays the invoices. One of them does. */
  payer: boolean;
}

/** An amount on the next invoices, besides the contract's own. */
export interface ContractItem {
  /** Of an item that the server knows. */
  db_id?: string;
  action?: EntryAction;
  description: string;
  /** Below zero for a discount. */
  value: number;
  due_date: Day;
  start_date: Day;
  /** Stands on several invoices; the next one is number `repeat_index` of `repeat_total`. */
  recurrent: boolean;
  repeat_total: number;
  repeat_index: number;
  /** The customer gets the discount only by paying until the due date. */
  until_due_date: boolean;
}

/** An insurance, or something else that goes with the contract. */
export interface ContractInsurance {
  action?: EntryAction;
  /** The user's own words, or a translation key. */
  description: string;
  start_at: Day;
  end_at: Day;
  value: number;
  notes: string;
  /** Entered by hand, or hired from the partner insurer, who alone changes it. */
  source: 'kavori' | 'migra';
  /** What is insured against fire. */
  base_value: number;
  company_type: string;
  installments: number;
  installment_value: number;
  /** Set once the insurance is hired. */
  insurance_id: string | null;
  /** No insurer was asked: this machine answers in its place. */
  simulated?: boolean;
}

/** Which notices the contacts get. */
export interface ContractNotificationSettings {
  send_invoice_to_contact: boolean;
  send_overdue_notification_to_contact: boolean;
  send_insurance_close_due_date_to_contact: boolean;
  send_invoice_to_contact_whatsapp: boolean;
  send_notification_readjustment: boolean;
  send_whatsapp_notification_readjustment: boolean;
}

/** A step on the way to a complete contract. */
export interface ContractChecklistItem {
  /** The agency's words. */
  name: string;
  checked: boolean;
  label?: string;
}

/** An agreement of the agency with its customers, billed through invoices: a subscription, or the sale of a property in installments. */
export interface Contract {
  /** Null until the server knows the contract. */
  db_id: string | null;
  /** The short number that users see. */
  code: string | null;
  created_at: string | null;
  has_invoice: boolean;
  source: string;
  checklist: ContractChecklistItem[];

  contract_type: ContractType;
  status: ContractStatus;
  /** Sales have none. */
  description: string;

  start_at: Day;
  end_at: Day;
  /** Months of a monthly contract, days of a daily one, installments of a sale. */
  duration: number;
  duration_type: string;
  /** Runs on past its end. */
  indeterminate: boolean;

  /** Of the whole contract: what a month, a day or an installment costs, times the duration. */
  value: number;
  monthly_value: number;
  daily_value: number;
  /** The contract was running already when it was entered, and was worth this much when it began. */
  in_progress: boolean;
  initial_value: number;
  current_installment: number;
  /** Of a sale, where the server tells it: how many installments have been billed, also behind the current one. */
  installments_billed?: number;
  /** "1" to "30", or the last day of the month. */
  due_day: string;
  billing_mode: ContractBillingModeEnum;
  /** The price index that the value follows; null while nobody has chosen. */
  annual_readjustment: { name: string; db_id: string | null } | null;
  last_annual_readjustment_at: Day;
  /** The first, partial period is billed together with the month after it. */
  proportional_in_next_invoice: boolean;

  next_invoice: ContractNextInvoiceEnum;
  /** What the next invoice is for. Null once there is none to come. */
  next_invoice_start_at: Day | null;
  next_invoice_end_at: Day | null;
  next_invoice_due_date: Day | null;
  next_invoice_value: number;
  next_invoice_generate_days_before: number;
  next_invoice_generate_in: Day | null;

  receipt_method: ContractReceiptMethod;
  fine_charge: boolean;
  fine_percent_late_payment: number;
  interest_charge: boolean;
  /** For each day. */
  interest_percent_late_payment: number;
  /** The agency issues service invoices, and sends them along. */
  nota_fiscal: boolean;
  send_nota_fiscal_in_invoice_create: boolean;
  /** Goes into the yearly declaration of real-estate activities. */
  include_in_dimob: boolean;

  contacts: ContractContact[];
  /** What a sale is about. */
  property: Partial<Property> | null;
  /** The newest first. */
  insurances: ContractInsurance[];
  items: ContractItem[];
  notification: ContractNotificationSettings;
}

export interface ContractListReply {
  contracts: Contract[];
  /** Of all pages. */
  count: number;
  value_total?: number;
  cursor?: string;
}

export interface ContractSearchParams {
  search_text?: string;
  /** A field such as "contact_fullname", or nothing for all of them. */
  search_type?: string | null;
  contact_id?: string;
  contact_type?: string;
}

/** The choice that isn't an index. */
export const WITHOUT_READJUSTMENT = { name: 'without_readjustment', db_id: null };

const notices: ContractNotificationSettings = {
  send_invoice_to_contact: true,
  send_overdue_notification_to_contact: true,
  send_insurance_close_due_date_to_contact: true,
  send_invoice_to_contact_whatsapp: false,
  send_notification_readjustment: false,
  send_whatsapp_notification_readjustment: false,
};

/** A given contract with every known field. */
export function fillContract(given: Partial<Contract> = {}): Contract {
  const start = given.start_at ?? today();
  const { day } = partsOf(start);
  const defaults: Contract = {
    db_id: null,
    code: null,
    created_at: null,
    has_invoice: false,
    source: '',
    checklist: [],
    contract_type: 'sale',
    status: 'active',
    description: '',
    start_at: start,
    end_at: addYears(start, 1),
    duration: 12,
    duration_type: 'month',
    indeterminate: true,
    value: 0,
    monthly_value: 0,
    daily_value: 0,
    in_progress: false,
    initial_value: 0,
    current_installment: 1,
    due_day: String(Math.min(day, 30)),
    billing_mode: 'normal',
    annual_readjustment: WITHOUT_READJUSTMENT,
    last_annual_readjustment_at: start,
    proportional_in_next_invoice: false,
    next_invoice: '',
    next_invoice_start_at: null,
    next_invoice_end_at: null,
    next_invoice_due_date: null,
    next_invoice_value: 0,
    next_invoice_generate_days_before: 10,
    next_invoice_generate_in: null,
    receipt_method: 'bank_slip',
    fine_charge: true,
    fine_percent_late_payment: 0,
    interest_charge: true,
    interest_percent_late_payment: 0,
    nota_fiscal: false,
    send_nota_fiscal_in_invoice_create: false,
    include_in_dimob: false,
    contacts: [],
    property: null,
    insurances: [],
    items: [],
    notification: notices,
  };
  return { ...fill(defaults, given), notification: fill(notices, given.notification) };
}

/** What a new contract starts with. Its price index is chosen once the list of them is there. */
export function newContract(accountType: string, start = today()): Contract {
  const contract_type = !hasProperties(accountType) ? 'monthly_signature' : 'sale';
  return { ...fillContract({ start_at: start, contract_type }), ...firstReference(start), annual_readjustment: null };
}
