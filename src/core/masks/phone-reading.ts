import { signal } from '@angular/core';
import { brazilianPhone, writePhone } from './phone-format';
import type * as PhoneNumbers from './phone-number';

const known = signal<typeof PhoneNumbers | undefined>(undefined);
let loading: Promise<void> | undefined;

/** Loads what is known of all countries' numbers. Forms do so once somebody works on a phone. */
export function loadPhoneReading(): Promise<void> {
  return (loading ??= import('./phone-number').then(
    (module) => known.set(module),
    () => (loading = undefined),
  ));
}

/** A number as it is written in its country; until that is known, as lists write it. */
export function writeWhole(text: string, countryCode: string): string {
  const isLocal = countryCode === '+55' && /^\s*(\+55|[^+\s])/.test(text) && !/\p{L}/u.test(text);
  return known()?.writeWhole(text, countryCode) ?? writePhone(isLocal ? brazilianPhone(text) : text, countryCode);
}

/** A number while it is typed. All its digits stay, in their order. */
export const writeTyped = (text: string, countryCode: string): string => known()?.writeTyped(text, countryCode) ?? text;

/** Why a number can't be called, as a translation key, as soon as that is known. */
export const phoneFault = (text: string, countryCode: string): string | undefined =>
  known()?.phoneFault(text, countryCode);
