/*
 * Serves the requests for invoices: it reads and checks what the client sent and leaves the
 * bookkeeping to the functions of the neighbouring modules. A route for a single invoice first
 * loads the stored record, then a handler checks its status, payments and the body before it calls
 * anything that writes. Handlers work with stored invoices, which hold keys of contacts and
 * properties, and most routes turn the result into the client's form at the very end. Steps that
 * write return the updated record, so a handler has to go on with that result and not with the one
 * it was given.
 */
import { readDay } from '#core/dates/day';
import type { Invoice } from '#invoices/invoice';
import { openOn } from '#invoices/invoice-amounts';
import type { InvoicePayOff } from '#invoices/invoice.service';
import { recountContract } from '#local/contracts/billed-terms';
import { writeDueContractInvoices } from '#local/contracts/contract-invoices';
import { financialAccounts } from '#local/financial/account-records';
import { writeDueInvoices } from '#local/leases/billing/invoice-writing';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import { agencyDay } from '#local/settings/agency-day';
import { issueFor } from './fiscal/nota-fiscal-records.ts';
import { categoryOfContracts } from './from-terms.ts';
import { documentAddress } from './invoice-document.ts';
import { changeInvoice, withdraw } from './invoice-changes.ts';
import { draftOf } from './invoice-drafts.ts';
import { tellInvoice } from './invoice-history.ts';
import { listInvoices } from './invoice-lists.ts';
import { reverseInvoice } from './invoice-payments.ts';
import { invoiceRecords, isOpen, STANDING, type StoredInvoice } from './invoice-records.ts';
import { addInvoice, type InvoiceInput, renewSlip } from './invoice-saving.ts';
import { bookManagedBills } from './managed-bills.ts';
import { sendAsAgreed, sendInvoice } from './invoice-sending.ts';
import { settleIfFree, settleInvoice } from './invoice-settling.ts';
import { sharesOfDraft } from './invoice-shares.ts';
import { InvoiceView } from './invoice-view.ts';
import { passOnGuaranteed } from './onlending.ts';
import { isBilledAtOnce, replaceWithdrawn } from './replacing.ts';
import { withTaxes } from './withheld-taxes.ts';

const area = { area: 'invoices' } as const;

export function registerInvoices(services: Services): void {
  const { api } = services;
  // Runs before the handler, as its result is passed as an argument, so handlers can rely on an
  // existing invoice. It doesn't look at the status: canceled and deleted invoices are found too,
  // and each handler decides which ones it accepts.
  const found = ({ database, params }: Pick<Call, 'database' | 'params'>): StoredInvoice =>
    invoiceRecords(services).get(database, params['id']!) ?? refuse(404, 'Not found');
  const show = ({ database }: Pick<Call, 'database'>, invoice: StoredInvoice): Invoice =>
    new InvoiceView(services, database).whole(invoice);

  // Reading the list also writes: invoices that have fallen due for leases and contracts are
  // created first, so that the list already contains them.
  api.get('/invoices', area, (call) => {
    writeDueInvoices(services, call.database);
    writeDueContractInvoices(services, call.database);
    return listInvoices(services, call);
  });
  api.get('/invoice/:id', area, (call) => show(call, found(call)));
  api.get('/invoice/:id/document', area, (call) => ({ url: documentAddress(services, call.database, found(call)) }));
  api.post<Partial<Invoice>>('/invoices', area, (call) => show(call, create(services, call)));
  api.post<Partial<Invoice>>('/invoice/:id', area, (call) => show(call, change(services, call, found(call))));
  api.post<Partial<InvoicePayOff>>('/invoice/:id/pay-off', area, (call) =>
    show(call, payOff(services, call, found(call))),
  );
  api.post('/invoice/:id/reverse', area, (call) => show(call, reverse(services, call, found(call))));
  api.post('/invoice/:id/cancel', area, (call) => show(call, cancel(services, call, found(call))));
  api.delete('/invoice/:id', area, (call) => remove(services, call, found(call)));
  api.post<{ channel?: string }>('/invoice/:id/send', area, (call) => show(call, send(services, call, found(call))));
  api.post('/invoice/:id/bank-slip', area, (call) => show(call, registerSlipAgain(services, call, found(call))));
}

/**
 * Stores the invoice first, since the later steps need its key. Each of them may return a newer
 * record, and the history entry and the sending come last so that they use the final state.
 */
function create(services: Services, call: Call<Partial<Invoice>>): StoredInvoice {
  const { database, user, body } = call;
  const copied = body.copy_of ? invoiceRecords(services).get(database, body.copy_of) : undefined;
  const draft = withTaxes(services, database, draftOf(services, call), copied);
  // Later spreads win: the calculated shares replace those of the draft, and the category for
  // contracts is filled in only if the draft bills contract terms and has none. A copy of a copy
  // points to the first invoice: if 12 is a copy of 10, a copy of 12 also stores 10.
  const asked = {
    ...draft,
    ...(draft.contract?.terms && !draft.category && categoryOfContracts(services, database)),
    ...sharesOfDraft(services, database, draft, copied),
    ...(copied && { copy_of: copied.copy_of ?? copied.db_id }),
    created_by: user.uid,
  };
  const added = addInvoice(services, database, asked);
  bookManagedBills(services, database, added);
  const replacing = copied ? replaceWithdrawn(services, database, added) : added;
  passOnGuaranteed(services, database, replacing);
  const issued = isBilledAtOnce(services, database, added, copied)
    ? issueFor(services, database, replacing)
    : replacing;
  const invoice = settleIfFree(services, database, issued);
  if (invoice.contract) recountContract(services, database, invoice.contract);
  tellInvoice(services, database, invoice, 'created', user.uid);
  // An invoice that was settled just above because nothing has to be paid is no longer open, so it
  // isn't sent even if the client asked for it.
  const isSent = isOpen(invoice) && (body.send_by_email || body.send_by_whatsapp);
  return isSent ? sendAsAgreed(services, database, invoice) : invoice;
}

/** What was paid in part stays with its payer, and the total can't be lower. */
function requireChangeable(before: StoredInvoice, draft: InvoiceInput): void {
  if (draft.payer !== before.payer) refuse(400, 'invoice_error_paid');
  // The interest due today under the old terms is passed as the agreed one, so a new due date or
  // percentage can't shift the result. With 600 paid and no interest or discount, a total of 600
  // leaves 0 and is accepted, while 500 leaves -100 and is refused.
  const { interest } = openOn(before, agencyDay());
  if (openOn({ ...before, ...draft }, agencyDay(), interest).open < 0) refuse(400, 'invoice_error_below_paid');
}

/** Updates withheld taxes. They stay if a discount waives the rest of a part payment, so that it settles the invoice. */
function changedDraft(services: Services, database: string, draft: InvoiceInput, before: StoredInvoice): InvoiceInput {
  if (before.payments.length && draft.original_value! <= before.original_value) return draft;
  return withTaxes(services, database, draft, before);
}

function change(services: Services, call: Call<Partial<Invoice>>, before: StoredInvoice): StoredInvoice {
  const { database, user } = call;
  if (!isOpen(before)) refuse(400, 'invoice_error_not_open');
  // Taxes are updated before the check against earlier payments, because they can change the total
  // that it compares.
  const draft = changedDraft(services, database, draftOf(services, call, before), before);
  if (before.payments.length) requireChangeable(before, draft);
  const changed = changeInvoice(services, database, before, draft, user.uid);
  const hasNewPayer = changed.payer !== before.payer;
  return hasNewPayer && isOpen(changed) ? sendAsAgreed(services, database, changed) : changed;
}

function payOff(
  services: Services,
  { database, user, body }: Call<Partial<InvoicePayOff>>,
  invoice: StoredInvoice,
): StoredInvoice {
  const paid_at = readDay(body.paid_at) ?? refuse(400, 'invoice_error_date');
  if (paid_at > agencyDay()) refuse(400, 'invoice_error_date');
  const { value, interest_value, payment_method, open_before } = body;
  // Written as a negated comparison so that text that isn't a number is refused as well: NaN >= 0
  // is false. Zero is accepted, and a missing amount stays undefined.
  if ([value, interest_value].some((amount) => amount !== undefined && !(Number(amount) >= 0)))
    refuse(400, 'invoice_error_value');
  const account = body.account_id
    ? (financialAccounts(services).get(database, body.account_id)?.db_id ?? refuse(400, 'invoice_error_account'))
    : undefined;
  // Protects against paying on the basis of an outdated view. If the client saw 500 open and
  // another payment of 200 came in since, 300 is open and the request is refused. The amount is
  // calculated for the same day and agreed interest as the payment.
  if (open_before !== undefined && isOpen(invoice) && openOn(invoice, paid_at, interest_value).open !== open_before)
    refuse(400, 'invoice_error_changed_meanwhile');
  const payment = { paid_at, value, interest_value, payment_method, account, by: user.uid };
  const paid = settleInvoice(services, database, invoice, payment);
  tellInvoice(services, database, paid, paid.status === 'paid' ? 'paid' : 'partially_paid', user.uid);
  return paid;
}

function reverse(services: Services, { database, user }: Call, before: StoredInvoice): StoredInvoice {
  const invoice = reverseInvoice(services, database, before);
  tellInvoice(services, database, invoice, 'reversed', user.uid);
  return invoice;
}

function cancel(services: Services, call: Call, before: StoredInvoice): StoredInvoice {
  // Invoices that discounts cover are paid without a payment.
  if (!STANDING.includes(before.status) || before.payments.length) refuse(400, 'invoice_error_not_open');
  return withdraw(services, call.database, before, 'canceled', call.user.uid);
}

/**
 * An invoice with payments has to be reversed first, which empties them. Deleting one twice does
 * nothing the second time and still succeeds.
 */
function remove(services: Services, call: Call, before: StoredInvoice): object {
  if (before.payments.length) refuse(400, 'invoice_error_paid');
  if (before.status !== 'deleted') withdraw(services, call.database, before, 'deleted', call.user.uid);
  return {};
}

function send(
  services: Services,
  { database, user, body }: Call<{ channel?: string }>,
  invoice: StoredInvoice,
): StoredInvoice {
  if (!isOpen(invoice)) refuse(400, 'invoice_error_not_open');
  // Every other value, also a missing one, means email.
  const channel = body.channel === 'whatsapp' ? 'whatsapp' : 'email';
  return sendInvoice(services, database, invoice, channel, user.uid);
}

function registerSlipAgain(services: Services, { database }: Call, before: StoredInvoice): StoredInvoice {
  if (!isOpen(before)) refuse(400, 'invoice_error_not_open');
  // The changed receipt method is only in the object passed on, where it makes the slip get
  // registered. That call stores nothing but the slip, so the method needs its own update
  // afterwards.
  const invoice = renewSlip(services, database, { ...before, receipt_method: 'bank_slip' });
  return invoiceRecords(services).update(database, invoice.db_id, { receipt_method: 'bank_slip' })!;
}
