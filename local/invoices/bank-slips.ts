import { type Day, daysBetween } from '#core/dates/day';
import { isCnpj, isCpf } from '#core/validation/validation-rules';
import type { BankSlip } from '#invoices/invoice';
import { openOn } from '#invoices/invoice-amounts';
import type { StoredInvoice } from './invoice-records.ts';

export interface SlipRequest {
  /** The invoice's code, and the agency's name and city. */
  code: string;
  agency: string;
  city: string;
  /** The payer's CPF or CNPJ. */
  document: string;
  value: number;
  due: Day;
  today: Day;
}

const BANK = '461';
/** Bank slips give the due date as a number of days, which started again at 1000 on this day. */
const COUNTED_FROM: Day = '2025-02-22';
const LEAST = 5;

/** Invents the bank's answer to a new slip. */
export function registerSlip(request: SlipRequest): BankSlip {
  const refusal = refusalOf(request);
  if (refusal)
    return { status: 'refused', message: refusal, number: '', digitable_line: '', pix_code: '', simulated: true };
  const number = request.code.padStart(11, '0');
  return {
    status: 'registered',
    message: '',
    number,
    digitable_line: lineOf(request, number),
    pix_code: pixCodeOf(request),
    simulated: true,
  };
}

function refusalOf({ document, value, due, today }: SlipRequest): string {
  if (!isCpf(document) && !isCnpj(document)) return 'CPF ou CNPJ do pagador inválido';
  if (value < LEAST) return `O valor mínimo de um boleto é de R$ ${LEAST},00`;
  return due < today ? 'O vencimento já passou' : '';
}

/** The check digit of a group: from the right, every second digit counts double. */
function checkDigit(digits: string): string {
  const sum = [...digits].reverse().reduce((all, digit, i) => {
    const part = Number(digit) * (i % 2 ? 1 : 2);
    return all + (part > 9 ? part - 9 : part);
  }, 0);
  return String((10 - (sum % 10)) % 10);
}

function checkOfCode(digits: string): string {
  const rest = 11 - ([...digits].reverse().reduce((sum, digit, i) => sum + Number(digit) * ((i % 8) + 2), 0) % 11);
  return String(rest > 9 ? 1 : rest);
}

/** The digits that the payer types: the bar code in groups, each with a check digit. */
function lineOf({ value, due }: SlipRequest, number: string): string {
  const factor = String(1000 + (((daysBetween(COUNTED_FROM, due) % 9000) + 9000) % 9000));
  const amount = factor + String(Math.round(value * 100)).padStart(10, '0');
  const free = `000118204${number}00001`;
  const check = checkOfCode(`${BANK}9${amount}${free}`);
  const groups = [`${BANK}9${free.slice(0, 5)}`, free.slice(5, 15), free.slice(15)].map(
    (group) => group + checkDigit(group),
  );
  const shown = groups.map((group) => `${group.slice(0, 5)}.${group.slice(5)}`);
  return [...shown, check, amount].join(' ');
}

const field = (id: string, text: string): string => id + String(text.length).padStart(2, '0') + text;
const plain = (text: string, most: number): string =>
  text
    .normalize('NFD')
    .replace(/[^A-Za-z0-9 ]/g, '')
    .slice(0, most)
    .toUpperCase();

/** A Pix code that banking apps can read. Its key doesn't exist, so nothing can be paid. */
function pixCodeOf({ code, agency, city, value }: SlipRequest): string {
  const receiver = field('00', 'br.gov.bcb.pix') + field('01', 'simulado@kavori.exemplo');
  const head =
    field('00', '01') +
    field('26', receiver) +
    field('52', '0000') +
    field('53', '986') +
    field('54', value.toFixed(2)) +
    field('58', 'BR');
  const text = `${head}${field('59', plain(agency, 25) || 'AGENCIA')}${field('60', plain(city, 15) || 'BRASIL')}${field('62', field('05', `FATURA${code}`))}6304`;
  return text + crc16(text);
}

/**
 * The slip on a day. The bank adjusts a slip's amount for discounts and late charges, but a Pix code has a fixed
 * amount.
 */
export function slipOn(invoice: StoredInvoice, day: Day): BankSlip | null {
  const { bank_slip } = invoice;
  if (bank_slip?.status !== 'registered') return bank_slip;
  return { ...bank_slip, pix_code: pixCodeFor(bank_slip.pix_code, openOn(invoice, day).open) };
}

function pixCodeFor(code: string, value: number): string {
  const text = code.slice(0, -4).replace(/(?<=5303986)54\d\d[\d.]+(?=5802BR)/, field('54', value.toFixed(2)));
  return text + crc16(text);
}

function crc16(text: string): string {
  let crc = 0xffff;
  for (const byte of Buffer.from(text)) {
    crc ^= byte << 8;
    for (let i = 0; i < 8; i++) crc = crc & 0x8000 ? ((crc << 1) ^ 0x1021) & 0xffff : (crc << 1) & 0xffff;
  }
  return crc.toString(16).toUpperCase().padStart(4, '0');
}
