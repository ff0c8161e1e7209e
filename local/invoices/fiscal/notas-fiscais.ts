import { readDay } from '#core/dates/day';
import { sumMoney } from '#core/money/money';
import { canBeIssued, type NotaFiscal } from '#invoices/nota-fiscal';
import { landlordEntries } from '#local/financial/landlords/landlord-records';
import { integrationOf } from '#local/integrations/entries';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import type { Conditions } from '#local/store/conditions';
import { requireSent } from '../invoice-sending.ts';
import { mailNota } from './nota-document.ts';
import { keepNota, linkNota, notaRecords, showNota, type StoredNota, withDocument } from './nota-fiscal-records.ts';

const area = { area: 'invoices' } as const;

export function registerNotasFiscais(services: Services): void {
  const { api } = services;
  const records = notaRecords(services);
  const found = ({ database, params }: Pick<Call, 'database' | 'params'>): StoredNota =>
    records.all(database, { key: params['key']! })[0] ?? refuse(404, 'Not found');
  const requireProvider = (database: string): void => {
    if (!integrationOf(services, database, 'eNotas')?.active) refuse(400, 'nota_fiscal_error_integration');
  };
  /** No fee is billed twice. */
  const requireUnbilled = (database: string, entries: readonly string[] = []): void => {
    if (entries.some((id) => landlordEntries(services).get(database, id)?.nota_fiscal_key))
      refuse(400, 'nota_fiscal_error_billed');
  };

  api.get('/notas-fiscais', area, ({ database, query }) => {
    const [from, to] = [readDay(query['start_at']), readDay(query['end_at'])];
    const where: Conditions = {
      day: { ...(from && { from }), ...(to && { to }) },
      ...(query['status'] && { status: query['status'] }),
      ...(query['contact_id'] && { client: query['contact_id'] }),
    };
    const page = records.page(database, {
      where,
      order: ['day'],
      descending: true,
      limit: 20,
      ...(query['page'] && { cursor: query['page'] }),
    });
    const accepted =
      where['status'] && where['status'] !== 'Autorizada'
        ? []
        : records.all(database, { ...where, status: 'Autorizada' });
    const total = sumMoney(accepted.map(({ nota }) => nota.valorTotal));
    return { notas_fiscais: page.rows.map(showNota), next_page: page.cursor, count: page.count, total };
  });
  api.get('/nota-fiscal/:key', area, (call) => showNota(withDocument(services, call.database, found(call))));

  api.post<Partial<NotaFiscal> & { draft?: boolean }>(
    '/notas-fiscais',
    area,
    ({ database, body: { draft = false, ...nota } }) => {
      if (!draft) requireProvider(database);
      requireUnbilled(database, nota.transactions);
      return showNota(keepNota(services, database, sent(nota), draft));
    },
  );
  api.post<Partial<NotaFiscal> & { draft?: boolean }>('/nota-fiscal/:key', area, (call) => {
    const { draft = false, ...nota } = call.body;
    const before = found(call);
    if (!canBeIssued(before.nota)) refuse(400, 'nota_fiscal_error_issued');
    if (!draft) requireProvider(call.database);
    const { invoice_id, transactions } = before.nota;
    requireUnbilled(call.database, transactions);
    return showNota(keepNota(services, call.database, { ...sent(nota), invoice_id, transactions }, draft, before));
  });
  api.post('/nota-fiscal/:key/send-email', area, (call) => {
    const { nota } = withDocument(services, call.database, found(call));
    if (nota.status !== 'Autorizada') refuse(400, 'nota_fiscal_error_not_issued');
    requireSent(mailNota(services, call.database, nota));
    return {};
  });
  api.post('/nota-fiscal/:key/cancel', area, (call) => {
    const stored = found(call);
    if (stored.nota.status !== 'Autorizada') refuse(400, 'nota_fiscal_error_not_issued');
    if (!integrationOf(services, call.database, 'eNotas')?.permiteCancelamento) refuse(400, 'nota_fiscal_error_cancel');
    const nota = { ...stored.nota, status: 'Cancelada' as const, linkDownloadPDF: '' };
    // Who has the document's address finds there that it is canceled.
    const canceled = withDocument(services, call.database, records.update(call.database, stored.db_id, { nota })!);
    linkNota(services, call.database, canceled);
    return showNota(canceled);
  });
  api.delete('/nota-fiscal/:key', area, (call) => {
    const stored = found(call);
    if (!canBeIssued(stored.nota)) refuse(400, 'nota_fiscal_error_issued');
    records.remove(call.database, stored.db_id);
    return {};
  });
}

/** What only the city hall says is never taken from a client. */
function sent({
  dataAutorizacao: _day,
  created_at: _created,
  linkDownloadPDF: _link,
  numero: _number,
  codigoVerificacao: _code,
  ...nota
}: Partial<NotaFiscal>): Partial<NotaFiscal> {
  return { ...nota, transactions: (nota.transactions ?? []).map(String) };
}
