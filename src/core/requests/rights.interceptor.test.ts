/*
 * Checks how rules in reply headers reach the permission store. The helper sends a request at once
 * and returns a function that answers it later, so a test can answer out of order or change the
 * agency in between. The store keeps its rules from one step to the next, so the order of the
 * expectations within a test matters.
 */
import { HTTP_INTERCEPTORS, HttpClient, provideHttpClient, withInterceptorsFromDi } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting, type TestRequest } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { settings } from '#platform/settings';
import { RightsInterceptor } from './rights.interceptor';

/**
 * The `admin` field makes the interceptor accept the text as a full set of rules.
 */
const whole = (own: string): string => JSON.stringify({ admin: false, contact: { own } });
let permissions: PermissionStoreService;

beforeEach(() => {
  // Stored rules would otherwise carry over into the next test.
  localStorage.clear();
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(withInterceptorsFromDi()),
      provideHttpClientTesting(),
      { provide: HTTP_INTERCEPTORS, useClass: RightsInterceptor, multi: true },
    ],
  });
  permissions = TestBed.inject(PermissionStoreService);
  permissions.enter('serra-azul');
});

function ask(address = settings.apiUrl, agency = ''): (rules: string, status?: number) => string | undefined {
  TestBed.inject(HttpClient)
    .get(address, { headers: { 'X-Current-Database': agency }, responseType: 'text' })
    .subscribe({ error: () => undefined });
  // A matched request leaves the backend's list of open ones, so index 0 is the request just sent,
  // even while earlier ones still wait for their reply.
  const sent: TestRequest = TestBed.inject(HttpTestingController).match(() => true)[0]!;
  return (rules, status = 200) => {
    sent.flush('{}', { status, statusText: '', headers: { 'x-user-rules': rules } });
    return permissions.rules().contact?.own;
  };
}

it('reads the rules from every reply, including errors, and emits only changes', () => {
  const told = vi.fn();
  permissions.rulesChanged.subscribe(told);
  expect(ask()(whole('read_write'))).toBe('read_write');
  expect(ask()(whole('read_write'))).toBe('read_write');
  // Neither the first rules nor an identical repetition counts as a change.
  expect(told).not.toHaveBeenCalled();
  expect(ask()(whole('read'), 403)).toBe('read');
  expect(told).toHaveBeenCalledOnce();
});

it('ignores replies without rules, late replies, and those of other agencies or servers', () => {
  ask()(whole('read'));
  // Rules of a single area, and those from another server.
  expect(ask()('{"own":"read_write","commission":"read"}')).toBe('read');
  expect(ask('https://elsewhere.example/v1')(whole('read_write'))).toBe('read');
  expect(ask(settings.apiUrl, 'litoral')(whole('read_write'))).toBe('read');
  // Both requests are open before either is answered. The reply to the second arrives first and
  // wins, so the older request can't bring back 'read'.
  const [earlier, later] = [ask(), ask()];
  later(whole('without_permission'));
  expect(earlier(whole('read'))).toBe('without_permission');
  const ofLastAgency = ask();
  permissions.enter('litoral');
  // The store now holds another agency, which has no rules yet, and the reply belongs to the one
  // just left.
  expect(ofLastAgency(whole('read_write'))).toBeUndefined();
  // The rules are stored, so they are there when the user returns, also offline.
  permissions.enter('serra-azul');
  expect(permissions.rules().contact?.own).toBe('without_permission');
});
