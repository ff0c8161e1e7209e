import { signal } from '@angular/core';
import { brazilianPhone, writePhone } from './phone-format';
import type * as PhoneNumbers from './phone-number';

const known = signal<typeof PhoneNumbers | undefined>(undefined);
let loading: Promise<void> | undefined;

/** Loads the rules for phone numbers. Forms call this when the user starts to edit a phone. */
export function loadPhoneReading(): Promise<void> {
  return (loading ??= import('./phone-number').then(
    (module) => known.set(module),
    () => (loading = undefined),
  ));
}

/** See `phone-number`. Until the rules are loaded, formats the number like lists do. */
export function writeWhole(text: string, countryCode: string): string {
  const isLocal = countryCode === '+55' && /^\s*(\+55|[^+\s])/.test(text) && !/\p{L}/u.test(text);
  return known()?.writeWhole(text, countryCode) ?? writePhone(isLocal ? brazilianPhone(text) : text, countryCode);
}

/** See `phone-number`. Until the rules are loaded, returns the text unchanged. */
export const writeTyped = (text: string, countryCode: string): string => known()?.writeTyped(text, countryCode) ?? text;

/** See `phone-number`. Undefined until the rules are loaded. */
export const phoneFault = (text: string, countryCode: string): string | undefined =>
  known()?.phoneFault(text, countryCode);
