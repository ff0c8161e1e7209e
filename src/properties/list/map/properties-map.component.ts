import { DecimalPipe, LowerCasePipe } from '@angular/common';
import {
  Component,
  computed,
  DestroyRef,
  effect,
  inject,
  input,
  output,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { map, type Observable, tap } from 'rxjs';
import { TextsService } from '#core/language/texts.service';
import { SLIM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { PluralizePipe } from '#core/pipes/pluralize.pipe';
import { type Bounds, isPlaced, type MapMarker, type MapRest, type Position } from '#platform/maps/maps';
import type { Selection } from '#widgets/lists/list-selection';
import type { PageCursor } from '#widgets/lists/page-cursor';
import { MapViewComponent } from '#widgets/map/map-view.component';
import { propertyName } from '../../inputs/property-card';
import { PropertyPrices } from '../../inputs/property-prices.service';
import type { Property } from '../../property';
import { PropertiesService } from '../../properties.service';
import { type FoundPage, FoundProperties, propertyKey } from '../../search/found-properties';
import { PropertyResultsComponent } from '../../search/property-results.component';
import { PropertyBulkActionsComponent } from '../property-bulk-actions.component';
import { PropertyChanges } from '../property-changes.service';
import { type PropertyQuestion, readProperties, smartListOf } from '../property-question';
import { titleOf } from '../smart-lists';
import { boundsAround, polygonContainsPoint } from './drawn-area';

/** The most properties to read for the visible part of the map, and the page size for a drawn area, which gets all. */
const IN_VIEW = 150;
const IN_AREA = 300;

/** Shows the list's properties on a map, with cards of those in view or inside a drawn area. */
@Component({
  selector: 'properties-map',
  imports: [
    DecimalPipe,
    LowerCasePipe,
    MapViewComponent,
    PluralizePipe,
    PropertyBulkActionsComponent,
    PropertyResultsComponent,
    TranslatePipe,
  ],
  templateUrl: './properties-map.component.html',
  styleUrl: './properties-map.component.css',
})
export class PropertiesMapComponent {
  readonly question = input.required<PropertyQuestion>();
  readonly opened = output<Property>();
  readonly onCloseMap = output();

  readonly #properties = inject(PropertiesService);
  readonly #navigation = inject(Navigation);
  readonly #prices = inject(PropertyPrices);
  protected readonly locale = inject(TextsService).locale;
  protected readonly results = viewChild.required(PropertyResultsComponent);

  protected readonly area = signal<readonly Position[] | null>(null);
  protected readonly drawing = signal(false);
  protected readonly selected = signal<Selection>(undefined);
  protected readonly nobody: Selection = new Set();
  protected readonly chosen = signal<Property | undefined>(undefined);
  protected readonly chosenKey = computed(() => this.chosen() && propertyKey(this.chosen()!));
  protected readonly title = computed(() => titleOf(smartListOf(this.question())));
  protected readonly inactives = computed(() => smartListOf(this.question()) === 'inactives');

  /** The visible part of the map. Undefined until the map has moved to the properties, or the user has moved it. */
  readonly #view = signal<Bounds | undefined>(undefined);
  readonly #bounds = computed(() => {
    const area = this.area();
    return area ? boundsAround(area) : this.#view();
  });
  /** Where the shown properties lie. Their cursor belongs to it. */
  #answered?: { area: readonly Position[] | null; within: Bounds | undefined };
  protected readonly found = new FoundProperties((at) => this.#read(at));
  protected readonly markers = computed(() => this.found.list.rows().map((property) => this.#marker(property)));

  constructor() {
    const { list } = this.found;
    effect(() => {
      this.#bounds();
      untracked(() => {
        // Restart without clearing the rows, so that the old markers stay until the reply arrives.
        this.results().scrollToTop();
        list.reach = 0;
        list.restart();
      });
    });
    effect(() => {
      const rests = !list.loading() && !list.loadingMore() && !list.failed() && !list.moreFailed();
      if (this.area() && rests) untracked(() => list.more());
    });
    inject(PropertyChanges)
      .changes.pipe(takeUntilDestroyed())
      .subscribe(() => list.restart());
    const uncovered = this.#navigation.coverPage(() => this.onCloseMap.emit());
    inject(DestroyRef).onDestroy(() => {
      this.found.stop();
      uncovered();
    });
  }

  protected follow({ bounds, byPerson }: MapRest): void {
    if (byPerson || this.#view()) this.#view.set(bounds);
  }

  /** Opens a property, or a list if several are at the same place, such as the units of a building. */
  protected choose(markers: readonly MapMarker[]): void {
    const properties = this.found.list.rows().filter((row) => markers.some(({ key }) => key === propertyKey(row)));
    this.chosen.set(properties[0]);
    if (properties[0]) this.results().reveal(propertyKey(properties[0]));
    if (properties.length > 1) void this.#navigation.openModal('PropertyListModalComponent', { properties }, SLIM);
  }

  protected cancelDrawMap(): void {
    this.drawing.set(false);
    this.area.set(null);
  }

  #read(at: PageCursor): Observable<FoundPage> {
    const asked = (at.cursor && this.#answered) || { area: this.area(), within: this.#bounds() };
    const { area, within } = asked;
    const bounds = within && [within.south, within.west, within.north, within.east].join();
    return readProperties(this.#properties, this.question(), { ...at, bounds, limit: area ? IN_AREA : IN_VIEW }).pipe(
      tap(() => (this.#answered = asked)),
      map(({ properties, cursor, count, database }) => ({
        properties: properties.filter((one) => isPlaced(one) && (!area || polygonContainsPoint(area, one))),
        cursor,
        database,
        // The server's count is for a rectangle, so it doesn't fit a drawn area.
        count: cursor && !area ? count : undefined,
      })),
    );
  }

  #marker(property: Property): MapMarker {
    const { latitude, longitude, sale_value, rental_value } = property;
    const interest = this.question().search?.interest;
    const price = interest && interest !== 'buy' ? rental_value : sale_value || rental_value;
    const label = price ? this.#prices.short(price) : undefined;
    return { key: propertyKey(property), name: propertyName(property), label, latitude, longitude };
  }
}
