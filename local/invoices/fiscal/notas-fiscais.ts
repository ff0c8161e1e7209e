/*
 * Serves the REST routes under which users list, show, create, change, email, cancel and delete
 * notas fiscais. Routes with a key look up the stored nota first and hand it to a function that
 * checks its state before it writes or sends. Each refusal for a business rule is a 400 with a
 * message key, and these checks come before the change, so a refused request leaves the nota as it
 * was. Creating and changing share the same check and end in `keepNota`.
 */
import { readDay } from '#core/dates/day';
import { sumMoney } from '#core/money/money';
import { canBeIssued, type NotaFiscal } from '#invoices/nota-fiscal';
import type { NotaFiscalList } from '#invoices/nota-fiscal.service';
import { landlordEntries } from '#local/financial/landlords/landlord-records';
import { integrationOf } from '#local/integrations/entries';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import type { Conditions } from '#local/store/conditions';
import { invoiceRecords, STANDING } from '../invoice-records.ts';
import { requireSent } from '../invoice-sending.ts';
import { mailNota } from './nota-document.ts';
import {
  cancelNota,
  canCancelNotas,
  isReplaced,
  keepNota,
  notaRecords,
  showNota,
  type StoredNota,
  withDocument,
} from './nota-fiscal-records.ts';

const area = { area: 'invoices' } as const;

/**
 * The body of a create or change request. `draft` says how to save the nota and isn't one of its
 * fields, so both functions split it off and pass it on separately.
 */
type SentNota = Partial<NotaFiscal> & { draft?: boolean };

export function registerNotasFiscais(services: Services): void {
  const { api } = services;
  // Runs while the arguments of a handler are evaluated, so an unknown key ends in a 404 before
  // the handler starts.
  const found = ({ database, params }: Pick<Call, 'database' | 'params'>): StoredNota =>
    notaRecords(services).all(database, { key: params['key']! })[0] ?? refuse(404, 'Not found');

  api.get('/notas-fiscais', area, (call) => listNotas(services, call));
  api.get('/nota-fiscal/:key', area, (call) => showNota(withDocument(services, call.database, found(call))));
  api.post<SentNota>('/notas-fiscais', area, (call) => showNota(create(services, call)));
  api.post<SentNota>('/nota-fiscal/:key', area, (call) => showNota(change(services, call, found(call))));
  api.post('/nota-fiscal/:key/send-email', area, (call) => sendEmail(services, call, found(call)));
  api.post('/nota-fiscal/:key/cancel', area, (call) => showNota(cancel(services, call, found(call))));
  api.delete('/nota-fiscal/:key', area, (call) => remove(services, call, found(call)));
}

function listNotas(services: Services, { database, query }: Call): NotaFiscalList {
  // A bound without a day is left out of the conditions below, which leaves the range open on that
  // side.
  const [from, to] = [readDay(query['start_at']), readDay(query['end_at'])];
  const records = notaRecords(services);
  const where: Conditions = {
    day: { ...(from && { from }), ...(to && { to }) },
    ...(query['status'] && { status: query['status'] }),
    ...(query['contact_id'] && { client: query['contact_id'] }),
  };
  // Newest days come first. The cursor goes out as `next_page`, and the client sends it back as
  // `page` to get the next 20.
  const page = records.page(database, {
    where,
    order: ['day'],
    descending: true,
    limit: 20,
    ...(query['page'] && { cursor: query['page'] }),
  });
  // The total covers all authorized notas that match the filter, not just the page: with 45 of
  // them, the page holds 20 but the total sums 45. The spread below overrides the status, so a
  // filter for another status must give an empty list here, or the total would count notas that
  // aren't listed.
  const accepted =
    where['status'] && where['status'] !== 'Autorizada'
      ? []
      : records.all(database, { ...where, status: 'Autorizada' });
  const total = sumMoney(accepted.map(({ nota }) => nota.valorTotal));
  return { notas_fiscais: page.rows.map(showNota), next_page: page.cursor, count: page.count, total };
}

function create(services: Services, { database, body }: Call<SentNota>): StoredNota {
  const { draft = false, ...nota } = body;
  requireIssuable(services, database, draft, nota.transactions);
  return keepNota(services, database, sent(nota), draft);
}

function change(services: Services, { database, body }: Call<SentNota>, before: StoredNota): StoredNota {
  const { draft = false, ...nota } = body;
  if (!canBeIssued(before.nota)) refuse(400, 'nota_fiscal_error_issued');
  // The invoice and the transactions come from the stored nota. They stand after the spread in the
  // last line, so values in the request can't link the nota to other fees.
  const { invoice_id, transactions } = before.nota;
  requireIssuable(services, database, draft, transactions);
  if (!draft && isReplaced(services, database, before)) refuse(400, 'nota_fiscal_error_billed');
  // A nota without an invoice skips the status check below. Drafts skip it too, so they can still
  // be saved when issuing would be refused.
  const billed = invoice_id ? invoiceRecords(services).get(database, invoice_id) : undefined;
  if (!draft && billed && !STANDING.includes(billed.status)) refuse(400, 'invoice_error_canceled');
  return keepNota(services, database, { ...sent(nota), invoice_id, transactions }, draft, before);
}

/** Refuses to issue without the provider, and to bill a fee twice. */
function requireIssuable(services: Services, database: string, draft: boolean, entries: readonly string[] = []): void {
  // Only issuing needs an active integration, but the check for billed fees below holds for drafts
  // as well. An id without an entry passes.
  if (!draft && !integrationOf(services, database, 'eNotas')?.active) refuse(400, 'nota_fiscal_error_integration');
  if (entries.some((id) => landlordEntries(services).get(database, id)?.nota_fiscal_key))
    refuse(400, 'nota_fiscal_error_billed');
}

function sendEmail(services: Services, { database }: Call, stored: StoredNota): object {
  // The status is checked on the nota that `withDocument` returns, not on the stored one.
  const { nota } = withDocument(services, database, stored);
  if (nota.status !== 'Autorizada') refuse(400, 'nota_fiscal_error_not_issued');
  requireSent(services, database, mailNota(services, database, nota));
  return {};
}

function cancel(services: Services, { database }: Call, stored: StoredNota): StoredNota {
  if (stored.nota.status !== 'Autorizada') refuse(400, 'nota_fiscal_error_not_issued');
  if (!canCancelNotas(services, database)) refuse(400, 'nota_fiscal_error_cancel');
  return cancelNota(services, database, stored);
}

function remove(services: Services, { database }: Call, stored: StoredNota): object {
  if (!canBeIssued(stored.nota)) refuse(400, 'nota_fiscal_error_issued');
  // Goes by the record's own id, while the route finds the nota by its key.
  notaRecords(services).remove(database, stored.db_id);
  return {};
}

/** Drops the fields that only the city hall's answer may set. */
function sent({
  dataAutorizacao: _day,
  created_at: _created,
  linkDownloadPDF: _link,
  numero: _number,
  codigoVerificacao: _code,
  ...nota
}: Partial<NotaFiscal>): Partial<NotaFiscal> {
  // Ids may arrive as numbers and are stored as text. Without transactions the list is empty, not
  // missing.
  return { ...nota, transactions: (nota.transactions ?? []).map(String) };
}
