import type { Day } from '#core/dates/day';
import { amountDueOn } from '#invoices/invoice-amounts';
import { agencyDay } from '#local/settings/agency-day';
import { type PdfText, plainPdf } from '#local/files/plain-pdf';
import type { Services } from '#local/services';
import { agencyMoney } from '#local/settings/agency-money';
import { agencyParameters } from '#local/settings/parameters';
import type { StoredInvoice } from './invoice-records.ts';
import { placeOf } from './invoice-saving.ts';

const RIGHT = 480;
export const written = (day: Day): string => day.split('-').toReversed().join('/');
const line = (text: string, more: Partial<PdfText> = {}): PdfText[] => [{ text, x: 0, ...more }];

/** Writes the invoice as a document, with its bank slip where it has one, and gives the address. */
export function writeDocument(services: Services, database: string, invoice: StoredInvoice): string {
  const { code, due_date, payer_name, items, bank_slip, discount, original_value, payments } = invoice;
  const agency = agencyParameters(services, database).real_estate_data;
  const place = placeOf(services, database, invoice.property_id).property_address;
  const today = agencyDay();
  const { fine, interest, total } = amountDueOn(invoice, today);
  const open = invoice.status === 'pending' || invoice.status === 'partially_paid';
  const money = agencyMoney(services, database);
  const amount = (text: string, value: number, bold = false): PdfText[] => [
    { text, x: 0, bold },
    { text: money(value), x: RIGHT, right: true, bold },
  ];
  const lines: PdfText[][] = [
    line(`Fatura ${code}`, { size: 16, bold: true }),
    line(agency?.trade_mark ?? ''),
    [],
    line(`Pagador: ${payer_name}`),
    ...(place ? [line(`Imóvel: ${place}`)] : []),
    line(`Vencimento: ${written(due_date)}`, { bold: true }),
    [],
    ...items.map((item) => amount(item.description, item.value)),
    [],
    amount('Total', original_value, true),
    ...(discount ? [amount('Desconto até o vencimento', -discount)] : []),
    ...(open && fine + interest
      ? [amount('Multa e juros', fine + interest), amount(`Total em ${written(today)}`, total, true)]
      : []),
    ...payments.map((payment) => amount(`Recebido em ${written(payment.paid_at)}`, payment.value)),
    [],
  ];
  if (open && bank_slip?.status === 'registered') {
    const code_ = bank_slip.pix_code.match(/.{1,70}/g) ?? [];
    lines.push(
      line('Boleto', { bold: true }),
      line(bank_slip.digitable_line),
      [],
      line('Pix copia e cola', { bold: true }),
    );
    lines.push(...code_.map((part) => line(part)), [], line('Boleto simulado: nenhum banco foi acionado.'));
  }
  return services.files.put(`invoices/${database}/${code}.pdf`, 'application/pdf', plainPdf(lines));
}
