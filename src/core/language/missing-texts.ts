import type { MissingTranslationHandler } from '@ngx-translate/core';

/** Shows the key itself, and dispatches an event that lets walks fail on missing texts. */
export const missingTexts: MissingTranslationHandler = {
  handle: ({ key }) => {
    globalThis.dispatchEvent(new CustomEvent('missing-text', { detail: key }));
    return key;
  },
};
