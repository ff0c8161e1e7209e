import { inject, Injectable } from '@angular/core';
import { screenType, ScreenType } from '#core/environment/screen-type';
import { SLIM } from '#core/navigation/modal-sizes';
import type { ParamsOf } from '#core/navigation/names';
import { Navigation } from '#core/navigation/navigation.service';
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

/** The actions in the menus of networks, for all screens. */
@Injectable({ providedIn: 'root' })
export class NetworkActions {
  readonly #navigation = inject(Navigation);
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

  /** Opens the properties of a network, or the agency's own if the network has none. */
  openPropertiesPage(database: string): void {
    this.#properties.page(database).subscribe({
      next: ({ rows: [first] }) => (first ? this.openAll(first) : void this.#navigation.push('properties-page')),
      error: () => undefined,
    });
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
