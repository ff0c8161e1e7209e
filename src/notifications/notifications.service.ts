import { inject, Injectable } from '@angular/core';
import { type Observable, tap } from 'rxjs';
import { writeChoice } from '#core/choices/local-choices';
import { emailsCount } from '#core/counters/unread-choices';
import { ApiUrlService } from '#core/requests/api-url.service';
import { toQueryText } from '#core/requests/query-text';
import { RequestService } from '#core/requests/request.service';
import type { NewNotification, Notification, NotificationListReply } from './notification';

/** Requests for the user's notifications. */
@Injectable({ providedIn: 'root' })
export class NotificationsService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  /**
   * A page of notifications, the newest first. With `markAll`, the server marks all as read and returns the first page;
   * it may reply before it has finished.
   */
  getNotifications(cursor?: string | null, markAll = false): Observable<NotificationListReply> {
    const query = markAll ? toQueryText({ mark_all_read: true }) : cursor ? toQueryText({ cursor }) : '';
    return this.#requests
      .read<NotificationListReply>(`${this.#api.apiUrl()}/notifications`, query)
      .pipe(tap((reply) => writeChoice(emailsCount, String(reply.emails_count))));
  }

  /** Doesn't wait for the reply: the count in the menu follows the server. */
  setNotificationRead(id: string | number, read: boolean): void {
    this.#requests.post_async(`${this.#api.apiUrl()}/notification/${id}`, JSON.stringify({ notification: { read } }));
  }

  createNotification(notification: NewNotification): Observable<unknown> {
    return this.#requests.new_post(`${this.#api.apiUrl()}/notifications`, JSON.stringify({ notification }));
  }

  /** Ends the access of the guest in the notification. */
  revokeTemporaryAccess({ link }: Pick<Notification, 'link'>): Observable<unknown> {
    return this.#requests.new_post(
      `${this.#api.apiUrl()}/support-tools/revoke-temp-access`,
      JSON.stringify({ temp_user_id: link?.db_id }),
    );
  }
}
