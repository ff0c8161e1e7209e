import { readChoice } from '#core/choices/local-choices';
import { userLanguage } from '#core/choices/shared-choices';
import { hasHalfDays } from '#core/dates/date-format';
import { isEmail } from '#core/validation/validation-rules';

export { isEmail as isValidEmail };

/** The records in the order of the key's values, as people sort names and numbers; the given list stays as it is. */
export function sortByField<T extends object>(list: readonly T[], key: keyof T = 'name' as keyof T): T[] {
  const { compare } = new Intl.Collator(readChoice(userLanguage), { numeric: true, sensitivity: 'base' });
  return list.toSorted((one, other) => compare(String(one[key] ?? ''), String(other[key] ?? '')));
}

/** The entries of the list that aren't among the excluded ones. */
export function excludeItems<T>(list: readonly T[], excluded: readonly T[] | null | undefined): T[] {
  const out = new Set(excluded);
  return list.filter((item) => !out.has(item));
}

/** The pattern for the time of a message, as the user's language writes hours. */
export function getMessageTimeFormat(): 'HH:mm' | 'hh:mm a' {
  return hasHalfDays(readChoice(userLanguage)) ? 'hh:mm a' : 'HH:mm';
}

/**
 * Puts the text on the system's clipboard; false where the browser doesn't allow it. Safari allows it only within the
 * tap, so that a text that must be asked for comes as the promise of it.
 */
export async function copyToClipboard(text: string | Promise<string>): Promise<boolean> {
  try {
    if (typeof text === 'string') await navigator.clipboard.writeText(text);
    else await navigator.clipboard.write([new ClipboardItem({ 'text/plain': text })]);
    return true;
  } catch {
    return false;
  }
}

/**
 * Shows every mistake in a form that couldn't be saved and brings the first one into view. The fields
 * answer the event themselves, and clear the mark once the mistake is mended.
 */
export function scrollToInvalidField(containerId: string): void {
  const container = document.getElementById(containerId);
  if (!container) return;
  for (const field of container.querySelectorAll('.mdc-text-field, [role=radiogroup]'))
    field.dispatchEvent(new Event('invalid'));
  // The fields have drawn their marks by then.
  requestAnimationFrame(() => container.querySelector('.mdc-text-field--invalid')?.scrollIntoView({ block: 'center' }));
}

/**
 * An address that the page may load: a file of the device through the app's own server, and a plain
 * http address the safe way where the page itself is safe, because the browser refuses it otherwise.
 */
export function prepareSafeUrl(address: string): string {
  if (/^(file|content):/i.test(address)) {
    const shell = (window as { Capacitor?: { convertFileSrc?(address: string): string } }).Capacitor;
    return shell?.convertFileSrc?.(address) ?? address;
  }
  return location.protocol === 'https:' ? address.replace(/^http:\/\//i, 'https://') : address;
}

/** A property's address on the agency's site, which is kept without its scheme, as a link that any messenger recognises. */
export function toShareUrl(address: string): string {
  const text = address.trim();
  if (!text) return '';
  return encodeURI(decoded(/^[a-z]+:\/\//i.test(text) ? text : `https://${text.replace(/^\/+/, '')}`));
}

function decoded(address: string): string {
  try {
    return decodeURI(address);
  } catch {
    return address;
  }
}
