/**
 * Changes the case of a text as a whole or word by word. The two modes that work by word split the
 * text at spaces and give words to the same helper as 'onlyfirst', but 'titlecase' first looks for
 * them in a set of small words.
 */
export type TextCase = 'onlyfirst' | 'uppercase' | 'lowercase' | 'titlecase' | 'capitalize' | '';

/** English and Portuguese words that titles write as they are. */
const PREPOSITIONS = new Set(
  (
    'a abaft aboard about above absent across afore after against along alongside amid amidst among amongst an anenst ' +
    'apropos apud around as aside astride at athwart atop barring before behind below beneath beside besides between ' +
    'beyond but by circa concerning despite down during except excluding failing following for forenenst from given ' +
    'in including inside into lest like mid midst minus modulo near next notwithstanding of off on onto opposite out ' +
    'outside over pace past per plus pro qua regarding round sans save since than through throughout till times to ' +
    'toward towards under underneath unlike until unto up upon versus via vice with within without worth ' +
    'ante após até com contra da de do desde em entre para por perante sem sob sobre trás'
  ).split(' '),
);

/**
 * Lowers the rest too, so "VENDA" becomes "Venda". An empty word stays empty.
 */
const withCapital = (word: string): string => word.charAt(0).toUpperCase() + word.slice(1).toLowerCase();

/** Writes a text in capitals, as a title, and so on. Without a known case, it stays as it is. */
export function inCase(text: string | null | undefined, mode: TextCase): string {
  if (!text) return '';
  // Double spaces survive: they give empty words, which the join puts back.
  const ofWords = (write: (word: string) => string): string => text.split(' ').map(write).join(' ');
  switch (mode) {
    case 'onlyfirst':
      return withCapital(text);
    case 'uppercase':
      return text.toUpperCase();
    case 'lowercase':
      return text.toLowerCase();
    case 'titlecase':
      // The lookup respects case: "de" stays, but "DE" becomes "De".
      return ofWords((word) => (PREPOSITIONS.has(word) ? word : withCapital(word)));
    case 'capitalize':
      return ofWords(withCapital);
    default:
      return text;
  }
}
