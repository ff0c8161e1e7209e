import { AsYouType, type PhoneNumber, parsePhoneNumberFromString } from 'libphonenumber-js/min';
import { digitsOf } from '#core/texts/digits';
import { writePhone } from './phone-format';

/*
 * What a phone number means in its country. The library weighs 36 kB: no screen loads it before
 * somebody works on a phone or calls one. Fields go by `phone-reading`, and lists write numbers with `writePhone`.
 */

/** A phone up to what is none of its signs: a second phone, or an extension. */
const FIRST_PHONE = /\+?\d[\d .()\-\u2010-\u2015\u00a0]{7,}/;

/** Some countries of the code +1 are stored with an area of their own: "+1242". */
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

/** Whether it can be called. Brazil's areas tell real numbers from others of the same length, and only those have a form. */
function isWhole(phone: PhoneNumber): boolean {
  return phone.isValid() && (phone.countryCallingCode !== '55' || /\D/.test(phone.formatNational()));
}

/** A number while it is typed. All its digits stay, in their order. */
export function writeTyped(text: string, countryCode: string): string {
  const defaultCallingCode = WITH_AREA.test(countryCode) ? '' : callingCode(countryCode);
  const plus = text.trimStart().startsWith('+') ? '+' : '';
  const written = new AsYouType(defaultCallingCode ? { defaultCallingCode } : undefined).input(plus + digitsOf(text));
  // A closing bracket at the end would come back whenever it is deleted.
  return written.replace(/[^\d+]+$/, '');
}

/**
 * A number as it is written in its country, without the country's own code and the carrier of a
 * long-distance call. One that can't be called keeps its digits.
 */
export function writeWhole(text: string, countryCode: string): string {
  const typed = digitsOf(text);
  const phone = parse(text, countryCode);
  if (phone && isWhole(phone)) {
    if (phone.countryCallingCode !== callingCode(countryCode)) return phone.formatInternational();
    // With the zero of domestic calls only where it was typed.
    const forms = [phone.formatNational(), phone.formatInternational().replace(/^\+\d+ /, '')];
    const written =
      forms.find((form) => typed === digitsOf(form)) ?? forms.find((form) => typed.includes(digitsOf(form)));
    if (written) return written;
  }
  const listed = text.trimStart().startsWith('+') ? typed : writePhone(typed, countryCode);
  return listed === typed ? writeTyped(text, countryCode) : listed;
}

/** Why a number can't be called, as a translation key. */
export function phoneFault(text: string, countryCode: string): string | undefined {
  const phone = parse(text, countryCode);
  if (!countryCode || (phone && isWhole(phone))) return undefined;
  return countryCode === '+55' && /^\d{8,9}$/.test(digitsOf(text)) ? 'phone_lacks_area' : 'phone_doubtful';
}

/** The number for a call from anywhere: "+5511981142050". One without a country is Brazilian. */
export function dialledNumber(text: string, countryCode = ''): string {
  const code = countryCode || '+55';
  const phone = parse(text, code);
  return phone?.isPossible() ? phone.number : (text.trim().startsWith('+') ? '+' : code) + digitsOf(text);
}
