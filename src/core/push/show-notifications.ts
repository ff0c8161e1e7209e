import type { Navigation } from '#core/navigation/navigation.service';
import type { ScreenParams } from '#core/navigation/screen';

/** Opens the notifications list above whatever is shown. */
export async function showNotifications(navigation: Navigation, params: ScreenParams = {}): Promise<void> {
  await navigation.openModal('NotificationsComponent', params, {
    style: 'modal-tablet-full-screen modal-notifications',
  });
}
