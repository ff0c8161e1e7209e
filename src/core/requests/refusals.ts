import { inject } from '@angular/core';
import { TranslateUtils } from '#core/language/translate-utils';
import { RequestError } from './request-error';

/** Failures for which another attempt is useless. */
const REFUSALS: Partial<Record<number, string>> = { 403: 'not_permitted', 404: 'record_gone' };

/**
 * Returns a function that finds what to show after a failed request: the translation of the server's message if it is a
 * key, or that of `otherwise`, with the reason if another attempt is useless. Call it in an injection context.
 */
export function refusalKeys(): (error: unknown, otherwise: string) => string {
  const texts = inject(TranslateUtils);
  return (error, otherwise) => {
    const { status, message } = RequestError.from(error);
    if (status && texts.translateKnown(message) !== message) return message;
    const reason = REFUSALS[status];
    return reason ? `${texts.getTranslation(otherwise)} ${texts.getTranslation(reason)}` : otherwise;
  };
}
