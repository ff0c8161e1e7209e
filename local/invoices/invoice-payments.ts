import type { Day } from '#core/dates/day';
import { isFee, isPayout } from '#financial/landlords/entry-kinds';
import { shareOut, sumMoney, toCents } from '#core/money/money';
import type { Invoice } from '#invoices/invoice';
import { amountDueOn, isWaived, openOn, overpaidBy, receivedFor } from '#invoices/invoice-amounts';
import { paymentMethodOf } from '#invoices/invoice-enums';
import { contactRecords } from '#local/contacts/contact-records';
import { bookTransaction, removeTransaction } from '#local/financial/cash-book';
import {
  changeLandlordEntry,
  entriesOfInvoice,
  removeLandlordEntry,
  settleInvoiceEntries,
} from '#local/financial/landlords/landlord-book';
import type { StoredLandlordEntry } from '#local/financial/landlords/landlord-records';
import { type StoredTransaction, transactionRecords } from '#local/financial/transaction-records';
import { leaseRecords } from '#local/leases/lease-records';
import { refuse } from '#local/refusal';
import type { Services } from '#local/services';
import {
  earnsDiscount,
  feeOf,
  incomeOf,
  invoiceRecords,
  type InvoiceShare,
  isOpen,
  type StoredInvoice,
} from './invoice-records.ts';
import { lacksPayout } from './onlending.ts';
import { hasLeft, partsOf, placeOf } from './invoice-books.ts';
import { receivingAccount, renewSlip } from './invoice-saving.ts';
import { takeCreditBack } from './payers-money.ts';

export interface Payment {
  paid_at: Day;
  /** Without a value, all that is open. */
  value?: number | undefined;
  /** Fine and interest agreed with the payer instead of the calculated ones. */
  interest_value?: number | undefined;
  payment_method?: string | undefined;
  account?: number | undefined;
  by?: string | undefined;
  /** Earlier payments exceed the invoice, which was lowered since. The payer gets the difference back. */
  returnsExcess?: boolean | undefined;
}

/** Adds a payment to the cash book. */
function bookPayment(
  services: Services,
  database: string,
  invoice: StoredInvoice,
  { paid_at, interest_value: late_charges, by = '', ...payment }: Payment,
  value: number,
): Invoice['payments'][number] {
  const payment_method = payment.payment_method || paymentMethodOf[invoice.receipt_method];
  const payer = invoice.payer ? contactRecords(services).get(database, invoice.payer) : undefined;
  const { property_id, property_address } = placeOf(services, database, invoice.property_id);
  const transaction = bookTransaction(services, database, {
    transaction_type: 'income',
    value,
    description: invoice.description,
    category: invoice.category,
    subcategory: invoice.subcategory,
    contact: payer ? { db_id: String(payer.db_id), type: payer.type, name: payer.name } : null,
    invoice_id: String(invoice.db_id),
    lease: invoice.lease,
    property_id,
    property_address,
    due_date: invoice.due_date,
    paid: true,
    paid_at,
    payment_method,
    credit: payment.account ?? receivingAccount(services, database),
    created_by: by,
    created_at: `${paid_at}T12:00:00.000Z`,
  });
  const agreed = late_charges === undefined ? {} : { late_charges };
  return { paid_at, value, payment_method, ...agreed, transaction_id: String(transaction.db_id) };
}

/** Books a payment. When nothing is open any more, the landlords' entries are settled. */
export function payInvoice(
  services: Services,
  database: string,
  invoice: StoredInvoice,
  payment: Payment,
): StoredInvoice {
  if (!isOpen(invoice)) refuse(400, invoice.status === 'paid' ? 'invoice_error_paid' : 'invoice_error_canceled');
  const { paid_at, interest_value: agreed } = payment;
  const { open } = openOn(invoice, paid_at, agreed);
  const value = toCents(payment.value ?? Math.max(open, 0));
  const isPart = value < open && !isWaived(invoice, toCents(open - value));
  if (value < 0 || (!value && isPart)) refuse(400, 'invoice_error_value');
  const payment_method = payment.payment_method || paymentMethodOf[invoice.receipt_method];
  return services.db.transaction(() => {
    // If the rest is waived or covered by a discount, there is no payment to book.
    const payments = value
      ? [...invoice.payments, bookPayment(services, database, invoice, payment, value)]
      : invoice.payments;
    const records = invoiceRecords(services);
    if (isPart)
      return renewSlip(
        services,
        database,
        records.update(database, invoice.db_id, { payments, payment_method, status: 'partially_paid' })!,
      );
    const { discount } = amountDueOn(invoice, paid_at);
    const received = payment.returnsExcess ? toCents(value - Math.min(open, 0)) : value;
    const overpaid_value = overpaidBy(invoice, paid_at, received, agreed) || undefined;
    const more = sumMoney([receivedFor({ payments, overpaid_value }), -invoice.original_value, discount]);
    // A small rest that was waived is no negative interest.
    const interest_value = payments.length ? Math.max(more, 0) : 0;
    const bank_slip =
      invoice.bank_slip?.status === 'registered'
        ? { ...invoice.bank_slip, status: 'paid' as const }
        : invoice.bank_slip;
    const paid = records.update(database, invoice.db_id, {
      payments,
      payment_method,
      status: 'paid',
      paid_at,
      interest_value,
      overpaid_value,
      bank_slip,
      shares: withLateCharges(services, database, invoice, interest_value),
    })!;
    settleShares(services, database, paid, invoice, paid_at);
    return paid;
  });
}

/** Gives the landlords their part of fine and interest, if the lease says so. */
function withLateCharges(
  services: Services,
  database: string,
  { lease, shares }: StoredInvoice,
  paid: number,
): InvoiceShare[] {
  const own = shares.map(({ late: _, ...share }) => share);
  const passedOn = paid > 0 && lease && leaseRecords(services).get(database, lease.db_id)?.onlending_charge;
  const incomes = own.map((share) => incomeOf(share));
  if (!passedOn || !own.length || incomes.some((income) => income <= 0)) return own;
  const parts = shareOut(paid, incomes);
  return own.map((share, i) => ({ ...share, late: parts[i]! }));
}

/**
 * Settles the landlords' entries after a payment, or after it was reversed. Users may have corrected the amounts, so they
 * change only by what changes in the agreed ones: the discount for paying in time, fine and interest.
 */
function settleShares(
  services: Services,
  database: string,
  invoice: StoredInvoice,
  before: StoredInvoice,
  day: Day | null,
): void {
  const { db_id, shares } = invoice;
  const [inTime, wasInTime] = [earnsDiscount(invoice), earnsDiscount(before)];
  for (const entry of entriesOfInvoice(services, database, db_id)) {
    const [share, former] = [shares, before.shares].map((all) => all.find((one) => one.account === entry.account));
    if (!share || !former || entry.joined) continue;
    const fee = toCents(feeOf(share, inTime) - feeOf(former, wasInTime));
    if (fee && isFee(entry))
      changeLandlordEntry(services, database, entry.db_id, { value: Math.max(toCents(fee - entry.value), 0) });
    // An invoice books an expense if the landlord's costs are higher than the rent.
    if (entry.transaction_type !== 'invoice' && !(entry.transaction_type === 'expense' && incomeOf(share) < 0))
      continue;
    const income = toCents(incomeOf(share, inTime) - incomeOf(former, wasInTime));
    if (income)
      changeLandlordEntry(services, database, entry.db_id, {
        value: toCents(entry.value + income),
        parts: partsOf(invoice, share, inTime),
      });
  }
  settleInvoiceEntries(services, database, db_id, day);
}

/** Payouts that depend on the tenant's payment. Guaranteed payouts don't. */
function payoutsOf(
  services: Pick<Services, 'db'>,
  database: string,
  { db_id, guaranteed, shares }: StoredInvoice,
): StoredLandlordEntry[] {
  return guaranteed || !shares.length ? [] : entriesOfInvoice(services, database, db_id).filter(isPayout);
}

const transactionsOf = (
  services: Pick<Services, 'db'>,
  database: string,
  { payments }: Pick<StoredInvoice, 'payments'>,
): StoredTransaction[] =>
  payments.flatMap((payment) => transactionRecords(services).get(database, payment.transaction_id) ?? []);

/** The translation key of why a payment can't be reversed; otherwise empty. */
export function reversalObstacle(
  services: Pick<Services, 'db'>,
  database: string,
  invoice: StoredInvoice,
): Invoice['reversal_obstacle'] {
  if (!invoice.payments.length) return '';
  if (payoutsOf(services, database, invoice).some(hasLeft)) return 'invoice_error_onlent';
  const conciliated = transactionsOf(services, database, invoice).some((transaction) => transaction.lines.length);
  return conciliated ? 'invoice_error_conciliated' : '';
}

/** Reverses all payments of an invoice. Refuses if the landlords have received the money. */
export function reverseInvoice(services: Services, database: string, invoice: StoredInvoice): StoredInvoice {
  if (!invoice.payments.length) refuse(400, 'invoice_error_not_paid');
  const obstacle = reversalObstacle(services, database, invoice);
  if (obstacle) refuse(400, obstacle);
  // Without its payout, a user may have paid the landlord by hand. Then another payment must not pay them again.
  const isUnsure = invoice.status === 'paid' && !invoice.guaranteed && lacksPayout(services, database, invoice);
  return services.db.transaction(() => {
    takeCreditBack(services, database, invoice);
    for (const entry of payoutsOf(services, database, invoice)) removeLandlordEntry(services, database, entry.db_id);
    for (const { db_id } of transactionsOf(services, database, invoice)) removeTransaction(services, database, db_id);
    const open = invoiceRecords(services).update(database, invoice.db_id, {
      payments: [],
      status: 'pending',
      paid_at: null,
      interest_value: 0,
      overpaid_value: undefined,
      payment_method: '',
      shares: withLateCharges(services, database, invoice, 0),
      ...(!invoice.guaranteed && { settled_costs: undefined }),
      ...(isUnsure && { deducts_debts: true }),
    })!;
    settleShares(services, database, open, invoice, null);
    return renewSlip(services, database, open);
  });
}
