/*
 * Keeps the list, the open property and the map in step through the screen's parameters. Opening
 * or closing a property writes parameters, these come back as inputs, and `property` is derived
 * from them, so the details follow the address. The map lies above the split page, which stays
 * rendered but inert, so the list is still there when the map closes. The list's rows are taken
 * from `LeftLists`, and events from the rows, the details and `PropertyChanges` end in
 * `onPropertyOpen` or `#closeDetails`.
 */
import { Component, computed, effect, inject, input, type OnInit, signal, untracked, viewChild } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { writeChoice } from '#core/choices/local-choices';
import { PlatformService, PlatformType } from '#core/environment/platform.service';
import { screenType, ScreenType } from '#core/environment/screen-type';
import type { ParamsOf, RecordKey } from '#core/navigation/names';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { TakesFocusDirective } from '#core/navigation/takes-focus.directive';
import { RegisteredBlockComponent } from '#widgets/display/registered-block.component';
import { LeftLists } from '#widgets/list-pane/left-lists.service';
import { SplitPageComponent } from '#widgets/lists/split-page.component';
import type { Property, PropertyKeys } from '../property';
import { allBrokers, propertySmartFilter } from '../property-choices';
import { PropertyContainerView } from '../property-enums';
import { isNamed } from '../search/found-properties';
import { PropertiesMapComponent } from './map/properties-map.component';
import { PropertyChanges } from './property-changes.service';
import { PropertyListContainerComponent } from './property-list-container.component';
import { PropertyRows } from './property-rows';

type Params = ParamsOf<'properties-page'>;

/** The agency's properties and buildings: a list beside the open property, or a map. */
@Component({
  selector: 'properties-page',
  imports: [
    PropertiesMapComponent,
    PropertyListContainerComponent,
    RegisteredBlockComponent,
    SplitPageComponent,
    TakesFocusDirective,
  ],
  template: `
    <split-page
      emptyMessage="choose_property"
      [inert]="showsMap()"
      [list]="list"
      [details]="property() ? details : undefined"
    />
    <ng-template #list>
      <property-list-container
        [rows]="rows"
        [property]="property()"
        [(containerView)]="containerView"
        (onAfterPropertyOpen)="onPropertyOpen($event)"
      />
    </ng-template>
    <ng-template #details>
      @if (property(); as property) {
        <registered-block name="property-details" [inputs]="{ property }" [outputs]="fromDetails" />
      }
    </ng-template>
    @defer (when showsMap()) {
      @if (showsMap()) {
        <properties-map
          takesFocus
          [question]="rows.question()"
          (opened)="openAbove($event)"
          (onCloseMap)="containerView.set(views.List)"
        />
      }
    }
  `,
  styles: `
    :host {
      position: relative;
      display: block;
      block-size: 100%;
    }
    registered-block {
      min-inline-size: 0;
      min-block-size: 0;
    }
    properties-map {
      position: absolute;
      inset: 0;
    }
  `,
})
export class PropertiesPage implements OnInit {
  /** The parameters of "properties-page", which `names.ts` describes. */
  readonly code = input<RecordKey>();
  /**
   * Goes before `db_id` when both are set.
   */
  readonly propertyDbId = input<RecordKey>();
  readonly db_id = input<RecordKey>();
  readonly _id = input<string>();
  readonly database = input<string>();
  readonly member_database = input<string>();
  readonly key_id = input<string>();
  readonly smartListParams = input<Params['smartListParams']>();
  readonly namespace = input<string>();
  /**
   * The full property, if the opener had it, so that the details needn't start from keys alone.
   */
  readonly row = input<Property>();

  /**
   * Declared before `rows`, whose initializer reads the namespace from here: the inputs have no
   * values yet while the fields are created.
   */
  readonly #screen = inject(Screen);
  readonly #navigation = inject(Navigation);
  readonly #platform = inject(PlatformService);
  readonly #changes = inject(PropertyChanges);
  protected readonly panes = viewChild.required(SplitPageComponent);

  /** A network's properties have their own list, so that the agency's list keeps its state. */
  protected readonly rows = inject(LeftLists).take(
    this.#screen.params()['namespace'] ? 'network-properties' : 'properties',
    () => new PropertyRows(),
  );
  protected readonly views = PropertyContainerView;
  /**
   * Shared both ways with the list container, which can switch to the map; closing the map sets it
   * back.
   */
  protected readonly containerView = signal<PropertyContainerView>(PropertyContainerView.List);
  protected readonly showsMap = computed(() => this.containerView() === PropertyContainerView.Map);

  /** The open property. It doesn't change when the details add missing keys to the page's address. */
  protected readonly property = computed(
    (): Property | PropertyKeys | undefined => {
      // Missing numbers and texts become empty strings, so that the keys have one form whichever
      // parameters were given.
      const keys = {
        code: String(this.code() ?? ''),
        db_id: String(this.propertyDbId() ?? this.db_id() ?? ''),
        _id: this._id() ?? '',
        database: this.database() ?? '',
        member_database: this.member_database() ?? null,
      };
      // "all" is what closing writes to the address. A database alone doesn't name a property, so
      // at least a code or one of the two ids is needed.
      if (keys.code === 'all' || !(keys.code || keys.db_id || keys._id)) return undefined;
      const row = this.row();
      // A row that doesn't match the keys is ignored, so one left from another property isn't
      // shown. The comparison below then keeps the former value if the new one has no `address`
      // and names the same property: bare keys don't replace a row, but a row with an `address`
      // can replace keys.
      return row && isNamed(row, keys) ? row : keys;
    },
    { equal: (before, now) => before === now || (!!before && !!now && !('address' in now) && isNamed(now, before)) },
  );

  /**
   * Handlers for the outputs of the details block, which is created by name. A deletion tells the
   * lists on each platform, a plain close just in the browser.
   */
  protected readonly fromDetails = {
    onAfterPropertyClose: (): void => this.#closeDetails(this.#platform.type === PlatformType.Browser),
    onAfterPropertyDeleted: (): void => this.#closeDetails(true),
    refreshPropertyList: (): void => this.#changes.tell(),
  };

  constructor() {
    this.rows.firstFound.pipe(takeUntilDestroyed()).subscribe((first) => {
      // Opens the first result by itself on a desktop, but not over a property that the address
      // already names.
      if (screenType() === ScreenType.desktop && !this.property()) this.onPropertyOpen(first);
    });
    this.#changes.deletedInList.pipe(takeUntilDestroyed()).subscribe((deleted) => {
      const shown = this.property();
      // Passes false, so this close doesn't call for another refresh.
      if (shown && deleted.some((one) => isNamed(one, shown))) this.#closeDetails(false);
    });
    // Waits until the network named by `namespace` is among those found, then narrows the list to
    // it once. The effect runs after the constructor, so `narrowing` is already assigned when it
    // destroys itself.
    const narrowing = effect(() => {
      const network = this.rows.found.networks().find(({ database }) => database === this.namespace());
      if (!network) return;
      // Untracked, so that signals read while narrowing don't become triggers of this effect.
      untracked(() => this.rows.narrowTo(network));
      // Without this, a later change of the networks would narrow the list again and undo the
      // user's choice.
      narrowing.destroy();
    });
  }

  /**
   * The inputs are set by now, which they weren't in the constructor.
   */
  ngOnInit(): void {
    if (this.namespace()) this.rows.beginWithAll();
    const { smart_list, all_brokers } = this.smartListParams() ?? {};
    if (smart_list) writeChoice(propertySmartFilter, smart_list);
    // `all_brokers` is stored just together with a smart list; alone it is ignored.
    if (smart_list && all_brokers) writeChoice(allBrokers, all_brokers);
    // Writes the state without a property into the address, as `code` "all".
    if (!this.property()) this.#screen.setParams({ code: 'all', database: '' });
  }

  protected onPropertyOpen(property: Property): void {
    this.panes().open(paramsOf(property));
  }

  /** Opens a property above the map, so that the drawn area stays. */
  protected openAbove(property: Property): void {
    // Pushes a new page instead of using the panes, which lie inert under the map.
    void this.#navigation.push('properties-page', paramsOf(property));
  }

  #closeDetails(refresh: boolean): void {
    // Without a row the parameters get the code "all", which makes `property` undefined and so
    // removes the details.
    this.panes().close(paramsOf());
    if (refresh) this.#changes.tell();
  }
}

/** Sets every parameter, so that none of the former property remains. */
function paramsOf(row?: Property): Params {
  // The undefined entries matter: `property` falls back to `db_id` when `propertyDbId` is missing,
  // so a value left there would name the former property.
  return {
    code: row?.code ?? 'all',
    propertyDbId: row?.db_id,
    db_id: undefined,
    _id: row?._id,
    database: row?.database ?? '',
    member_database: row?.member_database ?? undefined,
    key_id: undefined,
    row,
  };
}
