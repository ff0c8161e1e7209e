import { foldAccents } from '#core/texts/fold-accents';

/** The words of a text for searches, without accents and in lower case. */
export function searchWords(text: string): string[] {
  return foldAccents(text.normalize())
    .split(/[\s,;()]+/)
    .filter(Boolean);
}
