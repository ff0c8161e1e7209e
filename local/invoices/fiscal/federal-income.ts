/*
 * Prepares what the agency declares for a year: the DIMOB for the tax office and an income report
 * for each landlord. Both are computed from `incomesOf` on each request, and only the time and
 * address of a generated file or a mailed report are stored. The DIMOB is written as a file when a
 * user generates it. A report's PDF is produced when its address is opened, by the handler that
 * `registerFederalIncome` sets up for the address that `reportAddress` returns.
 */
import { escapeHtml } from '#core/markup/escape-html';
import { monthNames } from '#core/dates/date-format';
import { sumMoney } from '#core/money/money';
import { writeTaxNumber } from '#core/validation/tax-number';
import { isCnpj } from '#core/validation/validation-rules';
import type { Dimob, LandlordIncomeReport, TaxPayer } from '#invoices/federal-income';
import { contactRecords, emailsOf } from '#local/contacts/contact-records';
import { type PdfText, plainPdf } from '#local/files/plain-pdf';
import { sendAutomaticMail } from '#local/mail/mail-sending';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import { moneyIn } from '#local/settings/agency-money';
import type { Stored } from '#local/store/collection';
import { openOnce } from '#local/store/open-once';
import { agencyLanguage, agencyParameters, registrationOf, sayFor } from '#local/settings/parameters';
import { dimobFile } from './dimob-file.ts';
import { incomesOf, salesOf, totalsOf } from './year-incomes.ts';

/** When a DIMOB file was created, or a landlord's report was sent. `landlord` is 0 for the DIMOB. */
interface Declared extends Stored {
  year: number;
  landlord: number;
  at: string;
  url: string;
}

const declaredRecords = openOnce<Declared>({
  name: 'fiscal_declaration',
  columns: { year: (one) => one.year, landlord: (one) => one.landlord },
  orders: [['year', 'landlord']],
});

const area = { area: 'invoices' } as const;
/**
 * Accepts whole years from 2001 to 2099, which also guarantees the four digits that the DIMOB's
 * columns need. Text that isn't a number becomes NaN and is refused as well.
 */
const yearOf = ({ params }: Pick<Call, 'params'>): number => {
  const year = Number(params['year']);
  return Number.isInteger(year) && year > 2000 && year < 2100 ? year : refuse(400, 'Invalid year');
};

/**
 * Holds one record per year and landlord: generating or sending again overwrites the time and the
 * address instead of adding a second record.
 */
function keep(services: Pick<Services, 'db'>, database: string, year: number, landlord: number, url: string): Declared {
  const records = declaredRecords(services);
  const before = records.all(database, { year, landlord })[0];
  const entry = { year, landlord, at: new Date().toISOString(), url };
  return before ? records.update(database, before.db_id, entry)! : records.insert(database, entry);
}

/**
 * Incomes and sales are read twice. Those read with `true` are declared, and those read with
 * `false` only add to `left_out`, so that users see how much the file doesn't contain.
 */
function dimobOf(services: Services, database: string, year: number): Dimob {
  const incomes = incomesOf(services, database, year, true);
  const sales = salesOf(services, database, year, true);
  const generated = declaredRecords(services).all(database, { year, landlord: 0 })[0];
  // Someone with several leases or sales appears once, because the map is keyed by `db_id`.
  const people = new Map<string, TaxPayer>(
    [
      ...incomes.flatMap(({ landlord, tenant }) => [landlord, tenant]),
      ...sales.flatMap(({ owner, buyer }) => [owner, buyer]),
    ].map((one) => [one.db_id, one]),
  );
  // `generateDimob` refuses to write the file as long as anybody is in this list.
  const missing = [...people.values()].filter((one) => !one.document);
  return {
    year,
    generated_at: generated?.at ?? null,
    url: generated?.url ?? '',
    incomes,
    sales,
    ...totalsOf(incomes),
    missing,
    left_out: sumMoney([
      ...incomesOf(services, database, year, false).map(({ rent }) => rent),
      ...salesOf(services, database, year, false).map(({ value }) => value),
    ]),
  };
}

function reportsOf(services: Services, database: string, year: number): LandlordIncomeReport[] {
  // The record stores the landlord as a number, but `landlord.db_id` is a string, so the keys are
  // converted. The DIMOB's own record ends up under "0".
  const sent = new Map(
    declaredRecords(services)
      .all(database, { year })
      .map((one) => [String(one.landlord), one.at]),
  );
  const byLandlord = Map.groupBy(incomesOf(services, database, year), (income) => income.landlord.db_id);
  return [...byLandlord.values()]
    .map((incomes) => {
      // A group exists only because an income was put in it, so the first one is there, and all of
      // them have the same landlord.
      const { landlord } = incomes[0]!;
      return { year, landlord, incomes, ...totalsOf(incomes), sent_at: sent.get(landlord.db_id) ?? null };
    })
    .sort((one, other) => one.landlord.name.localeCompare(other.landlord.name, 'pt'));
}

/**
 * Without a tax number, the name stands alone, with no comma after it.
 */
const personOf = ({ name, document }: TaxPayer): string => [name, writeTaxNumber(document)].filter(Boolean).join(', ');
const capitalized = (name: string): string => name.charAt(0).toUpperCase() + name.slice(1);

const REPORTS = 'income-reports';

/** The address of the report's PDF. Landlords keep it, and see today's amounts whenever they open it. */
function reportAddress(services: Services, database: string, { year, landlord }: LandlordIncomeReport): string {
  // The PDF prints the agency's registration below its title, so no address is given out without
  // one. The mail and the request for the document both pass through here.
  if (!registrationOf(agencyParameters(services, database).real_estate_data)) refuse(400, 'dimob_error_agency');
  return services.files.addressOf(`${REPORTS}/${database}/${year}-${landlord.db_id}.pdf`);
}

function reportDocument(
  services: Services,
  database: string,
  { year, landlord, incomes, rent, fee, withheld }: LandlordIncomeReport,
): Buffer {
  const agency = agencyParameters(services, database).real_estate_data;
  const say = sayFor(services, database);
  const language = agencyLanguage(services, database);
  // Amounts are in reais whatever the agency's language is. The language only changes how they are
  // written.
  const [months, money] = [monthNames(language), moneyIn('BRL', language)];
  // Numbers are formatted as money and strings are printed as they are, so headings and amounts
  // share the positions 250, 365 and 480.
  const row = (first: string, amounts: readonly (number | string)[], bold = false): PdfText[] => [
    { text: first, x: 0, bold },
    ...amounts.map((amount, i) => ({
      text: typeof amount === 'number' ? money(amount) : amount,
      x: 250 + i * 115,
      right: true,
      bold,
    })),
  ];
  // Each lease gets a block of its own, and the last row has the landlord's totals over all of
  // them. `month.month` counts from 1, but the list of names from 0.
  const lines: PdfText[][] = [
    [{ text: `${say('Informe de rendimentos')} ${year}`, x: 0, size: 16, bold: true }],
    [{ text: `${agency?.company_name || agency?.trade_mark}, ${registrationOf(agency)}`, x: 0 }],
    [{ text: personOf(landlord), x: 0 }],
    [],
    ...incomes.flatMap((income) => [
      [{ text: `${say('Locação nº')} ${income.lease.code}: ${income.property_address}`, x: 0, bold: true }],
      [{ text: `${say('Inquilino')}: ${personOf(income.tenant)}`, x: 0 }],
      row('', [say('Aluguel'), say('Administração'), say('IR retido')]),
      ...income.months.map((month) =>
        row(capitalized(months[month.month - 1]!), [month.rent, month.fee, month.withheld]),
      ),
      [],
    ]),
    row('Total', [rent, fee, withheld], true),
    [],
    [{ text: say('Vale o dia em que o inquilino pagou à imobiliária.'), x: 0 }],
    [{ text: say('Na virada do ano, a conta do proprietário pode mostrar o aluguel no outro ano.'), x: 0 }],
  ];
  return plainPdf(lines);
}

export function registerFederalIncome(services: Services): void {
  const { api, files } = services;
  files.writeOnOpening(REPORTS, (name) => {
    // Takes apart the name that `reportAddress` builds, so the two must change together. A name of
    // another form leaves `landlord` undefined, which matches no report, and the handler returns
    // undefined.
    const [, database = '', year, landlord] = /^([^/]+)\/(\d+)-(\d+)\.pdf$/.exec(name) ?? [];
    const report = reportsOf(services, database, Number(year)).find((one) => one.landlord.db_id === landlord);
    return report && { type: 'application/pdf', content: reportDocument(services, database, report) };
  });
  api.get('/dimob/:year', area, (call) => dimobOf(services, call.database, yearOf(call)));
  api.post('/dimob/:year/generate', area, (call) => generateDimob(services, call.database, yearOf(call)));
  api.get('/landlord-income-reports/:year', area, (call) => ({
    reports: reportsOf(services, call.database, yearOf(call)),
  }));
  api.get('/landlord-income-reports/:year/:landlord/document', area, (call) => {
    const reports = reportsOf(services, call.database, yearOf(call));
    const report = reports.find(({ landlord }) => landlord.db_id === call.params['landlord']);
    // Only the address is returned. The PDF isn't produced before somebody opens it.
    return { url: reportAddress(services, call.database, report ?? refuse(404, 'Not found')) };
  });
  api.post<{ landlords?: string[] }>('/landlord-income-reports/:year/send', area, (call) => {
    // Ids may arrive as numbers, but `db_id` is a string. An id without income in that year
    // appears in neither list of the answer.
    const wanted = new Set((call.body.landlords ?? []).map(String));
    const answer: { sent: string[]; failed: string[] } = { sent: [], failed: [] };
    for (const report of reportsOf(services, call.database, yearOf(call))) {
      const { db_id } = report.landlord;
      // A mail that fails is noted and the loop goes on. A missing registration of the agency,
      // however, refuses the whole request at the first wanted report, before anything is mailed.
      if (wanted.has(db_id)) answer[mailReport(services, call.database, report) ? 'sent' : 'failed'].push(db_id);
    }
    return answer;
  });
}

/**
 * The checks come before the first write, so a refused request leaves the previous file and its
 * record as they were.
 */
function generateDimob(services: Services, database: string, year: number): Dimob {
  const { incomes, sales, missing } = dimobOf(services, database, year);
  if (!incomes.length && !sales.length) refuse(400, 'dimob_error_empty');
  if (missing.length) refuse(400, 'dimob_error_document');
  const agency = agencyParameters(services, database).real_estate_data;
  // The DIMOB needs the CNPJ itself, so this doesn't use `registrationOf` as the reports do.
  // Without the entry, the empty string fails the check below.
  const cnpj = agency?.legal_information?.find(({ name }) => name === 'CNPJ')?.value ?? '';
  if (!isCnpj(cnpj)) refuse(400, 'dimob_error_agency');
  // The text fields contain only ASCII by now, so each character becomes one byte and the columns
  // keep their positions.
  const file = Buffer.from(dimobFile(year, cnpj, agency?.company_name ?? '', incomes, sales), 'latin1');
  const url = services.files.put(`dimob/${database}/${year}.txt`, 'text/plain; charset=us-ascii', file);
  keep(services, database, year, 0, url);
  // Computed again, so that the answer has the time and address that were just stored.
  return dimobOf(services, database, year);
}

/** Returns whether the mail was sent. */
function mailReport(services: Services, database: string, report: LandlordIncomeReport): boolean {
  const { year, landlord } = report;
  const contact = contactRecords(services).get(database, landlord.db_id);
  const url = reportAddress(services, database, report);
  const say = sayFor(services, database);
  const title = `${say('Informe de rendimentos')} ${year}`;
  // Only the contact's first address gets the mail. A deleted contact or one without addresses
  // leaves the list empty.
  const mail = sendAutomaticMail(services, database, {
    to: contact ? emailsOf(contact).slice(0, 1) : [],
    subject: title,
    body: `<p>${say('Olá')}, ${escapeHtml(landlord.name)}!</p><p><a href="${url}">${title}</a></p>`,
    contact_id: Number(landlord.db_id),
    area: 'invoices',
  });
  // The record is written after the mail has gone out, so a failed attempt doesn't change the
  // report's `sent_at`.
  if (!mail || mail.error) return false;
  keep(services, database, year, Number(landlord.db_id), url);
  return true;
}
