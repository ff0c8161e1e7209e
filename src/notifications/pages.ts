import type { Type } from '@angular/core';
import type { Area, BackgroundWork } from '#core/navigation/area';

type Work = Promise<Type<BackgroundWork>>;

export const notifications: Area = {
  screens: [
    {
      name: 'NotificationsComponent',
      load: () => import('./list/notifications.component').then((m) => m.NotificationsComponent),
    },
    {
      name: 'NotificationSettingsComponent',
      load: () => import('./settings/notification-settings.component').then((m) => m.NotificationSettingsComponent),
    },
  ],
  background: [
    (): Work => import('./unread-notifications.service').then((m) => m.UnreadNotifications),
    (): Work => import('./refused-uploads.service').then((m) => m.RefusedUploads),
    (): Work => import('#core/counters/tab-icon.service').then((m) => m.TabIcon),
    (): Work => import('#core/push/push-registration.service').then((m) => m.PushRegistration),
  ],
};
