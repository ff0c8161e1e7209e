import { readDay } from '#core/dates/day';
import { toCents } from '#core/money/money';
import { fillInvoiceItem, type Invoice, sumsOfItems } from '#invoices/invoice';
import { openOn } from '#invoices/invoice-amounts';
import { invoiceReceiptMethods } from '#invoices/invoice-enums';
import type { InvoicePayOff } from '#invoices/invoice.service';
import { isKnownKind, isManaged } from '#leases/item-kinds';
import { contactRecords } from '#local/contacts/contact-records';
import { requireLinkable } from '#local/contacts/contact-rights';
import { type BilledTerms, recountContract, termsAhead } from '#local/contracts/billed-terms';
import { writeDueContractInvoices } from '#local/contracts/contract-invoices';
import { contractRecords, type StoredContract } from '#local/contracts/contract-records';
import { financialAccounts } from '#local/financial/account-records';
import { leaseRecords } from '#local/leases/lease-records';
import { writeDueInvoices } from '#local/leases/billing/invoice-writing';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import { agencyDay } from '#local/settings/agency-day';
import { categoryOfContracts } from './from-terms.ts';
import { invoiceRecords, isOpen, STANDING, type StoredInvoice } from './invoice-records.ts';
import { writeDocument } from './invoice-document.ts';
import { tellInvoice } from './invoice-history.ts';
import { listInvoices } from './invoice-lists.ts';
import { passOnGuaranteed } from './onlending.ts';
import { reverseInvoice } from './invoice-payments.ts';
import {
  addInvoice,
  bookManagedBills,
  dropBills,
  dropEntries,
  type InvoiceInput,
  rebookShares,
  releaseEntries,
  renewSlip,
  withoutPaidBills,
  withSlip,
} from './invoice-saving.ts';
import { sendAsAgreed, sendInvoice } from './invoice-sending.ts';
import { settleInvoice } from './invoice-settling.ts';
import { InvoiceView } from './invoice-view.ts';
import { issueFor } from './fiscal/nota-fiscal-records.ts';
import { sharesAfter, sharesOfDraft } from './invoice-shares.ts';

const area = { area: 'invoices' } as const;

/** The bills that the agency pays for the tenant, to compare them by. */
const managed = ({ items, due_date }: StoredInvoice): string =>
  JSON.stringify(
    items
      .filter(isManaged)
      .map((item) => [
        item.description,
        item.value,
        item.due_date ?? due_date,
        item.contact?.name ?? '',
        item.bar_code ?? '',
        item.autopay_on_due_date ?? false,
      ]),
  );

/** What an invoice that a user writes bills of its contract's terms: as much as the one that it is a copy of, or a last installment. */
function termsOf(
  services: Services,
  { database, body: { copy_of, anticipate_invoice, contract: seen, items = [] } }: Call<Partial<Invoice>>,
  contract: StoredContract,
): { terms?: BilledTerms } {
  const original = copy_of ? invoiceRecords(services).get(database, copy_of)?.contract : undefined;
  if (original?.terms && original.db_id === contract.db_id) return { terms: original.terms };
  if (!anticipate_invoice) return {};
  const keys = items.flatMap(({ contract_item }) => contract_item ?? []);
  return { terms: termsAhead(contract, seen?.installment, keys) };
}

/** What a client may say of an invoice. Whose it is, and what was paid, follows from other things. */
function draftOf(services: Services, call: Call<Partial<Invoice>>, before?: StoredInvoice): InvoiceInput {
  const { database, body: given } = call;
  const due_date = readDay(given.due_date) ?? before?.due_date ?? refuse(400, 'invoice_error_date');
  if (given.items && !Array.isArray(given.items)) refuse(400, 'invoice_error_items');
  const items =
    given.items?.map((item) => ({ ...fillInvoiceItem(item), value: toCents(Number(item.value) || 0) })) ??
    before?.items ??
    [];
  if (!items.length || !items.every(isKnownKind)) refuse(400, 'invoice_error_items');
  const sums = sumsOfItems(items);
  if (sums.original_value < sums.discount || sums.original_value <= 0) refuse(400, 'invoice_error_value');
  const payer = given.contact
    ? contactRecords(services).get(database, given.contact.db_id)
    : before?.payer
      ? contactRecords(services).get(database, before.payer)
      : undefined;
  if (!payer) refuse(400, 'invoice_error_contact');
  const lease = given.lease ? leaseRecords(services).get(database, given.lease.db_id) : undefined;
  const contract = given.contract ? contractRecords(services).get(database, given.contract.db_id) : undefined;
  const parties = [...(lease?.tenants ?? []), ...(contract?.contacts ?? [])].map(({ id }) => id);
  requireLinkable(services, call, [payer.db_id], [before?.payer, ...parties]);
  const kept = <K extends keyof Invoice & keyof StoredInvoice>(field: K, type: string): Partial<StoredInvoice> =>
    typeof given[field] === type ? { [field]: given[field] } : {};
  return {
    items,
    due_date,
    ...sums,
    payer: payer.db_id,
    payer_name: payer.name,
    description: String(given.description || before?.description || items[0]!.description),
    start_at: readDay(given.start_at) ?? before?.start_at ?? null,
    end_at: readDay(given.end_at) ?? before?.end_at ?? null,
    ...(!before && {
      lease: lease ? { db_id: lease.db_id, code: lease.code } : null,
      contract: contract ? { db_id: contract.db_id, code: contract.code, ...termsOf(services, call, contract) } : null,
      property_id: lease?.property_id ?? contract?.property_id ?? (Number(given.property?.db_id) || null),
    }),
    ...(given.receipt_method &&
      invoiceReceiptMethods.includes(given.receipt_method) && { receipt_method: given.receipt_method }),
    ...kept('fine_percent', 'number'),
    ...kept('interest_percent', 'number'),
    ...kept('category', 'string'),
    ...kept('subcategory', 'string'),
    ...kept('bail_invoice', 'boolean'),
    ...kept('anticipate_invoice', 'boolean'),
    ...kept('include_in_dimob', 'boolean'),
    ...kept('nota_fiscal', 'boolean'),
    ...kept('send_by_email', 'boolean'),
    ...kept('send_by_whatsapp', 'boolean'),
  };
}

export function registerInvoices(services: Services): void {
  const { api } = services;
  const records = invoiceRecords(services);
  const found = ({ database, params }: Pick<Call, 'database' | 'params'>): StoredInvoice =>
    records.get(database, params['id']!) ?? refuse(404, 'Not found');
  const show = (database: string, invoice: StoredInvoice): Invoice =>
    new InvoiceView(services, database).whole(invoice);

  api.get('/invoices', area, (call) => {
    writeDueInvoices(services, call.database);
    writeDueContractInvoices(services, call.database);
    return listInvoices(services, call);
  });
  api.get('/invoice/:id', area, (call) => show(call.database, found(call)));
  api.get('/invoice/:id/document', area, (call) => ({ url: writeDocument(services, call.database, found(call)) }));

  api.post<Partial<Invoice>>('/invoices', area, (call) => {
    const { database, user } = call;
    const draft = draftOf(services, call);
    const copied = call.body.copy_of ? records.get(database, call.body.copy_of) : undefined;
    const added = addInvoice(services, database, {
      ...draft,
      ...(draft.contract?.terms && !draft.category && categoryOfContracts(services, database)),
      ...sharesOfDraft(services, database, draft, copied),
      created_by: user.uid,
    });
    // The landlords may have had the money of the invoice that this one replaces.
    passOnGuaranteed(services, database, added, 'debit_balance_discount');
    const invoice = issueFor(services, database, added);
    if (invoice.contract) recountContract(services, database, invoice.contract);
    const replaced = copied && !STANDING.includes(copied.status) && copied.start_at === invoice.start_at && copied;
    const open = replaced ? withoutPaidBills(services, database, invoice.items, replaced) : invoice.items;
    bookManagedBills(services, database, invoice, open);
    tellInvoice(services, database, invoice, 'created', user.uid);
    return show(
      database,
      call.body.send_by_email || call.body.send_by_whatsapp ? sendAsAgreed(services, database, invoice) : invoice,
    );
  });
  api.post<Partial<Invoice>>('/invoice/:id', area, (call) => {
    const { database, user } = call;
    const before = found(call);
    if (before.status !== 'pending') refuse(400, 'invoice_error_not_open');
    const draft = draftOf(services, call, before);
    const shares = before.shares.length
      ? sharesAfter(services, database, before, draft.items)
      : sharesOfDraft(services, database, { ...draft, lease: before.lease });
    const invoice = services.db.transaction(() => {
      // One that was overdue before keeps a slip that can be paid.
      const slipFor = draft.due_date === before.due_date ? renewSlip : withSlip;
      const changed = slipFor(services, database, records.update(database, before.db_id, { ...draft, ...shares })!);
      rebookShares(services, database, changed);
      passOnGuaranteed(services, database, changed);
      if (managed(before) !== managed(changed)) {
        dropBills(services, database, before);
        bookManagedBills(services, database, changed, withoutPaidBills(services, database, changed.items, before));
      }
      return changed;
    });
    tellInvoice(services, database, invoice, 'updated', user.uid);
    return show(database, invoice);
  });

  api.post<Partial<InvoicePayOff>>('/invoice/:id/pay-off', area, (call) => {
    const { database, user, body } = call;
    const paid_at = readDay(body.paid_at) ?? refuse(400, 'invoice_error_date');
    if (paid_at > agencyDay()) refuse(400, 'invoice_error_date');
    const { value, interest_value, payment_method, open_before } = body;
    if ([value, interest_value].some((amount) => amount !== undefined && !(Number(amount) >= 0)))
      refuse(400, 'invoice_error_value');
    const account = body.account_id
      ? (financialAccounts(services).get(database, body.account_id)?.db_id ?? refuse(400, 'invoice_error_account'))
      : undefined;
    const invoice = found(call);
    if (open_before !== undefined && isOpen(invoice) && openOn(invoice, paid_at, interest_value).open !== open_before)
      refuse(400, 'invoice_error_changed_meanwhile');
    const payment = { paid_at, value, interest_value, payment_method, account, by: user.uid };
    const paid = settleInvoice(services, database, invoice, payment);
    tellInvoice(services, database, paid, paid.status === 'paid' ? 'paid' : 'partially_paid', user.uid);
    return show(database, paid);
  });
  api.post('/invoice/:id/reverse', area, (call) => {
    const invoice = reverseInvoice(services, call.database, found(call));
    tellInvoice(services, call.database, invoice, 'reversed', call.user.uid);
    return show(call.database, invoice);
  });

  /** What is no longer asked for leaves the books. */
  const withdraw = (
    { database, user }: Pick<Call, 'database' | 'user'>,
    before: StoredInvoice,
    status: 'canceled' | 'deleted',
  ): StoredInvoice => {
    const bank_slip =
      before.bank_slip?.status === 'registered'
        ? { ...before.bank_slip, status: 'canceled' as const }
        : before.bank_slip;
    const invoice = services.db.transaction(() => {
      dropEntries(services, database, before);
      releaseEntries(services, database, before);
      dropBills(services, database, before);
      const after = records.update(database, before.db_id, { status, bank_slip })!;
      if (before.contract && STANDING.includes(before.status)) recountContract(services, database, before.contract);
      return after;
    });
    tellInvoice(services, database, invoice, status, user.uid);
    return invoice;
  };
  api.post('/invoice/:id/cancel', area, (call) => {
    const before = found(call);
    if (!isOpen(before) || before.payments.length) refuse(400, 'invoice_error_not_open');
    return show(call.database, withdraw(call, before, 'canceled'));
  });
  api.delete('/invoice/:id', area, (call) => {
    const before = found(call);
    if (before.payments.length) refuse(400, 'invoice_error_paid');
    if (before.status !== 'deleted') withdraw(call, before, 'deleted');
    return {};
  });

  api.post<{ channel?: string }>('/invoice/:id/send', area, (call) => {
    const invoice = found(call);
    if (!isOpen(invoice)) refuse(400, 'invoice_error_not_open');
    return show(
      call.database,
      sendInvoice(
        services,
        call.database,
        invoice,
        call.body.channel === 'whatsapp' ? 'whatsapp' : 'email',
        call.user.uid,
      ),
    );
  });
  api.post('/invoice/:id/bank-slip', area, (call) => {
    const before = found(call);
    if (!isOpen(before)) refuse(400, 'invoice_error_not_open');
    const invoice = renewSlip(services, call.database, { ...before, receipt_method: 'bank_slip' });
    return show(call.database, records.update(call.database, invoice.db_id, { receipt_method: 'bank_slip' })!);
  });
}
