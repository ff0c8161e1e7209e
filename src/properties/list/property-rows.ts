import { computed, inject, signal } from '@angular/core';
import { type Observable, Subject, tap } from 'rxjs';
import { forgetChoice, writeChoice } from '#core/choices/local-choices';
import { NoticeService } from '#core/notices/notice.service';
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

/** The rows of the properties page with their question, scroll position and selection. */
export class PropertyRows {
  readonly #properties = inject(PropertiesService);
  readonly #sync = inject(SyncService);
  readonly #notices = inject(NoticeService);
  readonly #question = signal<PropertyQuestion>({});
  /** Whether a new search has no reply yet. */
  #searches = false;
  /** Whether the page has started to read before its list was rendered. */
  #begun = false;

  readonly question = this.#question.asReadonly();
  readonly smartList = computed(() => smartListOf(this.question()));
  readonly #found = signal(this.#newList());
  readonly place = signal<ListPlace | undefined>(undefined);
  readonly selected = signal<Selection>(undefined);
  /** The database of the partner network to which the user has narrowed the list. */
  readonly #only = signal('');
  /** Set when only this partner network is shown. */
  readonly namespace = computed(() => this.found.networks().find(({ database }) => database === this.#only()));
  /** Whether the rows are the device's copies, because the server didn't reply. */
  readonly fromDevice = signal(false);
  readonly countPending = signal(0);
  readonly countReview = signal(0);
  /** Goes back to the last list that could be read. */
  #goBack?: (() => void) | undefined;
  /** Emits the first result of a new search. */
  readonly firstFound = new Subject<Property>();

  get found(): FoundProperties {
    return this.#found();
  }

  get list(): FoundProperties['list'] {
    return this.found.list;
  }

  /** Reads the last question. The known rows stay visible meanwhile if the question is the same. */
  begin(): void {
    const [begun, question] = [this.#begun, storedQuestion()];
    this.#begun = false;
    if (begun) return;
    if (this.list.rows().length && !differ(question, this.question())) this.refresh();
    else this.#ask(question);
  }

  /** Reads the plain list instead of the last question, because only that includes all networks. */
  beginWithAll(): void {
    this.#ask({});
    this.#begun = true;
  }

  uncheck(): void {
    this.selected.set(undefined);
  }

  /** Reads the rows again and keeps the scroll position. */
  refresh(): void {
    this.list.restart();
  }

  chooseSmartList(smart_list: string): void {
    writeChoice(propertySmartFilter, smart_list);
    this.#ask({ smart_list });
  }

  /** A list that shows only one network still does so afterwards. */
  filterProperties(search: PropertySearch): void {
    const only = this.#only();
    this.#ask({ search });
    this.#only.set(only);
  }

  /** Shows all properties again; in the list of buildings, all buildings. */
  resetFilter(): void {
    forgetChoice(propertyFilter);
    forgetChoice(propertySmartFilter);
    if (this.smartList() === 'buildings') this.chooseSmartList('buildings');
    else this.#ask({});
  }

  narrowTo({ database }: FoundNetwork): void {
    this.selected.set(undefined);
    this.#only.set(database);
  }

  /** Shows the agency's own properties and all networks again. */
  widen(): void {
    this.#only.set('');
  }

  #ask(question: PropertyQuestion): void {
    this.found.stop();
    if (this.list.rows().length) this.#goBack = this.#wayBack();
    this.#question.set(question);
    this.#searches = !!question.search;
    this.place.set(undefined);
    this.selected.set(undefined);
    this.#only.set('');
    this.#found.set(this.#newList());
    this.found.begin();
  }

  #newList(): FoundProperties {
    return new FoundProperties((at, database) => this.#read({ ...at, database }));
  }

  #wayBack(): () => void {
    const [question, found, place, only] = [this.question(), this.found, this.place(), this.#only()];
    return () => {
      this.#searches = false;
      this.#question.set(question);
      this.#found.set(found);
      this.place.set(place);
      this.#only.set(only);
    };
  }

  #read(place: PropertyPlace): Observable<PropertyListResult> {
    if (!place.cursor) this.#sync.dataSync();
    const isSearch = !!this.question().search;
    return readProperties(this.#properties, this.question(), place).pipe(
      tap({
        next: (page) => {
          this.#goBack = undefined;
          this.fromDevice.set(!!page.fromDevice);
          if (!isSearch && !place.cursor) {
            this.countPending.set(page.count_pending ?? 0);
            this.countReview.set(page.count_review ?? 0);
          }
          if (this.#searches) this.#keepSearch(page);
        },
        error: () => {
          if (!isSearch || place.cursor || this.#goBack) this.#notices.error('error_load_properties');
          this.#goBack?.();
          this.#goBack = undefined;
        },
      }),
    );
  }

  /** Stores the search as the last question, in place of a smart list. */
  #keepSearch({ properties: [first], database }: PropertyListResult): void {
    this.#searches = false;
    writeChoice(propertyFilter, this.question().search!);
    forgetChoice(propertySmartFilter);
    if (first) this.firstFound.next({ ...first, database });
  }
}
