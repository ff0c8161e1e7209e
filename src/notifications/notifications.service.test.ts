/*
 * Checks the requests that the notification and push services send. Each case names a method and
 * path, runs one call and may give the expected body; the shared test then matches the request,
 * answers it and looks at the stored e-mail count.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import type { Observable } from 'rxjs';
import { PushNotificationService } from '#core/push/push-notification.service';
import { Device } from '#platform/device/device';
import { NotificationsService } from './notifications.service';

let http: HttpTestingController;
// Storage is cleared so that an e-mail count from an earlier case can't satisfy the check at the
// end.
beforeEach(() => {
  localStorage.clear();
  TestBed.configureTestingModule({
    providers: [provideHttpClient(), provideHttpClientTesting(), { provide: Device, useValue: {} }],
  });
  http = TestBed.inject(HttpTestingController);
});
// Fails a case that sent more requests than the one it expects.
afterEach(() => http.verify());

const list = (): NotificationsService => TestBed.inject(NotificationsService);
const push = (): PushNotificationService => TestBed.inject(PushNotificationService);
const permissions = { mobile_permissions: { leads: true }, web_permissions: { leads: false } } as never;

it.each<[request: string, ask: () => Observable<unknown> | void, body?: object]>([
  ['GET /notifications', () => list().getNotifications('')],
  ['GET /notifications?cursor=a%3D%3D', () => list().getNotifications('a==')],
  ['GET /notifications?mark_all_read=true', () => list().getNotifications('a==', true)],
  ['POST /notification/7', () => list().setNotificationRead(7, false), { notification: { read: false } }],
  [
    'POST /notifications',
    () => list().createNotification({ type: 'sync_lead', title: 'a' }),
    { notification: { type: 'sync_lead', title: 'a' } },
  ],
  [
    'POST /support-tools/revoke-temp-access',
    () => list().revokeTemporaryAccess({ link: { db_id: 'guest' } }),
    { temp_user_id: 'guest' },
  ],
  [
    'POST /user/notification-token',
    () => push().saveToken('t'),
    { user_notification_token: { token: 't', device_type: 'web' } },
  ],
  [
    'POST /user/notification-token',
    () => push().revokeToken('t'),
    { user_notification_token: { token: 't', status: 'invalid', device_type: 'web' } },
  ],
  ['POST /user/push-permissions', () => push().updatePermissions(permissions), { permissions }],
  [
    'POST /push-notification/crewtalk',
    () => push().sendCrewtalkPush({ content: 'Oi', date: 'now' }, 'ana', 'room'),
    { crewtalk: { message: { content: 'Oi', date: '' }, user_to: 'ana', room_id: 'room' } },
  ],
])('sends %s', (request, ask, body) => {
  // setNotificationRead returns nothing and sends by itself, so there is nothing to subscribe to
  // in its case.
  (ask() as Observable<unknown> | undefined)?.subscribe();
  const [method, path] = request.split(' ');
  // The address must end with the path, so an unwanted query fails too: with an empty cursor,
  // nothing may follow /notifications.
  const sent = http.expectOne((asked) => asked.method === method && asked.urlWithParams.endsWith(`/v1${path}`));
  // Parsed first, so the order of the keys doesn't matter.
  if (body) expect(JSON.parse(sent.request.body as string)).toEqual(body);
  sent.flush(JSON.stringify({ notifications: [], emails_count: 4 }));
  // The three list requests must store the count, as text.
  if (path!.startsWith('/notifications') && method === 'GET') expect(localStorage.getItem('emails_count')).toBe('4');
});
