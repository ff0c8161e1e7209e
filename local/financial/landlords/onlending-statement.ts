/*
 * The landlord's statement is built here as an HTML fragment with its own styles. The query
 * decides between two forms: a single entry with the parts of its payout, or the paid entries of a
 * period. Both forms share the table and differ in where the rows, the opening balance and the
 * closing totals come from. Balances are read for today at the latest, so a period reaching into
 * the future doesn't count money that hasn't moved.
 */
import { addDays, addMonths, type Day, firstOfMonth, isWithin, readDay } from '#core/dates/day';
import { sumMoney } from '#core/money/money';
import type { RealEstate } from '#core/agency/real-estate';
import { isPayout } from '#financial/landlords/entry-kinds';
import { escapeHtml } from '#core/markup/escape-html';
import { contactRecords } from '#local/contacts/contact-records';
import { refuse } from '#local/refusal';
import type { Services } from '#local/services';
import { agencyDay } from '#local/settings/agency-day';
import { agencyMoney } from '#local/settings/agency-money';
import { daysFor, reachOf, registrationOf, sayFor } from '#local/settings/parameters';
import { landlordBalance } from './landlord-book.ts';
import { entriesWith, landlordEntries, type StoredLandlordAccount } from './landlord-records.ts';
import { accountOfPayout, linesOf, type StatementLine } from './payout-account.ts';

/**
 * Browsers repeat a tfoot on each printed page. Displaying it as a plain row group prints the
 * totals once, at the end, and break-inside keeps them together.
 */
const STYLE = `
  .statement{font:14px/20px 'Inter Variable',Inter,system-ui,sans-serif;color:#17242e;max-width:760px;margin:0 auto;padding:24px 16px}
  h1{font-size:20px;line-height:28px;font-weight:650;margin:0}
  p{margin:0;color:#526473}
  header{padding-bottom:16px;border-bottom:1px solid #e2e8ed;margin-bottom:16px}
  table{width:100%;border-collapse:collapse;font:inherit;color:inherit}
  th{text-align:left;font-weight:400;color:#5e6f7c;font-size:12px}
  th,td{padding:8px 12px 8px 0;border-bottom:1px solid #e2e8ed;vertical-align:top}
  .day,.amount{white-space:nowrap}
  .amount{text-align:right;padding-right:0;font-variant-numeric:tabular-nums}
  small{display:block;color:#526473}
  tfoot{display:table-row-group;break-inside:avoid}
  tfoot td{font-weight:550}
  tfoot tr:last-child td{border:0;font-size:16px}`;

/** The landlord's statement: the entries of a period, or one payout with its parts. */
export function onlendingStatement(
  services: Services,
  database: string,
  account: StoredLandlordAccount,
  query: Record<string, string>,
): string {
  const { documents } = services;
  const agency = documents.get<{ real_estate_data?: RealEstate }>('parameters', database)?.real_estate_data;
  const landlord = contactRecords(services).get(database, account.contact_id)?.name ?? '';
  const money = agencyMoney(services, database);
  const say = sayFor(services, database);
  const writtenDay = daysFor(services, database);
  // Missing parts are dropped before joining, so no stray comma remains. If both are missing the
  // text is empty and the header leaves out its paragraph.
  const issuer = [agency?.company_name, registrationOf(agency)].filter(Boolean).join(', ');

  const today = agencyDay();
  const entries = landlordEntries(services);
  const one = query['landlord_transaction_id'] ? entries.get(database, query['landlord_transaction_id']) : undefined;
  // Also catches an id that finds nothing: one is undefined then and can't match the account. An
  // entry of another landlord gets the same answer.
  if (query['landlord_transaction_id'] && one?.account !== account.db_id) refuse(404, 'Not found');
  // Without dates the statement runs from the first day of last month until today: on 15 March,
  // from 1 February to 15 March.
  const from = readDay(query['start_at']) ?? addMonths(firstOfMonth(today), -1);
  const to = readDay(query['end_at']) ?? today;
  /** Future entries aren't listed, so leave them out of the balance. */
  const balanceOn = (day: Day): number =>
    landlordBalance(services, database, account.db_id, day > today ? today : day).balance;
  // A future payout is shown as if it were paid.
  const payout = one && accountOfPayout(services, database, one);
  // The parts of a payout are taken as they are, whatever the period. Only the list of paid
  // entries is narrowed to the days from start to end.
  const rows =
    payout?.entries ??
    entries
      .all(database, { account: account.db_id, ...entriesWith('paid', today)[0] }, ['day'])
      .filter((entry) => isWithin(entry.paid_at, from, to));

  const line = ({ day, title, more, value }: StatementLine): string =>
    `<tr><td class="day">${writtenDay(day)}<td>${escapeHtml(title)}<small>${escapeHtml(more)}</small><td class="amount">${money(value)}</tr>`;
  // The label goes into the markup unescaped, unlike the title and details of a line, so pass only
  // fixed wording and formatted days.
  const total = (label: string, amount: number): string =>
    `<tr><td colspan="2">${label}<td class="amount">${money(amount)}</tr>`;
  const onlent = rows.filter(isPayout).map((entry) => entry.value);
  // The opening balance is that of the day before the period: for a start on 1 February, the
  // balance on 31 January.
  const before = payout ? payout.opening : balanceOn(addDays(from, -1));
  // A payout that starts from 0 has no opening row, while a period shows one even at 0.
  const opening = payout && !before ? '' : total(say('Saldo anterior'), before);
  // Payouts are stored with a sign but printed without: -300 and -200 appear as 500. In a period
  // that ends after today, the closing row names today, matching the day its balance is read for.
  const foot = payout
    ? (payout.closing ? total(`${say('Saldo em')} ${writtenDay(one.paid_at)}`, payout.closing) : '') +
      total(say('Valor do repasse'), Math.abs(one.value))
    : total(say('Repassado no período'), Math.abs(sumMoney(onlent))) +
      total(`${say('Saldo em')} ${writtenDay(to > today ? today : to)}`, balanceOn(to));
  // The heading depends on whether one entry was asked for. For a period, the header prints the
  // requested end even if it lies in the future; only the closing row is held back to today.
  return `<style>${STYLE}</style><div class="statement">
    <header><h1>${say(one ? 'Recibo de repasse' : 'Extrato de repasses')}</h1>
      ${issuer && `<p>${escapeHtml(issuer)}`}
      <p>${escapeHtml(landlord)}<p>${one ? writtenDay(one.paid_at) : `${writtenDay(from)} ${say('a')} ${writtenDay(to)}`}<p>${escapeHtml([agency?.trade_mark, reachOf(agency)].filter(Boolean).join(' · '))}</header>
    <table><thead><tr><th>${say('Data')}<th>${say('Lançamentos')}<th class="amount">${say('Valor')}</thead><tbody>${opening}${linesOf(services, database, rows).map(line).join('')}</tbody><tfoot>${foot}</tfoot></table>
    ${one?.simulated ? `<p>${say('Pagamento simulado: nenhum banco foi acionado.')}` : ''}</div>`;
}
