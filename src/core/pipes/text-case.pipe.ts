import { Pipe, type PipeTransform } from '@angular/core';

export type TextCase = 'onlyfirst' | 'uppercase' | 'lowercase' | 'titlecase' | 'capitalize';

/** Words that stay small inside a title, in English and Portuguese. */
const PREPOSITIONS = new Set(
  (
    'a abaft aboard about above absent across afore after against along alongside amid amidst among amongst an anenst apropos apud around as aside ' +
    'astride at athwart atop barring before behind below beneath beside besides between beyond but by circa concerning despite down during except ' +
    'excluding failing following for forenenst from given in including inside into lest like mid midst minus modulo near next notwithstanding of off ' +
    'on onto opposite out outside over pace past per plus pro qua regarding round sans save since than through throughout till times to toward towards ' +
    'under underneath unlike until unto up upon versus via vice with within without worth ' +
    'ante após até com contra da de do desde em entre para por perante sem sob sobre trás'
  ).split(' '),
);

const raised = (text: string): string => text.charAt(0).toUpperCase() + text.slice(1).toLowerCase();

export function textCase(text: string | null | undefined, mode: TextCase | (string & {})): string {
  if (!text) return '';
  const words = text.split(' ');
  switch (mode) {
    case 'onlyfirst':
      return raised(text);
    case 'uppercase':
      return text.toUpperCase();
    case 'lowercase':
      return text.toLowerCase();
    case 'titlecase':
      return words.map((word) => (PREPOSITIONS.has(word) ? word : raised(word))).join(' ');
    case 'capitalize':
      return words.map(raised).join(' ');
    default:
      return text;
  }
}

@Pipe({ name: 'textCase' })
export class TextCasePipe implements PipeTransform {
  transform(text: string | null | undefined, mode: TextCase | (string & {})): string {
    return textCase(text, mode);
  }
}
