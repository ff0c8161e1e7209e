/*
 * Writes one history entry for something that happened to an invoice and attaches it to the lease,
 * contract and payer that the invoice has.
 */
import { escapeHtml } from '#core/markup/escape-html';
import { contactRecords } from '#local/contacts/contact-records';
import type { Services } from '#local/services';
import { type HistoryEntry, tellHistory } from '#local/timeline/history';
import type { StoredInvoice } from './invoice-records.ts';

/**
 * Each name becomes part of a title key, such as `invoice_event_paid`, so a new event needs a
 * title under its key too.
 */
export type InvoiceEvent =
  'created' | 'updated' | 'paid' | 'partially_paid' | 'reversed' | 'canceled' | 'deleted' | 'sent';

/** Adds an event to the history of the payer, and of the lease or contract. */
export function tellInvoice(
  services: Pick<Services, 'db'>,
  database: string,
  invoice: StoredInvoice,
  event: InvoiceEvent,
  by = '',
  at?: string,
): void {
  const { db_id, code, payer, lease, contract, description } = invoice;
  const of: HistoryEntry['of'] = [];
  if (lease) of.push(['lease', lease.db_id]);
  if (contract) of.push(['contract', contract.db_id]);
  if (payer) of.push([contactRecords(services).get(database, payer)?.type ?? 'person', payer]);
  // An invoice linked to nobody has no history to appear in, so nothing is written.
  if (!of.length) return;
  const links = { type: 'Invoice', link_id: String(db_id), link_code: code };
  const details = { title: `invoice_event_${event}`, content: escapeHtml(description), invoice_id: String(db_id) };
  // An empty `by` or a missing `at` is left out of the entry altogether, not passed on as an empty
  // value.
  tellHistory(services, database, { of, type: 'system', details, links, ...(by && { by }), ...(at && { at }) });
}
