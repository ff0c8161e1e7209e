/*
 * Checks the requests that `CalendarService` sends, how it reports failures and when it emits
 * `changed`, all against Angular's mock HTTP backend. The last tests need no request: they cover
 * the two-way enums, `toRecurring` and `fillCalendarItem`. Each test gets a fresh service and
 * backend, subscribes first, and then answers the waiting request by hand.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import type { Observable } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import type { RequestError } from '#core/requests/request-error';
import { CalendarActivityFilterEnum, CalendarItemTypeEnum, CalendarPeriodEnum } from './calendar-enums';
import { type CalendarLink, fillCalendarItem } from './calendar-item';
import { CalendarService } from './calendar.service';
import { toRecurring } from './recurrence';

let http: HttpTestingController;
let calendar: CalendarService;
beforeEach(() => {
  TestBed.configureTestingModule({ providers: [provideHttpClient(), provideHttpClientTesting()] });
  http = TestBed.inject(HttpTestingController);
  calendar = TestBed.inject(CalendarService);
});
// Fails a test that sent a request which it neither expected nor answered.
afterEach(() => http.verify());

// A row holds the method and path, the call that should cause them and, for writes with content,
// the body. The query belongs to the compared address, so the order of its parameters counts.
it.each<[request: string, ask: () => Observable<unknown>, body?: object]>([
  [
    'GET /calendar-items?holiday_year=2026&year=2026&month=3&user_id=ana&calendar_type=normal',
    () =>
      calendar.getCalendarEvents({ holiday_year: 2026, year: 2026, month: 3, user_id: 'ana', calendar_type: 'normal' }),
  ],
  ['GET /calendar-item/7', () => calendar.getCalendarEvent('7')],
  [
    'POST /calendar-items',
    () => calendar.insertCalendarItem({ title: 'x' }, 0),
    { calendar_item: { title: 'x' }, item_type: 0 },
  ],
  [
    'POST /calendar-item/7',
    () => calendar.updateCalendarItem(7, { done: true }, 2),
    { calendar_item: { done: true }, item_type: 2 },
  ],
  [
    'POST /calendar-item/7',
    () => calendar.updateCalendarItem(7, {}, 3, 'all'),
    { calendar_item: {}, item_type: 3, scope: 'all' },
  ],
  ['DELETE /calendar-item/7?scope=following', () => calendar.deleteCalendarItem(7, 'following')],
  ['DELETE /google-calendar', () => calendar.googleDisassociateAccount()],
])('sends %s', (request, ask, body) => {
  const [method, path] = request.split(' ') as [string, string];
  ask().subscribe();
  const sent = http.expectOne({ method, url: TestBed.inject(ApiUrlService).apiUrl() + path });
  // The service sends its body as JSON text. Parsing it first keeps the order of the keys out of
  // the comparison.
  if (body) expect(JSON.parse(sent.request.body as string)).toEqual(body);
  sent.flush('{"db_id": 7}');
});

// `flush` answers synchronously, so `status` is already set when it is compared.
it('passes on the status of a refusal', () => {
  let status = 0;
  calendar.insertCalendarItem({}, 1).subscribe({ error: (error: RequestError) => (status = error.status) });
  http.expectOne(() => true).flush('{}', { status: 403, statusText: '' });
  expect(status).toBe(403);
});

// One read and one change get the same reply. With 404 both emit, which makes 2 * 1 = 2; with 503
// neither does.
it.each([
  [404, 1],
  [503, 0],
])('after a reply with %d, tells calendars to read again %d times', (status, times) => {
  let told = 0;
  calendar.changed.subscribe(() => told++);
  for (const ask of [calendar.getCalendarEvent('7'), calendar.updateCalendarItem(7, {}, 2)]) {
    // Without an error handler, RxJS would report the expected failure as an unhandled error.
    ask.subscribe({ error: () => undefined });
    http.expectOne(() => true).flush('{}', { status, statusText: '' });
  }
  expect(told).toBe(2 * times);
});

it('names kinds, periods and filters both ways', () => {
  expect([
    CalendarItemTypeEnum.visit,
    CalendarItemTypeEnum[3],
    CalendarItemTypeEnum['whatsapp'],
    CalendarItemTypeEnum[0],
  ]).toEqual([3, 'visit', 0, 'whatsapp']);
  expect([CalendarPeriodEnum[2], CalendarActivityFilterEnum[1]]).toEqual([
    'schedule',
    'all_activities_without_whatsapp',
  ]);
});

// An empty `freq` yields an empty object even though a weekday is set. Otherwise `name` is
// dropped, `until` is cut to its date, and a missing `until` becomes empty text.
it('asks for a repetition only where something repeats', () => {
  expect(toRecurring({ name: 'x', freq: '', by_day: ['mo'] })).toEqual({});
  const until = '2026-03-31T23:59:00.000Z';
  expect(toRecurring({ name: 'x', freq: 'weekly', interval: 2, until, by_day: ['mo'] })).toEqual({
    freq: 'weekly',
    interval: 2,
    until: '2026-03-31',
    by_day: ['mo'],
  });
  expect(toRecurring({ name: 'x', freq: 'daily', count: 3, by_day: [] })).toEqual({
    freq: 'daily',
    until: '',
    count: 3,
    by_day: [],
  });
});

// The casts let through what the types forbid: a link outside a list, which gets wrapped in one,
// and null properties, which give way to the default empty list.
it('reads the single link of an older revision', () => {
  const link: CalendarLink = { type: 'Deal', link_id: '7', title: 'x' };
  expect(fillCalendarItem({ links: link as never, properties: null as never })).toMatchObject({
    links: [link],
    properties: [],
    done: false,
  });
});
