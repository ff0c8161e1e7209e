/*
 * Derives what the card shows from the deal and from the board's filter and search, and saves the
 * favorite star. The star changes at once, before the server answers, and is set back if the
 * request fails. While a request runs, the card neither opens the deal nor accepts another change
 * of the star. The card can be destroyed in the meantime, so the deal and the outputs are touched
 * afterwards only if it still exists.
 */
import { booleanAttribute, Component, computed, DestroyRef, inject, input, model, output, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { TranslateUtils } from '#core/language/translate-utils';
import { NoticeService } from '#core/notices/notice.service';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { RequestError } from '#core/requests/request-error';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import type { Deal } from '../deal';
import type { DealBoardFilter, DealBoardSearch } from '../deal-board';
import { DealService } from '../deal.service';
import { dealRefusals } from '../server-refusals';
import { dealCode, isInProgress, overdueCount } from './deal-card';

/** The card of a deal. It saves the favorite star itself; the parent component opens the deal. */
@Component({
  selector: 'deal-item-card',
  imports: [ProfileImageComponent, TranslatePipe, ValueFormatPipe],
  templateUrl: './deal-item-card.component.html',
  styleUrl: './deal-item-card.component.css',
  host: {
    '[class.other-deals]': 'isOtherDeals()',
    '[class.stagnant]': 'deal().stagnant',
    '[attr.aria-busy]': 'saving()',
  },
})
export class DealItemCardComponent {
  /** Changes when the user sets the star, and back if the server refuses. */
  readonly deal = model.required<Deal>();
  readonly pipelineType = input<string>();
  readonly loggedUserId = input<string>();
  readonly isOtherDeals = input(false);
  readonly dealFilterParams = input<DealBoardFilter>();
  readonly dealSearchParams = input<DealBoardSearch>();
  readonly network = input<{ name?: string | null }>();
  readonly showFavorite = input(true);
  /** Set inside a `long-list`, whose row handles the keyboard. */
  readonly inRow = input(false, { transform: booleanAttribute });
  readonly openDeal = output<true>();
  /** Emits after the star was saved. */
  readonly orderDeals = output<true>();

  readonly #deals = inject(DealService);
  readonly #notices = inject(NoticeService);
  readonly #texts = inject(TranslateUtils);
  readonly #life = inject(DestroyRef);
  protected readonly saving = signal(false);

  protected readonly code = computed(() => dealCode(this.deal()));
  protected readonly inProgress = computed(() => isInProgress(this.deal()));
  protected readonly overdue = computed(() => overdueCount(this.deal()));
  /** Searches find deals of any status, so cards show whether they were won or lost. */
  protected readonly ending = computed(() =>
    this.dealSearchParams()?.search_text && !this.inProgress() ? this.deal().status : '',
  );
  /**
   * The deal's user, shown only when the board is filtered by someone other than the logged-in
   * user. With the filter on user "7" and "3" logged in, the card names the user; with the filter
   * on "3" or no filter it doesn't. A network or a deal without a contact also hides it.
   */
  protected readonly owner = computed(() => {
    const shown = this.dealFilterParams()?.user_id;
    const { contact, user } = this.deal();
    return shown && shown !== this.loggedUserId() && !this.network() && contact ? user : null;
  });
  /**
   * A missing count becomes NaN, which gives an empty message just as 0 does.
   */
  protected readonly activitiesScheduledMessage = computed(() =>
    this.#has(Number(this.deal().activities_scheduled), 'deal_activity_scheduled', 'deal_activities_scheduled'),
  );
  protected readonly activitiesOverdueMessage = computed(() =>
    this.#has(this.overdue(), 'deal_activity_overdue', 'deal_activities_overdue'),
  );

  /**
   * The event is optional; if one is passed, its default action, such as scrolling on Space, is
   * suppressed.
   */
  protected openDealDetails(key?: Event): void {
    key?.preventDefault();
    if (!this.saving()) this.openDeal.emit(true);
  }

  protected async updateDeal(favorite: boolean): Promise<void> {
    if (this.saving()) return;
    const { db_key, stage } = this.deal();
    this.saving.set(true);
    this.#star(favorite);
    try {
      // The request's db_id is filled from the deal's db_key.
      await firstValueFrom(this.#deals.updateDeal({ db_id: db_key, stage, favorite }));
      this.#notices.show('deal_updated');
      // Set it again: the board may have been read during the request.
      this.#star(favorite);
      // Emitting from a destroyed component throws in Angular. Here that would land in the catch
      // block and report a failure although the star was saved.
      if (!this.#life.destroyed) this.orderDeals.emit(true);
    } catch (error) {
      // Sets back the star alone, so other changes that reached the deal during the request are
      // kept.
      this.#star(!favorite);
      const full = RequestError.from(error).message === dealRefusals.tooManyFavorites;
      this.#notices.error(full ? 'deal_update_favorite_error' : 'deal_update_error');
    }
    // Reached after success and failure alike, as the catch block doesn't throw again.
    this.saving.set(false);
  }

  /**
   * Copies the deal instead of changing it, since the signal notices only a new object.
   */
  #star(favorite: boolean): void {
    if (!this.#life.destroyed) this.deal.update((deal) => ({ ...deal, favorite }));
  }

  /**
   * Joins the translated words around the count: 1 takes the first key, 3 the second, and 0 gives
   * an empty text.
   */
  #has(count: number, one: string, several: string): string {
    const [has, what] = ['deal_has', count === 1 ? one : several].map((key) => this.#texts.getTranslation(key));
    return count ? `${has} ${count} ${what}` : '';
  }
}
