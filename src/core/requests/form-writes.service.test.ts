/*
 * Checks which writes share an idempotency key, and when keys are sent at all. `keysOf` plays a
 * short script of forms, posts and lost replies and returns the keys as small numbers, so that a
 * table can state the expected sharing. Keys are sent only after a reply to a read has announced
 * support, so `readFrom` has to run first. That support outlives a reset of the test module, so
 * tests that start without it clear the storage.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import type { DestroyRef } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { settings } from '#platform/settings';
import { FormWrites } from './form-writes.service';
import { RequestService } from './request.service';

/** Answers a read like services that support idempotency keys, or like others. */
function readFrom(supportsKeys: boolean): void {
  TestBed.inject(RequestService).read(settings.apiUrl).subscribe();
  const headers: Record<string, string> = supportsKeys ? { 'accepts-idempotency-key': 'true' } : {};
  TestBed.inject(HttpTestingController).expectOne(settings.apiUrl).flush('{}', { headers });
}

/**
 * Steps: "(" and ")" open and close a form, a letter posts that body, and "!" after it loses the reply. A digit shows
 * that draft in the form.
 */
function keysOf(steps: string): string {
  TestBed.configureTestingModule({
    providers: [provideHttpClient(), provideHttpClientTesting()],
  });
  const [requests, http] = [TestBed.inject(RequestService), TestBed.inject(HttpTestingController)];
  readFrom(true);
  let draft = '';
  // Works as a stack: ")" closes the form that was opened last, as with forms above each other.
  const closers: (() => void)[] = [];
  const keys = steps.split(' ').flatMap((step) => {
    if (step === '(') {
      const life = { onDestroy: (close: () => void) => closers.push(close) } as unknown as DestroyRef;
      // `isSaving` has to be true, because a form keeps a failed write for a retry only while it
      // is saving. `draft` is read anew at each post, so a later digit takes effect in a form that
      // is already open.
      TestBed.inject(FormWrites).follow({ isChanged: () => true, isSaving: () => true, draft: () => draft }, life);
    }
    if (step === ')') closers.pop()!();
    if (/\d/.test(step)) draft = step;
    if (!/[a-z]/.test(step)) return [];
    requests.post_async('/records', step[0]!);
    const sent = http.expectOne('/records');
    if (step.endsWith('!')) sent.error(new ProgressEvent('error'));
    else sent.flush('{}');
    return sent.request.headers.get('idempotency-key')!;
  });
  // Keys are random, so each is replaced by its place among the distinct keys: x, x, y becomes "0
  // 0 1".
  return keys.map((key) => [...new Set(keys)].indexOf(key)).join(' ');
}

// In `( a! b c )`, the reply to `a` is lost, so `b` takes over its key in the same form. `b`
// succeeds and leaves nothing unsettled, so `c` gets a new key: 0 0 1. Without a form only the
// same body counts: in `a! b a`, `b` also clears the remembered write, and the last `a` starts
// afresh.
it.each([
  ['the same write again', 'a! a! a', '0 0 0'],
  ['a second record with the same data', 'a a', '0 1'],
  ['a switch that is turned on, off and on', 'a! b a', '0 1 2'],
  ['a form that is corrected, and then saves another record', '( a! b c )', '0 0 1'],
  ['a form that is closed, and another form', '( a! ) ( b )', '0 1'],
  ['a form that keeps several drafts', '( 1 a! 2 b! 1 c 2 d )', '0 1 0 1'],
  ['a form above a form', '( a! ( b ) c )', '0 1 0'],
])('the keys of %s', (_, steps, keys) => expect(keysOf(steps)).toBe(keys));

it('sends keys only to services that support them, also after a restart', () => {
  const sent = (): string[] => {
    TestBed.inject(RequestService).post_async('/records', '{}');
    const { request } = TestBed.inject(HttpTestingController).expectOne('/records');
    return request.headers.keys().filter((name) => name.startsWith('idempotency'));
  };
  // A new module creates a new `FormWrites`, which knows only what the device has stored, as after
  // a restart.
  const start = (): unknown =>
    TestBed.resetTestingModule().configureTestingModule({
      providers: [provideHttpClient(), provideHttpClientTesting()],
    });
  localStorage.clear();
  start();
  expect(sent()).toEqual([]);
  readFrom(true);
  start();
  expect(sent()).toEqual(['idempotency-key', 'idempotency-edition']);
  // A reply without the header withdraws the support that was learned before.
  readFrom(false);
  expect(sent()).toEqual([]);
});

it('reads from the services while the device has no room for their support of keys', () => {
  localStorage.clear();
  TestBed.configureTestingModule({ providers: [provideHttpClient(), provideHttpClientTesting()] });
  const full = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('', 'QuotaExceededError');
  });
  const read = vi.fn();
  TestBed.inject(RequestService).read(settings.apiUrl).subscribe(read);
  const headers = { 'accepts-idempotency-key': 'true' };
  TestBed.inject(HttpTestingController).expectOne(settings.apiUrl).flush('{}', { headers });
  // Restored before the check, so that a failing check doesn't leave the broken storage to later
  // tests.
  full.mockRestore();
  expect(read).toHaveBeenCalledOnce();
});
