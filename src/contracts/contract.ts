import type { EntryAction } from '#contacts/contact';
import type { ContactKind } from '#contacts/contact-enums';
import { hasProperties } from '#core/agency/has-properties';
import { addYears, type Day, partsOf } from '#core/dates/day';
import { today } from '#core/dates/instant';
import type { PhoneEntry } from '#core/user/user-profile';
import { fill } from '#core/utils/fill';
import { yearAfterReadjustment } from '#leases/readjustment-day';
import type { FormerPrice } from '#leases/rent';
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
  emails?: string[];
  profile_image_url: string | null;
  phone: Pick<PhoneEntry, 'country_code' | 'number'>[];
  /** Formatted. Persons have a CPF, organizations a CNPJ. */
  cpf?: string;
  cnpj?: string;
  /** Exactly one contact pays the invoices. */
  payer: boolean;
}

/** An additional amount on the next invoices. */
export interface ContractItem {
  /** Missing for new items. */
  db_id?: string;
  action?: EntryAction;
  description: string;
  /** Negative for a discount. */
  value: number;
  due_date: Day;
  start_date: Day;
  /** Whether the item is on several invoices. On the next one it is number `repeat_index` of `repeat_total`. */
  recurrent: boolean;
  repeat_total: number;
  repeat_index: number;
  /** The discount is only valid if the customer pays by the due date. */
  until_due_date: boolean;
}

/** An insurance or another service attached to the contract. */
export interface ContractInsurance {
  action?: EntryAction;
  /** Free text or a translation key. */
  description: string;
  start_at: Day;
  end_at: Day;
  value: number;
  notes: string;
  /** Entered by hand, or hired from the partner insurer. Only the insurer can change the latter. */
  source: 'kavori' | 'migra';
  /** The value insured against fire. */
  base_value: number;
  company_type: string;
  installments?: number;
  installment_value?: number;
  /** Set once the insurance is hired. */
  insurance_id?: string | null;
  /** True if the local services only simulate the insurer. */
  simulated?: boolean;
}

/** The automatic messages to the contacts. */
export interface ContractNotificationSettings {
  send_invoice_to_contact: boolean;
  send_overdue_notification_to_contact: boolean;
  send_insurance_close_due_date_to_contact: boolean;
  send_invoice_to_contact_whatsapp: boolean;
  send_notification_readjustment: boolean;
  send_whatsapp_notification_readjustment: boolean;
}

export interface ContractChecklistItem {
  /** Free text of the agency. */
  name: string;
  checked: boolean;
  label?: string;
}

/** A contract between the agency and its customers: a subscription, or the sale of a property in installments. */
export interface Contract {
  /** Null for a new contract. */
  db_id: string | null;
  /** The short number that users see. */
  code: string | null;
  created_at: string | null;
  has_invoice: boolean;
  source: string;
  checklist: ContractChecklistItem[];

  contract_type: ContractType;
  status: ContractStatus;
  /**
   * The day since which the contract hasn't been running, or empty if it never was. Running contracts don't have it, and
   * some servers don't send it.
   */
  inactive_since?: Day;
  /** Empty for sales. */
  description: string;

  start_at: Day;
  end_at: Day;
  /** Months of a monthly contract, days of a daily one, installments of a sale. */
  duration: number;
  duration_type: string;
  /** Continues after its end. */
  indeterminate: boolean;

  /** The total: the price of a month, day or installment, times the duration. */
  value: number;
  monthly_value: number;
  /** The monthly value of periods that begin before a day, if `monthly_value` counts only from then. */
  former_price?: FormerPrice | null;
  daily_value: number;
  /** The contract had already started when it was entered. `initial_value` is its total at the start. */
  in_progress: boolean;
  initial_value: number;
  current_installment: number;
  /**
   * Sales only: how many installments have been billed, including later ones than the current. Some servers don't send
   * it.
   */
  installments_billed?: number;
  /** "1" to "30", or the last day of the month. */
  due_day: string;
  billing_mode: ContractBillingModeEnum;
  /** The price index for the yearly readjustment; null until the user chooses. */
  annual_readjustment: { name: string; db_id: string | null } | null;
  last_annual_readjustment_at: Day;
  /** Bills the first, partial period together with the following month. */
  proportional_in_next_invoice: boolean;

  /** Null for a new contract. */
  next_invoice: ContractNextInvoiceEnum | null;
  /** The billed period of the next invoice, or null if there won't be another. */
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
  /** Per day. */
  interest_percent_late_payment: number;
  /** Whether the agency issues service invoices (notas fiscais), and sends them with the contract's invoices. */
  nota_fiscal: boolean;
  send_nota_fiscal_in_invoice_create: boolean;
  /** Whether the contract is part of DIMOB, the yearly tax declaration of real-estate agencies. */
  include_in_dimob: boolean;

  contacts: ContractContact[];
  /** The sold property. */
  property: Partial<Property> | null;
  /** Newest first. */
  insurances: ContractInsurance[];
  items: ContractItem[];
  notification: ContractNotificationSettings;
}

export interface ContractListReply {
  contracts: Contract[];
  /** The number on all pages. */
  count: number;
  value_total?: number;
  cursor?: string;
}

export interface ContractSearchParams {
  search_text?: string;
  /** A field such as "contact_fullname"; empty to search all of them. */
  search_type?: string | null;
  contact_id?: string;
  contact_type?: string;
}

/** The option for contracts without a price index. */
export const WITHOUT_READJUSTMENT = { name: 'without_readjustment', db_id: null };

const notices: ContractNotificationSettings = {
  send_invoice_to_contact: true,
  send_overdue_notification_to_contact: true,
  send_insurance_close_due_date_to_contact: true,
  send_invoice_to_contact_whatsapp: false,
  send_notification_readjustment: false,
  send_whatsapp_notification_readjustment: false,
};

/** Fills every known field. */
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
    next_invoice: null,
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

/** The defaults of a new contract. Its price index is chosen once the list of indexes was read. */
export function newContract(accountType: string, start = today()): Contract {
  const contract_type = !hasProperties(accountType) ? 'monthly_signature' : 'sale';
  return { ...fillContract({ start_at: start, contract_type }), ...firstReference(start), annual_readjustment: null };
}

/** The total that was agreed at the start. Readjustments have changed the value of contracts older than a year. */
export function agreedValue({
  in_progress,
  start_at,
  last_annual_readjustment_at: last,
  initial_value,
  value,
}: Pick<Contract, 'in_progress' | 'start_at' | 'last_annual_readjustment_at' | 'initial_value' | 'value'>): number {
  return (in_progress || last > start_at) && initial_value ? initial_value : value;
}

type Indexed = Pick<
  Contract,
  'status' | 'contract_type' | 'annual_readjustment' | 'last_annual_readjustment_at' | 'in_progress' | 'created_at'
>;

/** The day of the next readjustment, or null for contracts without a price index. */
export function nextReadjustment(contract: Indexed): Day | null {
  const { status, contract_type, annual_readjustment } = contract;
  const follows = status === 'active' && contract_type !== 'daily_signature' && !!annual_readjustment?.db_id;
  return follows ? yearAfterReadjustment(contract) : null;
}
