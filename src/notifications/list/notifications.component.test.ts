/*
 * Runs the notification list inside the real page stack, with a fake service and plain pages, to
 * check that it makes room for a page and comes back unchanged.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { of } from 'rxjs';
import { Navigation } from '#core/navigation/navigation.service';
import { PageStackComponent } from '#core/navigation/page-stack.component';
import { Registry } from '#core/navigation/registry';
import { showNotifications } from '#core/push/show-notifications';
import { providePlatform } from '#platform/providers';
import type { Notification } from '../notification';
import { NotificationsService } from '../notifications.service';
import { notifications } from '../pages';

/** The screens' code loads when they first open, which takes a while. */
const until = (check: () => void): Promise<void> => vi.waitFor(check, 10_000);

@Component({ selector: 'plain-page', template: `` })
class PlainPage {}

it('closes for a page, and opens again in the same state when the page closes', async () => {
  // Collects the arguments of each call that changes the read state, to count them at the end.
  const read: unknown[] = [];
  const contact: Partial<Notification> = { action: 'open_contact', link: { type: 'Person', db_id: 1, code: '1' } };
  const all = [1, 2, 3].map((db_id) => ({
    db_id,
    type: 'system',
    title: `N${db_id}`,
    date: '2026-03-01',
    read: false,
    ...contact,
  }));
  // Counts the requests for the list, which tells a kept list from one that was loaded again.
  let asked = 0;
  TestBed.configureTestingModule({
    providers: [
      providePlatform(),
      provideTranslateService(),
      {
        provide: NotificationsService,
        useValue: {
          getNotifications: () => of({ notifications: all, next_cursor: null, emails_count: ++asked }),
          setNotificationRead: (...change: unknown[]) => read.push(change),
        },
      },
    ],
  });
  // Both screens show the same empty page, since the test looks only at their names.
  const load = async (): Promise<never> => PlainPage as never;
  TestBed.inject(Registry).register(notifications, {
    screens: [
      { name: 'home', load },
      { name: 'contacts-page', load },
    ],
  });
  TestBed.createComponent(PageStackComponent).autoDetectChanges();
  const navigation = TestBed.inject(Navigation);
  // The host's classes are the type and the read state, so the text 'system read' checks both.
  const items = (): string[] => [...document.querySelectorAll('notification-item')].map((item) => item.className);
  await navigation.start('home');
  void showNotifications(navigation);
  await until(() => expect(items()).toHaveLength(3));

  // Leaves once through the app's navigation and once through the browser's history. Both have to
  // bring the list back.
  for (const leave of [() => void navigation.back(), () => history.back()]) {
    // The same first item both times. It is unread only in the first round.
    document.querySelector<HTMLElement>('notification-item')!.click();
    await until(() => expect(navigation.activePage()).toBe('contacts-page'));
    // The list must be gone while the page is open, not just covered by it.
    expect(items()).toEqual([]);
    leave();
    await until(() => expect(items()).toEqual(['system read', 'system unread', 'system unread']));
    expect(navigation.activePage()).toBe('home');
  }
  // One entry for two clicks: the second round finds the item already read, so that state has
  // survived the return.
  expect(read).toEqual([[1, true]]);
  // The list came back twice with its old rows and wasn't requested again.
  expect(asked).toBe(1);
}, 20_000);
