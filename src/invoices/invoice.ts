import type { Day } from '#core/dates/day';
import { today } from '#core/dates/instant';
import { sumMoney } from '#core/money/money';
import type { PhoneEntry } from '#core/user/user-profile';
import { fill } from '#core/utils/fill';
import { concernsLandlords, isCredit } from '#leases/item-kinds';
import type { LeaseItemBehavior } from '#leases/lease-enums';
import type { Coverage, LeaseItem } from '#leases/lease-item';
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

/** One line of an invoice, such as the rent or a contract's installment. */
export interface InvoiceItem {
  description: string;
  /** Negative for credits. */
  value: number;
  /** Who gets the money. For contracts always the agency. */
  behavior: LeaseItemBehavior;
  /** The discount applies only if the payer pays by the due date. */
  until_due_date: boolean;
  include_in_dimob: boolean;
  /** The agency takes its fee on this item. */
  charge_management_fee: boolean;
  /** Keys of the landlords that the item concerns; missing or empty for all landlords. */
  landlords?: string[];
  /** On an invoice of a lease: the days or the item that the line is for. */
  covers?: Coverage;
  /** On a last installment that is billed early: the key of the contract's item. */
  contract_item?: string;
  /** Set for a bill that the agency pays. Without a date it is due with the invoice. */
  due_date?: Day;
  contact?: LeaseItem['contact'];
  bar_code?: string;
  autopay_on_due_date?: boolean;
}

export interface BankSlip {
  status: 'registered' | 'refused' | 'paid' | 'canceled';
  /** Why the bank refused the slip; otherwise empty. */
  message: string;
  /** The bank's number of the slip, and the digits that the payer types. */
  number: string;
  digitable_line: string;
  pix_code: string;
  /** True from the local services, which invent the bank's answer. */
  simulated: boolean;
}

/** The payout to one landlord from this invoice. */
export interface InvoiceOnlending {
  landlord_account_id: string;
  name: string;
  /** The rent and the landlord's items, minus withheld tax. */
  value: number;
  fee: number;
  /** The amount that the landlord receives. */
  total: number;
}

interface InvoicePayment {
  paid_at: Day;
  value: number;
  payment_method: string;
  /** Fine and interest up to that day, if another amount than the calculated one was agreed. */
  late_charges?: number;
  /** The key of the transaction in the agency's cash book. */
  transaction_id: string;
}

export interface Invoice {
  /** Null until the invoice is stored. */
  invoice_id: string | null;
  /** The short number that users see. */
  code: string | null;
  status: InvoiceStatus;
  description: string;
  /** The billed period; null if there is none. */
  start_at: Day | null;
  end_at: Day | null;
  due_date: Day;
  created_at: string | null;
  paid_at: Day | null;

  items: InvoiceItem[];
  /** The places of the items whose bills the agency has already paid. */
  paid_bills?: number[];
  /** The sum of the items, and the discount for paying by the due date. */
  original_value: number;
  discount: number;
  /** The amount paid. For an open invoice, today's total including what was paid already. */
  total_value: number;
  /** Fine and interest, as of the payment or of today. */
  interest_value: number;
  /** What was paid above the amount due. It is credited to the payer's next invoice, or paid back. */
  overpaid_value?: number | undefined;
  /** The fine is charged once, the interest per day; both in percent. */
  fine_percent: number;
  interest_percent: number;

  contact: InvoiceContact | null;
  property: { db_id: string; code: string; address: string; address_complement: string } | null;
  lease: { db_id: number; code: string } | null;
  /**
   * `installment`, only sent with a last installment that is billed early, is the one that the user saw as the next.
   */
  contract: { db_id: string; code: string; installment?: number } | null;
  contract_code: string;

  receipt_method: InvoiceReceiptMethod;
  payment_method: string;
  payments: InvoicePayment[];
  /** The translation key of why the payments can't be reversed; otherwise empty. */
  reversal_obstacle: '' | 'invoice_error_onlent' | 'invoice_error_conciliated';
  bank_slip: BankSlip | null;
  /** The names of the chosen category and subcategory. */
  category: string;
  subcategory: string;
  onlendings: InvoiceOnlending[];

  /** `bail_invoice` bills the deposit of a lease, `anticipate_invoice` a contract's last installment early. */
  bail_invoice: boolean;
  anticipate_invoice: boolean;
  include_in_dimob: boolean;
  /** A nota fiscal is issued with the invoice. */
  nota_fiscal: boolean;
  nota_fiscal_key: string | null;
  send_by_email: boolean;
  send_by_whatsapp: boolean;
  /** When the invoice was last sent to the payer. */
  sent_at: string | null;
  /**
   * On a new invoice: the one that it was copied from. For the same period, the copy bills the same rent with the same
   * landlords and fee.
   */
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

/** An invoice from the services with every known field. If they send only the total, it counts on every day. */
export function storedInvoice(given: Partial<Invoice>): Invoice {
  const total = { original_value: given.total_value ?? 0, interest_value: 0, fine_percent: 0, interest_percent: 0 };
  const amounts = given.items?.length ? sumsOfItems(given.items) : total;
  const isWhole = typeof given.original_value === 'number';
  return fillInvoice({ ...given, code: given.code ?? '', ...(!isWhole && amounts) });
}

/** A new invoice with the content of another one, without its payments and status. */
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
    // Don't copy the bills: they would be paid twice.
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

/** The rent is the first item that goes to all landlords and bears the fee. */
export const rentItemOf = (items: readonly InvoiceItem[]): InvoiceItem | undefined =>
  items.find(
    (item) => item.charge_management_fee && concernsLandlords(item) && !isCredit(item) && !item.landlords?.length,
  );

type Sums = Pick<Invoice, 'original_value' | 'discount'>;

/** The sum of the items, and the discount for paying by the due date. */
export function sumsOfItems(items: readonly Pick<InvoiceItem, 'value' | 'until_due_date'>[]): Sums {
  const [later, own] = [items.filter(isDiscount), items.filter((item) => !isDiscount(item))];
  return {
    original_value: sumMoney(own.map((item) => item.value)),
    discount: -sumMoney(later.map((item) => item.value)) || 0,
  };
}

export const isDiscount = ({ value, until_due_date }: Pick<InvoiceItem, 'value' | 'until_due_date'>): boolean =>
  until_due_date && value < 0;
