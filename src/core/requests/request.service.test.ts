/*
 * Drives RequestService through Angular's mock HTTP backend, which holds a request until the test
 * flushes a reply by hand. The two tables check which failed deletions count as done and how
 * writes judge their replies; the test between them follows file addresses out of a reply and back
 * into a request. A request is sent on subscription, so firstValueFrom must run before the test
 * looks for it, and the reply must be flushed before the promise is awaited.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { settings } from '#platform/settings';
import type { RequestError } from './request-error';
import { RequestService } from './request.service';

// The third column is spread after the address, as the query and isDoneWhenGone. An empty list
// leaves the defaults, so a 404 with a message counts as done, while 'scope=following' turns that
// default off. The HTML page yields no message, so the last deletion fails.
it.each<[what: string, status: number, how: [string?, boolean?], outcome: number | 'deleted', reply?: string]>([
  ['a record that another user has deleted', 404, [], 'deleted'],
  ['a series whose first item is missing', 404, ['scope=following'], 404],
  ['a record that the query identifies', 404, ['id=1', true], 'deleted'],
  ['a file that may have been renamed', 404, ['', false], 404],
  ['a record that stays', 403, [], 403],
  ['a request that a proxy answers', 404, [], 404, '<h1>Not found</h1>'],
])('answers for the deletion of %s', async (_, status, how, outcome, reply = '{"message": "Not found"}') => {
  TestBed.configureTestingModule({ providers: [provideHttpClient(), provideHttpClientTesting()] });
  const deleted = firstValueFrom(TestBed.inject(RequestService).new_delete('/record/1', ...how)).then(
    () => 'deleted',
    (error: RequestError) => error.status,
  );
  // The query changes the address from row to row, so this accepts any address; expectOne still
  // fails unless exactly one request is open.
  TestBed.inject(HttpTestingController)
    .expectOne(() => true)
    .flush(reply, { status, statusText: '' });
  expect(await deleted).toBe(outcome);
});

it('adds the file host to addresses in replies and removes it from requests', async () => {
  // The settings object is shared, so its value is kept here and put back at the end. Later tests
  // would otherwise run with this host.
  const { filesUrl } = settings;
  Object.assign(settings, { filesUrl: 'https://arquivos.exemplo/files' });
  TestBed.configureTestingModule({ providers: [provideHttpClient(), provideHttpClientTesting()] });
  const http = TestBed.inject(HttpTestingController);
  // Covers an address that is a whole value, one in an HTML attribute, and one in running text,
  // which gets no host.
  const stored = JSON.stringify({ photo: '/files/a?v=1', text: '<img src="/files/b"> em /files/c' });
  const read = firstValueFrom(TestBed.inject(RequestService).read('/record/1'));
  http.expectOne(() => true).flush(stored);
  const host = 'https://arquivos.exemplo';
  expect(await read).toEqual({ photo: `${host}/files/a?v=1`, text: `<img src="${host}/files/b"> em /files/c` });
  TestBed.inject(RequestService)
    .new_post('/record/1', JSON.stringify(await read))
    .subscribe();
  expect(http.expectOne(() => true).request.body).toBe(stored);
  Object.assign(settings, { filesUrl });
});

it.each<[what: string, reply: string, key: string | undefined, outcome: unknown]>([
  ['a record without its key', '{}', 'db_id', 502],
  ['a record with its key', '{"db_id": 7}', 'db_id', { db_id: 7 }],
  ['a page of a proxy', '<h1>Em manutenção</h1>', undefined, 502],
  ['an action without a reply', '', undefined, {}],
])('answers for a write: %s', async (_, reply, key, outcome) => {
  TestBed.configureTestingModule({ providers: [provideHttpClient(), provideHttpClientTesting()] });
  const requests = TestBed.inject(RequestService);
  const sent = key ? requests.new_record('/records', '{}', key as never) : requests.new_post('/records', '{}');
  // Failures become their status, so that one expectation can compare both kinds of outcome.
  const answered = firstValueFrom(sent).catch((error: RequestError) => error.status);
  TestBed.inject(HttpTestingController).expectOne('/records').flush(reply);
  expect(await answered).toEqual(outcome);
});
