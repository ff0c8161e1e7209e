import { foldAccents } from '../texts/fold-accents';

/** "Rua" in "Rua Girassol", which users abbreviate. */
const KIND = /^\S+\s+/;
/** What may follow the name of a street: a number, "s/n", or nothing. */
const NUMBER = /^\s*(?:[,\d–-]|s\/n|n[º°.]|$)/i;

/** The street of a postal code, with the number that the user has typed for the same street. */
export function withTypedNumber(street: string, typed: string): string {
  if (!street) return typed;
  const [name, written] = [street, typed.trim()].map((text) => text.replace(KIND, ''));
  const rest = foldAccents(written!).startsWith(foldAccents(name!)) ? written!.slice(name!.length) : '';
  return NUMBER.test(rest) ? street + rest : street;
}
