import { InjectionToken } from '@angular/core';
import { PhonePush, type PushPlugin } from './phone-push';
import type { Push } from './push';
import { WebPush } from './web-push';

/** The push of this device. It makes itself when it is asked for, so that the first screen needn't carry it. */
export const DevicePush = new InjectionToken<Push>('push', {
  providedIn: 'root',
  factory: () => {
    const plugin = (window as { PushNotification?: PushPlugin }).PushNotification;
    return plugin ? new PhonePush(plugin) : new WebPush();
  },
});
