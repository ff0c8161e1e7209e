import { loadPhoneReading, writeTyped, writeWhole } from '#core/masks/phone-reading';
import { writtenTyping } from '#core/masks/typing';
import type { FieldMask } from '../masks/field-masks';

/** The mask for phones of a country. The value is the formatted number. */
export function phoneMask(countryCode: string): FieldMask {
  const write = (text: string): string => (/\d/.test(text) ? writeWhole(text, countryCode) : '');
  const type = writtenTyping((text) => writeTyped(text, countryCode));
  return {
    inputMode: 'tel',
    prepare: () => void loadPhoneReading(),
    // Keeps the plus sign of a number from abroad; `phone-input` then changes the country.
    read: (text) => write(text) || null,
    // Show a stored text with letters, such as an extension, unchanged.
    show: (value) => (/\p{L}/u.test(String(value)) ? String(value) : write(String(value))),
    // Format only after single keystrokes. A pasted or stored number is formatted already.
    typing: (typed, before) =>
      Math.abs(typed.text.length - before.length) !== 1 && typed.text === write(typed.text)
        ? typed
        : type(typed, before),
  };
}

/** For fields that store only the digits of a Brazilian phone. */
export const brazilianPhoneMask: FieldMask = (() => {
  const mask = phoneMask('+55');
  return { ...mask, read: (text) => String(mask.read(text) ?? '').replace(/[^\d+]/g, '') || null };
})();
