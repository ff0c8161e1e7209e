/*
 * Builds the requests that register a device's push token, store the user's preferences and send
 * chat pushes. The writing requests share one private method, which adds the API's address and
 * reduces any answer to `true`. Requests about tokens also tell the type of the device, worked out
 * from the platform at that moment.
 */
import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { PlatformService } from '#core/environment/platform.service';
import { ApiUrlService } from '#core/requests/api-url.service';
import { RequestService } from '#core/requests/request.service';
import { settings } from '#platform/settings';
import type { DeviceType, NotificationToken, PushPermissions } from './push-notification';

/** Requests for push messages: the user's devices and preferences, and pushes for chat messages. */
@Injectable({ providedIn: 'root' })
export class PushNotificationService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);
  readonly #platform = inject(PlatformService);

  /** Sends a push for a chat message to its recipient. */
  sendCrewtalkPush(message: object, userTo: string, roomId: string): Observable<true> {
    // The blank date follows the spread, so it replaces the message's own.
    return this.#post('/push-notification/crewtalk', {
      crewtalk: { message: { ...message, date: '' }, user_to: userTo, room_id: roomId },
    });
  }

  /** The user's preferences. Either channel may be missing. */
  getToken(): Observable<Partial<PushPermissions>> {
    return this.#requests.read<Partial<PushPermissions>>(`${this.#api.apiUrl()}/user/notification-token`);
  }

  saveToken(token: string): Observable<true> {
    return this.#sendToken({ token });
  }

  /**
   * Posts to the same path as saving a token; only the status differs.
   */
  revokeToken(token: string): Observable<true> {
    return this.#sendToken({ token, status: 'invalid' });
  }

  /**
   * Picks the two channels by name, so other fields of the passed object are not sent.
   */
  updatePermissions({ mobile_permissions, web_permissions }: PushPermissions): Observable<true> {
    return this.#post('/user/push-permissions', { permissions: { mobile_permissions, web_permissions } });
  }

  /** Settings of the phone's push plugin. */
  getOptions(): object {
    return {
      android: { icon: 'push_notification_icon', iconColor: '#23425A', forceShow: true },
      ios: { alert: 'true', badge: true, sound: 'false' },
      windows: {},
      browser: { pushServiceURL: settings.pushServiceUrl },
    };
  }

  /**
   * The order matters: a browser on an Android phone may match both "mobileweb" and "android", and
   * must count as web. Undefined if no name matches.
   */
  getDeviceType(): DeviceType | undefined {
    // The app on the home screen also gets web pushes.
    if (['mobileweb', 'homescreen', 'core'].some((name) => this.#platform.is(name))) return 'web';
    if (this.#platform.is('android')) return 'android';
    return this.#platform.is('ios') ? 'ios' : undefined;
  }

  #sendToken(token: NotificationToken): Observable<true> {
    const device_type = this.getDeviceType();
    // An undefined type spreads to nothing, so the key is then left out of the body.
    return this.#post('/user/notification-token', {
      user_notification_token: { ...token, ...(device_type && { device_type }) },
    });
  }

  /**
   * Callers learn only that the request succeeded; a failure reaches them as an error of the
   * observable.
   */
  #post(path: string, body: object): Observable<true> {
    return this.#requests.new_post(`${this.#api.apiUrl()}${path}`, JSON.stringify(body)).pipe(map(() => true));
  }
}
