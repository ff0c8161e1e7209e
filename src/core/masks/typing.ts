import { digitsOf } from '#core/texts/digits';
import { groupThousands, type NumberStyle } from './number-format';

/** The text of a field and the position of the caret. */
export interface TypedText {
  text: string;
  caret: number;
  /** How many separators the user has typed since the field got the focus. */
  signs?: number;
}

/**
 * Formats a field's text after each keystroke and keeps the caret next to the same digit. `before` is the text before
 * the keystroke. Return undefined to refuse the keystroke.
 */
export type Typing = (typed: TypedText, before: string) => TypedText | undefined;

const countDigits = (text: string): number => digitsOf(text).length;

/** The position behind this many digits, or other characters that `sign` matches. */
function placeAfter(text: string, digits: number, sign = /\d/): number {
  let place = 0;
  for (let left = digits; left > 0 && place < text.length; place++) if (sign.test(text[place]!)) left--;
  return place;
}

/** Fills digits into a format such as "000.000.000-00" and stops after the last digit. */
export function fillForm(form: string, digits: string): string {
  let text = '';
  let next = 0;
  for (const sign of form) {
    if (next === digits.length) break;
    text += sign === '0' ? digits[next++] : sign;
  }
  return text;
}

export const roomIn = (form: string): number => form.split('0').length - 1;

/** For formats that keep all digits in their order, such as phones. */
export function writtenTyping(write: (text: string) => string): Typing {
  return ({ text, caret }) => {
    const before = countDigits(text.slice(0, caret));
    const written = write(text);
    return { text: written, caret: before === countDigits(text) ? written.length : placeAfter(written, before) };
  };
}

/** For formats with a fixed number of digits. If all are filled, a new digit replaces the next one. */
export function formTyping(
  formFor: (digits: string) => string,
  plain: (text: string) => string = digitsOf,
  sign = /\d/,
): Typing {
  return ({ text, caret }) => {
    const before = plain(text.slice(0, caret)).length;
    let digits = plain(text);
    const form = formFor(digits);
    const tooMany = digits.length - roomIn(form);
    if (tooMany > 0) {
      if (before + tooMany > digits.length) return undefined;
      digits = digits.slice(0, before) + digits.slice(before + tooMany);
    }
    const filled = fillForm(form, digits);
    return { text: filled, caret: before === digits.length ? filled.length : placeAfter(filled, before, sign) };
  };
}

/** For values of two-digit parts. A separator after a single digit adds a zero: "1/3/" becomes "01/03". */
function pairTyping(form: string): Typing {
  const typing = formTyping(() => form);
  return ({ text, caret }, before) => {
    const isSingle = text.length > before.length && /(?:^|\D)\d[^\d]$/.test(text.slice(0, caret));
    return typing(
      isSingle ? { text: `${text.slice(0, caret - 2)}0${text.slice(caret - 2)}`, caret: caret + 1 } : { text, caret },
      before,
    );
  };
}

export const dayTyping = pairTyping('00/00/0000');

const clockTyping = pairTyping('00:00');

/** For times such as "9:30", "930" or "21h30". On a 12-hour clock, "a" or "p" adds "AM" or "PM". */
export function timeTyping(hasHalves: boolean): Typing {
  return ({ text, caret }, before) => {
    const [half = ''] = /\s*[ap]m*$/i.exec(text) ?? [];
    const figures = text.slice(0, text.length - half.length);
    // No hour starts with 3 to 9, so a first digit above 2 is the whole hour.
    const isWhole = /^[3-9]$/.test(figures) && caret === 1;
    const typed = clockTyping(
      isWhole ? { text: `0${figures}`, caret: 2 } : { text: figures, caret: Math.min(caret, figures.length) },
      before,
    );
    // Deleting one letter of "PM" deletes both.
    const keepsHalf = hasHalves && half && (text.length > before.length || /m$/i.test(half));
    if (!typed || !keepsHalf) return typed;
    const written = `${typed.text} ${/a/i.test(half) ? 'AM' : 'PM'}`;
    return { text: written, caret: caret > figures.length ? written.length : typed.caret };
  };
}

export interface AmountForm extends Pick<NumberStyle, 'thousands' | 'decimal'> {
  integerDigits: number;
  decimals: number;
  allowNegative: boolean;
  /** Whether the user's language uses these two separators the other way round. */
  swapped?: boolean;
}

/**
 * For amounts. Thousands are grouped while the user types.
 *
 * Users also type the thousands separator as a decimal one, as in "1234.56" for reais. It counts as decimal until a
 * third digit follows it. If `swapped`, the decimal separator is treated the same way as long as the user types every
 * separator: "1,234.56" is an English way to type "1.234,56".
 */
export function amountTyping(form: AmountForm): Typing {
  const { thousands, decimal, decimals, swapped } = form;
  const dividesThousands = ({ text, caret, signs = 0 }: TypedText): boolean =>
    !!swapped &&
    caret === text.length &&
    text.length - text.indexOf(decimal) === 4 &&
    !/^-?0/.test(text) &&
    signs >= text.split(/[.,]/).length - 1;
  /** Where the decimals begin; below zero where there are none. */
  const findDecimals = (text: string, caret: number, before: string): number => {
    if (!decimals) return -1;
    const sure = thousands ? text.indexOf(decimal) : text.search(/[.,]/);
    if (sure >= 0 || !thousands) return sure;
    const justTyped = text.length > before.length && text[caret - 1] === thousands;
    const open = justTyped ? caret - 1 : hasOpenSeparator(before, form) ? text.lastIndexOf(thousands) : -1;
    return open > 0 && (countDigits(text.slice(open)) < 3 || /^-?0/.test(text)) ? open : -1;
  };

  return ({ text: raw, caret: rawCaret, signs }, before) => {
    const clean = (text: string): string => text.replace(/[^\d.,-]/g, '');
    let text = clean(raw);
    let caret = clean(raw.slice(0, rawCaret)).length;
    if (text.length > before.length && dividesThousands({ text, caret, signs })) {
      text = text.replace(decimal, '');
      caret = text.length;
    }
    // A separator typed in front of the cents steps over the one that is there.
    if (text.length > before.length && /[.,]/.test(text[caret - 1]!) && text[caret] === decimal)
      return { text: before, caret };
    const at = findDecimals(text, caret, before);
    if (at >= 0 && text.indexOf(decimal, at + 1) > 0) return undefined;
    const end = at < 0 ? text.length : at;
    const whole = digitsOf(text.slice(0, end)).replace(/^0+(?=\d)/, '');
    if (whole.length > form.integerDigits && whole.length > countDigits(before.split(decimal)[0]!)) return undefined;
    const sign = form.allowNegative && text.split('-').length % 2 === 0 ? '-' : '';
    const head = sign + groupThousands(whole || (at < 0 ? '' : '0'), thousands);
    if (at < 0 || caret <= at) {
      const behind = countDigits(text.slice(caret, end));
      const cents = at < 0 ? '' : text[at]! + digitsOf(text.slice(at)).slice(0, decimals);
      return {
        text: head + cents,
        caret: behind ? Math.max(placeAfter(head, countDigits(head) - behind), sign.length) : head.length,
      };
    }
    const typed = digitsOf(text.slice(at, caret));
    const rest = digitsOf(text.slice(caret));
    const tooMany = Math.max(typed.length + rest.length - decimals, 0);
    // Where the cents are full, a new digit takes the place of the one behind it; none is lost otherwise.
    if (tooMany > (typed ? rest.length : 0)) return undefined;
    const separator = thousands ? text[at]! : decimal;
    return { text: head + separator + typed + rest.slice(tooMany), caret: head.length + 1 + typed.length };
  };
}

/** Whether a separator of thousands stands where cents begin, as in "1.23". */
function hasOpenSeparator(text: string, { thousands, decimal }: AmountForm): boolean {
  const last = text.lastIndexOf(thousands);
  return last > 0 && !text.includes(decimal) && text.length - last !== 4;
}
