import type { ParamsOf } from '#core/navigation/names';
import type { Navigation } from '#core/navigation/navigation.service';

/** Opens the list of notifications above the current screen. */
export async function showNotifications(
  navigation: Navigation,
  params: ParamsOf<'NotificationsComponent'> = {},
): Promise<void> {
  await navigation.openModal('NotificationsComponent', params, {
    style: 'modal-tablet-full-screen modal-notifications',
  });
}
