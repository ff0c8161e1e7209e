/*
 * Connects invoices to the rest of the local program by filling the hooks that leases, contracts,
 * landlords, finance and reports import, so those areas reach invoices without importing this
 * module. Creation for leases and contracts goes through one shared function, `write`, which saves
 * the draft, adjusts payouts, settles free invoices, records the event and sends the result where
 * allowed. The other hooks mostly query the invoice records and differ mainly in which statuses
 * they count. No state is kept here: handlers work from the `services` given at registration and
 * the `database` passed with each call. Apart from registration, a minute task tells of payouts
 * and a demo step writes sample invoices.
 */
import { monthsBegun } from '#core/dates/day';
import { owedOn } from '#invoices/invoice-amounts';
import { isManaged } from '#leases/item-kinds';
import {
  billedOfContract,
  hasInvoices as contractHasInvoices,
  writesContractInvoices,
} from '#local/contracts/contract-hooks';
import {
  hasInvoices as leaseHasInvoices,
  lowersInvoice,
  managedBills,
  movesPayouts,
  redirectsPayouts,
  standingInvoices,
  writesInvoices,
} from '#local/leases/lease-hooks';
import { deductsDebit, payeesOfBalance as payeesOfBalanceHook } from '#local/financial/landlords/landlord-hooks';
import { openInvoices } from '#local/financial/expected-income';
import { classifiedInvoices } from '#local/financial/categories';
import { makesClients } from '#local/contacts/new-clients';
import { reportedInvoices } from '#local/reports/sources/finance-source';
import { agencyDay } from '#local/settings/agency-day';
import type { LocalArea } from '#local/services';
import type { Conditions } from '#local/store/conditions';
import { registerDeletionGuard } from '#local/store/deletion-guards';
import { writeDemoInvoices } from './demo/demo-invoices.ts';
import { registerENotas } from './fiscal/enotas.ts';
import { registerFederalIncome } from './fiscal/federal-income.ts';
import { fromContract, fromLease } from './from-terms.ts';
import { registerInvoiceDocuments } from './invoice-document.ts';
import { lowerInvoice, standingOf } from './invoice-ending.ts';
import { tellInvoice } from './invoice-history.ts';
import { invoiceRecords, isOpen, OPEN, STANDING } from './invoice-records.ts';
import { registerInvoices } from './invoice-routes.ts';
import { addInvoice, type InvoiceInput, isFree } from './invoice-saving.ts';
import { bookManagedBills } from './managed-bills.ts';
import { isSuspended, notifyOfLostMail, sendAsAgreed } from './invoice-sending.ts';
import { settleIfFree } from './invoice-settling.ts';
import { InvoiceView } from './invoice-view.ts';
import { deductFromPayouts, lowerPayouts, reschedulePayouts, redirectPayouts } from './payout-changes.ts';
import { passOnGuaranteed } from './onlending.ts';
import { coverOlderLines } from './older-lines.ts';
import { payeesOfBalance } from './payees-of-balance.ts';
import { registerPayoutReceipts, takeUntold, tellOfPayouts } from './payout-notices.ts';
import { issueFor } from './fiscal/nota-fiscal-records.ts';
import { registerNotasFiscais } from './fiscal/notas-fiscais.ts';

export const invoices: LocalArea = {
  register(services) {
    // The callback names the payer as the one contact to take from each invoice.
    makesClients(services, invoiceRecords(services), ({ payer }) => [payer]);
    // The steps build on each other: the invoice must be saved before money is passed on or
    // payouts are lowered, and the history entry comes after settling. An empty `by` marks an
    // automatic invoice, which is why the suspension check below applies only then; one created by
    // a user is sent even if the payer is suspended.
    const write = (database: string, draft: InvoiceInput, by: string): ReturnType<typeof addInvoice> => {
      // `created_by` comes after the spread, so it replaces any author already in the draft.
      const added = addInvoice(services, database, { ...draft, created_by: by });
      passOnGuaranteed(services, database, added);
      // The inner call runs first: `lowerPayouts` may hand back a changed invoice, and
      // `settleIfFree` has to judge that one, not `added`. Everything after this uses the settled
      // result.
      const invoice = settleIfFree(services, database, lowerPayouts(services, database, added));
      tellInvoice(services, database, invoice, 'created', by);
      // Automatic invoices aren't sent to payers whose contract has been overdue for too long.
      const kept = isFree(invoice) || (!by && isSuspended(services, database, invoice));
      return kept
        ? invoice
        : sendAsAgreed(services, database, invoice, () => notifyOfLostMail(services, database, invoice));
    };
    writesInvoices.set(services, (database, asked, by) => {
      const invoice = write(database, fromLease(services, database, asked), by);
      // Needs the saved invoice, so it follows `write`. Contract invoices have no such step.
      bookManagedBills(services, database, invoice);
      return String(invoice.db_id);
    });
    writesContractInvoices.set(services, (database, asked, by) => {
      const invoice = write(database, fromContract(services, database, asked), by);
      // Other invoices get their nota fiscal when they are paid.
      return String((asked.send_nota_fiscal ? issueFor(services, database, invoice) : invoice).db_id);
    });
    // `status` is written after the spread, so deleted invoices are left out whatever conditions
    // the caller passes.
    const names = (database: string, agreement: Conditions): boolean =>
      invoiceRecords(services).count(database, { ...agreement, status: { not: 'deleted' } }) > 0;
    contractHasInvoices.set(services, (database, contract) => names(database, { contract }));
    // Gives one flat list over the contract's standing invoices. An invoice without contract terms
    // adds nothing, and terms found on two invoices appear twice.
    billedOfContract.set(services, (database, contract) =>
      invoiceRecords(services)
        .all(database, { contract, status: STANDING })
        .flatMap((invoice) => invoice.contract?.terms ?? []),
    );
    // Has three answers: `undefined` when no invoice names the lease, `false` when all that do are
    // deleted, and `true` otherwise. A lease with a single deleted invoice therefore gives
    // `false`, so callers must not treat the two falsy results as equal by accident.
    leaseHasInvoices.set(services, (database, lease) =>
      invoiceRecords(services).count(database, { lease }) ? names(database, { lease }) : undefined,
    );
    standingInvoices.set(services, (database, lease) => standingOf(services, database, lease));
    lowersInvoice.set(services, (...changed) => lowerInvoice(services, ...changed));
    managedBills.set(services, (database, leases) =>
      invoiceRecords(services)
        .all(database, { lease: leases, status: STANDING })
        .flatMap((invoice) => {
          const { items, lease, start_at: start, end_at: end } = invoice;
          // Without a lease or a complete period, a bill can't be matched to anything, so the
          // whole invoice is skipped.
          if (!lease || !start || !end) return [];
          return items.filter(isManaged).map(({ description, value, covers }) => {
            // A bill is whole when its value reaches the monthly amount times the months begun.
            // With 50 each and 3 months, 150 is whole but 100 is not, so the latter stays unpaid
            // even once the invoice is closed. When no monthly amount is known the threshold is 0,
            // and any value from 0 up counts as whole.
            const isWhole = value >= (covers?.item?.each ?? 0) * monthsBegun(start, end);
            return { lease: lease.db_id, description, start, end, isPaid: isWhole && !isOpen(invoice) };
          });
        }),
    );
    payeesOfBalanceHook.set(services, (...asked) => payeesOfBalance(services, ...asked));
    deductsDebit.set(services, (...changed) => deductFromPayouts(services, ...changed));
    redirectsPayouts.set(services, (database, lease) => redirectPayouts(services, database, lease));
    movesPayouts.set(services, (...changed) => reschedulePayouts(services, ...changed));
    // Only open invoices hold back a contact, while the property guard below counts every invoice
    // that isn't deleted, paid ones included.
    registerDeletionGuard(services, 'contact', (database, payer) =>
      invoiceRecords(services).count(database, { payer, status: OPEN }) ? 'contactHasInvoices' : undefined,
    );
    registerDeletionGuard(services, 'property', (database, property) =>
      names(database, { property }) ? 'propertyHasInvoice' : undefined,
    );
    reportedInvoices.set(services, (database, [from, to]) => {
      // One view serves all invoices of the report.
      const view = new InvoiceView(services, database);
      return invoiceRecords(services)
        .all(database, { due: { from, to } })
        .map((invoice) => view.whole(invoice));
    });
    // `due_date` is taken out for the result and so must be put back for `owedOn`, which works out
    // the amount as of the agency's current day.
    openInvoices.set(services, (database, to) =>
      invoiceRecords(services)
        .all(database, { status: OPEN, due: { to } }, ['due'])
        .map(({ due_date, payer_name: contact, description, category, subcategory, ...invoice }) => ({
          due_date,
          contact,
          description,
          category,
          subcategory,
          value: owedOn({ due_date, ...invoice }, agencyDay()),
        })),
    );
    classifiedInvoices.set(services, {
      under: (database, category, subcategory) =>
        invoiceRecords(services)
          .all(database, { status: { not: 'deleted' } })
          .filter((invoice) => invoice.category === category && invoice.subcategory === subcategory)
          .map(({ db_id }) => db_id),
      update: (database, id, names) => invoiceRecords(services).update(database, id, names),
    });
    coverOlderLines(services);
    registerInvoices(services);
    registerInvoiceDocuments(services);
    registerPayoutReceipts(services);
    registerNotasFiscais(services);
    registerENotas(services);
    registerFederalIncome(services);
  },

  everyMinute(services) {
    // The id of each `parameters` document doubles as the database name.
    for (const { id } of services.documents.find('parameters')) tellOfPayouts(services, id);
  },

  demo(services, agency, book) {
    // Has to run before `takeUntold`, which can only take payouts that already exist.
    writeDemoInvoices(services, agency, book);
    // The demo's past payouts don't need notices.
    takeUntold(services, agency.database);
  },
};
