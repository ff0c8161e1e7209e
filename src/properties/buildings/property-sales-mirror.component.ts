/*
 * Reads a building's sales mirror and derives from that one reply the blocks, the flat list of
 * units, the status counts, the revenues and the table's columns. The reading runs again when the
 * building, the user's level or the parent's refresh number changes, or when a property change is
 * announced. Until a new reply arrives, the last one of the same building stays in use. Sorting is
 * kept here as state, a direction for each column and the current choice, while unit actions are
 * left to `UnitActions`.
 */
import { Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { rxResource, takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { tap } from 'rxjs';
import { PlatformService } from '#core/environment/platform.service';
import { screenType, ScreenType } from '#core/environment/screen-type';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import type { AccessLevel } from '#core/user/user-rules';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { SeparateLineComponent } from '#widgets/display/separate-line.component';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import { DataTableComponent } from '#widgets/table/data-table.component';
import type { TableColumn, TableSort } from '#widgets/table/table-columns';
import { TableCellDirective } from '#widgets/table/table-templates';
import { mayWrite } from '../details/opened-property';
import { PropertyChanges } from '../list/property-changes.service';
import type { Property } from '../property';
import type { BuildingUnit, ReportTable, SalesMirror } from '../property-answers';
import { PropertiesService } from '../properties.service';
import { MirrorBlockComponent } from './mirror-block.component';
import { blocksOf, counted, stateOf, statusRank } from './sales-mirror';
import { UnitActions } from './unit-actions.service';
import { UnitStatusComponent } from './unit-status.component';

/** The states and income of a building's units. */
@Component({
  selector: 'property-sales-mirror',
  imports: [
    DataTableComponent,
    ItemEmptyMessageComponent,
    MirrorBlockComponent,
    ProfileImageComponent,
    ReadingNoteComponent,
    SeparateLineComponent,
    TableCellDirective,
    TranslatePipe,
    UnitStatusComponent,
    ValueFormatPipe,
  ],
  templateUrl: './property-sales-mirror.component.html',
  styleUrl: './property-sales-mirror.component.css',
})
export class PropertySalesMirrorComponent {
  readonly property = input.required<Property>();
  /**
   * Its value means nothing to the request. A different number merely makes the mirror read again.
   */
  readonly refreshPropertiesSalesMirror = input<number | undefined>(0);
  /** The user's level on the building. */
  readonly accessLevel = input<AccessLevel | null>();

  readonly #notices = inject(NoticeService);
  readonly #onDevice = inject(PlatformService).isInstalledApp;
  readonly #properties = inject(PropertiesService);
  protected readonly navigation = inject(Navigation);
  protected readonly actions = inject(UnitActions);
  protected readonly stateOf = stateOf;
  protected readonly onPhone = computed(() => screenType() === ScreenType.phone);

  /**
   * The name and id are computed separately, so a new `Property` object with the same two values
   * doesn't cause another reading.
   */
  readonly #name = computed(() => this.property().building_name);
  readonly #dbId = computed(() => this.property().db_id);
  /**
   * Counts announced changes. It is part of the reading's parameters just so that they differ
   * after a change.
   */
  readonly #changed = signal(0);
  protected readonly reading = rxResource({
    params: () => ({
      name: this.#name(),
      dbId: this.#dbId(),
      level: this.accessLevel(),
      asked: this.refreshPropertiesSalesMirror(),
      changed: this.#changed(),
    }),
    // A failed reading shows a notice, and the table keeps the building's last reply if there was
    // one.
    stream: ({ params }) =>
      this.#properties
        .getSalesMirrorDetails(params.name, params.dbId, params.level)
        .pipe(tap({ error: () => this.#notices.error('error') })),
  });
  /** Keeps the last reply of the same building while it is read again, so that the table keeps its order. */
  protected readonly salesMirror = linkedSignal<{ dbId: string; read?: SalesMirror }, SalesMirror | undefined>({
    // `hasValue` has to be asked first, because reading `value` of a resource that has failed
    // throws.
    source: () => ({ dbId: this.#dbId(), read: this.reading.hasValue() ? this.reading.value() : undefined }),
    // A different building starts from `undefined`, so the units of the previous one are never
    // shown under its name.
    computation: ({ dbId, read }, before) => read ?? (before?.source.dbId === dbId ? before.value : undefined),
  });
  protected readonly blocks = computed(() => (this.salesMirror() ? blocksOf(this.salesMirror()!) : []));
  /**
   * The flat list follows the sorted blocks, which gives the table its first order: by block, then
   * by unit number.
   */
  protected readonly properties = computed(() => this.blocks().flatMap((block) => block.properties));
  protected readonly summary = computed(() => counted(this.salesMirror()?.units_status ?? []));
  /**
   * One unit that the user may write to is enough, as levels can differ between units.
   */
  protected readonly canEdit = computed(() => this.properties().some((unit) => mayWrite(unit.access_level)));
  /**
   * A kind without an expected income is left out. With 0 for sales and 5000 for rent, the list
   * has only the rent entry.
   */
  protected readonly revenues = computed(() => {
    const mirror = this.salesMirror();
    return (['sale', 'rent'] as const).flatMap((kind) =>
      mirror && mirror[`${kind}_preview_income`] > 0
        ? [
            {
              kind,
              estimate: mirror[`${kind}_preview_income`],
              income: mirror[`${kind}_income`],
              proposals: mirror[`proposals_${kind}`],
            },
          ]
        : [],
    );
  });
  /**
   * Undefined until the user sorts, so the order of `blocksOf` applies at first.
   */
  protected readonly sort = signal<TableSort | undefined>(undefined);
  /** Each column keeps its direction. The units of each block are sorted by number at first. */
  readonly #orders = signal<Record<string, TableSort['sort_by']>>({ property_unity: 'asc' });
  /**
   * Columns not sorted yet count as descending, so their first sorting is ascending. Unit numbers
   * start as ascending, matching the order already shown, and are reversed at once.
   */
  readonly #orderOf = (name: string): TableSort['sort_by'] => this.#orders()[name] ?? 'desc';
  protected readonly columns = computed((): TableColumn<BuildingUnit>[] => {
    // Adds the column only if some unit has a value in it. Missing prices and prices of 0 don't
    // count.
    const optional = (
      name: 'address_complement' | 'sale_value' | 'rental_value',
      column: Omit<TableColumn<BuildingUnit>, 'name'>,
    ): TableColumn<BuildingUnit>[] => (this.properties().some((unit) => unit[name]) ? [{ name, ...column }] : []);
    const sorted = (name: string): Pick<TableColumn<BuildingUnit>, 'sortable' | 'order'> => ({
      sortable: true,
      order: this.#orderOf(name),
    });
    const price = { format: 'currency', width: 148 };
    // Later properties win in these objects: the rent column takes the format from `price` but
    // replaces its width of 148 with 116. The status is sorted by `statusRank`, so pending units
    // come before available ones whatever the translated words are.
    return [
      { name: 'property_block', ...sorted('property_block'), width: 76, fixed: true },
      { name: 'property_unity', ...sorted('property_unity'), width: 100, fixed: true, onPhone: 'title' },
      ...optional('address_complement', { title: 'complement', width: 124 }),
      { name: 'area', title: 'footage', ...sorted('area'), width: 100, align: 'end' },
      ...optional('sale_value', { ...sorted('sale_value'), ...price, title: 'sale' }),
      ...optional('rental_value', { ...sorted('rental_value'), ...price, title: 'leasing', width: 116 }),
      { name: 'status', ...sorted('status'), value: statusRank, width: 140, onPhone: 'beside' },
      { name: 'broker', title: 'manager_owner', width: 136 },
    ];
  });

  constructor() {
    // `takeUntilDestroyed` without an argument needs an injection context, so the subscription is
    // made in the constructor. It ends with the component.
    inject(PropertyChanges)
      .changes.pipe(takeUntilDestroyed())
      .subscribe(() => this.#changed.update((count) => count + 1));
  }

  /** Reverses the column's direction. */
  protected sortBy(order_by = ''): void {
    // The direction is stored for the column as well as in `sort`, so that it is remembered while
    // the table is sorted by another one.
    const sort_by = this.#orderOf(order_by) === 'asc' ? 'desc' : 'asc';
    this.#orders.update((orders) => ({ ...orders, [order_by]: sort_by }));
    this.sort.set({ order_by, sort_by });
  }

  protected openSubTable(proposals: ReportTable): void {
    // The fixed fields follow the spread and so replace those of the same name in the given table.
    const report = { ...proposals, source: 'proposal', title: 'proposals', grouped: false };
    // The quantity is the length of the first list in `items`, or 0 if there is none.
    void this.navigation.openModal(
      'ReportTableModalComponent',
      { report, source_quantity: proposals.values.items[0]?.length ?? 0, total_value: 0 },
      { style: `big-size-modal ${this.#onDevice ? '' : 'report-table-padding'}` },
    );
  }
}
