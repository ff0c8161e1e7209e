import { inject, Injectable } from '@angular/core';
import { type Observable, tap } from 'rxjs';
import { writeChoice } from '#core/choices/local-choices';
import { emailsCount } from '#core/counters/unread-choices';
import { ApiUrlService } from '#core/requests/api-url.service';
import { toQueryText } from '#core/requests/query-text';
import { RequestService } from '#core/requests/request.service';
import type { NewNotification, Notification, NotificationListReply } from './notification';

/** The user's notifications on the server. */
@Injectable({ providedIn: 'root' })
export class NotificationsService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  /**
   * A page of the list, newest first. With `markAll` the server marks everything as read instead of
   * turning the page; it may go on with that after its reply.
   */
  getNotifications(cursor?: string | null, markAll = false): Observable<NotificationListReply> {
    const query = markAll ? toQueryText({ mark_all_read: true }) : cursor ? toQueryText({ cursor }) : '';
    return this.#requests
      .read<NotificationListReply>(`${this.#api.apiUrl()}/notifications`, query)
      .pipe(tap((reply) => writeChoice(emailsCount, String(reply.emails_count))));
  }

  /** Nobody waits for it; the badge follows the server. */
  setNotificationRead(id: string | number, read: boolean): void {
    this.#requests.post_async(`${this.#api.apiUrl()}/notification/${id}`, JSON.stringify({ notification: { read } }));
  }

  createNotification(notification: NewNotification): Observable<unknown> {
    return this.#requests.new_post(`${this.#api.apiUrl()}/notifications`, JSON.stringify({ notification }));
  }

  /** Ends the access of the support user whom the notification names. */
  revokeTemporaryAccess({ link }: Pick<Notification, 'link'>): Observable<unknown> {
    return this.#requests.new_post(
      `${this.#api.apiUrl()}/support-tools/revoke-temp-access`,
      JSON.stringify({ temp_user_id: link?.db_id }),
    );
  }
}
