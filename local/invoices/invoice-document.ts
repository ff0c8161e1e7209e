/*
 * Renders an invoice as a PDF at the moment someone opens its address, so nothing written here is
 * stored with the invoice. The handler finds the invoice by the code in the file name, compares
 * the payer in that name with the present one, and then writes either the whole document or a
 * short release notice. Both begin with the same head, and the whole one adds the amounts, the
 * slip and the transfer details. Open invoices are counted as of the agency's today, while paid
 * ones are counted as of their payment.
 */
import { sumMoney, toCents } from '#core/money/money';
import { bankLine } from '#financial/financial-account';
import { isDiscount } from '#invoices/invoice';
import { amountDueOn, openOn } from '#invoices/invoice-amounts';
import { financialAccounts } from '#local/financial/account-records';
import { agencyDay } from '#local/settings/agency-day';
import { type PdfText, plainPdf } from '#local/files/plain-pdf';
import type { Services } from '#local/services';
import { agencyMoney } from '#local/settings/agency-money';
import { agencyParameters, daysFor, reachOf, registrationOf, sayFor } from '#local/settings/parameters';
import { slipOn } from './bank-slips.ts';
import { invoiceRecords, isOpen, type StoredInvoice } from './invoice-records.ts';
import { placeOf } from './invoice-books.ts';
import { receivingAccount } from './invoice-saving.ts';

/**
 * The x of the amounts, which are placed with `right: true` so that figures of different lengths
 * line up.
 */
const RIGHT = 480;
/**
 * `more` is spread last, so a caller can override even the x of 0.
 */
const line = (text: string, more: Partial<PdfText> = {}): PdfText[] => [{ text, x: 0, ...more }];

/** The items and total of an invoice, as of today or of its payment. */
function sumsOf(services: Services, database: string, invoice: StoredInvoice): PdfText[][] {
  const money = agencyMoney(services, database);
  const say = sayFor(services, database);
  const writeDay = daysFor(services, database);
  const amount = (text: string, value: number, bold = false): PdfText[] => [
    { text, x: 0, bold },
    { text: money(value), x: RIGHT, right: true, bold },
  ];
  const { items, original_value, payments, overpaid_value, due_date } = invoice;
  const [open, today] = [isOpen(invoice), agencyDay()];
  // Once there is a payment date it takes the place of today, so the discount shown is the one
  // that held on that day, however late the document is opened.
  const { discount, fine, interest } = amountDueOn(invoice, invoice.paid_at ?? today);
  // A closed invoice shows the interest stored with it. Only an open one has its fine and interest
  // counted up to today.
  const late = open ? toCents(fine + interest) : invoice.interest_value;
  // With items of 1000, a discount of 50 and nothing late, the total is 950. While the invoice is
  // open, a further row then shows 1000 as the amount after the due date.
  const total = sumMoney([original_value, -discount, late]);
  // Each inner array is one printed row, and an empty one leaves a gap. A negative total is
  // printed with its sign turned, as an amount to give back: -200 becomes 200 under its own label.
  return [
    ...items.flatMap((item) => {
      // A discount has no row once it no longer counts, since the rows would otherwise not add up
      // to the total.
      if (!isDiscount(item)) return [amount(item.description, item.value)];
      return discount ? [amount(`${item.description} (${say('até o vencimento')})`, item.value)] : [];
    }),
    ...(late ? [amount(say('Multa e juros'), late)] : []),
    [],
    total < 0
      ? amount(say('Valor a devolver'), -total, true)
      : amount(open && late ? `${say('Total em')} ${writeDay(today)}` : 'Total', total, true),
    ...(open && discount ? [amount(`${say('Depois de')} ${writeDay(due_date)}`, original_value)] : []),
    ...payments.map((payment) => amount(`${say('Recebido em')} ${writeDay(payment.paid_at)}`, payment.value)),
    ...(overpaid_value ? [amount(say('Pago a mais'), overpaid_value)] : []),
    ...(open && payments.length
      ? [amount(`${say('A pagar em')} ${writeDay(today)}`, openOn(invoice, today).open, true)]
      : []),
  ];
}

const FOLDER = 'invoices';

/**
 * The address of the invoice's PDF for its present payer. Payers keep it, and see today's state whenever they open it.
 */
export const documentAddress = (
  { files }: Pick<Services, 'files'>,
  database: string,
  { code, payer }: StoredInvoice,
): string => files.addressOf(`${FOLDER}/${database}/${code}-${payer ?? 0}.pdf`);

export function registerInvoiceDocuments(services: Services): void {
  // The code is matched lazily so that a trailing hyphen and number go to the payer:
  // `agency/F10-7.pdf` gives the code `F10` and the payer 7, and `agency/F10.pdf` gives no payer.
  services.files.writeOnOpening(FOLDER, (name) => {
    // Older addresses don't name the payer. They were sent to the first one.
    const [, database = '', code = '', named] = /^([^/]+)\/([^/]+?)(?:-(\d+))?\.pdf$/.exec(name) ?? [];
    const invoice = invoiceRecords(services).byCode(database, code);
    if (!invoice) return undefined;
    // When an invoice moves from payer 7 to payer 9, the address ending in 7 keeps working but
    // from then on shows only the release notice. An address without a payer counts as that of
    // `first_payer`, or of the present payer if that was never set.
    const isTheirs = (named ? Number(named) : (invoice.first_payer ?? invoice.payer)) === invoice.payer;
    const write = isTheirs ? documentOf : releaseOf;
    return { type: 'application/pdf', content: write(services, database, invoice) };
  });
}

/**
 * Shared by both documents, so it may hold only what a former payer may see too: the code and the
 * agency's own data.
 */
function headOf(services: Services, database: string, { code }: StoredInvoice): PdfText[][] {
  const agency = agencyParameters(services, database).real_estate_data;
  return [
    line(`${sayFor(services, database)('Fatura')} ${code}`, { size: 16, bold: true }),
    line(agency?.trade_mark ?? ''),
    line(reachOf(agency)),
  ];
}

/** What a former payer sees: nothing of the new one's invoice. */
function releaseOf(services: Services, database: string, invoice: StoredInvoice): Buffer {
  const released = sayFor(services, database)('Você não precisa mais pagar esta fatura.');
  return plainPdf([...headOf(services, database, invoice), line(released, { size: 12, bold: true })]);
}

/** Where to pay by bank transfer: as the agency has written it, or else its account. */
export function transferLines(services: Services, database: string, invoice: StoredInvoice): string[] {
  // Closed invoices and those with another receipt method get an empty list, which makes the
  // document leave out the whole section.
  if (invoice.receipt_method !== 'transference' || !isOpen(invoice)) return [];
  const { contract, real_estate_data: agency } = agencyParameters(services, database);
  const written = contract?.transference_data?.trim();
  // The pattern takes in the spaces and blank lines around a break, so text with empty lines
  // between its paragraphs gives no empty rows.
  if (written) return written.split(/\s*\n\s*/);
  const account = financialAccounts(services).get(database, receivingAccount(services, database) ?? 0);
  // An account without a number gives no bank line, and then the holder's name isn't printed
  // either.
  const bank = account?.account_number && bankLine(account);
  return bank
    ? [bank, [agency?.company_name || agency?.trade_mark, registrationOf(agency)].filter(Boolean).join(', ')]
    : [];
}

/** The invoice with its bank slip. */
function documentOf(services: Services, database: string, invoice: StoredInvoice): Buffer {
  const { due_date, payer_name, status } = invoice;
  const bank_slip = slipOn(invoice, agencyDay());
  const say = sayFor(services, database);
  const writeDay = daysFor(services, database);
  const place = placeOf(services, database, invoice.property_id).property_address;
  const transfer = transferLines(services, database, invoice);
  // A canceled or deleted invoice still lists its items and sums, but the notice not to pay stands
  // above them.
  const lines: PdfText[][] = [
    ...headOf(services, database, invoice),
    ...(status === 'canceled' || status === 'deleted'
      ? [line(say('Fatura cancelada: não pague'), { size: 12, bold: true })]
      : []),
    [],
    line(`${say('Pagador')}: ${payer_name}`),
    ...(place ? [line(`${say('Imóvel')}: ${place}`)] : []),
    line(`${say('Vencimento')}: ${writeDay(due_date)}`, { bold: true }),
    [],
    ...sumsOf(services, database, invoice),
    [],
  ];
  // Both conditions are needed: the slip's codes are printed only while the invoice is open and
  // the slip is registered.
  if (isOpen(invoice) && bank_slip?.status === 'registered') {
    lines.push(
      line(say('Boleto'), { bold: true }),
      line(bank_slip.digitable_line),
      [],
      line(say('Pix copia e cola'), { bold: true }),
      line(bank_slip.pix_code, { whole: true }),
      [],
      line(say('Boleto simulado: nenhum banco foi acionado.')),
    );
  }
  if (transfer.length)
    lines.push(line(say('Dados para a transferência'), { bold: true }), ...transfer.map((text) => line(text)));
  return plainPdf(lines);
}
