/*
 * Registers two notification screens and their parameters for the app's typed navigation.
 */
import type { LeftList } from './list/notifications.component';

declare module '#core/navigation/names' {
  interface Screens {
    NotificationSettingsComponent: Opens;
    NotificationsComponent: Opens<{ left?: LeftList }>;
  }
}
