import { type Day, readDay } from '#core/dates/day';
import { sumMoney, toCents } from '#core/money/money';
import { foldAccents } from '#core/texts/fold-accents';
import { writtenDay } from '#local/settings/agency-day';

export interface OfxLine {
  /** The bank's own key of the line. Some banks number their lines anew in each file. */
  key: string;
  day: Day;
  value: number;
  description: string;
}

export interface ToldBalance {
  day: Day;
  value: number;
}

export interface OfxStatement {
  lines: OfxLine[];
  /** The lines that can't be read, in the bank's words but for the day. */
  unread: string[];
  /** What the account held at the end of a day, as the bank says. */
  balance: ToldBalance | null;
  /** The balance is written without a decimal sign, as some banks do for cents: "1295350" may be 12,953.50. */
  maybeCents: boolean;
}

/** A line ends with its own tag, the next line or the list. At the end of the text, the file was cut off within it. */
const LINE = /<STMTTRN>([\s\S]*?)(?=<\/STMTTRN>|<STMTTRN>|<\/BANKTRANLIST>|<\/OFX>|$)/gi;

/** Balances that some banks write between the movements: "SALDO ANTERIOR", "SALDO TOTAL DISPONÍVEL DIA", "S A L D O". */
const BALANCE =
  /^(saldo|sdo|s a l d o)\.?( (anterior|inicial|final|atual|parcial|total|do dia|dia|em conta|em c\/c|disponivel|bloqueado)\b.*)?$/;

/** Reads a bank statement in the OFX format, of old (open tags) and new (XML) versions; null for any other file. */
export function readOfx(file: Buffer): OfxStatement | null {
  const text = decode(file).replace(/\s*<!\[CDATA\[([\s\S]*?)\]\]>/g, (_, words: string) => asPlainText(words));
  if (!/<OFX>/i.test(text)) return null;
  const seen = new Map<string, number>();
  const lines: OfxLine[] = [];
  const unread: string[] = [];
  let previous: number | null = null;
  for (const { 1: block = '', index, 0: whole } of text.matchAll(LINE)) {
    const [posted, amount] = [tag(block, 'DTPOSTED'), tag(block, 'TRNAMT')];
    const description = tag(block, 'MEMO') || tag(block, 'NAME') || tag(block, 'TRNTYPE');
    const [day, value] = [dayOf(posted), amountOf(amount)];
    const kind = BALANCE.exec(foldAccents(description).toLowerCase());
    if (kind) {
      if (kind[3] === 'anterior') previous ??= value;
      continue;
    }
    // The last line of a file that was cut off may lack half of its text or its amount.
    if (!day || value === null || index + whole.length === text.length) {
      unread.push([day ? writtenDay(day) : posted, amount, description].filter(Boolean).join(' · '));
      continue;
    }
    const id = tag(block, 'FITID');
    // Some banks give no keys, and some give the same one twice on a day.
    const name = `${id}|${day}|${value}${id ? '' : `|${description}`}`;
    const count = (seen.get(name) ?? 0) + 1;
    seen.set(name, count);
    lines.push({ key: `${name}|${count}`, day, value, description });
  }
  const ledger = /<LEDGERBAL>([\s\S]*?)(?=<\/LEDGERBAL>|<AVAILBAL>|<\/STMTRS>)/i.exec(text)?.[1] ?? '';
  const [day, told] = [dayOf(tag(ledger, 'DTASOF')), amountOf(tag(ledger, 'BALAMT'))];
  if (!day || told === null) return { lines, unread, balance: null, maybeCents: false };
  const maybeCents = !/[.,]/.test(tag(ledger, 'BALAMT'));
  const expected = previous === null ? null : sumMoney([previous, ...lines.map(({ value }) => value)]);
  const value = maybeCents ? settleCents(told, expected) : told;
  return { lines, unread, balance: { day, value }, maybeCents: maybeCents && value === told };
}

/** A balance without a decimal sign counts cents where only that agrees with the sum of the lines. */
export function settleCents(value: number, expected: number | null): number {
  return value !== expected && toCents(value / 100) === expected ? expected : value;
}

/** Brazilian banks write Windows-1252 unless the header says otherwise, and some say otherwise and do it all the same. */
function decode(file: Buffer): string {
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(file);
  } catch {
    return new TextDecoder('windows-1252').decode(file);
  }
}

/** What stands in CDATA is text, whatever signs and line breaks it holds. */
function asPlainText(words: string): string {
  return words.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replace(/\s+/g, ' ');
}

const SIGNS: Record<string, string> = { amp: '&', lt: '<', gt: '>', quot: '"', apos: "'", nbsp: ' ' };

/** What an entity such as "&amp;", "&#233;" or "&#xE9;" stands for. */
function sign(whole: string, name: string): string {
  const code = name.startsWith('#') ? Number(name.slice(1).replace(/^x/i, '0x')) : NaN;
  return code > 0 && code <= 0x10ffff ? String.fromCodePoint(code) : (SIGNS[name.toLowerCase()] ?? whole);
}

/** In new versions a value may stand on lines of its own; in old ones it ends with its line. */
function tag(block: string, name: string): string {
  const [, closed, open] = new RegExp(`<${name}>(?:([^<]*)</${name}>|([^<\\r\\n]*))`, 'i').exec(block) ?? [];
  return (closed ?? open ?? '')
    .replace(/&(#?\w+);/g, sign)
    .replace(/\s+/g, ' ')
    .trim();
}

/** "20260301120000[-3:BRT]" is the first of March. */
function dayOf(text: string): Day | null {
  return readDay(text.replace(/^(\d{4})(\d{2})(\d{2}).*$/s, '$1-$2-$3'));
}

/** "-1234.56", and what banks make of it: "-1.234,56", "-1.234.56", "- 30,00", "-R$ 40,00". */
function amountOf(text: string): number | null {
  const [, minus, digits = ''] = /^([+-]?)(\d[\d.,]*)$/.exec(text.replace(/R\$|\s/g, '').replace('\u2212', '-')) ?? [];
  const [, whole = digits, cents = ''] = /^(.*)[.,](\d{1,2})$/.exec(digits) ?? [];
  // A single point before more than two digits is a decimal sign too: "100.000".
  const amount = /^\d+\.\d{3,}$/.test(digits) ? Number(digits) : Number(`${whole.replace(/[.,]/g, '')}.${cents}`);
  return digits && Number.isFinite(amount) ? toCents(minus === '-' ? -amount : amount) : null;
}
