/*
 * Lets the user pick properties from a search or from the ones presented in a deal, and closes the
 * screen with the choice. Text, filter and the screen's params are combined into #searchParams; an
 * effect watches that and onlyPresented, and restarts the found list when either changes. The list
 * then calls back into #search or #presented for its pages. The choice lives apart from the list,
 * in propertiesSelected, so a restart doesn't touch it. It leaves through screen.close, either
 * directly on a click or by way of confirm.
 */
import { Component, computed, DestroyRef, effect, inject, input, signal, untracked } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, defaultIfEmpty, forkJoin, map, type Observable, of, switchMap, tap, throwError } from 'rxjs';
import { ConnectionStatusService } from '#core/environment/connection-status.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import type { RequestError } from '#core/requests/request-error';
import { DealService } from '#deals/deal.service';
import { hasRoom } from '#widgets/details/has-room';
import { ResultStripComponent } from '#widgets/list-pane/result-strip.component';
import type { PageCursor } from '#widgets/lists/page-cursor';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { SearchBoxComponent } from '#widgets/search/search-box.component';
import { settledText } from '#widgets/search/settled-text';
import { PropertyFilterComponent } from '../inputs/filter/property-filter.component';
import { propertyName } from '../inputs/property-card';
import type { PropertyPickerParams as Params } from '../inputs/property-picker.service';
import { isValidDbId, type Property } from '../property';
import { newPropertySearch, type PropertySearch } from '../property-search';
import { PropertiesService } from '../properties.service';
import { FoundCountComponent } from './found-count.component';
import { type FoundPage, FoundProperties, propertyKey } from './found-properties';
import { bestFirst, limitsOf, propertySearchBuildDefaultObj, typedSearch } from './picker-search';
import { PropertyResultsComponent } from './property-results.component';

/** From this width on, the filter opens beside the results. */
const ROOM_FOR_FILTER = 720;

/** The picker for one or several properties. Chosen ones stay chosen when the search changes. */
@Component({
  selector: 'search-properties',
  imports: [
    FoundCountComponent,
    PageHeaderComponent,
    PropertyFilterComponent,
    PropertyResultsComponent,
    ResultStripComponent,
    SearchBoxComponent,
    TranslatePipe,
  ],
  templateUrl: './search-properties.component.html',
  styleUrl: './search-properties.component.css',
})
export class SearchPropertiesComponent {
  /** `PropertyPickerParams` describes these. */
  readonly multiSelect = input<boolean>();
  readonly notAllowMultiple = input<boolean>();
  readonly chooseOnClick = input<boolean>();
  readonly maxSelection = input<number>();
  readonly limitSelection = input<number>();
  readonly propertySearchType = input<Params['propertySearchType']>();
  readonly queryParams = input<string>();
  readonly showFilter = input<boolean>();
  readonly showNetworkProperties = input<boolean>();
  readonly database = input<string>();
  readonly dealId = input<Params['dealId']>();
  readonly showIconMoney = input<boolean>();
  readonly sectionId = input<string>();
  readonly owner = input<Params['owner']>();
  readonly interest = input<Params['interest']>();
  readonly fields = input<Params['fields']>();
  readonly status = input<Params['status']>();
  readonly statusOnly = input<boolean>();
  readonly screen = inject<Screen<Property | Property[]>>(Screen);

  readonly #properties = inject(PropertiesService);
  readonly #deals = inject(DealService);
  readonly #connection = inject(ConnectionStatusService);
  readonly #notices = inject(NoticeService);
  readonly #texts = inject(TranslateUtils);

  protected readonly nameOf = propertyName;
  protected readonly besideFilter = hasRoom(ROOM_FOR_FILTER);
  protected readonly searchTerm = signal('');
  protected readonly filterShow = signal(false);
  /**
   * Undefined means that no filter was applied, and the search falls back to the defaults built
   * from the params.
   */
  protected readonly filterParams = signal<PropertySearch | undefined>(undefined);
  protected readonly onlyPresented = signal(false);
  protected readonly propertiesSelected = signal<readonly Property[]>([]);
  /**
   * Compares by propertyKey and not by object, so a chosen property still counts as ticked when a
   * later search delivers it as a new object. With single choice there is no set at all.
   */
  protected readonly ticked = computed(() =>
    this.multiSelect() ? new Set(this.propertiesSelected().map(propertyKey)) : undefined,
  );

  readonly #params = computed(() => this.screen.params() as Params);
  readonly #text = settledText(this.searchTerm);
  /**
   * Typed text takes precedence: typedSearch then receives the filter as one of its arguments.
   * Without text the filter is used as it is, or the defaults if there is none. The limits are
   * spread last, so neither text nor filter can override them.
   */
  readonly #searchParams = computed((): PropertySearch => {
    const [text, params, filter] = [this.#text(), this.#params(), this.filterParams()];
    return {
      ...(text ? typedSearch(text, params, filter) : (filter ?? propertySearchBuildDefaultObj(params))),
      ...limitsOf(params),
    };
  });
  /**
   * The filter starts from an empty search plus the same limits that #searchParams enforces.
   */
  protected readonly firstFilter = computed((): PropertySearch => ({
    ...newPropertySearch(),
    ...limitsOf(this.#params()),
  }));
  /**
   * The source is chosen when a page is requested, not when the list is created. The tap only
   * shows the notice; the error still travels on to FoundProperties.
   */
  protected readonly found = new FoundProperties((at, database) =>
    (this.onlyPresented() ? this.#presented() : this.#search(at, database)).pipe(
      tap({ error: () => this.#notices.error('error_load_properties') }),
    ),
  );

  constructor() {
    // The first run starts the first search, once the inputs are set.
    effect(() => {
      // These two reads only register the dependencies. The loading itself runs untracked, because
      // signals that are read on the way, such as queryParams or dealId, would otherwise restart
      // the list too.
      this.#searchParams();
      this.onlyPresented();
      untracked(() => this.found.begin());
    });
    inject(DestroyRef).onDestroy(() => this.found.stop());
  }

  protected propertySelected(property: Property): void {
    // Other records link to the server's key, which a property on the device doesn't have yet.
    if (!isValidDbId(property.db_id)) return this.#notices.error('property_not_sent');
    // With single choice a click either closes the screen with the property or replaces the
    // previous choice, which then waits for confirm.
    if (!this.multiSelect())
      return this.chooseOnClick() ? this.screen.close(property) : this.propertiesSelected.set([property]);
    const chosen = this.propertiesSelected();
    const others = chosen.filter((one) => propertyKey(one) !== propertyKey(property));
    // A missing limit and a limit of 0 both count as no limit, and the smaller one wins: 5 and 3
    // give 3, 0 and 3 give 3, and two missing ones give Infinity, so the notice below is never
    // reached.
    const most = Math.min(this.maxSelection() || Infinity, this.limitSelection() || Infinity);
    // Fewer others than chosen means that the property was chosen already, so the click removes
    // it. This comes before the limit check, so that a full selection can still be reduced: with 3
    // of 3 chosen, a click on one of them leaves 2, and a click on a fourth shows the notice.
    if (others.length < chosen.length) this.propertiesSelected.set(others);
    else if (chosen.length < most) this.propertiesSelected.set([...chosen, property]);
    else {
      const what = this.#texts.getTranslationPluralized(most, 'property').toLowerCase();
      this.#notices.show('search_properties_can_select', { params: { most, what } });
    }
  }

  protected confirm(): void {
    const chosen = this.propertiesSelected();
    // With nothing chosen, the caller gets an empty array for multiple choice and undefined for
    // single choice.
    this.screen.close(this.multiSelect() ? [...chosen] : chosen[0]);
  }

  protected openFilter(): void {
    if (!this.#connection.online()) return this.#notices.error('without_connection');
    // The filter acts on the search, so the list leaves the presented properties first.
    this.onlyPresented.set(false);
    this.filterShow.set(true);
  }

  /** Switches between the deal's presented properties and the search. Text and filter don't apply to the former. */
  protected togglePresented(): void {
    // filterParams stays as it is, so switching back searches with the earlier filter again.
    this.searchTerm.set('');
    this.filterShow.set(false);
    this.onlyPresented.update((only) => !only);
  }

  protected resetFilter(): void {
    this.filterShow.set(false);
    this.filterParams.set(undefined);
    this.onlyPresented.set(false);
  }

  #search(at: PageCursor, database: string | undefined): Observable<FoundPage> {
    // Unset parts drop out before joining: "a=1" with network properties gives
    // "a=1&show_network_properties=true", and with neither the text is empty.
    const query = [this.queryParams(), this.showNetworkProperties() && 'show_network_properties=true'];
    const search = { ...this.#searchParams(), ...(database && { database }) };
    // With text, bestFirst reorders the properties within the page just read; it doesn't move any
    // between pages.
    const [text, params] = [this.#text(), this.#params()];
    return this.#properties
      .getPropertiesFromSearch(search, at, query.filter(Boolean).join('&'))
      .pipe(map((page) => (text ? { ...page, properties: bestFirst(page.properties, text, params) } : page)));
  }

  /** Reads the presented properties. Leaves out deleted ones and those that the user may not see. */
  #presented(): Observable<FoundPage> {
    // A 403 or 404 becomes an empty list, because a single error would make forkJoin fail for all
    // properties. Other errors do fail the whole read.
    const read = (id: string | number): Observable<Property[]> =>
      this.#properties.getPropertyWs('', id).pipe(
        map(({ property }) => [property]),
        catchError((error: RequestError) => ([403, 404].includes(error.status) ? of([]) : throwError(() => error))),
      );
    // forkJoin completes without a value when the deal has no presented properties, hence
    // defaultIfEmpty. For three properties of which the second is gone, the results [[a], [], [c]]
    // flatten to [a, c], in the deal's order.
    return this.#deals.getDeal(String(this.dealId())).pipe(
      switchMap(({ deal: { deal } }) =>
        forkJoin(deal.properties_presented.map(({ property_id }) => read(property_id))),
      ),
      defaultIfEmpty([]),
      map((properties) => ({ properties: properties.flat(), cursor: '' })),
    );
  }
}
