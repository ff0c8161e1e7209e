/*
 * Runs what a user can do with a unit of the mirror. The menu is built from the unit's access
 * level, and the chosen entry's `run` does the work through property actions, a modal or a status
 * update. Its result decides whether a change is announced: a truthy one tells `PropertyChanges`,
 * any other leaves the mirror as it is. Opening a unit, the units table or a manager's profile
 * announces nothing here.
 */
import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { LARGE, SLIM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { SyncService } from '#core/offline/sync.service';
import type { AccessLevel } from '#core/user/user-rules';
import { UserActions } from '#users/user-actions.service';
import { PopoverMenuComponent } from '#widgets/popovers/popover-menu.component';
import { mayDelete, mayWrite } from '../details/opened-property';
import { PropertyActions } from '../details/property-actions.service';
import { PropertyChanges } from '../list/property-changes.service';
import type { ListingBroker, Property } from '../property';
import type { BuildingUnit } from '../property-answers';
import { PropertiesService } from '../properties.service';

/** The actions on units in the sales mirror. Each change is announced by `PropertyChanges`, so the mirror reads again. */
@Injectable({ providedIn: 'root' })
export class UnitActions {
  readonly #actions = inject(PropertyActions);
  readonly #properties = inject(PropertiesService);
  readonly #changes = inject(PropertyChanges);
  readonly #people = inject(UserActions);
  readonly #sync = inject(SyncService);
  readonly #dialogs = inject(Dialogs);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);

  /** Offers what the user's level on this unit allows. It may differ between a building's units. */
  async showSubmenu(event: Event, unit: BuildingUnit): Promise<void> {
    const writes = mayWrite(unit.access_level);
    const reads = unit.access_level === 'read' || unit.access_level === 'admin';
    const items = [
      { name: 'view', icon: 'visibility', enabled: reads, run: () => this.openProperty(unit) },
      { name: 'reserve_option', icon: 'event_available', enabled: writes, run: () => this.#reserve(unit) },
      { name: 'edit', icon: 'edit', enabled: writes, run: () => this.#actions.edit(unit) },
      {
        name: unit.active ? 'inactivate' : 'activate',
        icon: unit.active ? 'block' : 'check_circle',
        enabled: writes,
        // Sends the opposite of the current state, in line with the entry's name and icon above.
        run: () => this.#propertiesUpdateStatus(unit, !unit.active),
      },
      {
        name: 'delete',
        icon: 'delete',
        enabled: mayDelete(unit.access_level),
        run: () => this.#actions.delete(unit, { title: 'delete', yes: 'yes', no: 'cancel_btn' }),
      },
    ];
    const style = 'popover-toolbar property-sales-mirror';
    const chosen = await this.#navigation.openPopover(PopoverMenuComponent, { items }, { event, style });
    // If the menu is closed without a choice, there is nothing to run and nothing is announced.
    // Viewing resolves to nothing, so it doesn't cause another reading either.
    if (await chosen?.run()) this.#changes.tell();
  }

  /** Opens the unit as a modal, so that the mirror keeps its scroll position. */
  async openProperty({ code, database }: BuildingUnit): Promise<void> {
    await this.#navigation.openModal('property/show', { code, database }, LARGE);
  }

  /** Reads the units again first: the mirror may have been open for hours, and the table changes their prices. */
  async openPropertiesUnities(building: Property, level?: AccessLevel | null): Promise<void> {
    await this.#actions.editUnits(building, level);
  }

  openManager({ db_id }: ListingBroker): Promise<void> {
    return this.#people.openUserProfile(db_id);
  }

  /**
   * The modal's result is passed on as it is, so a truthy one makes the menu announce a change.
   */
  #reserve(property: BuildingUnit): Promise<unknown> {
    return this.#navigation.openModal('PropertyReserveFormComponent', { property, canRemoveProperty: false }, SLIM);
  }

  /**
   * Resolves to true only after the update has succeeded. A refused confirmation and a failed
   * update both give false, so the mirror isn't read again.
   */
  async #propertiesUpdateStatus({ db_id }: BuildingUnit, active: boolean): Promise<boolean> {
    const title = active ? 'activate' : 'inactivate';
    if (!(await this.#dialogs.confirm({ title, message: 'are_sure', no: 'cancel_btn' }))) return false;
    try {
      // Sends just the id and the new flag, so the unit's other fields aren't part of the update.
      // `firstValueFrom` also rejects if the request completes without a value, which then counts
      // as a failure.
      await this.#dialogs.during(firstValueFrom(this.#properties.updateProperty({ db_id, active })));
    } catch {
      this.#notices.error('property_update_error');
      return false;
    }
    this.#sync.dataSync();
    this.#notices.show('property_inactived');
    return true;
  }
}
