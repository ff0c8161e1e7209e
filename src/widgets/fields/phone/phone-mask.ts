import { loadPhoneReading, writeTyped, writeWhole } from '#core/masks/phone-reading';
import { writtenTyping } from '#core/masks/typing';
import type { FieldMask } from '../masks/field-masks';

/** The mask of a phone in the country with this code. The field holds the number as it is written there. */
export function phoneMask(countryCode: string): FieldMask {
  const write = (text: string): string => (/\d/.test(text) ? writeWhole(text, countryCode) : '');
  const type = writtenTyping((text) => writeTyped(text, countryCode));
  return {
    inputMode: 'tel',
    prepare: () => void loadPhoneReading(),
    // With a plus it may be a number of another country, which the phone input puts in its place.
    read: (text) => write(text) || null,
    // A stored text with words, such as an extension, stays as it is.
    show: (value) => (/\p{L}/u.test(String(value)) ? String(value) : write(String(value))),
    // A number that was pasted or stood there has its form already; only keystrokes rewrite it.
    typing: (typed, before) =>
      Math.abs(typed.text.length - before.length) !== 1 && typed.text === write(typed.text)
        ? typed
        : type(typed, before),
  };
}

/** A Brazilian phone in a field that holds its digits alone. */
export const brazilianPhoneMask: FieldMask = (() => {
  const mask = phoneMask('+55');
  return { ...mask, read: (text) => String(mask.read(text) ?? '').replace(/[^\d+]/g, '') || null };
})();
