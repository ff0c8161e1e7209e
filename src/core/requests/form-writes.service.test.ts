import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import type { DestroyRef } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormWrites } from './form-writes.service';
import { RequestService } from './request.service';

/**
 * Steps: "(" and ")" open and close a form, a letter posts that body, and "!" after it loses the reply. A digit shows
 * that draft in the form.
 */
function keysOf(steps: string): string {
  TestBed.configureTestingModule({
    providers: [provideHttpClient(), provideHttpClientTesting()],
  });
  let draft = '';
  const closers: (() => void)[] = [];
  const keys = steps.split(' ').flatMap((step) => {
    if (step === '(') {
      const life = { onDestroy: (close: () => void) => closers.push(close) } as unknown as DestroyRef;
      TestBed.inject(FormWrites).follow({ isChanged: () => true, isSaving: () => true, draft: () => draft }, life);
    }
    if (step === ')') closers.pop()!();
    if (/\d/.test(step)) draft = step;
    if (!/[a-z]/.test(step)) return [];
    TestBed.inject(RequestService).post_async('/records', step[0]!);
    const sent = TestBed.inject(HttpTestingController).expectOne('/records');
    if (step.endsWith('!')) sent.error(new ProgressEvent('error'));
    else sent.flush('{}');
    return sent.request.headers.get('idempotency-key')!;
  });
  return keys.map((key) => [...new Set(keys)].indexOf(key)).join(' ');
}

it.each([
  ['the same write again', 'a! a! a', '0 0 0'],
  ['a second record with the same data', 'a a', '0 1'],
  ['a switch that is turned on, off and on', 'a! b a', '0 1 2'],
  ['a form that is corrected, and then saves another record', '( a! b c )', '0 0 1'],
  ['a form that is closed, and another form', '( a! ) ( b )', '0 1'],
  ['a form that keeps several drafts', '( 1 a! 2 b! 1 c 2 d )', '0 1 0 1'],
  ['a form above a form', '( a! ( b ) c )', '0 1 0'],
])('the keys of %s', (_, steps, keys) => expect(keysOf(steps)).toBe(keys));
