import { computed, DestroyRef, inject, Injectable, signal } from '@angular/core';
import { defer, firstValueFrom, map, type Observable, Subject, type Subscription, switchMap, tap } from 'rxjs';
import { sumMoney } from '#core/money/money';
import { NoticeService } from '#core/notices/notice.service';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import type { QueryValue } from '#core/requests/query-text';
import { RequestError } from '#core/requests/request-error';
import { commonRefusals } from '#core/requests/server-refusals';
import { differ } from '#core/utils/differ';
import { type Deal, fillDeal } from '../deal';
import { type DealsGroup, OTHER_DEALS } from '../deal-board';
import { DealService } from '../deal.service';
import type { PipelineGroup } from '../pipelines/pipeline';
import { BoardColumn, type Figures } from './board-column';
import { firstPlain, followerOf, moveUpdate } from './card-places';

type Criteria = Record<string, QueryValue>;

/** A deal with its position, to undo a refused move. */
interface Stand {
  deal: Deal;
  before: string | undefined;
}

/** The server's status if the deal or stage was deleted, or the deal is closed. */
const OUTDATED = [404, 409];

const isForbidden = (error: unknown): boolean => RequestError.from(error).message === commonRefusals.notPermitted;
const textOf = (error: unknown): string =>
  isForbidden(error) ? 'user_has_no_permission_to_access_pipeline_group' : 'deal_list_error';

/** The deals of a board by column, with their moves. */
@Injectable()
export class BoardDeals {
  readonly #service = inject(DealService);
  readonly #permissions = inject(PermissionStoreService);
  readonly #notices = inject(NoticeService);
  readonly #stages = signal<readonly BoardColumn[]>([]);
  readonly #others = signal<BoardColumn | undefined>(undefined);
  #criteria: Criteria = {};
  #groupName = '';
  #reading?: Subscription;
  /** Moves are saved one after another, in order. */
  #saves: Promise<unknown> = Promise.resolve();
  /** By deal: the number of unsaved moves, and the deal's last saved position. */
  readonly #unsaved = new Map<string, { moves: number; saved: Stand }>();

  readonly stages = this.#stages.asReadonly();
  /** Deals of other groups come first: after many stages the user wouldn't see them. */
  readonly columns = computed(() => [this.#others() ?? [], ...this.#stages()].flat());
  readonly loading = signal(false);
  /** Emits when a move is refused because another user has changed the deal or the stages. */
  readonly outdated = new Subject<void>();
  /** The number of times that the board has been read. */
  readonly answers = signal(0);
  /** The translation key of the error if the board can't be read. */
  readonly failure = signal('');
  /** Count and sum over all stages, without deals of other groups. */
  readonly figures = computed((): Figures | undefined => {
    const all = this.#stages().map((column) => column.figures());
    if (!all.length || all.includes(undefined)) return undefined;
    return { count: all.reduce((sum, one) => sum + one!.count, 0), total: sumMoney(all.map((one) => one!.total)) };
  });

  constructor() {
    inject(DestroyRef).onDestroy(() => this.clear());
  }

  /** Reads the group's deals. If the criteria are the same as before, the columns stay until the reply arrives. */
  show(group: PipelineGroup, asked: object): void {
    const criteria = { ...asked, pipeline_group_id: String(group.db_id) };
    if (differ(criteria, this.#criteria)) this.clear();
    this.#criteria = criteria;
    this.#groupName = group.name;
    this.#stages.update((known) =>
      group.pipelines
        .filter((stage) => stage.db_id)
        .map(({ db_id, name }) => {
          const column = known.find(({ key }) => key === String(db_id)) ?? this.#column(String(db_id));
          column.name.set(name);
          return column;
        }),
    );
    this.failure.set('');
    this.#ask();
  }

  clear(): void {
    this.#reading?.unsubscribe();
    for (const column of this.columns()) column.list.stop();
    this.#stages.set([]);
    this.#others.set(undefined);
    this.loading.set(false);
    this.failure.set('');
  }

  /** Adds a new deal to the board. */
  add(made: Deal): void {
    const deal = fillDeal(made);
    const column = this.#stage(deal.stage);
    if (column && !column.find(deal.db_key)) column.put(deal, firstPlain(column.list.rows(), deal));
  }

  /** The stage to show on small screens: the chosen one, unless it is empty and another isn't. */
  stageToShow(chosen = ''): string {
    const filled = this.columns().filter((column) => column.figures()?.count);
    return (filled.find(({ key }) => key === chosen) ?? filled[0])?.key ?? chosen;
  }

  columnOf(key: string): BoardColumn | undefined {
    return this.#stages().find((column) => column.find(key));
  }

  /**
   * Moves a deal before another one, or to the end of a stage. Shows the move at once, and reverts it if the server
   * refuses. Resolves with whether the move was saved.
   */
  async moveDeal(key: string, target: BoardColumn, before?: string): Promise<boolean> {
    const source = this.columnOf(key);
    const deal = source?.find(key);
    if (!source || !deal || !this.#stages().includes(target)) return false;
    const follower = followerOf(target.list.rows(), deal, before);
    const was: Stand = { deal, before: source.after(key)?.db_key };
    if (source === target && follower?.db_key === was.before) return false;
    const update = moveUpdate(deal, Number(target.key), follower);
    const moved =
      source === target ? deal : { ...deal, stage: Number(target.key), stage_name: target.name(), stagnant: false };
    source.take(deal);
    target.put(moved, follower);
    if (!update) return false;
    const saved = this.#save(update, was, { deal: moved, before: follower?.db_key });
    // A read that is under way doesn't include the move, so start another one.
    if (this.loading()) this.#ask();
    return saved;
  }

  #ask(): void {
    this.#reading?.unsubscribe();
    this.loading.set(true);
    this.#reading = this.#read('', 0).subscribe({
      next: (reply) => this.#arrive(reply),
      error: (error: unknown) => {
        this.loading.set(false);
        if (!this.figures()) this.failure.set(textOf(error));
      },
    });
  }

  #save(update: Partial<Deal>, was: Stand, now: Stand): Promise<boolean> {
    const key = was.deal.db_key;
    const unsaved = this.#unsaved.get(key) ?? { moves: 0, saved: was };
    unsaved.moves++;
    this.#unsaved.set(key, unsaved);
    const saved = this.#saves.then(async () => {
      try {
        await firstValueFrom(this.#service.updateDeal(update));
        unsaved.saved = now;
      } catch (error) {
        const isOutdated = OUTDATED.includes(RequestError.from(error).status);
        const text = isOutdated ? 'deal_move_outdated' : 'deal_move_error';
        this.#notices.error(text, { params: { title: was.deal.title }, duration: 5000 });
        if (isOutdated) this.outdated.next();
      }
      const stays = unsaved.saved === now;
      // If the deal has been moved again, the later move decides.
      if (--unsaved.moves) return stays;
      this.#unsaved.delete(key);
      if (!stays) this.#putBack(unsaved.saved);
      return stays;
    });
    this.#saves = saved;
    return saved;
  }

  #putBack({ deal, before }: Stand): void {
    const [here, home] = [this.columnOf(deal.db_key), this.#stage(deal.stage)];
    const shown = here?.find(deal.db_key);
    if (!here || !shown || !home) return;
    const back = { ...deal, favorite: shown.favorite };
    here.take(shown);
    home.put(back, followerOf(home.list.rows(), back, before));
  }

  #stage(stage: Deal['stage']): BoardColumn | undefined {
    return this.#stages().find(({ key }) => key === String(stage));
  }

  #column(key: string): BoardColumn {
    return new BoardColumn(key, (cursor, page) => this.#read(cursor, page));
  }

  /** Waits for unsaved moves, so that the reply includes them. */
  #read(cursor: string, page: number): Observable<DealsGroup> {
    return defer(() => this.#saves).pipe(
      switchMap(() => this.#service.getDeals(cursor, this.#criteria, page)),
      map(({ accessLevel, dealsGroup }) => {
        this.#permissions.define({ at: 'deal', access_level: accessLevel ?? null });
        return dealsGroup;
      }),
      tap({
        error: (error: unknown) => {
          const more = isForbidden(error) ? { params: { name: this.#groupName }, duration: 5000 } : {};
          this.#notices.error(textOf(error), more);
        },
      }),
    );
  }

  #arrive(reply: DealsGroup): void {
    this.#others.update((known) =>
      reply[OTHER_DEALS]?.deals.length ? (known ?? this.#column(OTHER_DEALS)) : undefined,
    );
    for (const column of this.columns()) column.begin(reply[column.key]);
    this.answers.update((count) => count + 1);
    this.loading.set(false);
  }
}
