/*
 * Lists the notifications, loading them page by page, and carries out what the user does with
 * them. Changes to a notification are made by putting a copy into the paged list, which is the one
 * place that holds the rows. Opening one marks it as read and asks the opener for a target. If
 * there is a page to show, the list closes, hands its rows and scroll place over, and is shown
 * again with them when the page closes.
 */
import { Component, computed, inject, input, linkedSignal, type OnInit } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { finalize, firstValueFrom, map, type Observable } from 'rxjs';
import { CalendarItems } from '#calendar/calendar-items.service';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { showNotifications } from '#core/push/show-notifications';
import { SupportHelperComponent } from '#core/support/support-helper.component';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { ListRowDirective } from '#widgets/lists/list-templates';
import type { ListPlace } from '#widgets/lists/rows/list-view';
import { LongListComponent } from '#widgets/lists/long-list.component';
import { PagedList } from '#widgets/lists/paged-list';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import type { PopoverMenuItem } from '#widgets/popovers/popover-item';
import { PopoverMenuComponent } from '#widgets/popovers/popover-menu.component';
import { type Notification, NotificationActionEnum } from '../notification';
import { NotificationsService } from '../notifications.service';
import { NotificationRecords } from '../opening/linked-records.service';
import { NotificationOpener } from '../opening/notification-opener.service';
import type { PageTarget } from '../opening/opening-rules';
import { NotificationItemComponent } from './notification-item.component';
import type { NotificationButton } from './notification-look';

/** State of the list before a page was opened from it. */
export interface LeftList {
  /**
   * The list object itself, so rows already loaded and their read states survive.
   */
  list: PagedList<Notification>;
  place: ListPlace | undefined;
}

/** All notifications of the user, the newest first. */
@Component({
  selector: 'notification',
  imports: [
    ItemEmptyMessageComponent,
    ListRowDirective,
    LongListComponent,
    NotificationItemComponent,
    PageHeaderComponent,
    SupportHelperComponent,
    TranslatePipe,
  ],
  template: `
    <page-header class="closes-first" [title]="'notifications' | translate">
      <support-helper pageType="notifications" />
      <button
        type="button"
        class="icon-button"
        aria-haspopup="menu"
        [attr.aria-label]="'more' | translate"
        (click)="showSubmenu($event)"
      >
        <i class="icon" aria-hidden="true">more_vert</i>
      </button>
    </page-header>
    <long-list
      [rows]="list()"
      [label]="'notifications' | translate"
      [(place)]="place"
      (opened)="openDetailsComponent($event)"
    >
      <notification-item
        *listRow="let notification of list()"
        [notification]="notification"
        (openDetails)="openDetailsComponent($event)"
        (setUnread)="setUnread($event)"
        (notificationAction)="notificationAction(notification, $event)"
      />
      <item-empty-message whenEmpty icon="notifications_none" message="notifications_empty" />
    </long-list>
  `,
  styles: `
    /* Use the full height of a modal, so that it doesn't grow while the list loads. */
    :host {
      display: flex;
      flex-direction: column;
      block-size: min(900px, 100dvh - 48px);
    }
    @media (max-width: 1023px) {
      :host {
        block-size: 100dvh;
      }
      .icon-button {
        color: inherit;
      }
    }
  `,
})
export class NotificationsComponent implements OnInit {
  /** Set when the user returns from a page that the list has opened. */
  readonly left = input<LeftList>();
  readonly #service = inject(NotificationsService);
  readonly #calendar = inject(CalendarItems);
  readonly #opener = inject(NotificationOpener);
  readonly #records = inject(NotificationRecords);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #screen = inject(Screen);

  /** Notifications with a running action, to ignore a second click. */
  readonly #settling = new Set<Notification['db_id']>();

  /**
   * Always created, but loaded only if no earlier list was handed over.
   */
  readonly #newList = new PagedList<Notification>({
    load: (cursor) =>
      this.#service
        .getNotifications(cursor)
        .pipe(map((reply) => ({ rows: reply.notifications, cursor: reply.next_cursor ?? '' }))),
  });
  /**
   * Everything else goes through this signal, so it works alike on a new list and on one that was
   * kept.
   */
  protected readonly list = computed(() => this.left()?.list ?? this.#newList);
  /**
   * Starts at the place where the user left, then follows the scrolling of the list.
   */
  protected readonly place = linkedSignal(() => this.left()?.place);

  ngOnInit(): void {
    // A kept list must not restart, or its loaded rows would be requested again.
    if (!this.left()) this.#newList.restart();
  }

  /**
   * Serves both a tap on a row and the item's own event, whose notification may carry a link or
   * action from the description.
   */
  protected async openDetailsComponent(notification: Notification): Promise<void> {
    // Keep the link or action that the user tapped while the list is open.
    this.list().replace(notification.db_id, notification);
    this.#setRead(notification);
    // There may be no page to open. The list then stays, and the notification is read all the
    // same.
    const target = await this.#opener.open(notification);
    if (target) await this.#makeRoomFor(target);
  }

  /**
   * Toggles, despite the name: a read notification becomes unread and an unread one read.
   */
  protected setUnread(notification: Notification): void {
    if (notification.read) this.#mark(notification, false);
    else this.#setRead(notification);
  }

  /**
   * Acts only if the notification fits the action. Finishing needs a link to a calendar item with
   * an id, and revoking needs the type temp_access with a link. Anything else is ignored.
   */
  protected notificationAction(notification: Notification, action: NotificationButton['does']): void {
    const { type, link } = notification;
    if (action === 'done' && link?.type === 'Calendar' && link.db_id) {
      this.#settle(notification, this.#records.concludeCalendarItem(link.db_id, type), {
        // Pass on the changed copy. Marking the old notification as read would put it back into
        // the list without done, and the button would return.
        next: () => this.#setRead(this.#change(notification, { done: true })),
        error: (error) => this.#calendar.tellRefusal(error, 'calendar_item_update_error'),
      });
    } else if (action === NotificationActionEnum.RevokeAccess && type === 'temp_access' && link) {
      this.#settle(notification, this.#service.revokeTemporaryAccess(notification), {
        next: () => {
          // The row changes only after access was revoked, so after a failure it stays as it was.
          this.#setRead(notification);
          this.#notices.show('access_revoked', { duration: 2000 });
        },
        error: () => this.#notices.error('access_revoked_error', { duration: 2000 }),
      });
    }
  }

  protected async showSubmenu(event: Event): Promise<void> {
    const items: PopoverMenuItem[] = [
      { name: 'mark_all_read', enabled: true },
      { name: 'settings', enabled: true },
    ];
    // Resolves with the chosen item. If nothing was chosen, neither of the conditions below holds.
    const chosen = await this.#navigation.openPopover(
      PopoverMenuComponent,
      { items },
      { event, style: 'popover-notification' },
    );
    if (chosen?.name === 'mark_all_read') this.#markAllRead();
    if (chosen?.name === 'settings') this.#openSettings();
  }

  /**
   * Runs one action per notification at a time. Other notifications aren't held up.
   */
  #settle(
    { db_id }: Notification,
    work: Observable<unknown>,
    told: { next: () => void; error: (error: unknown) => void },
  ): void {
    if (this.#settling.has(db_id)) return;
    // Add the id before subscribing. Work that ends at once would otherwise remove it first, and
    // the id would stay and block the notification.
    this.#settling.add(db_id);
    // Finalize runs after success and failure alike, so the user can try again after an error.
    work.pipe(finalize(() => this.#settling.delete(db_id))).subscribe(told);
  }

  #markAllRead(): void {
    // Called for its effect on the server. The reply's rows are ignored, so the user keeps the
    // list and place.
    this.#service.getNotifications('', true).subscribe({
      next: () => {
        this.#notices.show('notification_mark_all_read', { duration: 5000 });
        // Changes the rows loaded so far, and only after the server has agreed.
        for (const notification of this.list().rows()) this.#change(notification, { read: true });
      },
      error: () => this.#notices.error('notifications_mark_error'),
    });
  }

  #openSettings(): void {
    void this.#navigation.openModal(
      'NotificationSettingsComponent',
      {},
      { style: 'modal-tablet-full-screen dashboard-modal-desktop-slim-size' },
    );
  }

  #setRead(notification: Notification): void {
    // Skips notifications that are read already, so opening one again sends no second request.
    if (!notification.read) this.#mark(notification, true);
  }

  /**
   * Changes the row first, without waiting for the service, so the list responds at once.
   */
  #mark(notification: Notification, read: boolean): void {
    this.#change(notification, { read });
    this.#service.setNotificationRead(notification.db_id, read);
  }

  /**
   * Puts a changed copy into the list and returns it. The copy is built from the notification
   * passed in, not from the row in the list, so several changes in a row must each start from the
   * result of the one before.
   */
  #change(notification: Notification, changes: Partial<Notification>): Notification {
    const changed = { ...notification, ...changes };
    this.list().replace(notification.db_id, changed);
    return changed;
  }

  /** Closes the list and opens a page. When the page closes, the list opens again in the same state. */
  async #makeRoomFor({ page, params }: PageTarget): Promise<void> {
    // Remember the page under the list now, because after the push the current page is another
    // one.
    const below = this.#navigation.page();
    // Collect the state before closing, while the list is still on the screen.
    const left: LeftList = { list: this.list(), place: this.place() };
    this.#screen.close(true);
    // Start listening before the push. The page could otherwise be shown again before anyone waits
    // for it.
    const shownAgain = below && firstValueFrom(below.screen.shownAgain);
    await this.#navigation.push(page, params);
    // If the page couldn't be opened, the old one is still there. Otherwise wait until it is shown again.
    if (this.#navigation.page() !== below) await shownAgain;
    // Hands the state to a new instance of this component, which gets it through its left input.
    void showNotifications(this.#navigation, { left });
  }
}
