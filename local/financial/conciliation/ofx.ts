import { type Day, readDay } from '#core/dates/day';
import { sumMoney, toCents } from '#core/money/money';
import { foldAccents } from '#core/texts/fold-accents';
import { writtenDay } from '#local/settings/agency-day';

export interface OfxLine {
  /** The bank's key of the line. Some banks use new keys in every file. */
  key: string;
  day: Day;
  value: number;
  description: string;
}

export interface ToldBalance {
  day: Day;
  value: number;
}

/** The account of a statement, as the file names it. All texts are empty if it names none. */
export interface OfxAccount {
  bank: string;
  branch: string;
  number: string;
  /** A savings account may have the number of the checking account. */
  savings: boolean;
}

export interface OfxStatement {
  account: OfxAccount;
  lines: OfxLine[];
  /** The text of lines that can't be read, with a formatted date. */
  unread: string[];
  /** The latest balance, if the file contains one. It may have been told during the day. */
  balance: ToldBalance | null;
  /** True if the balance has no decimal separator. Some banks write cents: "1295350" may mean 12,953.50. */
  maybeCents: boolean;
}

/**
 * A line ends with its closing tag, the next line or the list. If it reaches the end of the text, the file was cut off.
 */
const LINE = /<STMTTRN>([\s\S]*?)(?=<\/STMTTRN>|<STMTTRN>|<\/BANKTRANLIST>|<\/OFX>|$)/gi;

/**
 * Balances that some banks insert between the transactions: "SALDO ANTERIOR", "SALDO EM C/C 28/02", "S A L D O". A text
 * with any other word is a payment: "SALDO FINAL OBRA".
 */
const BALANCE =
  /^(saldo|sdo|s a l d o)\b[.:]?( (anterior|inicial|final|atual|parcial|total|d[aeo]|em|n[ao]|dia|conta|corrente|c\/c|c\/corrente|poupanca|disponivel|bloqueado|liquido|credor|devedor|[\d/.-]+))*$/;

/**
 * Reads an OFX file of the old (SGML) or new (XML) version: one statement for each of its accounts. Returns null for
 * other files.
 */
export function readOfx(file: Buffer): OfxStatement[] | null {
  const text = decode(file).replace(/\s*<!\[CDATA\[([\s\S]*?)\]\]>/g, (_, words: string) => asPlainText(words));
  if (!/<OFX>/i.test(text)) return null;
  const [whole = '', ...parts] = text.split(/<(?:CC)?STMTRS>/i);
  // Some banks write a part for each month of an account.
  const accounts = Map.groupBy(parts.length ? parts : [whole], (part) => accountKey(accountOf(part)));
  return [...accounts.values()].map((own) => ({ account: accountOf(own[0]!), ...readStatement(own.join('')) }));
}

const accountKey = (account: OfxAccount): string => Object.values(account).join('/');

function accountOf(text: string): OfxAccount {
  // Transfers name the other account, too.
  const [head = ''] = text.split(/<BANKTRANLIST>|<STMTTRN>/i, 1);
  const savings = /SAVINGS/i.test(tag(head, 'ACCTTYPE'));
  return { bank: tag(head, 'BANKID'), branch: tag(head, 'BRANCHID'), number: tag(head, 'ACCTID'), savings };
}

function readStatement(text: string): Omit<OfxStatement, 'account'> {
  const seen = new Map<string, number>();
  const lines: OfxLine[] = [];
  const unread: string[] = [];
  let previous: number | null = null;
  let closing: ToldBalance | null = null;
  for (const { 1: block = '', index, 0: whole } of text.matchAll(LINE)) {
    const [posted, amount] = [tag(block, 'DTPOSTED'), tag(block, 'TRNAMT')];
    const description = describe(tag(block, 'NAME'), tag(block, 'MEMO')) || tag(block, 'TRNTYPE');
    const [day, value] = [dayOf(posted), amountOf(amount)];
    const plain = foldAccents(description);
    if (BALANCE.test(plain)) {
      if (/ anterior\b/.test(plain)) previous ??= value;
      if (/ dia\b/.test(plain) && day && value !== null && day >= (closing?.day ?? '')) closing = { day, value };
      continue;
    }
    // If the file was cut off, its last line may be incomplete.
    if (!day || value === null || index + whole.length === text.length) {
      unread.push([day ? writtenDay(day) : posted, amount, description].filter(Boolean).join(' · '));
      continue;
    }
    const id = tag(block, 'FITID');
    // Some banks send no keys, or the same key twice a day, so add the other values and a counter.
    const name = `${id}|${day}|${value}${id ? '' : `|${description}`}`;
    const count = (seen.get(name) ?? 0) + 1;
    seen.set(name, count);
    lines.push({ key: `${name}|${count}`, day, value, description });
  }
  const told = ledgerBalance(text, lines);
  if (!told) return { lines, unread, balance: closing, maybeCents: false };
  const expected = previous === null ? null : sumMoney([previous, ...lines.map(({ value }) => value)]);
  const value = told.maybeCents ? settleCents(told.value, expected) : told.value;
  return { lines, unread, balance: { day: told.day, value }, maybeCents: told.maybeCents && value === told.value };
}

/** Most banks write who in one field and what in the other; some write the same text twice, once shortened. */
function describe(name: string, memo: string): string {
  const [one, other] = [foldAccents(name), foldAccents(memo)];
  if (other.includes(one)) return memo;
  return one.includes(other) ? name : `${name} · ${memo}`;
}

/**
 * The latest balance of the account. If it was told after the file's period, movements without a line lie between them,
 * so it says nothing about the lines.
 */
function ledgerBalance(text: string, lines: readonly OfxLine[]): (ToldBalance & { maybeCents: boolean }) | undefined {
  const last = (days: (Day | null)[]): Day => days.reduce<Day>((late, day) => (day && day > late ? day : late), '');
  const end = last([...text.matchAll(/<DTEND>[^<\r\n]*/gi)].map(([found]) => dayOf(tag(found, 'DTEND'))));
  const covered = end && end >= last(lines.map(({ day }) => day)) ? end : '9999';
  return [...text.matchAll(/<LEDGERBAL>([\s\S]*?)(?=<\/LEDGERBAL>|<AVAILBAL>|<\/(?:CC)?STMTRS>|$)/gi)]
    .flatMap(([, block = '']) => {
      const [day, amount] = [dayOf(tag(block, 'DTASOF')), tag(block, 'BALAMT')];
      const value = amountOf(amount);
      return day && value !== null && day <= covered ? { day, value, maybeCents: !/[.,]/.test(amount) } : [];
    })
    .sort((one, other) => (one.day < other.day ? -1 : 1))
    .at(-1);
}

/** Reads a balance without a decimal separator as cents if only that agrees with the sum of the lines. */
export function settleCents(value: number, expected: number | null): number {
  return value !== expected && toCents(value / 100) === expected ? expected : value;
}

/** Brazilian banks use Windows-1252, sometimes even if the header says something else. So try UTF-8 first. */
function decode(file: Buffer): string {
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(file);
  } catch {
    return new TextDecoder('windows-1252').decode(file);
  }
}

/** Escapes CDATA content, so that it is read as text in one line. */
function asPlainText(words: string): string {
  return words.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replace(/\s+/g, ' ');
}

const SIGNS: Record<string, string> = { amp: '&', lt: '<', gt: '>', quot: '"', apos: "'", nbsp: ' ' };

/** Decodes an entity such as "&amp;", "&#233;" or "&#xE9;". */
function sign(whole: string, name: string): string {
  const code = name.startsWith('#') ? Number(name.slice(1).replace(/^x/i, '0x')) : NaN;
  return code > 0 && code <= 0x10ffff ? String.fromCodePoint(code) : (SIGNS[name.toLowerCase()] ?? whole);
}

/** In the XML version a value may span several lines; in the old one it ends with its line. */
function tag(block: string, name: string): string {
  const [, closed, open] = new RegExp(`<${name}>(?:([^<]*)</${name}>|([^<\\r\\n]*))`, 'i').exec(block) ?? [];
  return (closed ?? open ?? '')
    .replace(/&(#?\w+);/g, sign)
    .replace(/\s+/g, ' ')
    .trim();
}

/** "20260301120000[-3:BRT]" is 1 March 2026. */
function dayOf(text: string): Day | null {
  return readDay(text.replace(/^(\d{4})(\d{2})(\d{2}).*$/s, '$1-$2-$3'));
}

/** Accepts "-1234.56" and variants of banks: "-1.234,56", "-1.234.56", "- 30,00", "-R$ 40,00", "-.50", "150,00-". */
function amountOf(text: string): number | null {
  const plain = text
    .replace(/R\$|\s/g, '')
    .replace('\u2212', '-')
    .replace(/^([^+-]+)([+-])$/, '$2$1');
  const [, minus, digits = ''] = /^([+-]?)([.,]?\d[\d.,]*)$/.exec(plain) ?? [];
  const [, whole = digits, cents = ''] = /^(.*)[.,](\d{1,2})$/.exec(digits) ?? [];
  // A single point is a decimal separator, even before more than two digits: "100.000".
  const amount = /^\d+\.\d{3,}$/.test(digits) ? Number(digits) : Number(`${whole.replace(/[.,]/g, '')}.${cents}`);
  return digits && Number.isFinite(amount) ? toCents(minus === '-' ? -amount : amount) : null;
}
