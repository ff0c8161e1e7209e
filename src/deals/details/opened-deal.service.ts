import { computed, DestroyRef, inject, Injectable, signal, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { firstValueFrom, type Observable } from 'rxjs';
import { readChoice } from '#core/choices/local-choices';
import { currentDatabase } from '#core/choices/shared-choices';
import { LARGE_FORM } from '#core/navigation/modal-sizes';
import type { ParamsOf } from '#core/navigation/names';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { keepAgency } from '#core/requests/keep-agency';
import { queryPair } from '#core/requests/query-text';
import { RequestError } from '#core/requests/request-error';
import type { AccessLevel, UserRules } from '#core/user/user-rules';
import { HomeHolders } from '#properties/inputs/home-holders.service';
import { type Deal, type DealDetails, fillDeal, settledDeal } from '../deal';
import { DealPageType, type PipelineType } from '../deal-enums';
import { DealService } from '../deal.service';
import type { PropertyReserve } from '../property-reserve';
import { PropertyReserveService } from '../property-reserve.service';
import { dealRefusals } from '../server-refusals';

/** What is to change in a deal. A change of one of its lists is made of the deal as it stands when its turn comes. */
export type DealChange = Partial<Deal> | ((deal: Deal) => Partial<Deal>);

type FormPlace = Pick<ParamsOf<'DealFormComponent'>, 'formSection' | 'add_participants'>;

const changesOf = (deal: Deal, change: DealChange): Partial<Deal> =>
  typeof change === 'function' ? change(deal) : change;
const changed = (deal: Deal, change: DealChange): Deal => settledDeal({ ...deal, ...changesOf(deal, change) });
const filled = (details: DealDetails): DealDetails => ({
  deal: settledDeal(fillDeal(details.deal)),
  contact: details.contact ?? null,
  pipelines: details.pipelines ?? [],
});

/**
 * The one deal of a page, with its reserves. The page provides it; each of its panels injects it, and
 * reads and saves through it alone. Reads and saves take turns, so that no answer undoes a later change.
 */
@Injectable()
export class OpenedDeal {
  readonly #deals = inject(DealService);
  readonly #reserveService = inject(PropertyReserveService);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #holders = inject(HomeHolders);
  readonly #life = inject(DestroyRef);

  readonly #stored = signal<DealDetails | undefined>(undefined);
  readonly #unsaved = signal<readonly { change: DealChange }[]>([]);
  readonly #reserves = signal<readonly PropertyReserve[]>([]);
  readonly #reservesState = signal<'loading' | 'read' | 'failed'>('loading');
  readonly #level = signal<AccessLevel | undefined>(undefined);
  readonly #type = signal<DealPageType>(DealPageType.Default);
  /** Set when the deal lies with another agency than the one in use. */
  readonly #database = signal('');
  #rules: UserRules['deal'];
  #last: Promise<unknown> = Promise.resolve();
  #waitingRead: Promise<boolean> | undefined;
  #reservesTurn = 0;

  /** With the changes that are still being saved. Nothing until the first read has arrived. */
  readonly details = computed(() => {
    const stored = this.#stored();
    return (
      stored && { ...stored, deal: this.#unsaved().reduce((deal, { change }) => changed(deal, change), stored.deal) }
    );
  });
  /** For panels, which show only once there is a deal. */
  readonly deal = computed(() => this.details()!.deal);
  readonly contact = computed(() => this.details()?.contact ?? null);
  /** The deal's reserves and proposals, in the server's order. */
  readonly reserves = this.#reserves.asReadonly();
  readonly reservesState = this.#reservesState.asReadonly();
  readonly accessLevel = this.#level.asReadonly();
  readonly dealType = this.#type.asReadonly();
  readonly expectedType = signal<PipelineType | undefined>(undefined);
  readonly pipelineType = computed(
    (): PipelineType => this.details()?.deal.pipeline_group?.pipeline_type || this.expectedType() || 'default',
  );
  readonly isRevision = computed(() => this.#type() === DealPageType.Revision);
  /** It belongs to a partner network or to another agency, where its key means another record than here. */
  readonly isForeign = computed(() => !!this.details()?.deal.network || !!this.#database());
  readonly canWrite = computed(() => this.#may('read_write', 'read_write_delete'));
  readonly canDelete = computed(() => this.#may('read_write_delete'));
  /** Asks the timeline to read its entries again; the timeline takes it back. */
  readonly updateTimeline = signal(false);

  constructor() {
    const { rulesChanged } = inject(PermissionStoreService);
    rulesChanged.pipe(takeUntilDestroyed()).subscribe(() => void this.readAgain());
  }

  /** Resolves with whether the deal could be read. */
  async open(id: string, database = ''): Promise<boolean> {
    this.#database.set(database === readChoice(currentDatabase) ? '' : database);
    const read = await this.#inTurn(() => this.#read(id));
    if (read) void this.readReserves();
    return read;
  }

  /** A revision has no level, so nothing on it saves. */
  showRevision(details: DealDetails): void {
    this.#type.set(DealPageType.Revision);
    this.#stored.set(filled(details));
    this.#reservesState.set('read');
  }

  /** After a change that was made elsewhere. When it fails, the deal stays as it is shown. */
  readAgain(): Promise<boolean> {
    const key = untracked(this.#stored)?.deal.db_id;
    if (!key || untracked(this.isRevision)) return Promise.resolve(false);
    return (this.#waitingRead ??= this.#inTurn(() => {
      this.#waitingRead = undefined;
      return this.#read(key);
    }));
  }

  /** After a reserve was made, changed or deleted. The answer replaces the list. */
  async readReserves(): Promise<void> {
    const key = untracked(this.#stored)?.deal.db_id;
    if (!key || untracked(() => this.isRevision() || this.isForeign())) return;
    const turn = ++this.#reservesTurn;
    const reserves = await this.#answer(this.#reserveService.getReserveList(queryPair('deal_id', key)));
    if (turn !== this.#reservesTurn || this.#life.destroyed) return;
    this.#reservesState.set(reserves ? 'read' : 'failed');
    if (reserves) this.#reserves.set(reserves);
    else this.#notices.error('reserve_error_list');
  }

  /**
   * Shows the change at once, sends it and nothing else, and tells the user how it went. What the
   * server refuses is taken back. Resolves with whether it was saved.
   */
  async save(change: DealChange, told?: { text: string; duration: number }): Promise<boolean> {
    if (!untracked(this.canWrite)) return false;
    const entry = { change };
    const here = keepAgency();
    this.#unsaved.update((all) => [...all, entry]);
    return this.#inTurn(async () => {
      const stored = this.#stored()!;
      const changes = changesOf(stored.deal, change);
      try {
        await here(() => firstValueFrom(this.#deals.updateDeal({ ...changes, db_id: stored.deal.db_id })));
      } catch (error) {
        this.#notices.error(this.#refusalOf(RequestError.from(error)), { duration: 6000 });
        // It may be the reply alone that was lost.
        void this.readAgain();
        if (changes.status) void this.readReserves();
        return false;
      } finally {
        this.#unsaved.update((all) => all.filter((other) => other !== entry));
      }
      this.#stored.set({ ...stored, deal: changed(stored.deal, changes) });
      this.#notices.show(told?.text ?? this.word('deal_updated', 'card_updated'), told);
      this.historyChanged();
      // The server gives keys to new entries, and lets the reserves follow a win or a loss.
      void this.readAgain();
      if (changes.status) void this.readReserves();
      return true;
    });
  }

  /** The deal form, as a whole or at one of its sections. */
  async edit(place: FormPlace = {}): Promise<void> {
    if (!untracked(this.canWrite)) return;
    // The form begins with what the last change has left.
    await this.#last;
    const details = this.details()!;
    const params = {
      deal_details: details,
      pipelineGroupSelected: details.deal.pipeline_group && {
        ...details.deal.pipeline_group,
        pipelines: details.pipelines,
      },
      propertyReserves: this.reserves(),
      blockCommission: this.#rules?.commission === 'read' && this.#level() !== 'admin',
      ...place,
    };
    const saved = await this.#navigation.openModal('DealFormComponent', params, LARGE_FORM);
    if (saved) this.historyChanged();
    if (!(await this.readAgain()) && saved) this.#notices.error('deal_get_error');
  }

  historyChanged(): void {
    this.updateTimeline.set(true);
  }

  /** Groups of cards have words of their own. */
  word(ofDeal: string, ofCard: string): string {
    return this.pipelineType() === 'cards' ? ofCard : ofDeal;
  }

  #refusalOf(error: RequestError): string {
    const { status, message } = error;
    if (message === dealRefusals.dealHasEnded) return 'deal_ended_meanwhile';
    if (message === dealRefusals.stageIsGone) return 'deal_stage_gone';
    const holder = this.#holders.tell(error);
    if (holder) return holder;
    if (message === dealRefusals.tooManyFavorites) return 'deal_update_favorite_error';
    if (message === dealRefusals.commissionTooHigh) return message;
    // Somebody else has deleted it.
    return status === 404 ? 'deal_get_error' : this.word('deal_update_error', 'card_updated_error');
  }

  async #read(id: string): Promise<boolean> {
    const answer = await this.#answer(this.#deals.getDeal(id, this.#database()));
    if (!answer) return false;
    this.#rules = answer.rules;
    this.#level.set(answer.accessLevel);
    this.#stored.set(filled(answer.deal));
    return true;
  }

  /** Nothing when the read has failed, or the page has gone. */
  #answer<T>(read: Observable<T>): Promise<T | undefined> {
    return firstValueFrom(read.pipe(takeUntilDestroyed(this.#life))).catch(() => undefined);
  }

  #inTurn<T>(work: () => Promise<T>): Promise<T> {
    const done = this.#last.then(work);
    this.#last = done.catch(() => undefined);
    return done;
  }

  #may(...levels: AccessLevel[]): boolean {
    const level = this.#level();
    return !!level && !this.isForeign() && (level === 'admin' || levels.includes(level));
  }
}
