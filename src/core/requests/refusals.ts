import { inject } from '@angular/core';
import { TranslateUtils } from '#core/language/translate-utils';
import { RequestError } from './request-error';

/** Where trying again wouldn't help. */
const REFUSALS: Partial<Record<number, string>> = { 403: 'not_permitted', 404: 'record_gone' };

/** Tells why a write failed: the server's reason where we have a text for it, else the given key. Made where `inject` works. */
export function refusalKeys(): (error: unknown, otherwise: string) => string {
  const texts = inject(TranslateUtils);
  return (error, otherwise) => {
    const { status, message } = RequestError.from(error);
    if (status && texts.translateKnown(message) !== message) return message;
    return REFUSALS[status] ?? otherwise;
  };
}
