/*
 * Runs one action on all rows that the user has selected in a property list. A button opens a
 * menu, and each menu entry carries the function that does its work, so the chosen entry is run
 * directly. The selection holds keys, which are matched with the loaded rows before the work
 * starts. Sharing, offer letters and visits first pass a check of the ids, while status changes
 * and deletions go through the bulk work service one property at a time. Those two finish with a
 * sync and a notice to the open lists.
 */
import { Component, computed, inject, input, model, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, type Observable, throwError } from 'rxjs';
import { CalendarItemTypeEnum } from '#calendar/calendar-enums';
import { CalendarItems } from '#calendar/calendar-items.service';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { SyncService } from '#core/offline/sync.service';
import type { RequestError } from '#core/requests/request-error';
import { BulkWork } from '#widgets/list-pane/bulk-work.service';
import type { Selection } from '#widgets/lists/list-selection';
import type { PagedList } from '#widgets/lists/paged-list';
import type { PopoverMenuItem } from '#widgets/popovers/popover-item';
import { PopoverMenuComponent } from '#widgets/popovers/popover-menu.component';
import { propertyName } from '../inputs/property-card';
import { isValidDbId, type Property } from '../property';
import { PropertiesService } from '../properties.service';
import { propertyKey } from '../search/found-properties';
import { PropertyChanges } from './property-changes.service';
import { listRights } from './property-rights';
import { PropertySharing } from './property-sharing.service';

/**
 * A menu item together with its work. `box` is the place of the menu button, for an entry that
 * asks something in a second popover.
 */
type Entry = PopoverMenuItem & { run: (properties: Property[], box: DOMRect) => Promise<unknown> };

/** The actions on all selected properties. They end the selection, except for those that couldn't be deleted. */
@Component({
  selector: 'property-bulk-actions',
  imports: [TranslatePipe],
  template: `
    <button #button type="button" class="button" aria-haspopup="menu" (click)="showSubmenu(button)">
      {{ 'actions' | translate }}<i class="icon" aria-hidden="true">arrow_drop_down</i>
    </button>
  `,
  styles: `
    .button {
      gap: 0;
      padding-inline-end: 6px;
    }
  `,
})
export class PropertyBulkActionsComponent {
  readonly list = input.required<PagedList<Property>>();
  readonly selected = model.required<Selection>();
  /** Whether the list shows inactive properties. */
  readonly inactives = input(false);
  /** The properties are being activated or inactivated. */
  readonly statusChanged = output();

  readonly #properties = inject(PropertiesService);
  readonly #sharing = inject(PropertySharing);
  readonly #calendar = inject(CalendarItems);
  readonly #changes = inject(PropertyChanges);
  readonly #bulk = inject(BulkWork);
  readonly #sync = inject(SyncService);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #may = listRights();

  /** The selected properties, in the order of the selection. */
  readonly #selectedProperties = computed(() => {
    // Maps each key to its row, so that the result follows the selection and not the list. A
    // selected key without a loaded row drops out: keys a, b, c with rows for c and a give the
    // rows a, c.
    const rows = new Map(
      this.list()
        .rows()
        .map((row) => [propertyKey(row), row]),
    );
    return [...(this.selected() ?? [])].flatMap((key) => rows.get(String(key)) ?? []);
  });

  protected async showSubmenu(element: Element): Promise<void> {
    // Measured before the menu opens, because the button may be gone from the page when a second
    // popover needs its place.
    const box = element.getBoundingClientRect();
    const entry = await this.#navigation.openPopover(PopoverMenuComponent, { items: this.#entries() }, { element });
    if (!entry) return;
    // Must be read before the selection is cleared below, since the computed value would then be
    // empty.
    const properties = this.#selectedProperties();
    if (!properties.length) return this.#notices.show('select_some_property');
    // This removes the menu's button, and soon after this component.
    if (entry.name !== 'delete') this.selected.set(undefined);
    await entry.run(properties, box);
  }

  /**
   * Built anew for each opening, so it follows the present rights and list. The status entry
   * offers the opposite of what the list shows: "activate" among inactive properties, otherwise
   * "inactivate".
   */
  #entries(): Entry[] {
    const status = this.inactives() ? 'activate' : 'inactivate';
    const entries: (Entry | false)[] = [
      {
        name: 'share_on_whatsapp',
        type: 'image_text',
        run: (all) => this.#handOn(all, () => this.#sharing.whatsappSharing(all)),
      },
      {
        name: 'share_on_email',
        icon: 'mail',
        run: (all) => this.#handOn(all, () => this.#sharing.sendEmail(all)),
      },
      { name: 'offer_letter', type: 'offer_letter', run: (all, box) => this.#showofferLetterSubmenu(all, box) },
      {
        name: 'schedule_visit',
        icon: 'person_pin_circle',
        run: (properties) =>
          this.#handOn(properties, () => this.#calendar.openForm({ itemType: CalendarItemTypeEnum.visit, properties })),
      },
      this.#may().write && {
        name: status,
        icon: 'archive',
        run: (all) => this.#propertiesUpdateStatus(all, status),
      },
      this.#may().delete && { name: 'delete', icon: 'delete', run: (all) => this.#delete(all) },
    ];
    // Drops the entries that a missing right has turned into false.
    return entries.flatMap((entry) => (entry ? { ...entry, enabled: true } : []));
  }

  async #showofferLetterSubmenu(properties: Property[], box: DOMRect): Promise<void> {
    // Undefined ends the action here. The comparison is explicit so that the answer false still
    // leads to a report.
    const withMyUser = await this.#sharing.askWithMyUser(box);
    if (withMyUser !== undefined)
      await this.#handOn(properties, () => this.#sharing.offerLetterReport(properties, withMyUser));
  }

  /** Passes the properties on to another area, which only works with uploaded ones. */
  async #handOn(properties: Property[], work: () => Promise<unknown>): Promise<void> {
    // A single property without a valid id stops the work for the whole selection; nothing is
    // passed on in part.
    if (properties.every(({ db_id }) => isValidDbId(db_id))) await work();
    else this.#notices.error('properties_not_sent_yet');
  }

  /**
   * The event goes out before the bulk work is started, so it says nothing about whether the
   * updates succeed.
   */
  #propertiesUpdateStatus(items: Property[], action: 'activate' | 'inactivate'): Promise<boolean> {
    this.statusChanged.emit();
    return this.#bulk.run({
      action,
      items,
      atOnce: true,
      nameOf: propertyName,
      step: (property) => this.#setActive(property, action === 'activate'),
      settled: () => this.#readAgain(),
    });
  }

  /**
   * The selection is still in place while this runs, because `showSubmenu` leaves it alone for
   * deletions.
   */
  #delete(items: Property[]): Promise<boolean> {
    return this.#bulk.run({
      action: 'delete',
      items,
      nameOf: propertyName,
      step: (property) => this.#properties.deleteProperty(property),
      settled: (done, failed) => {
        // With five selected and two failed, those two stay selected and can be tried again. If
        // none failed, undefined ends the selection.
        this.selected.set(failed.length ? new Set(failed.map(propertyKey)) : undefined);
        // Reaches its subscribers at once, whereas the notice from `#readAgain` waits for a pause.
        // Pages showing a deleted property thus hear of it before the lists read again.
        this.#changes.deletedInList.next(done);
        this.#readAgain();
      },
    });
  }

  #readAgain(): void {
    this.#sync.dataSync();
    this.#changes.tell();
  }

  /**
   * Replaces a request error with a text key, and 403 gets its own. `_id` is sent only if the
   * property has one.
   */
  #setActive({ db_id, _id }: Property, active: boolean): Observable<unknown> {
    return this.#properties
      .updateProperty({ active, db_id, ...(_id && { _id }) })
      .pipe(
        catchError(({ status }: RequestError) =>
          throwError(() => (status === 403 ? 'property_change_not_allowed' : 'property_update_error')),
        ),
      );
  }
}
