import type { MissingTranslationHandler } from '@ngx-translate/core';

/** A key without a text shows as it is. The window hears of it, so that a walk can fail on it. */
export const missingTexts: MissingTranslationHandler = {
  handle: ({ key }) => {
    globalThis.dispatchEvent(new CustomEvent('missing-text', { detail: key }));
    return key;
  },
};
