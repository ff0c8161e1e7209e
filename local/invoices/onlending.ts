import { targetOf } from '#local/timeline/notes';
import { addDays, addMonths, type Day, firstOfMonth } from '#core/dates/day';
import { escapeHtml } from '#core/markup/escape-html';
import { shareOut, toCents } from '#core/money/money';
import type { AccountChoice } from '#financial/financial-account';
import { isPayout } from '#financial/landlords/entry-kinds';
import type { Onlending } from '#leases/lease';
import { OnlendingMode, type PayoutDayMode } from '#leases/lease-enums';
import { contactRecords, type StoredContact } from '#local/contacts/contact-records';
import { changeTransaction } from '#local/financial/cash-book';
import { bookLandlordEntry, changeLandlordEntry, entriesOfInvoice } from '#local/financial/landlords/landlord-book';
import { landlordEntries } from '#local/financial/landlords/landlord-records';
import { dueDayIn } from '#local/leases/billing/invoice-periods';
import { readerFor } from '#local/leases/lease-notices';
import { leaseRecords, type StoredBeneficiary, type StoredLease } from '#local/leases/lease-records';
import { notify } from '#local/notifications/notifications';
import type { Services } from '#local/services';
import { agencyDay } from '#local/settings/agency-day';
import { agencyMoney } from '#local/settings/agency-money';
import { agencyParameters, sayFor } from '#local/settings/parameters';
import { categoryFor } from './category-for.ts';
import { earnsDiscount, invoiceRecords, type InvoiceShare, type StoredInvoice } from './invoice-records.ts';
import { keptBack, owedTo } from './kept-back.ts';
import { hasLeft, keepsPayoutDays, placeOf } from './invoice-books.ts';
import { receivingAccount } from './invoice-saving.ts';

export interface Transfer {
  /** The landlord's account that is debited, and the contact that receives the money. */
  account: number;
  landlord: number;
  payee: StoredBeneficiary;
  value: number;
}

type Part = Pick<InvoiceShare, 'account' | 'contact' | 'percentage'> & { total: number };

/**
 * Decides who receives which landlord's money. Landlords who are payees are paid first, from their own share; the rest
 * goes to payees who get more than that. Shares are compared by percentage, so that items for a single landlord affect
 * only that one.
 */
export function transfersOf(shares: readonly Part[], payees: readonly StoredBeneficiary[]): Transfer[] {
  const left = shares.map((share) => share.percentage ?? Math.max(share.total, 0));
  const whole = left.reduce((sum, part) => sum + part, 0);
  const wanted = shareOut(
    whole,
    payees.map((payee) => payee.percent),
  );
  const parts: { share: Part; payee: StoredBeneficiary; part: number }[] = [];
  for (const own of [true, false])
    for (const [i, share] of shares.entries())
      for (const [j, payee] of payees.entries()) {
        if (own !== (payee.id === share.contact)) continue;
        const part = Math.min(left[i]!, wanted[j]!);
        if (part <= 0) continue;
        parts.push({ share, payee, part });
        left[i] = toCents(left[i]! - part);
        wanted[j] = toCents(wanted[j]! - part);
      }
  return shares.flatMap((share) => {
    const own = parts.filter((one) => one.share === share);
    const values = shareOut(
      Math.max(share.total, 0),
      own.map(({ part }) => part),
    );
    return own.flatMap(({ payee }, i) =>
      values[i]! > 0 ? [{ account: share.account, landlord: share.contact, payee, value: values[i]! }] : [],
    );
  });
}

const wasPassedOn = (services: Pick<Services, 'db'>, database: string, { db_id }: StoredInvoice): boolean =>
  entriesOfInvoice(services, database, db_id).some(isPayout);

const lostDiscount = (invoice: StoredInvoice, { discount, fee_discount = 0 }: InvoiceShare): number =>
  earnsDiscount(invoice) ? 0 : toCents(discount - fee_discount);

/** Books the payout after the tenant has paid, for leases with automatic payouts. */
export function passOnPaid(services: Services, database: string, invoice: StoredInvoice): void {
  const day = onlendingDay(services, database, invoice);
  // A guaranteed rent was already paid out. Only a discount that the tenant didn't earn may be missing.
  if (!day || (!invoice.guaranteed && wasPassedOn(services, database, invoice))) return;
  if (!invoice.guaranteed) return passOn(services, database, invoice, notBeforeToday(day));
  const payouts = entriesOfInvoice(services, database, invoice.db_id).filter(isPayout);
  const missing = (share: InvoiceShare): number =>
    payouts.some(({ account }) => account === share.account) ? lostDiscount(invoice, share) : Infinity;
  const isUnsure = lacksPayout(services, database, invoice);
  const mode = isUnsure ? OnlendingMode.DebitBalanceDiscount : modeOf(services, database, invoice);
  passOn(services, database, invoice, notBeforeToday(day), mode, missing);
}

/** Books the payout of a guaranteed rent, without waiting for the tenant's payment. */
export function passOnGuaranteed(services: Services, database: string, invoice: StoredInvoice): void {
  if (!invoice.guaranteed) return;
  const { db_id, due_date } = invoice;
  const day = onlendingDay(services, database, { ...invoice, paid_at: due_date });
  if (!day) return;
  const entries = entriesOfInvoice(services, database, db_id);
  const planned = entries.filter((entry) => isPayout(entry) && !hasLeft(entry));
  if (!planned.length) passOn(services, database, invoice, notBeforeToday(day));
  if (keepsPayoutDays(invoice, entries)) return;
  // Only the due date has changed. Keep amounts that users have corrected.
  for (const payout of planned)
    if (payout.due_date !== due_date)
      changeLandlordEntry(services, database, payout.db_id, { due_date, paid_at: notBeforeToday(day) });
}

/** True if a landlord has no payout from this invoice. A user may have deleted it and paid by hand. */
export function lacksPayout(services: Pick<Services, 'db'>, database: string, invoice: StoredInvoice): boolean {
  const payouts = entriesOfInvoice(services, database, invoice.db_id).filter(isPayout);
  return invoice.shares.some((share) => {
    if (payouts.some(({ account }) => account === share.account)) return false;
    // If the tenant has paid late, the discount is still to be paid out.
    return owedTo(services, database, invoice, share) > lostDiscount(invoice, share);
  });
}

export const notBeforeToday = (day: Day): Day => (day < agencyDay() ? agencyDay() : day);

/**
 * Books the payouts of an invoice to its payees, minus the landlords' debts if `mode` says so. Pays no landlord more than
 * `most`.
 */
export function passOn(
  services: Services,
  database: string,
  invoice: StoredInvoice,
  day: Day,
  mode = modeOf(services, database, invoice),
  most: (share: InvoiceShare) => number = () => Infinity,
): void {
  const isRepeated = wasPassedOn(services, database, invoice);
  // The first payouts, or those that replace removed ones, deduct linked debits whole.
  if (!isRepeated)
    for (const { db_id, joined } of entriesOfInvoice(services, database, invoice.db_id))
      if (joined) landlordEntries(services).update(database, db_id, { deducted: undefined });
  const settled_costs = [...(invoice.settled_costs ?? [])];
  const shares = invoice.shares.map((share) => {
    const total = owedTo(services, database, invoice, share);
    const kept = keptBack(services, database, invoice, { account: share.account, total }, day, mode);
    settled_costs.push(...kept.costs);
    return { ...share, total: toCents(Math.min(total - kept.value, most(share))) };
  });
  // Older invoices don't know what their first payouts have settled.
  if (!isRepeated || invoice.settled_costs) invoiceRecords(services).update(database, invoice.db_id, { settled_costs });
  bookPayouts(services, database, invoice, shares, day);
}

/** The contact's bank account as the payee of an entry. */
export function bankChoice(contact: StoredContact | undefined, id: string | null): AccountChoice | null {
  const bank = id ? contact?.bank_data.find((account) => account.id === id) : undefined;
  return bank ? { db_id: String(bank.id), name: `${bank.bank_name} ${bank.agency} ${bank.account}` } : null;
}

/**
 * Books payouts of the given totals to the payees of the invoice. `held` payouts wait for a user if the lease says that
 * users pay by hand.
 */
export function bookPayouts(
  services: Services,
  database: string,
  invoice: StoredInvoice,
  shares: readonly Part[],
  day: Day,
  held = invoice.guaranteed,
): void {
  const { db_id, payees, lease, due_date, paid_at } = invoice;
  const place = placeOf(services, database, invoice.property_id);
  const chosen = agencyParameters(services, database).rental?.categories?.['rent_onlending'];
  const category = categoryFor(services, database, 'expense', 'Locação', 'Repasse ao proprietário', chosen);
  const debit = receivingAccount(services, database);
  const terms = lease ? leaseRecords(services).get(database, lease.db_id) : undefined;
  const isAutomatic = !!terms && terms.onlending.onlending_type !== 'manual';
  // Without an account the payout waits until a user pays it by hand.
  const manual = held && !!terms && !isAutomatic;
  for (const { account, landlord, payee, value } of transfersOf(shares, payees)) {
    const contact = contactRecords(services).get(database, payee.id);
    const own = payee.id === landlord;
    const entry = bookLandlordEntry(services, database, account, {
      transaction_type: own ? 'onlending' : 'onlending_beneficiary',
      value,
      description: `${sayFor(services, database)('Repasse')}: ${invoice.description}`,
      ...category,
      invoice_id: String(db_id),
      invoice_is_paid: invoice.status === 'paid',
      guaranteed_rental: invoice.guaranteed,
      lease,
      ...place,
      due_date,
      paid_at: day,
      debit,
      pix_key: (!manual && payee.split_pix?.pix_key) || '',
      pix_key_type: (!manual && payee.split_pix?.pix_key_type) || '',
      payee: manual ? null : bankChoice(contact, payee.bank_account),
      contact: !own && contact ? { db_id: String(contact.db_id), type: contact.type, name: contact.name } : null,
      created_at: [`${paid_at ?? day}T15:00:00.000Z`, new Date().toISOString()].sort()[0]!,
    });
    if (isAutomatic && !entry.pix_key && !entry.payee)
      notify(services, database, readerFor(services, database, terms), {
        type: 'system',
        title: 'payout_without_account',
        description: escapeHtml(`${contact?.name ?? ''}: ${agencyMoney(services, database)(value)}`),
        ...targetOf({ kind: 'lease', db_id: String(terms.db_id), code: terms.code }),
      });
    // Payouts that aren't sent by the bank are still to be paid by a user.
    if (entry.settled && !entry.operation_id && entry.transaction)
      changeTransaction(services, database, entry.transaction, { paid: false });
  }
}

export function modeOf(
  services: Pick<Services, 'db'>,
  database: string,
  { lease, deducts_debts }: StoredInvoice,
): OnlendingMode {
  if (deducts_debts) return OnlendingMode.DebitBalanceDiscount;
  const terms = lease && leaseRecords(services).get(database, lease.db_id)?.onlending;
  return terms?.onlending_mode || OnlendingMode.WithoutDebitBalanceDiscount;
}

/** The day of the automatic payout; undefined if a user pays by hand. */
export function onlendingDay(
  services: Pick<Services, 'db'>,
  database: string,
  invoice: StoredInvoice,
): Day | undefined {
  const lease = invoice.lease && leaseRecords(services).get(database, invoice.lease.db_id);
  return lease ? dayUnder(lease, invoice) : undefined;
}

const payoutDays: Record<PayoutDayMode, (paid: Day, terms: Onlending) => Day> = {
  amount_days: (paid, { amount_days }) => addDays(paid, amount_days),
  fixed_day: (paid, { fixed_day }) => {
    const day = dueDayIn(paid, fixed_day);
    return day >= paid ? day : dueDayIn(addMonths(firstOfMonth(paid), 1), fixed_day);
  },
};

export function dayUnder(
  { onlending: terms, create_onlending_item }: StoredLease,
  { paid_at, due_date, guaranteed }: StoredInvoice,
): Day | undefined {
  if (!paid_at) return undefined;
  if (terms.onlending_type === 'manual') return guaranteed && create_onlending_item ? due_date : undefined;
  const mode = terms.onlending_type === 'automatic_with_fixed_day' ? 'fixed_day' : terms.mode;
  return payoutDays[mode](paid_at, terms);
}
