import { AsYouType, type PhoneNumber, parsePhoneNumberFromString } from 'libphonenumber-js/min';
import { digitsOf } from '#core/texts/digits';
import { writePhone } from './phone-format';

/*
 * Formats and checks the phone numbers of all countries. The library has 36 kB, so no screen may import this file
 * statically: fields use `phone-reading`, and lists format numbers with `writePhone`.
 */

/** The first phone in a text; a second phone or an extension may follow. */
const FIRST_PHONE = /\+?\d[\d .()\-\u2010-\u2015\u00a0]{7,}/;

/** Some countries that share the code +1 are stored with their area code: "+1242". */
const WITH_AREA = /^\+1(\d{3})$/;
const callingCode = (countryCode: string): string => countryCode.replace(WITH_AREA, '+1').slice(1);

function parse(text: string, countryCode: string): PhoneNumber | undefined {
  const area = WITH_AREA.exec(countryCode)?.[1];
  const number = area && digitsOf(text).length === 7 ? area + text : text;
  const defaultCallingCode = callingCode(countryCode);
  const read = (part: string): PhoneNumber | undefined =>
    parsePhoneNumberFromString(part, defaultCallingCode ? { defaultCallingCode } : undefined);
  return read(number) ?? read(FIRST_PHONE.exec(number)?.[0] ?? '');
}

/**
 * Whether the number can be called. In Brazil also checks the area code: the library formats only numbers with a real
 * one.
 */
function isWhole(phone: PhoneNumber): boolean {
  return phone.isValid() && (phone.countryCallingCode !== '55' || /\D/.test(phone.formatNational()));
}

/** Formats a number while the user types. Keeps all digits in their order. */
export function writeTyped(text: string, countryCode: string): string {
  const defaultCallingCode = WITH_AREA.test(countryCode) ? '' : callingCode(countryCode);
  const plus = text.trimStart().startsWith('+') ? '+' : '';
  const written = new AsYouType(defaultCallingCode ? { defaultCallingCode } : undefined).input(plus + digitsOf(text));
  // Remove a bracket at the end: the formatter would add it again each time the user deletes it.
  return written.replace(/[^\d+]+$/, '');
}

/**
 * Formats a complete number as in its country, without the country code and the carrier code of a long-distance call.
 * Keeps the digits of invalid numbers.
 */
export function writeWhole(text: string, countryCode: string): string {
  const typed = digitsOf(text);
  const phone = parse(text, countryCode);
  if (phone && isWhole(phone)) {
    if (phone.countryCallingCode !== callingCode(countryCode)) return phone.formatInternational();
    // Keep the leading zero of domestic calls only if the user typed it.
    const forms = [phone.formatNational(), phone.formatInternational().replace(/^\+\d+ /, '')];
    const written =
      forms.find((form) => typed === digitsOf(form)) ?? forms.find((form) => typed.includes(digitsOf(form)));
    if (written) return written;
  }
  const listed = text.trimStart().startsWith('+') ? typed : writePhone(typed, countryCode);
  return listed === typed ? writeTyped(text, countryCode) : listed;
}

/** Translation key of the reason why the number can't be called; undefined if it can. */
export function phoneFault(text: string, countryCode: string): string | undefined {
  const phone = parse(text, countryCode);
  if (!countryCode || (phone && isWhole(phone))) return undefined;
  return countryCode === '+55' && /^\d{8,9}$/.test(digitsOf(text)) ? 'phone_lacks_area' : 'phone_doubtful';
}

/** The number with its country code: "+5511981142050". Without a country code it counts as Brazilian. */
export function dialledNumber(text: string, countryCode = ''): string {
  const code = countryCode || '+55';
  const phone = parse(text, code);
  return phone?.isPossible() ? phone.number : (text.trim().startsWith('+') ? '+' : code) + digitsOf(text);
}
