import { computed, DestroyRef, inject, Injectable, signal, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { firstValueFrom, type Observable, Subject } from 'rxjs';
import type { Contact } from '#contacts/contact';
import { readChoice } from '#core/choices/local-choices';
import { currentDatabase } from '#core/choices/shared-choices';
import { TranslateUtils } from '#core/language/translate-utils';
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
import { PropertyChanges } from '#properties/list/property-changes.service';
import { type Deal, type DealDetails, fillDeal, settledDeal } from '../deal';
import { DealPageType, type PipelineType } from '../deal-enums';
import { changesOf, type DealChange, DealEdits } from '../deal-edits.service';
import { DealService } from '../deal.service';
import type { PropertyReserve } from '../property-reserve';
import { PropertyReserveService } from '../property-reserve.service';
import { dealRefusals } from '../server-refusals';

type FormPlace = Pick<ParamsOf<'DealFormComponent'>, 'formSection' | 'add_participants'>;

const changed = (deal: Deal, change: DealChange): Deal => settledDeal({ ...deal, ...changesOf(deal, change) });
const filled = (details: DealDetails): DealDetails => ({
  deal: settledDeal(fillDeal(details.deal)),
  contact: details.contact ?? null,
  pipelines: details.pipelines ?? [],
});
/** The deal may only name its contact, so keep what else is known of it. */
const withKnownContact = (details: DealDetails, known?: Contact | null): DealDetails => {
  const { contact } = details;
  const isSame = contact?.type === known?.type && String(contact?.db_id) === String(known?.db_id);
  return contact && isSame ? { ...details, contact: { ...known, ...contact } } : details;
};

/**
 * The deal of a page, with its reserves. The page provides this service, and all panels read and save through it.
 * Requests run one after another, so that no reply reverts a later change.
 */
@Injectable()
export class OpenedDeal {
  readonly #deals = inject(DealService);
  readonly #edits = inject(DealEdits);
  readonly #reserveService = inject(PropertyReserveService);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #holders = inject(HomeHolders);
  readonly #texts = inject(TranslateUtils);
  readonly #life = inject(DestroyRef);

  readonly #stored = signal<DealDetails | undefined>(undefined);
  readonly #unsaved = signal<readonly { change: DealChange }[]>([]);
  readonly #reserves = signal<readonly PropertyReserve[]>([]);
  readonly #reservesState = signal<'loading' | 'read' | 'failed'>('loading');
  readonly #level = signal<AccessLevel | undefined>(undefined);
  readonly #type = signal<DealPageType>(DealPageType.Default);
  /** The deal's agency, if it isn't the one in use. */
  readonly #database = signal('');
  #rules: UserRules['deal'];
  #last: Promise<unknown> = Promise.resolve();
  #waitingRead: Promise<boolean> | undefined;
  #reservesTurn = 0;

  /** The deal with unsaved changes applied. Undefined until it has been read. */
  readonly details = computed(() => {
    const stored = this.#stored();
    return (
      stored && { ...stored, deal: this.#unsaved().reduce((deal, { change }) => changed(deal, change), stored.deal) }
    );
  });
  /** Only for panels, which are rendered after the deal has been read. */
  readonly deal = computed(() => this.details()!.deal);
  readonly contact = computed(() => this.details()?.contact ?? null);
  readonly reserves = this.#reserves.asReadonly();
  readonly reservesState = this.#reservesState.asReadonly();
  readonly accessLevel = this.#level.asReadonly();
  readonly dealType = this.#type.asReadonly();
  readonly expectedType = signal<PipelineType | undefined>(undefined);
  readonly pipelineType = computed(
    (): PipelineType => this.details()?.deal.pipeline_group?.pipeline_type || this.expectedType() || 'default',
  );
  readonly isRevision = computed(() => this.#type() === DealPageType.Revision);
  /** Whether the deal belongs to another agency. Then its key means another record in this one. */
  readonly isForeign = computed(() => !!this.details()?.deal.network || !!this.#database());
  readonly canWrite = computed(() => this.#may('read_write', 'read_write_delete'));
  readonly canDelete = computed(() => this.#may('read_write_delete'));
  /** Whether the user has given the deal to a colleague, and may not see it any more. */
  readonly isGivenAway = signal(false);
  /** Set to true to make the timeline read its entries again. The timeline resets it. */
  readonly updateTimeline = signal(false);
  /** Emits after the deal was read again because of its form or an appointment, such as a visit. */
  readonly renewed = new Subject<void>();

  constructor() {
    const { rulesChanged } = inject(PermissionStoreService);
    rulesChanged.pipe(takeUntilDestroyed()).subscribe(() => void this.readAgain());
    // Every change of a reserve emits here, also one in the deal's history. So does a lost connection.
    inject(PropertyChanges)
      .changes.pipe(takeUntilDestroyed())
      .subscribe(() => void this.readReserves(true));
  }

  async open(id: string, database = ''): Promise<boolean> {
    this.#database.set(database === readChoice(currentDatabase) ? '' : database);
    const read = await this.#inTurn(() => this.#read(id));
    if (read) void this.readReserves();
    return read;
  }

  /** Shows a revision. It has no access level, so nothing can be saved. */
  showRevision(details: DealDetails): void {
    this.#type.set(DealPageType.Revision);
    this.#stored.set(filled(details));
    this.#reservesState.set('read');
  }

  setContact(contact: Contact): void {
    this.#stored.update((details) => details && { ...details, contact });
  }

  /** Call this after the deal was changed elsewhere. If the request fails, the shown deal stays. */
  readAgain(): Promise<boolean> {
    const key = untracked(this.#stored)?.deal.db_id;
    if (!key || untracked(this.isRevision)) return Promise.resolve(false);
    return (this.#waitingRead ??= this.#inTurn(() => {
      this.#waitingRead = undefined;
      return this.#read(key);
    }));
  }

  /** Call this after a reserve was created, changed or deleted. If a quiet read fails, the shown reserves stay. */
  async readReserves(quietly = false): Promise<void> {
    const key = untracked(this.#stored)?.deal.db_id;
    if (!key || untracked(() => this.isRevision() || this.isForeign())) return;
    // Callers wait for the others, which also report a failure.
    const turn = quietly ? this.#reservesTurn : ++this.#reservesTurn;
    const reserves = await this.#answer(this.#reserveService.getReserveList(queryPair('deal_id', key)));
    if (turn !== this.#reservesTurn || this.#life.destroyed) return;
    if (!reserves && quietly && untracked(this.#reservesState) === 'read') return;
    this.#reservesState.set(reserves ? 'read' : 'failed');
    if (reserves) this.#reserves.set(reserves);
    else if (!quietly) this.#notices.error('reserve_error_list');
  }

  /**
   * Shows the change at once, saves it, and notifies the user of the result. Reverts the change if the server refuses
   * it. Resolves with whether it was saved.
   */
  async save(change: DealChange, told?: { text: string; failure?: string; duration?: number }): Promise<boolean> {
    if (!untracked(this.canWrite)) return false;
    const entry = { change };
    const here = keepAgency();
    this.#unsaved.update((all) => [...all, entry]);
    return this.#inTurn(async () => {
      const { deal: shown } = this.#stored()!;
      const { status } = changesOf(shown, change);
      let deal: Deal;
      try {
        deal = await here(() => this.#edits.save(shown, change));
      } catch (error) {
        const reason = this.#reasonOf(RequestError.from(error));
        if (reason) this.#tellRefusal(reason);
        else this.#notices.error(told?.failure ?? this.word('deal_update_error', 'card_updated_error'));
        // The server may have saved the change without its reply arriving.
        void this.readAgain();
        if (status) void this.readReserves();
        return false;
      } finally {
        this.#unsaved.update((all) => all.filter((other) => other !== entry));
      }
      this.#stored.update((details) => details && { ...details, deal });
      this.#notices.show(told?.text ?? this.word('deal_updated', 'card_updated'), told);
      this.historyChanged();
      // The server updates the reserves after a win or loss.
      if (status) void this.readReserves();
      return true;
    });
  }

  /** Opens the deal form, optionally at one of its sections. */
  async edit(place: FormPlace = {}): Promise<void> {
    if (!untracked(this.canWrite)) return;
    // Wait for the last save, so that the form includes it.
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
    const isRead = await this.readAgain();
    if (isRead) this.renewed.next();
    if (!saved) return;
    if (isRead) {
      this.updateTimeline.set(true);
      // They follow the deal to another user or contact.
      void this.readReserves();
    } else if (saved.user?.db_id === details.deal.user?.db_id) this.#notices.error('deal_get_error');
    else this.isGivenAway.set(true);
  }

  async appointmentsChanged(): Promise<void> {
    this.updateTimeline.set(true);
    if (await this.readAgain()) this.renewed.next();
  }

  historyChanged(): void {
    this.updateTimeline.set(true);
    // The deal says when the last interaction was, and the server adds keys to new entries.
    void this.readAgain();
  }

  /** Groups of cards use other texts than groups of deals. */
  word(ofDeal: string, ofCard: string): string {
    return this.pipelineType() === 'cards' ? ofCard : ofDeal;
  }

  #tellRefusal(reason: string): void {
    const told = [this.word('deal_not_saved', 'card_not_saved'), reason].map((key) => this.#texts.getTranslation(key));
    this.#notices.error(told.join(' '), { duration: 6000 });
  }

  /** Why another attempt to save is useless; undefined if it isn't. */
  #reasonOf(error: RequestError): string | undefined {
    const { status, message } = error;
    if (message === dealRefusals.dealHasEnded) return 'deal_ended_meanwhile';
    if (message === dealRefusals.stageIsGone) return 'deal_stage_gone';
    const holder = this.#holders.tell(error);
    if (holder) return holder;
    if (message === dealRefusals.tooManyFavorites) return 'deal_update_favorite_error';
    if (message === dealRefusals.commissionTooHigh) return message;
    // Another user has deleted the deal.
    return status === 404 ? 'record_gone' : undefined;
  }

  async #read(id: string): Promise<boolean> {
    const answer = await this.#answer(this.#deals.getDeal(id, this.#database()));
    if (!answer) return false;
    this.#rules = answer.rules;
    this.#level.set(answer.accessLevel);
    this.#stored.update((before) => withKnownContact(filled(answer.deal), before?.contact));
    return true;
  }

  /** Resolves with undefined if the request fails or the page is closed. */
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
