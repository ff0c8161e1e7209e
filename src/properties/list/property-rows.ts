import { computed, inject, signal } from '@angular/core';
import { type Observable, Subject, tap } from 'rxjs';
import { forgetChoice, writeChoice } from '#core/choices/local-choices';
import { SyncService } from '#core/offline/sync.service';
import { differ } from '#core/utils/differ';
import type { Selection } from '#widgets/lists/list-selection';
import type { ListPlace } from '#widgets/lists/rows/list-view';
import type { Property } from '../property';
import type { PropertyListResult } from '../property-answers';
import { propertyFilter, propertySmartFilter } from '../property-choices';
import type { PropertySearch } from '../property-search';
import { PropertiesService } from '../properties.service';
import { type FoundNetwork, FoundProperties } from '../search/found-properties';
import {
  type PropertyPlace,
  type PropertyQuestion,
  readProperties,
  smartListOf,
  storedQuestion,
} from './property-question';

/** The rows of the properties page, the question that they answer, and where somebody is among them. */
export class PropertyRows {
  readonly #properties = inject(PropertiesService);
  readonly #sync = inject(SyncService);
  readonly #question = signal<PropertyQuestion>({});
  /** The search hasn't been answered yet. */
  #searches = false;
  /** The page has asked already, before its list was drawn. */
  #begun = false;

  readonly question = this.#question.asReadonly();
  readonly smartList = computed(() => smartListOf(this.question()));
  readonly found = new FoundProperties((at, database) => this.#read({ ...at, database }));
  readonly list = this.found.list;
  readonly place = signal<ListPlace | undefined>(undefined);
  readonly selected = signal<Selection>(undefined);
  /** The one partner network that is shown, in place of everything else. */
  readonly namespace = signal<FoundNetwork | undefined>(undefined);
  /** No answer has come, and the rows are those that the device keeps. */
  readonly fromDevice = signal(false);
  readonly countPending = signal(0);
  readonly countReview = signal(0);
  /** The first property that a new search has found. */
  readonly firstFound = new Subject<Property>();

  /** Shows the rows that are known from before while they are read again; begins anew when something else is asked. */
  begin(): void {
    const [begun, question] = [this.#begun, storedQuestion()];
    this.#begun = false;
    if (begun) return;
    if (this.list.rows().length && !differ(question, this.question())) this.refresh();
    else this.#ask(question);
  }

  /** Whatever was asked last: only the plain list tells what every network has. */
  beginWithAll(): void {
    this.#ask({});
    this.#begun = true;
  }

  /** Asks the same again, and stays where it is. */
  refresh(): void {
    this.list.restart();
  }

  chooseSmartList(smart_list: string): void {
    writeChoice(propertySmartFilter, smart_list);
    this.#ask({ smart_list });
  }

  filterProperties(search: PropertySearch): void {
    this.#ask({ search });
  }

  /** Back to all properties; whoever looks at the buildings stays with them. */
  resetFilter(): void {
    forgetChoice(propertyFilter);
    forgetChoice(propertySmartFilter);
    if (this.smartList() === 'buildings') this.chooseSmartList('buildings');
    else this.#ask({});
  }

  narrowTo(network: FoundNetwork): void {
    this.selected.set(undefined);
    this.namespace.set(network);
  }

  #ask(question: PropertyQuestion): void {
    this.#question.set(question);
    this.#searches = !!question.search;
    this.place.set(undefined);
    this.selected.set(undefined);
    this.namespace.set(undefined);
    this.found.begin();
  }

  #read(place: PropertyPlace): Observable<PropertyListResult> {
    if (!place.cursor) this.#sync.dataSync();
    return readProperties(this.#properties, this.question(), place).pipe(
      tap(({ properties: [first], database, count_pending, count_review, fromDevice }) => {
        this.fromDevice.set(!!fromDevice);
        if (count_pending !== undefined) this.countPending.set(count_pending);
        if (count_review !== undefined) this.countReview.set(count_review);
        if (!this.#searches) return;
        this.#searches = false;
        // The search is now the last thing that was asked.
        writeChoice(propertyFilter, this.question().search!);
        forgetChoice(propertySmartFilter);
        if (first) this.firstFound.next({ ...first, database });
      }),
    );
  }
}
