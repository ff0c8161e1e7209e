import { inject } from '@angular/core';
import { TranslateUtils } from '#core/language/translate-utils';
import { RequestError } from './request-error';

/** Tells why a write failed: the server's reason where we have a text for it, else the given key. Made where `inject` works. */
export function refusalKeys(): (error: unknown, otherwise: string) => string {
  const texts = inject(TranslateUtils);
  return (error, otherwise) => {
    const { status, message } = RequestError.from(error);
    if (status && texts.translateKnown(message) !== message) return message;
    return status === 403 ? 'not_permitted' : otherwise;
  };
}
