import { Component, computed, inject, input, model } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, type Observable, throwError } from 'rxjs';
import { CalendarItemTypeEnum } from '#calendar/calendar-enums';
import { CalendarItems } from '#calendar/calendar-items.service';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { SyncService } from '#core/offline/sync.service';
import type { RequestError } from '#core/requests/request-error';
import { type BulkAction, BulkWork } from '#widgets/list-pane/bulk-work.service';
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

type Entry = PopoverMenuItem & { run: (properties: Property[], element: Element) => Promise<unknown> };

/** The actions on all selected properties. Those that fail stay selected. */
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
    const rows = new Map(
      this.list()
        .rows()
        .map((row) => [propertyKey(row), row]),
    );
    return [...(this.selected() ?? [])].flatMap((key) => rows.get(String(key)) ?? []);
  });

  protected async showSubmenu(element: Element): Promise<void> {
    const entry = await this.#navigation.openPopover(PopoverMenuComponent, { items: this.#entries() }, { element });
    if (!entry) return;
    const properties = this.#selectedProperties();
    if (properties.length) await entry.run(properties, element);
    else this.#notices.show('select_some_property');
  }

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
      { name: 'offer_letter', type: 'offer_letter', run: (all, element) => this.#showOfferLetterSubmenu(all, element) },
      {
        name: 'schedule_visit',
        icon: 'person_pin_circle',
        run: (properties) =>
          this.#handOn(properties, () => this.#calendar.openForm({ itemType: CalendarItemTypeEnum.visit, properties })),
      },
      this.#may().write && {
        name: status,
        icon: this.inactives() ? 'unarchive' : 'archive',
        run: (all) => this.#change(status, all),
      },
      this.#may().delete && { name: 'delete', icon: 'delete', run: (all) => this.#change('delete', all) },
    ];
    return entries.flatMap((entry) => (entry ? { ...entry, enabled: true } : []));
  }

  async #showOfferLetterSubmenu(properties: Property[], element: Element): Promise<void> {
    const withMyUser = await this.#sharing.askWithMyUser(element);
    if (withMyUser !== undefined)
      await this.#handOn(properties, () => this.#sharing.offerLetterReport(properties, withMyUser));
  }

  /**
   * Passes the properties on to another area, which only works with uploaded ones. They stay selected if the user cancels,
   * or if it fails.
   */
  async #handOn(properties: Property[], work: () => Promise<unknown>): Promise<void> {
    if (!properties.every(({ db_id }) => isValidDbId(db_id))) return this.#notices.error('properties_not_sent_yet');
    if (await work()) this.selected.set(undefined);
  }

  #change(action: BulkAction, items: Property[]): Promise<boolean> {
    return this.#bulk.run({
      action,
      items,
      nameOf: propertyName,
      step: (property) =>
        action === 'delete'
          ? this.#properties.deleteProperty(property)
          : this.#setActive(property, action === 'activate'),
      settled: (done, failed) => {
        this.selected.set(failed.length ? new Set(failed.map(propertyKey)) : undefined);
        if (action === 'delete') this.#changes.deletedInList.next(done);
        this.#sync.dataSync();
        this.#changes.tell();
      },
    });
  }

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
