import { readChoice } from '#core/choices/local-choices';
import { userLanguage } from '#core/choices/shared-choices';
import { hasHalfDays } from '#core/dates/date-format';
import { isEmail } from '#core/validation/validation-rules';

export { isEmail as isValidEmail };

/** A copy of the list, sorted by the key in the order of the user's language, with numbers by their value. */
export function sortByField<T extends object>(list: readonly T[], key: keyof T = 'name' as keyof T): T[] {
  const { compare } = new Intl.Collator(readChoice(userLanguage), { numeric: true, sensitivity: 'base' });
  return list.toSorted((one, other) => compare(String(one[key] ?? ''), String(other[key] ?? '')));
}

/** The entries of `list` that are not in `excluded`. */
export function excludeItems<T>(list: readonly T[], excluded: readonly T[] | null | undefined): T[] {
  const out = new Set(excluded);
  return list.filter((item) => !out.has(item));
}

/** The time format of messages in the user's language. */
export function getMessageTimeFormat(): 'HH:mm' | 'hh:mm a' {
  return hasHalfDays(readChoice(userLanguage)) ? 'hh:mm a' : 'HH:mm';
}

/**
 * Copies a text to the clipboard. False if the browser refuses. Safari only allows it during the tap, so pass a promise
 * if the text must be requested first.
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
 * Marks all invalid fields of a form and scrolls to the first marked one of its page or dialog. The fields listen to the
 * event, and remove the mark when the value is valid.
 */
export function scrollToInvalidField(containerId: string): void {
  const container = document.getElementById(containerId);
  if (!container) return;
  for (const field of container.querySelectorAll('.mdc-text-field, [role=radiogroup]'))
    field.dispatchEvent(new Event('invalid'));
  // Wait until the fields show their marks.
  requestAnimationFrame(() => {
    const screen = container.closest('.cdk-overlay-pane, .page') ?? document;
    screen.querySelector('.mdc-text-field--invalid')?.scrollIntoView({ block: 'center' });
  });
}

/**
 * The address in a form that the page may load. Files on the device are served by the app itself. On an https page,
 * http addresses become https, because browsers block mixed content.
 */
export function prepareSafeUrl(address: string): string {
  if (/^(file|content):/i.test(address)) {
    const shell = (window as { Capacitor?: { convertFileSrc?(address: string): string } }).Capacitor;
    return shell?.convertFileSrc?.(address) ?? address;
  }
  return location.protocol === 'https:' ? address.replace(/^http:\/\//i, 'https://') : address;
}

/** A property's address on the agency's site is stored without "https://". Messengers need it to recognise a link. */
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
