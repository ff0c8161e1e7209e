/*
 * Derives what a notification shows from its data and turns taps into events for the list, without
 * changing the notification itself. The look, button and letter follow the rules in
 * notification-look. Taps on the button and in the description take separate paths, but opening
 * ends in one event, which carries the notification with any link or action that the tap has
 * chosen.
 */
import { LowerCasePipe } from '@angular/common';
import { Component, computed, inject, input, linkedSignal, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Dates } from '#core/dates/dates.service';
import { PlatformService } from '#core/environment/platform.service';
import { LocalizedDatePipe } from '#core/pipes/localized-date.pipe';
import { SafeHtmlPipe } from '#core/pipes/safe-html.pipe';
import { settings } from '#platform/settings';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import { type Notification, NotificationActionEnum } from '../notification';
import { buttonOf, concernsPerson, lookOf, type NotificationButton } from './notification-look';

/** A notification with its text, time and actions. */
@Component({
  selector: 'notification-item',
  imports: [LocalizedDatePipe, LowerCasePipe, ProfileImageComponent, SafeHtmlPipe, TranslatePipe],
  templateUrl: './notification-item.component.html',
  styleUrl: './notification-item.component.css',
  host: {
    '[class]': 'notification().type',
    '[class.read]': 'notification().read',
    '[class.unread]': '!notification().read',
    '(click)': 'emitNotification($event)',
  },
})
export class NotificationItemComponent {
  readonly notification = input.required<Notification>();
  readonly openDetails = output<Notification>();
  /**
   * Never carries 'open', which goes out through openDetails instead.
   */
  readonly notificationAction = output<Exclude<NotificationButton['does'], 'open'>>();
  readonly setUnread = output<Notification>();

  readonly #dates = inject(Dates);
  readonly #installedApp = inject(PlatformService).isInstalledApp;

  /** The original action. A tap on a link may replace the notification's action, which must not change its look. */
  protected readonly action = linkedSignal({
    source: () => this.notification().db_id,
    computation: () => this.notification().action,
  });
  protected readonly look = computed(() => lookOf(this.notification()));
  /**
   * Compares days as text, so the time doesn't matter: a notification from 23:50 yesterday isn't
   * from today ten minutes after midnight.
   */
  protected readonly isToday = computed(
    () => this.#dates.format(this.notification().date, 'yyyy-MM-dd') === this.#dates.today(),
  );
  protected readonly actions = NotificationActionEnum;
  /**
   * The installed app comes first, so it says 'share' even for a report to download.
   */
  protected readonly reportActionName = computed(() =>
    this.#installedApp ? 'share' : this.action() === NotificationActionEnum.DownloadReport ? 'download' : 'view',
  );
  /**
   * A url with the short link prefix doesn't count as expiring. If no prefix is set, every url
   * does, and without a url nothing expires.
   */
  protected readonly fileExpires = computed(() => {
    const { url } = this.notification();
    const { shortLinkPrefix } = settings;
    return !!url && !(shortLinkPrefix && url.includes(shortLinkPrefix));
  });
  /**
   * The initial to show for a person. Tags are removed first, so '<b>Ana</b> called' gives 'A' and
   * not '<'. The description is set here because concernsPerson requires it, and one with only
   * tags gives undefined.
   */
  protected readonly letter = computed(() => {
    const { description } = this.notification();
    return concernsPerson(this.notification()) ? description!.replace(/<[^>]*>/g, '').trim()[0] : undefined;
  });
  protected readonly button = computed(() => buttonOf(this.notification()));

  protected emitAction({ does }: NotificationButton): void {
    if (does === 'open') this.openDetails.emit(this.notification());
    else this.notificationAction.emit(does);
  }

  protected emitSetUnread(): void {
    this.setUnread.emit(this.notification());
  }

  /**
   * Handles taps in the description, which may contain links, and elements whose class names an action. For other taps,
   * the list opens the notification.
   */
  protected emitNotification(event: Event): void {
    const target = event.target as Element;
    // Starts at the parent, so a tap on the description itself doesn't count, only one on an
    // element within it.
    if (!target.parentElement?.closest('.description')) return;
    const link = target.closest('a');
    // The whole class attribute is taken as the action, so an element that names one must have no
    // other class. The underscore tells actions such as open_contact from plain classes.
    const action = target.getAttribute('class');
    if (!link && !action?.includes('_')) return;
    // Without this, the tap would also reach the list, which would open the notification a second
    // time.
    event.stopPropagation();
    // Browsers also open the link, in a new window.
    if (this.#installedApp) event.preventDefault();
    // Only links into the web app are handed over for the installed app to open.
    const toWebApp = this.#installedApp && link?.href.includes(settings.webAppUrl);
    // Sends a changed copy. Spreading false or undefined adds nothing, so a link without an action
    // keeps the notification's own.
    this.openDetails.emit({
      ...this.notification(),
      ...(toWebApp && { innerhtml_link: link!.href }),
      ...(action?.includes('_') && { action }),
    });
  }
}
