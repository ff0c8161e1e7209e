/*
 * Types numbers key by key into a mask and checks that the text it ends with survives `read`,
 * `show` and Maskito's own transform unchanged. Each formatted text is the input for the next key,
 * so an error in an early step shows in the final text.
 */
import { maskitoTransform } from '@maskito/core';
import { loadPhoneReading, phoneFault } from '#core/masks/phone-reading';
import type { FieldMask } from '../masks/field-masks';
import { guideOptions } from '../masks/mask-guide';
import { brazilianPhoneMask, phoneMask } from './phone-mask';

/** Types digits one by one and returns the text of the field. */
function type({ typing }: FieldMask, keys: string): string {
  return [...keys].reduce((text, key) => {
    const typed = text + key;
    // `typing` gets the text after the key and the text before it. Where it returns nothing, the
    // old text stays and the key is lost.
    return typing!({ text: typed, caret: typed.length }, text)?.text ?? text;
  }, '');
}

beforeAll(loadPhoneReading);

describe('phoneMask', () => {
  // Each row holds the country code, the keys, the expected text and the expected fault. With +55,
  // `5591965107568` loses its leading 55, but `55981142050` keeps it as the area.
  it.each([
    ['+55', '11988887777', '(11) 98888-7777', undefined],
    ['+55', '1130629000', '(11) 3062-9000', undefined],
    ['+55', '55981142050', '(55) 98114-2050', undefined],
    ['+55', '5591965107568', '(91) 96510-7568', undefined],
    ['+55', '011981142050', '(11) 98114-2050', undefined],
    ['+55', '0151130629000', '(11) 3062-9000', undefined],
    ['+55', '40041234', '4004-1234', undefined],
    ['+55', '08001234567', '0800 123 4567', undefined],
    ['+55', '991773344', '99177-3344', 'phone_lacks_area'],
    ['+55', '1184221706', '(11) 8422-1706', 'phone_doubtful'],
    ['+55', '119888877771', '119888877771', 'phone_doubtful'],
    ['+1', '2025550100', '(202) 555-0100', undefined],
    ['+1', '11988887777', '11988887777', 'phone_doubtful'],
    ['+1242', '3591234', '3591234', undefined],
    ['+351', '912345678', '912 345 678', undefined],
    ['+33', '0612345678', '06 12 34 56 78', undefined],
    ['+33', '612345678', '6 12 34 56 78', undefined],
    ['', '123456789', '123456789', undefined],
  ])('in %s takes %s for %s', (code, keys, written, fault) => {
    const mask = phoneMask(code);
    expect(mask.read(type(mask, keys))).toBe(written);
    expect(mask.show(written)).toBe(written);
    // The guide must accept the finished text as it is, or it would alter a number that is already
    // formatted.
    expect(maskitoTransform(written, guideOptions(mask))).toBe(written);
    expect(phoneFault(written, code)).toBe(fault);
  });

  it.each([
    ['(11) 98114-2050 / 3062-9000', '11981142050'],
    ['+55 11 3062–9000, ramal 22', '1130629000'],
    ['+351 912 345 678', '+351912345678'],
  ])('reads the pasted %s', (text, digits) => {
    // Only digits and a plus sign remain. The plus survives in `+351912345678`, so a number from
    // abroad still differs from a Brazilian one, whose +55 is dropped.
    expect(brazilianPhoneMask.read(text)).toBe(digits);
  });

  it("shows stored texts unchanged that don't fit the mask", () => {
    expect(phoneMask('+55').show('(11) 3062-9000, ramal 2')).toBe('(11) 3062-9000, ramal 2');
  });

  it('can delete all digits', () => {
    const mask = phoneMask('+55');
    // The text shrinks from six characters to five, which counts as a keystroke. If the bracket
    // and space were written back, deleting would never get past them.
    expect(mask.typing!({ text: '(11) ', caret: 5 }, '(11) 9')?.text).toBe('(11');
  });
});
