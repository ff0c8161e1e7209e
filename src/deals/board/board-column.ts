import { signal } from '@angular/core';
import { map, type Observable, of } from 'rxjs';
import { sumMoney } from '#core/money/money';
import type { ListPlace } from '#widgets/lists/rows/list-view';
import { nextPageCursor, readPageCursor } from '#widgets/lists/page-cursor';
import { PagedList } from '#widgets/lists/paged-list';
import { type Deal, fillDeal } from '../deal';
import { type DealsGroup, OTHER_DEALS, type StageDeals } from '../deal-board';
import { firstPlain } from './card-places';

export interface Figures {
  count: number;
  total: number;
}

const EMPTY: StageDeals = { deals: [], cursor: '', count: 0, total: 0 };

/** A stage of the board, or the deals of other groups that a search has found. It loads its further pages itself. */
export class BoardColumn {
  /** The stage's key. */
  readonly key: string;
  readonly isOtherDeals: boolean;
  readonly name = signal('');
  readonly list: PagedList<Deal>;
  /**
   * Count and sum of all the stage's deals, including those not loaded yet. Undefined until the board has been read.
   */
  readonly figures = signal<Figures | undefined>(undefined);
  /** The scroll position. It is kept here because phones render one column at a time. */
  readonly place = signal<ListPlace | undefined>(undefined);
  #given?: StageDeals | undefined;

  constructor(key: string, read: (cursor: string, page: number) => Observable<DealsGroup>) {
    this.key = key;
    this.isOtherDeals = key === OTHER_DEALS;
    this.list = new PagedList<Deal>({
      key: (deal) => deal.db_key,
      // Keep all pages, to restore the scroll position.
      mostPages: Infinity,
      load: (cursor) => {
        const given = this.#given;
        this.#given = undefined;
        const at = readPageCursor(cursor);
        const counted = this.figures();
        const page = given
          ? of(given)
          : read(at.cursor, at.cursor_current_page).pipe(map((reply) => reply[key] ?? EMPTY));
        return page.pipe(
          map(({ deals, cursor: next, count, total }) => {
            // Not if the user has moved a deal meanwhile: these figures may not include the move.
            if (deals.length && this.figures() === counted) this.figures.set({ count, total });
            // With the number of pages, `PagedList` doesn't recognize a cursor that repeats itself.
            return { rows: deals.map(fillDeal), cursor: next === at.cursor ? '' : nextPageCursor(at, next) };
          }),
        );
      },
    });
  }

  /** Shows the stage's part of the board's reply as the first page. */
  begin(first = EMPTY): void {
    this.#given = first;
    this.figures.set({ count: first.count, total: first.total });
    this.list.restart();
  }

  find(key: string): Deal | undefined {
    return this.list.rows().find((deal) => deal.db_key === key);
  }

  after(key: string): Deal | undefined {
    const deals = this.list.rows();
    return deals[deals.findIndex((deal) => deal.db_key === key) + 1];
  }

  take(deal: Deal): void {
    this.list.remove(deal.db_key);
    this.#count(-1, deal);
  }

  put(deal: Deal, follower: Deal | undefined): void {
    this.list.insert(deal, (other) => other.db_key === follower?.db_key);
    this.#count(1, deal);
  }

  /** Moves a deal to the end of the favorites: as the last of them, or as the first other card. */
  orderDeals(key: string): void {
    const deal = this.find(key);
    if (!deal) return;
    this.take(deal);
    this.put(deal, firstPlain(this.list.rows(), deal));
  }

  #count(sign: 1 | -1, { value }: Deal): void {
    this.figures.update((was) => was && { count: was.count + sign, total: sumMoney([was.total, sign * value]) });
  }
}
