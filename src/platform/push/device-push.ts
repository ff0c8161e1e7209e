import { InjectionToken } from '@angular/core';
import { PhonePush, type PushPlugin } from './phone-push';
import type { Push } from './push';
import { WebPush } from './web-push';

/** The device's push messages. Provided on demand, because the first screen doesn't need their code. */
export const DevicePush = new InjectionToken<Push>('push', {
  providedIn: 'root',
  factory: () => {
    const plugin = (window as { PushNotification?: PushPlugin }).PushNotification;
    return plugin ? new PhonePush(plugin) : new WebPush();
  },
});
