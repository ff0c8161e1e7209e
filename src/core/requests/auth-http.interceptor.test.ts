/*
 * Sends requests through the interceptor to Angular's fake backend and checks which token and
 * agency they carry and how they end. Each test starts with one signed-in user and the agency
 * `first`. A test subscribes through `listen` or directly, awaits `sent` for the request that the
 * interceptor has let through, and then flushes a reply. The order matters, because the
 * interceptor fixes the agency on subscription but sends only after the token has arrived.
 */
import { HTTP_INTERCEPTORS, provideHttpClient, withInterceptorsFromDi } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting, type TestRequest } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { BehaviorSubject, firstValueFrom, type Observable, switchMap } from 'rxjs';
import { writeChoice } from '#core/choices/local-choices';
import { currentDatabase } from '#core/choices/shared-choices';
import { Navigation } from '#core/navigation/navigation.service';
import { Identity } from '#platform/identity/identity';
import { settings } from '#platform/settings';
import { AuthHttpInterceptor } from './auth-http.interceptor';
import { clearLocalSession } from './clear-local-session';
import { keepAgency } from './keep-agency';
import { toQueryText } from './query-text';
import { RequestService } from './request.service';

const contacts = `${settings.apiUrl}/contacts`;
let http: HttpTestingController;
let requests: RequestService;

beforeEach(() => {
  const user = { uid: 'ana', email: '' };
  let token = 'token';
  // Once renewed, the token stays `renewed` for later plain calls, so the next request shows
  // whether the interceptor asked for a new one.
  const idToken = (renew?: boolean): Promise<string> => Promise.resolve(renew ? (token = 'renewed') : token);
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(withInterceptorsFromDi()),
      provideHttpClientTesting(),
      { provide: HTTP_INTERCEPTORS, useClass: AuthHttpInterceptor, multi: true },
      { provide: Identity, useValue: { authState: new BehaviorSubject(user), currentUser: user, idToken } },
      { provide: Navigation, useValue: {} },
    ],
  });
  http = TestBed.inject(HttpTestingController);
  requests = TestBed.inject(RequestService);
  writeChoice(currentDatabase, 'first');
});

/** Waits for the token, then returns the next request. */
async function sent(): Promise<TestRequest> {
  // The token comes from a promise, so nothing has reached the backend right after `subscribe`. A
  // timeout runs after the pending promise callbacks.
  await new Promise((done) => setTimeout(done));
  // Fails unless exactly one request is open, so it also catches a request that was sent twice.
  return http.expectOne(() => true);
}

function listen(read: Observable<unknown>): unknown[] {
  // The caller gets this array at once, and it fills up as the request proceeds.
  const events: unknown[] = [];
  read.subscribe({
    next: (value) => events.push(value),
    error: () => events.push('failed'),
    complete: () => events.push('done'),
  });
  return events;
}

it('renews a refused token for the next request, and repeats nothing', async () => {
  const events = listen(requests.new_post(contacts, '{}'));
  const first = await sent();
  expect(first.request.headers.get('Authorization')).toBe('token');
  first.flush('', { status: 401, statusText: '' });
  expect(events).toEqual(['failed']);
  // Gives a repeated request the time to get its token. Without the wait, `expectNone` would pass
  // too early.
  await new Promise((done) => setTimeout(done));
  http.expectNone(() => true);
  requests.new_post(contacts, '{}').subscribe();
  expect((await sent()).request.headers.get('Authorization')).toBe('renewed');
});

it('ignores answers and failures of reads after a change of agency', async () => {
  // The two replies take different ways: `takeWhile` drops the 200, and `catchError` turns the 500
  // into an empty stream. Both end as `done` alone.
  for (const status of [200, 500]) {
    writeChoice(currentDatabase, 'first');
    const events = listen(requests.new_get(contacts));
    const request = await sent();
    writeChoice(currentDatabase, 'second');
    request.flush('[]', { status, statusText: '' });
    expect(events).toEqual(['done']);
  }
  // The agency stays `second` during this read, so its answer comes through.
  const events = listen(requests.new_get(contacts));
  (await sent()).flush('[]');
  expect(events).toEqual([{ body: [] }, 'done']);
});

it('keeps longer tasks in their agency, and ends them when the user signs out', async () => {
  const here = keepAgency();
  const agencyOf = async (): Promise<string | null> => {
    const request = await sent();
    request.flush('{}');
    return request.request.headers.get('X-Current-Database');
  };
  const change = (): Promise<unknown> =>
    here(() => firstValueFrom(requests.read(contacts).pipe(switchMap(() => requests.new_post(contacts, '{}')))));
  for (const database of ['second', 'third']) {
    const changed = change();
    writeChoice(currentDatabase, database);
    // The post starts only after the reply to the read, when the agency has already changed. In
    // the second round it moves from `second` to `third`, and both requests still name `first`.
    expect([await agencyOf(), await agencyOf()]).toEqual(['first', 'first']);
    await changed;
  }
  requests.new_post(contacts, '{}').subscribe();
  expect(await agencyOf()).toBe('third');
  // Replaces the session object that `here` remembers. The work is then refused although the fake
  // identity still has its user.
  clearLocalSession();
  await expect(change()).rejects.toThrow('signed_out');
});

it('escapes searches in addresses', async () => {
  // Unescaped, `&` would start another parameter, `#` would cut off the rest, and `+` would be
  // read as a space.
  const typed = 'Silva & Cia #2 +10% "á"';
  requests.new_get(contacts, toQueryText({ search_text: typed, cursor: '' })).subscribe();
  const { urlWithParams } = (await sent()).request;
  expect(new URL(urlWithParams).searchParams.get('search_text')).toBe(typed);
});
