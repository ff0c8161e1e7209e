import { type Day, readDay } from '#core/dates/day';
import { toCents } from '#core/money/money';

export interface OfxLine {
  /** The bank's own key of the line, which tells whether it has been read before. */
  key: string;
  day: Day;
  value: number;
  description: string;
}

export interface OfxStatement {
  lines: OfxLine[];
  /** What the account held at the end of a day, as the bank says. */
  balance: { day: Day; value: number } | null;
}

/** Reads a bank statement in the OFX format, of old (open tags) and new (XML) versions; null for any other file. */
export function readOfx(file: Buffer): OfxStatement | null {
  const text = decode(file).replace(/\s*<!\[CDATA\[([\s\S]*?)\]\]>/g, (_, words: string) => asPlainText(words));
  if (!/<OFX>/i.test(text)) return null;
  const seen = new Map<string, number>();
  // Where a file was cut off, its last line may lack half of its text or its amount.
  const lines = [...text.matchAll(/<STMTTRN>([\s\S]*?)(?=<\/STMTTRN>|<STMTTRN>|<\/BANKTRANLIST>|<\/OFX>)/gi)].flatMap(
    ([, block]): OfxLine[] => {
      const day = dayOf(tag(block!, 'DTPOSTED'));
      const value = amountOf(tag(block!, 'TRNAMT'));
      if (!day || value === null) return [];
      const description = tag(block!, 'MEMO') || tag(block!, 'NAME') || tag(block!, 'TRNTYPE');
      const id = tag(block!, 'FITID');
      // Some banks give no keys, and some give the same one twice on a day.
      const plain = `${id}|${day}|${value}${id ? '' : `|${description}`}`;
      const count = (seen.get(plain) ?? 0) + 1;
      seen.set(plain, count);
      return [{ key: `${plain}|${count}`, day, value, description }];
    },
  );
  const ledger = /<LEDGERBAL>([\s\S]*?)(?=<\/LEDGERBAL>|<AVAILBAL>|<\/STMTRS>)/i.exec(text)?.[1] ?? '';
  const [day, value] = [dayOf(tag(ledger, 'DTASOF')), amountOf(tag(ledger, 'BALAMT'))];
  return { lines, balance: day && value !== null ? { day, value } : null };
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

function tag(block: string, name: string): string {
  const text = new RegExp(`<${name}>([^<\\r\\n]*)`, 'i').exec(block)?.[1] ?? '';
  return text.replace(/&(\w+);/g, (whole, sign: string) => SIGNS[sign.toLowerCase()] ?? whole).trim();
}

/** "20260301120000[-3:BRT]" is the first of March. */
function dayOf(text: string): Day | null {
  return readDay(text.replace(/^(\d{4})(\d{2})(\d{2}).*$/s, '$1-$2-$3'));
}

/** "-1234.56", and "-1.234,56" as some banks write it. */
function amountOf(text: string): number | null {
  const plain = /,\d{1,2}$/.test(text) ? text.replaceAll('.', '').replace(',', '.') : text.replaceAll(',', '');
  const amount = Number(plain);
  return plain && Number.isFinite(amount) ? toCents(amount) : null;
}
