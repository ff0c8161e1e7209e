/*
 * Runs the actions that concern a whole property: each asks or opens a form first, then calls the
 * server through `PropertiesService`. Failed requests are caught here and told in a notice, so
 * callers learn from the result whether there is anything to update. False or undefined covers
 * both a cancelled action and a failed one. The service keeps no state between calls.
 */
import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { Dialogs, type DialogText } from '#core/dialogs/dialogs.service';
import { ConnectionStatusService } from '#core/environment/connection-status.service';
import { LARGE, LARGE_FORM, MEDIUM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { SyncService } from '#core/offline/sync.service';
import { RequestError } from '#core/requests/request-error';
import type { AccessLevel } from '#core/user/user-rules';
import { PropertyChanges } from '../list/property-changes.service';
import type { Property } from '../property';
import type { SavedProperty } from '../properties-server.service';
import { PropertiesService } from '../properties.service';

const UNITS_TABLE = { style: `${LARGE.style} modal-desktop-wide`, closeOnOutside: false };
/** For notices about work that continues on the server. */
const LONG = { duration: 5000 };

/** The actions on a whole property. Each shows its own failures. */
@Injectable({ providedIn: 'root' })
export class PropertyActions {
  readonly #properties = inject(PropertiesService);
  readonly #changes = inject(PropertyChanges);
  readonly #connection = inject(ConnectionStatusService);
  readonly #sync = inject(SyncService);
  readonly #dialogs = inject(Dialogs);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);

  /**
   * Passes only keys, not the record, so the form doesn't receive the values shown on the screen.
   */
  edit({ _id, db_id, code }: Property): Promise<Property | undefined> {
    return this.#navigation.openModal('property/edit', { _id, form_type: 'edit', dbId: db_id, code }, LARGE_FORM);
  }

  async delete(property: Property, question: Partial<DialogText> = {}): Promise<boolean> {
    // `question` comes last, so a caller can replace single texts: with only `message` given, the
    // title stays 'property'.
    const text = { title: 'property', message: 'are_sure', no: 'cancel_btn', ...question };
    if (!(await this.#dialogs.confirmDeletion(text))) return false;
    try {
      // The server call starts only after the confirmation. Its result is itself the text of the
      // notice.
      this.#notices.show(await this.#dialogs.during(firstValueFrom(this.#properties.deleteProperty(property))));
      return true;
    } catch (key) {
      // A rejection with a string is used as the notice's text. Any other error gets the general
      // one.
      this.#notices.error(typeof key === 'string' ? key : 'error_on_delete');
      return false;
    }
  }

  /** A single copy opens in the form and resolves with the saved record. Several are made by the server: "started". */
  async clone(property: Property): Promise<Property | 'started' | undefined> {
    // These are the dialog's starting values: one copy, or one floor with one unit, numbered from
    // 1. The settings it returns decide what happens next.
    const settings = await this.#navigation.openModal(
      'PropertyCloneModalComponent',
      {
        cloning_type: 'one',
        complement: 'Apto.',
        unit_per_floor: 1,
        floor_quantity: 1,
        start_from_number: 1,
        send_property_review: false,
        is_building: property.building,
        property_id: property._id,
        property_db_id: property.db_id,
        property_code: property.code,
      },
      MEDIUM,
    );
    if (!settings) return undefined;
    // Nothing has been copied yet at this point: the form gets the values and does the saving. The
    // copy starts with `building` false even if the source is a building, and the spread leaves
    // the source unchanged.
    if (settings.cloning_type === 'one') return this.#propertyCloneForm({ ...property, building: false });
    try {
      await this.#dialogs.during(firstValueFrom(this.#properties.cloneProperty(property.db_id, settings)));
    } catch (error) {
      // A message such as '500' consists of digits only and is replaced by the general text, while
      // one with words is shown as it is.
      const { message } = RequestError.from(error);
      // Without a message it is the reply's status.
      this.#notices.error(/^\d+$/.test(message) ? 'property_clone_error' : message);
      return undefined;
    }
    if (settings.is_building) this.#notices.show('property_unities_clone_started', LONG);
    else this.#notices.show('property_clone_started');
    // There is no record to return yet, so callers have to tell this string apart from a saved
    // property.
    return 'started';
  }

  /** Resolves with true when the table has saved any units. `level` is the user's level on the building. */
  async editUnits({ building_name, db_id }: Property, level?: AccessLevel | null): Promise<boolean> {
    const reading = firstValueFrom(this.#properties.getSalesMirrorDetails(building_name, db_id, level));
    // The catch turns a failed read into a notice and leaves `mirror` empty, so the next line ends
    // the action.
    const mirror = await this.#dialogs.during(reading).catch(() => this.#notices.error('error'));
    if (!mirror) return false;
    // The table takes one flat list: two blocks with 3 and 2 units become 5 properties, in block
    // order.
    const properties = mirror.units_grouped.flatMap((block) => block.properties);
    // Only an explicit true counts as saved. Closing the table with any other result gives false.
    return (await this.#navigation.openModal('PropertyUnitiesComponent', { properties }, UNITS_TABLE)) === true;
  }

  /** Opens a unit's building. If it has no record yet, it offers to create one, and passes that to `created`. */
  async openBuilding(unit: Property, created?: (building: SavedProperty) => void): Promise<void> {
    // A unit that already has a `building_id` skips the question, and `created` isn't called for
    // it.
    const made = unit.building_id ? undefined : await this.#buildingNotExists(unit);
    // Called before navigating, so the caller learns of the new building even if `makeRoom` then
    // refuses to leave the screen.
    if (made) created?.(made);
    // A unit without a building code passes '0', next to the building's key. `made` is undefined
    // when the user declined, was offline or the insert failed, and then nothing opens.
    const building = unit.building_id ? { db_id: unit.building_id, code: unit.building_code ?? '0' } : made;
    if (!building || !(await this.#navigation.makeRoom())) return;
    await this.#navigation.push('properties-page', {
      code: building.code,
      propertyDbId: building.db_id,
      database: unit.database,
      member_database: unit.member_database ?? undefined,
      smartListParams: { smart_list: 'buildings' },
    });
  }

  async #buildingNotExists(unit: Property): Promise<SavedProperty | void> {
    if (!(await this.#dialogs.confirm({ title: 'building_not_exists', message: 'create_building' }))) return;
    // Checked after the confirmation and before the insert, so without a connection no building is
    // created.
    if (!(await firstValueFrom(this.#connection.isConnected())))
      return this.#notices.error('without_connection_message');
    try {
      // Loaded on demand, because it imports the form's rules.
      const { buildingOf } = await import('./building-of');
      const saved = await this.#dialogs.during(firstValueFrom(this.#properties.insertProperty(buildingOf(unit), true)));
      // Both calls wait for the insert to succeed. Open property screens listen to
      // `PropertyChanges` and read their record again.
      this.#sync.dataSync();
      this.#changes.tell();
      return saved;
    } catch (key) {
      // Resolves with undefined after the notice, which `openBuilding` takes as nothing to open.
      this.#notices.error(typeof key === 'string' ? key : 'property_insert_error');
    }
  }

  async #propertyCloneForm(property: Property): Promise<Property | undefined> {
    const copy = await this.#navigation.openModal('property/new', { clone: true, property }, LARGE_FORM);
    // A form closed without saving gives no copy, and then nothing is announced.
    if (copy) this.#notices.show('property_clone_photos_started', LONG);
    return copy;
  }
}
