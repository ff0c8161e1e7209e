import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { screenType, ScreenType } from '#core/environment/screen-type';
import { SLIM } from '#core/navigation/modal-sizes';
import type { ParamsOf } from '#core/navigation/names';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import type { Property } from '#properties/property';
import type { PopoverMenuItem } from '#widgets/popovers/popover-item';
import type { Network } from '../network';
import { SharedProperties } from './shared-properties.service';

const ICONS = {
  about: 'info',
  properties_available: 'home_work',
  activate_a_portal_for_this_network: 'language',
  network_edit: 'edit',
};
export type NetworkAction = keyof typeof ICONS;

/** Only the owner can activate the portal, and only once. */
export const offersPortal = (network: Network, uid: string | undefined): boolean =>
  !!uid && network.user_owner_id === uid && !network.portal_active;

/** The actions in the menus of networks, for all screens. */
@Injectable({ providedIn: 'root' })
export class NetworkActions {
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #properties = inject(SharedProperties);

  /** Opens a menu with the given actions except false, and returns the chosen one. */
  async choose(event: Event, offered: readonly (NetworkAction | false)[]): Promise<NetworkAction | undefined> {
    const element = event.currentTarget as Element;
    const items: PopoverMenuItem[] = offered.flatMap((name) =>
      name ? { name, icon: ICONS[name], enabled: true } : [],
    );
    const { PopoverMenuComponent } = await import('#widgets/popovers/popover-menu.component');
    const style = 'popover-toolbar networks-options';
    const chosen = await this.#navigation.openPopover(PopoverMenuComponent, { items }, { element, style });
    return chosen?.name as NetworkAction | undefined;
  }

  /** Opens the properties of a network. If there are none, the properties page would show the agency's own instead. */
  async openPropertiesPage(database: string): Promise<void> {
    try {
      const [first] = (await firstValueFrom(this.#properties.page(database))).rows;
      if (first) this.openAll(first);
      else this.#notices.show('network_no_properties');
    } catch {
      this.#notices.error('network_properties_error');
    }
  }

  /** Opens the list that contains the property. On desktops the property opens beside it. */
  openAll(row: Property): void {
    const opened = screenType() === ScreenType.desktop && paramsOf(row);
    void this.#navigation.push('properties-page', { ...opened, namespace: row.network ? row.database : undefined });
  }

  openProperty(row: Property): void {
    void this.#navigation.push('properties-page', paramsOf(row));
  }

  async createPortalNetwork({ database }: Network): Promise<void> {
    const { NetworkPortalModalComponent } = await import('../details/network-portal-modal.component');
    await this.#navigation.openModal(NetworkPortalModalComponent, { networkDatabase: database }, SLIM);
  }
}

function paramsOf(row: Property): ParamsOf<'properties-page'> {
  const { code, database, db_id: propertyDbId, member_database } = row;
  return { code, database, propertyDbId, member_database: member_database ?? undefined, row };
}
