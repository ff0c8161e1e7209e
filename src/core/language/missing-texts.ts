import type { MissingTranslationHandler } from '@ngx-translate/core';

/** Dispatches an event that lets walks fail on missing texts, and shows the key in a readable form. */
export const missingTexts: MissingTranslationHandler = {
  handle: ({ key }) => {
    // Whole sentences are texts for the user already.
    if (!/[.!?]$/.test(key)) globalThis.dispatchEvent(new CustomEvent('missing-text', { detail: key }));
    return readable(key);
  },
};

/** Services may send words that we don't know, such as a new status: "lease_status_under_review" is "Under review". */
export function readable(key: string): string {
  if (!/^[a-z]+(_[a-z]+)+$/.test(key)) return key;
  const word = key.replace(/^.*_(status|state|type|kind|method|behavior)_/, '').replaceAll('_', ' ');
  return word.charAt(0).toUpperCase() + word.slice(1);
}
