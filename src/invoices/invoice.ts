import type { Day } from '#core/dates/day';
import { today } from '#core/dates/instant';
import { sumMoney } from '#core/money/money';
import type { PhoneEntry } from '#core/user/user-profile';
import { fill } from '#core/utils/fill';
import type { LeaseItemBehavior } from '#leases/lease-enums';
import type { LeaseItem } from '#leases/lease-item';
import type { InvoiceReceiptMethod, InvoiceStatus } from './invoice-enums';

export interface InvoiceContact {
  db_id: string;
  code: string;
  type: string;
  name: string;
  email: string;
  phones?: PhoneEntry[];
  profile_image_url: string | null;
}

/** One line of an invoice: the rent, a month of a contract, or what comes on top. */
export interface InvoiceItem {
  description: string;
  /** Below zero for what lowers the invoice. */
  value: number;
  /** Whose money it is. Items of contracts are the agency's. */
  behavior: LeaseItemBehavior;
  /** The payer gets the discount only by paying until the due date. */
  until_due_date: boolean;
  include_in_dimob: boolean;
  /** The agency takes the lease's fee of it. */
  charge_management_fee: boolean;
  /** Keys of the landlords that the item concerns; without any it concerns all. */
  landlords?: string[];
  /** The key of the contract's item that it bills, on a last installment that is written ahead. */
  contract_item?: string;
  /** Of a bill that the agency pays, by itself or when somebody does it. Without a day it is due with the invoice. */
  due_date?: Day;
  contact?: LeaseItem['contact'];
  bar_code?: string;
  autopay_on_due_date?: boolean;
}

/** The bank's side of an invoice. */
export interface BankSlip {
  status: 'registered' | 'refused' | 'paid' | 'canceled';
  /** Why the bank refuses the slip; empty when it doesn't. */
  message: string;
  /** The bank's own number for it, and the line that the payer types. */
  number: string;
  digitable_line: string;
  /** A Pix code to copy. */
  pix_code: string;
  /** No bank was asked: its answer is only played. */
  simulated: boolean;
}

/** What of an invoice is passed on to a landlord. */
export interface InvoiceOnlending {
  landlord_account_id: string;
  name: string;
  /** The rent with the items that are the landlord's, less the withheld tax. */
  value: number;
  fee: number;
  /** What is left for the landlord. */
  total: number;
}

interface InvoicePayment {
  paid_at: Day;
  value: number;
  payment_method: string;
  /** What was agreed to be charged for late payment up to that day, where it isn't what the invoice says. */
  late_charges?: number;
  /** The transaction in the agency's cash book. */
  transaction_id: string;
}

export interface Invoice {
  /** Null until the server knows the invoice. */
  invoice_id: string | null;
  /** The short number that users see. */
  code: string | null;
  status: InvoiceStatus;
  description: string;
  /** What it bills; nothing where it isn't for a period. */
  start_at: Day | null;
  end_at: Day | null;
  due_date: Day;
  created_at: string | null;
  paid_at: Day | null;

  items: InvoiceItem[];
  /** The sum of its items, and less until the due date. */
  original_value: number;
  discount: number;
  /** What was paid or, until then, what it comes to today, with what came in already. */
  total_value: number;
  /** For late payment, as of today or of the day on which it was paid. */
  interest_value: number;
  /** In percent: once, and for each day. */
  fine_percent: number;
  interest_percent: number;

  contact: InvoiceContact | null;
  property: { db_id: string; code: string; address: string; address_complement: string } | null;
  lease: { db_id: number; code: string } | null;
  /** A last installment says which one its writer has seen as the next. */
  contract: { db_id: string; code: string; installment?: number } | null;
  contract_code: string;

  receipt_method: InvoiceReceiptMethod;
  payment_method: string;
  payments: InvoicePayment[];
  /** The key of why they can't be taken back; empty where nothing speaks against it. */
  reversal_obstacle: '' | 'invoice_error_onlent' | 'invoice_error_conciliated';
  bank_slip: BankSlip | null;
  /** The names of the chosen category line. */
  category: string;
  subcategory: string;
  onlendings: InvoiceOnlending[];

  /** Collects the deposit of a lease, or a contract's last month ahead of its time. */
  bail_invoice: boolean;
  anticipate_invoice: boolean;
  include_in_dimob: boolean;
  /** A service invoice goes with it. */
  nota_fiscal: boolean;
  nota_fiscal_key: string | null;
  send_by_email: boolean;
  send_by_whatsapp: boolean;
  /** When it was last sent to its payer. */
  sent_at: string | null;
  /** Of a new invoice: the one that it was duplicated from, whose rent or contract's terms it may bill anew. */
  copy_of?: string | null;
}

export function fillInvoiceItem(given: Partial<InvoiceItem> = {}): InvoiceItem {
  return fill<InvoiceItem>(
    {
      description: '',
      value: 0,
      behavior: 'charge_tenant',
      until_due_date: false,
      include_in_dimob: false,
      charge_management_fee: false,
    },
    given,
  );
}

/** A new invoice, or a given one with every known field. */
export function fillInvoice(given: Partial<Invoice> = {}): Invoice {
  return fill<Invoice>(
    {
      invoice_id: null,
      code: null,
      status: 'pending',
      description: '',
      start_at: null,
      end_at: null,
      due_date: today(),
      created_at: null,
      paid_at: null,
      items: [],
      original_value: 0,
      discount: 0,
      total_value: 0,
      interest_value: 0,
      fine_percent: 0,
      interest_percent: 0,
      contact: null,
      property: null,
      lease: null,
      contract: null,
      contract_code: '',
      receipt_method: 'bank_slip',
      payment_method: '',
      payments: [],
      reversal_obstacle: '',
      bank_slip: null,
      category: '',
      subcategory: '',
      onlendings: [],
      bail_invoice: false,
      anticipate_invoice: false,
      include_in_dimob: false,
      nota_fiscal: false,
      nota_fiscal_key: null,
      send_by_email: true,
      send_by_whatsapp: false,
      sent_at: null,
    },
    given,
  );
}

/** A new invoice with the content of another one. Nothing has happened to it yet. */
export function duplicateOf(invoice: Invoice, due_date = today()): Invoice {
  const {
    description,
    start_at,
    end_at,
    items,
    fine_percent,
    interest_percent,
    contact,
    property,
    lease,
    contract,
    contract_code,
    receipt_method,
  } = invoice;
  const {
    category,
    subcategory,
    include_in_dimob,
    nota_fiscal,
    send_by_email,
    send_by_whatsapp,
    original_value,
    discount,
  } = invoice;
  const content = {
    description,
    start_at,
    end_at,
    // No bill is paid twice.
    items: items.map(({ bar_code: _, autopay_on_due_date: __, ...item }) => item),
    original_value,
    discount,
    total_value: original_value,
  };
  const people = { contact, property, lease, contract, contract_code };
  const terms = {
    fine_percent,
    interest_percent,
    receipt_method,
    category,
    subcategory,
    include_in_dimob,
    nota_fiscal,
    send_by_email,
    send_by_whatsapp,
  };
  return fillInvoice({ ...content, ...people, ...terms, due_date, copy_of: invoice.invoice_id });
}

type Sums = Pick<Invoice, 'original_value' | 'discount'>;

/** What the items come to, and how much less for those who pay in time. */
export function sumsOfItems(items: readonly Pick<InvoiceItem, 'value' | 'until_due_date'>[]): Sums {
  const [later, own] = [items.filter(isDiscount), items.filter((item) => !isDiscount(item))];
  return {
    original_value: sumMoney(own.map((item) => item.value)),
    discount: -sumMoney(later.map((item) => item.value)) || 0,
  };
}

export const isDiscount = ({ value, until_due_date }: Pick<InvoiceItem, 'value' | 'until_due_date'>): boolean =>
  until_due_date && value < 0;
