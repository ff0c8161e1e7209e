/*
 * Tests the cards through `TimelineEntryComponent`, so the choice of the card by the entry's type
 * is covered as well. Fake services write their calls to `done`, and `show` adds "reload" for each
 * `updateTimeline`. A test taps an element and compares the whole list, which also proves that
 * nothing else was called and that the order is right. The delivery functions are tested directly,
 * without a card.
 */
import type { Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { defer, type Observable, of, throwError } from 'rxjs';
import { CalendarService } from '#calendar/calendar.service';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { CurrentUserService } from '#core/user/current-user.service';
import { PropertyReserveService } from '#deals/property-reserve.service';
import { MailService } from '#mail/mail.service';
import { PropertyChanges } from '#properties/list/property-changes.service';
import type { Entry, EntryDetails } from '../entry-details';
import { TimelineEntryComponent } from '../history/timeline-entry.component';
import { TimelineService } from '../timeline.service';
import { emailDelivery, wasSent } from './delivery';

let done: unknown[];
/**
 * The answer of the fake `deleteReserve`. It is read only when that is called, so a test can set
 * it after `beforeEach` but must do so before the tap.
 */
let deletion: Observable<string>;

/**
 * Logs as soon as the fake is called. The comma expression then returns the answer.
 */
const note =
  (what: string, answer: unknown) =>
  (...given: unknown[]) => (done.push([what, ...given]), answer);
/**
 * Logs on subscription, not on the call. A request that is built but dropped, as on a second tap,
 * therefore doesn't count as sent.
 */
const request =
  (what: string) =>
  (...given: unknown[]) =>
    defer(() => note(what, of({}))(...given) as Observable<object>);

beforeEach(() => {
  done = [];
  const provide = (type: Type<unknown>, useValue: object) => ({ provide: type, useValue });
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      provide(Navigation, {
        // The active page matters for tasks: their link to a lease is expected to do nothing here.
        activePage: () => 'leases-page',
        makeRoom: () => true,
        push: note('push', undefined),
        openModal: () => 0,
      }),
      provide(NoticeService, { show: note('notice', undefined), error: note('error', undefined) }),
      provide(CalendarService, {
        updateCalendarItem: request('update'),
        deleteCalendarItem: request('delete'),
      }),
      provide(PropertyReserveService, { getReserve: () => of({}), deleteReserve: () => deletion }),
      provide(PropertyChanges, { tell: () => undefined }),
      ...[CurrentUserService, MailService, TimelineService].map((service) => provide(service, {})),
    ],
  });
  // The permission store is the real one; only its rules are set.
  TestBed.inject(PermissionStoreService).learnRules({ admin: true });
});

async function show(entry: Partial<Entry>, planned = false): Promise<HTMLElement> {
  const card = TestBed.createComponent(TimelineEntryComponent);
  // `entry` comes last, so a test can replace the empty `details`.
  card.componentRef.setInput('item', { created_at: '2026-03-05T12:00:00Z', details: {}, ...entry });
  card.componentRef.setInput('planned', planned);
  card.componentInstance.updateTimeline.subscribe(() => done.push('reload'));
  await card.whenStable();
  return card.nativeElement as HTMLElement;
}

/**
 * The timeout lets the pending promises of the tap finish before the log is compared. A missing
 * element throws, so a wrong selector can't pass as "nothing happened".
 */
async function tap(card: HTMLElement, what: string): Promise<void> {
  card.querySelector<HTMLElement>(what)!.click();
  await new Promise((resolve) => setTimeout(resolve));
}

// Deals are opened by `link_id`, here 7, leases and contracts by `link_code`, here 12. The last
// two rows stay empty for different reasons: the lease page is already open, and `Other` has no
// target.
it.each([
  ['visit', 'Deal', [['push', 'deal/details', { deal_id: '7' }]]],
  ['visit', 'Lease', [['push', 'leases-page', { code: '12' }]]],
  ['visit', 'Contract', [['push', 'contracts-page', { code: '12' }]]],
  ['task', 'Lease', []],
  ['call', 'Other', []],
])('follows the link of a %s to a %s, and opens nothing else', async (type, to, expected) => {
  const links = { type: to, link_id: '7', link_code: '12', title: 'Casa' };
  await tap(await show({ type, links, details: { calendar_id: '3' } }), '[heading] b[title]');
  expect(done).toEqual(expected);
});

it.each([
  ['call', '.button:first-child', ['update', '3', { done: true }, 1]],
  ['visit', '.plain', ['update', '3', { status: 'canceled' }, 3]],
  ['whatsapp', '.plain', ['delete', '3']],
])('finishes or cancels a planned %s with %s', async (type, button, sent) => {
  // The description is there to show that it isn't sent back: an update contains only `done` or
  // `status`, followed by the number of the type.
  const card = await show({ type, details: { calendar_id: '3', description: 'Plain copy' } }, true);
  await tap(card, button);
  // The activity is still shown until the history has been reloaded.
  await tap(card, button);
  // Two taps give one request and one reload. The details never change in this test, so the card
  // stays busy after the first.
  expect(done).toEqual([sent, 'reload']);
});

// A failed deletion must show only the error, with neither the notice nor a reload.
it.each([
  [of('reserve_deleted'), [['notice', 'reserve_deleted'], 'reload']],
  [throwError(() => 'refused'), [['error', 'error_delete']]],
])('says that a reserve is deleted only when it is', async (answer, expected) => {
  deletion = answer;
  await tap(await show({ type: 'property_reserve', details: { reserve_id: 4 } }), '.head');
  expect(done).toEqual(expected);
});

it('escapes names and removes scripts', async () => {
  const users_mentioned = [{ name: '<u>Ana</u>', db_id: 'ana', nickname: '' }];
  // Three cases in one text: a mention whose name contains markup and has to appear literally, an
  // image whose handler has to go, and a bare address that has to become a link to a new tab.
  const content = '@user:ana <img src="x" onerror="alert(1)"> www.casa.com.br';
  const card = await show({ type: 'note', details: { content, users_mentioned } });
  expect(card.querySelector('.user-name-badge')!.textContent).toBe('@<u>Ana</u>');
  expect(card.querySelector('[onerror]')).toBeNull();
  expect(card.querySelector('a')!.target).toBe('_blank');
});

// `SENT` checks that case is ignored. A missing `email_seen` counts as 0 and gives `not-seen`,
// while 3 gives `readed`. If the provider sent a message, it replaces the texts.
it.each<[EntryDetails, boolean, unknown]>([
  [{ email_status: 'SENT' }, true, { texts: ['singular_sent'] }],
  [
    { email_status: 'automatic_email', email_delivered: true },
    true,
    { texts: ['received'], tone: 'not-seen', seen: 0 },
  ],
  [{ email_status: 'sent', email_delivered: true, email_seen: 3 }, true, { texts: ['readed'], seen: 3 }],
  [{ email_status: 'failed_temporary' }, false, { texts: ['email_not_delivered', 'email_full_inbox'] }],
  [{ email_status: 'failed_permanent', email_error: '550' }, false, { texts: [], reason: '550' }],
  [{ email_status: 'inbox' }, false, {}],
])('shows the delivery status of the e-mail %o', (details, sent, mark) => {
  expect(wasSent(details)).toBe(sent);
  // A received e-mail has no mark, so undefined becomes an empty object. `toMatchObject` ignores
  // the fields that a row leaves out, such as the icon.
  expect(emailDelivery(details, sent) ?? {}).toMatchObject(mark as object);
});
