import { wordsOf } from '#core/markup/words-of';
import type { Recipient } from '../inputs/recipient';

type Named = Pick<Recipient, 'type'> & { name?: string | undefined };

const LINE_END = /(<\/(?:p|div|li)>|<br\s*\/?>)/i;
/** "Bom dia, prezada Helena Prado". With more words before it, the name isn't a greeting. */
const LONGEST = 3;

/** The full name, and the shorter ones by which a person may be greeted: "Ana Paula Reis", "Ana Paula", "Ana". */
function namesOf({ name = '', type }: Named): string[] {
  const full = name.trim().replace(/&/g, '&amp;').replace(/</g, '&lt;');
  const words = full.split(/\s+/);
  return type === 'organization' ? [full] : words.map((_, i) => words.slice(0, words.length - i).join(' '));
}

/** Greets another recipient in the first line of an e-mail. Without a known name, the greeting goes without one. */
export function greet(markup: string, before: Named, now: Named): string {
  const lines = markup.split(LINE_END);
  const first = lines.findIndex((line) => wordsOf(line));
  const line = lines[first] ?? '';
  const [full = '', ...shorter] = namesOf(now);
  for (const [i, old] of namesOf(before).entries()) {
    const [start, end] = [line.slice(0, line.indexOf(old)), line.slice(line.indexOf(old) + old.length)];
    const isGreeting =
      /(^|[\s>])$/.test(start) && wordsOf(start).split(' ').length <= LONGEST && /^\s*([,.!<]|$)/.test(end);
    if (!old || !line.includes(old) || !isGreeting) continue;
    const bare = wordsOf(start) ? start.replace(/,?\s*$/, '') + end : start + end.replace(/^[\s,.!]+/, '');
    const name = i || !old.includes(' ') ? (shorter.at(-1) ?? full) : full;
    return lines.with(first, name ? start + name + end : bare).join('');
  }
  return markup;
}
