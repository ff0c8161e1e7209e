import { foldAccents } from '#core/texts/fold-accents';

/** The words of a text as searches compare them: accents and case don't matter. */
export function searchWords(text: string): string[] {
  return foldAccents(text.normalize())
    .split(/[\s,;()]+/)
    .filter(Boolean);
}
