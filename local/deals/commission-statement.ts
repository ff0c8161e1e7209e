/*
 * Answers two report requests with the same content, one as a PDF and one as an HTML page. Both go
 * through `statementOf`, which finds the deal, requires read access to it, and returns finished,
 * translated text that `toPdf` or `toPage` only lays out. The request decides the document: a
 * paper for one commission if it has `dealCommission`, else the list of all parts if
 * `commissionStatement` is set, else a paper for the agency's own share. The payments in the
 * books, or the deal's status if there are none, decide whether a paper is a receipt or a claim.
 */
import { escapeHtml } from '#core/markup/escape-html';
import { sumMoney } from '#core/money/money';
import { ownCommission } from '#deals/commission-amounts';
import type { CommissionReportRequest } from '#deals/commission-report';
import { type StoredTransaction, transactionRecords } from '#local/financial/transaction-records';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import { requireDeal } from './deal-access.ts';
import { findDeal } from './deal-codes.ts';
import { agencyDay } from '#local/settings/agency-day';
import { commissionKey, dealOfCommission, dealRecords, type StoredDeal } from './deal-records.ts';
import { DealView } from './deal-view.ts';
import { pipelineGroups } from './pipelines/pipeline-records.ts';
import { reserveRecords } from './reserves/reserve-records.ts';
import { propertyRecords } from '#local/properties/property-records';
import { type PdfText, plainPdf } from '#local/files/plain-pdf';
import { agencyMoney } from '#local/settings/agency-money';
import { agencyLanguage, agencyParameters, daysFor, registrationOf, sayFor } from '#local/settings/parameters';

/**
 * Amounts and dates are already written in the agency's format here. The texts are not escaped
 * yet, so each output has to do that for itself.
 */
interface Statement {
  title: string;
  /** Lines above the table, such as the deal and its contact. */
  head: string[];
  /**
   * `more` is the small second line below the name, and may be empty.
   */
  rows: { name: string; more: string; amount: string }[];
  totals: [label: string, amount: string][];
}

type Asked = Pick<Call, 'database' | 'user' | 'rules'>;

/** "VND-12: Rua Harmonia, 77". The deal's title is written for colleagues, and receipts leave the agency. */
function nameOf(services: Services, database: string, { db_id, group, number }: StoredDeal): string {
  const reserves = reserveRecords(services).all(database, { deal: db_id });
  // A deal can have several reserves. The one that won the deal comes first, then an accepted one;
  // those with another status are ignored.
  const home =
    reserves.find(({ status }) => status === 'deal_win') ?? reserves.find(({ status }) => status === 'accepted');
  // Without such a reserve, or if its property isn't found, the address stays empty and the name
  // is the code alone.
  const { address = '', address_complement } =
    (home && propertyRecords(services).get(database, home.property_id)) ?? {};
  const code = `${pipelineGroups(services).get(database, group)?.description_key ?? ''}-${number}`;
  return [code, [address, address_complement].filter(Boolean).join(', ')].filter(Boolean).join(': ');
}

/** The statement of all commissions of a deal, or the receipt for one commission or for the agency's share. */
function statementOf(services: Services, call: Asked, request: CommissionReportRequest): Statement {
  const { database } = call;
  const deal = dealOf(services, database, request);
  // The user's level depends on the deal's responsible user and group, so the deal has to be found
  // first. This must stay ahead of everything that puts its content into the statement.
  requireDeal(services, call, deal, 'read');
  const view = new DealView(services, call);
  const { commissions, commission } = view.whole(deal);
  const agency = agencyParameters(services, database).real_estate_data;
  const [money, say] = [agencyMoney(services, database), sayFor(services, database)];
  const registration = registrationOf(agency);
  const writeDay = daysFor(services, database);
  // An open deal may have an empty `date_close`, and unpaid entries may have no `paid_at`. Both
  // give an empty text instead of an invalid date.
  const date = (text: string | null): string => (text ? writeDay(agencyDay(text)) : '');
  const agencyName = [agency?.company_name || agency?.trade_mark, registration].filter(Boolean).join(', ');

  // Compared as text, because the key may arrive as a number or as a string.
  const one = request.dealCommission
    ? commissions.find((entry) => String(entry.db_id) === String(request.dealCommission))
    : undefined;
  // The deal is calculated from the key, so it is found even if the commission itself is gone.
  // Without this check, such a request would go on as one for the agency's share.
  if (request.dealCommission && !one) refuse(404, 'Not found');
  const payments = paymentsOf(services, database, deal, one?.db_id);
  // For agencies without books, a commission counts as paid when the deal is won.
  const received = payments.length ? payments.every(({ paid }) => paid) : deal.status === 'win';
  /** "Recebido de Clara Lima, em 10/03/2027" */
  const writePayment = ({ contact, transaction_type }: StoredTransaction): string => {
    // The cash book presets the deal's contact, but it is usually the owner who pays.
    const named = String(contact?.db_id) === String(deal.contact_id) ? null : contact;
    // A payer whom the view doesn't return is still named as in the booking.
    const client = view.contact(named?.db_id ?? null);
    const payer = transaction_type === 'expense' ? agencyName : client ? client.name : named?.name;
    // One line covers all payments: those of the same day give one date, and different days are
    // listed one after the other.
    const days = [...new Set(payments.map(({ paid_at }) => date(paid_at)))].join(', ');
    return payer ? `${say('Recebido de')} ${payer}, ${say('em')} ${days}` : `${say('Recebido em')} ${days}`;
  };
  // Empty lines drop out at the end. If only the won status makes the commission count as paid,
  // there are no payments and so no line about one.
  const head = [
    nameOf(services, database, deal),
    ...(deal.date_close ? [`${say('Fechado em')} ${date(deal.date_close)}`] : []),
    agencyName,
    ...(received && !request.commissionStatement ? payments.slice(0, 1).map(writePayment) : []),
  ].filter(Boolean);
  // The paper for the agency's share has no rows, just its total.
  const shown = one ? [one] : request.commissionStatement ? commissions : [];
  const rows = shown.map((entry) => ({
    name: entry.contact?.name ?? '',
    more: [
      entry.function,
      `${entry.percentage.toLocaleString(agencyLanguage(services, database))}%`,
      // A receipt for a paid commission must not say that it is due.
      !(one && received) && entry.due_date && `${say('vence em')} ${date(entry.due_date)}`,
    ]
      .filter(Boolean)
      .join(' · '),
    amount: money(entry.value),
  }));
  // A receipt counts only with the number of who signs it.
  if (received && !request.commissionStatement && !registration) refuse(400, 'commission_error_agency');
  // From here on, the title and the label of the total must agree on `received`, or a claim could
  // read like a receipt.
  const title = say(received ? 'Recibo de comissão' : 'Comissão a receber');
  if (one)
    return { title, head, rows, totals: [[say(received ? 'Total recebido' : 'Total a receber'), money(one.value)]] };
  const shared = sumMoney(commissions.map((entry) => entry.value));
  const left: [string, string] = [say('Comissão líquida da imobiliária'), money(ownCommission(deal))];
  if (!request.commissionStatement)
    return {
      title,
      head,
      rows,
      totals: [request.grossReceipt ? [say('Comissão bruta da imobiliária'), money(commission)] : left],
    };
  // The full statement shows the way from the deal's value to what the agency keeps. With parts of
  // 2,000 and 1,000, "Rateio" is 3,000.
  const totals: Statement['totals'] = [
    [say('Valor do negócio'), money(deal.value)],
    [say('Comissão bruta'), money(commission)],
    [say('Rateio'), money(shared)],
    left,
  ];
  return { title: say('Demonstrativo de comissões'), head, rows, totals };
}

/** What the agency's books have of a commission. The customer pays some together with the agency's own. */
function paymentsOf(services: Services, database: string, { db_id }: StoredDeal, key?: number): StoredTransaction[] {
  // The order matters, because the head names the payer of the first entry only.
  const entries = transactionRecords(services).all(database, { deal: String(db_id) }, ['day']);
  // Books store the commission's key within the deal, while `key` is the one that clients know.
  // For deal 12 and commission 3 that is 12 * 10,000 + 3 = 120003. Without a `key`, nothing
  // matches here.
  const own = entries.filter(({ commission }) => !!commission && commissionKey(db_id, commission) === key);
  // Entries with commission 0 are the agency's own. The strict comparison leaves out entries of
  // the deal that have no commission at all.
  return own.length ? own : entries.filter((entry) => entry.commission === 0);
}

/** Requests for a receipt have the commission's key, but not the deal's. */
function dealOf(services: Services, database: string, { dealId, dealCommission }: CommissionReportRequest): StoredDeal {
  // Key 120003 leads to deal 12, as the division by 10,000 is rounded down. `dealId` may be a key
  // or a code such as "VND-12"; if both are absent, the text "undefined" matches neither form and
  // the request ends with 404.
  const deal = dealCommission
    ? dealRecords(services).get(database, dealOfCommission(Number(dealCommission)))
    : findDeal(services, database, String(dealId));
  return deal ?? refuse(404, 'Deal not found');
}

/**
 * Only the first rule is bound to `.statement`. The others address plain tags, so they also apply
 * to anything else on a page that includes this markup.
 */
const STYLE = `
  .statement{font:14px/20px 'Inter Variable',system-ui,sans-serif;color:#17242e;max-width:720px;margin:0 auto;padding:32px 24px}
  h1{font-size:20px;line-height:28px;font-weight:650;margin:0}
  p{margin:0;color:#526473}
  table{width:100%;border-collapse:collapse;margin-top:16px}
  td{padding:8px 0;border-top:1px solid #e2e8ed;vertical-align:top}
  td+td{text-align:right;white-space:nowrap;font-variant-numeric:tabular-nums}
  small{display:block;color:#526473}
  tfoot td{font-weight:550}`;

/**
 * Names, addresses and contacts are typed in by users, so every text passes through `escapeHtml`.
 * The cells have no closing tags, which HTML allows: the next cell or the end of the row closes
 * them.
 */
function toPage({ title, head, rows, totals }: Statement): string {
  const row = (name: string, amount: string, more = ''): string =>
    `<tr><td>${escapeHtml(name)}${more && `<small>${escapeHtml(more)}</small>`}<td>${escapeHtml(amount)}</tr>`;
  return `<style>${STYLE}</style><div class="statement"><h1>${escapeHtml(title)}</h1>${head.map((line) => `<p>${escapeHtml(line)}</p>`).join('')}
    <table><tbody>${rows.map(({ name, amount, more }) => row(name, amount, more)).join('')}</tbody>
    <tfoot>${totals.map(([label, amount]) => row(label, amount)).join('')}</tfoot></table></div>`;
}

/**
 * An empty amount adds no second text, so the title and the head consist of one text per line. A
 * row takes two lines, even if its `more` is empty.
 */
function toPdf({ title, head, rows, totals }: Statement): Buffer {
  const line = (text: string, amount = '', more: Partial<PdfText> = {}): PdfText[] => [
    { text, x: 0, ...more },
    ...(amount ? [{ text: amount, x: 483, right: true, ...more }] : []),
  ];
  return plainPdf([
    line(title, '', { bold: true, size: 16 }),
    [],
    ...head.map((text) => line(text)),
    [],
    ...rows.flatMap(({ name, more, amount }) => [line(name, amount, { size: 11 }), line(more, '', { size: 9 })]),
    [],
    ...totals.map(([label, amount]) => line(label, amount, { bold: true, size: 11 })),
  ]);
}

/**
 * The routes check the right to read deals in general; `statementOf` then checks the one deal.
 */
export function registerCommissionStatements(services: Services): void {
  const { api } = services;
  api.post<CommissionReportRequest>('/reports/commission/onlending', { area: 'deal', needs: 'read' }, (call) => {
    call.reply.type('application/pdf');
    return toPdf(statementOf(services, call, call.body));
  });
  // The installed app gets the statement as a page.
  api.post<CommissionReportRequest>('/reports/landlord/account/onlending', { area: 'deal', needs: 'read' }, (call) => ({
    body: toPage(statementOf(services, call, call.body)),
  }));
}
