/*
 * Checks which text refusalTexts picks for a failure: a translation key for a known refusal or an
 * ordinary failure, and a finished sentence where another attempt is useless.
 */
import { TestBed } from '@angular/core/testing';
import { TranslateUtils } from '#core/language/translate-utils';
import { RequestError } from '#core/requests/request-error';
import { refusalTexts } from './refusals';

const TEXTS: Record<string, string> = {
  not_saved: 'Not saved. Try again in a moment.',
  not_permitted: 'No permission!',
  record_gone: 'Gone.',
};

// With 404, the first sentence of the not_saved text, "Not saved.", is joined with "Gone."; with
// 500 the key itself comes back untranslated.
it.each([
  ['a failure', 500, 'Error', 'not_saved'],
  ['a record that is gone', 404, 'Not found', 'Not saved. Gone.'],
  ['a missing right', 403, 'User has no permission', 'Not saved. No permission!'],
  ['a known refusal', 400, 'Not permitted, has conciliation transaction link', 'transaction_error_conciliated'],
])('tells the reason of %s', (_, status, message, expected) => {
  const texts = { getTranslation: (key: string) => TEXTS[key] };
  TestBed.configureTestingModule({ providers: [{ provide: TranslateUtils, useValue: texts }] });
  const refusalOf = TestBed.runInInjectionContext(refusalTexts);
  expect(refusalOf(new RequestError(status, message), 'not_saved')).toBe(expected);
});
