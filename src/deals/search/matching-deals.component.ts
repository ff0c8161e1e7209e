/*
 * Lists the deals found at one agency or network and adds further pages on request. The parent
 * passes the first page; local copies of its deals and cursor grow with each page and start again
 * when the parent passes another reply. Paging repeats the parent's question with the current
 * cursor. Clicks are only reported upwards, by key, because the parent knows the database of the
 * deal.
 */
import { Component, inject, input, linkedSignal, output, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { NoticeService } from '#core/notices/notice.service';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { CurrentUserService } from '#core/user/current-user.service';
import { type Deal, fillDeal } from '../deal';
import type { FoundDeals } from '../deal-board';
import { DealService } from '../deal.service';
import { DealItemCardComponent } from '../inputs/deal-item-card.component';
import { mayChangeDeal } from '../inputs/deal-rights';

/** The matching deals of one agency or network. */
@Component({
  selector: 'matching-deals',
  imports: [DealItemCardComponent, TranslatePipe],
  template: `
    @if (network(); as group) {
      <h3>{{ group.name }} ({{ found().count }})<i class="icon" aria-hidden="true">keyboard_arrow_right</i></h3>
    }
    @for (deal of deals(); track deal.db_key) {
      <deal-item-card
        [deal]="deal"
        [network]="network()"
        [showFavorite]="!network() && mayChange(deal)"
        (openDeal)="opened.emit(deal.db_key)"
      />
    }
    @if (network(); as group) {
      <span [id]="group.database" [class.spinner]="loading()"></span>
    }
    <!-- Without its database, the next page would be the agency's own. -->
    @if (cursor() && (!network() || network()?.database)) {
      <button type="button" class="button" [attr.aria-busy]="loading()" (click)="loadMoreDeals()">
        {{ 'view_more' | translate }}
      </button>
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(260px, 1fr));
      gap: 8px;
    }
    :host(:empty) {
      display: none;
    }
    h3 {
      display: flex;
      align-items: center;
      margin: 0;
      font-size: 1em;
    }
    [id]:not(.spinner) {
      display: none;
    }
    h3,
    .spinner,
    .button {
      grid-column: 1 / -1;
    }
  `,
})
export class MatchingDealsComponent {
  /** The first page. */
  readonly found = input.required<FoundDeals>();
  /**
   * Must be the question that led to the first page, since the cursor continues that search.
   */
  readonly question = input.required<{ propertyId: string; interest: 'buy' | 'rent'; database?: string }>();
  /**
   * Unset for the agency's own deals. If it is set, a heading is shown and favorites are hidden.
   */
  readonly network = input<{ name: string; database: string }>();
  /** Emits the key of the clicked deal. */
  readonly opened = output<string>();

  readonly #service = inject(DealService);
  readonly #notices = inject(NoticeService);
  readonly #uid = inject(CurrentUserService).authUser?.uid ?? '';
  readonly #rules = inject(PermissionStoreService).rules;
  protected readonly deals = linkedSignal(() => this.found().deals.map(fillDeal));
  /**
   * Falsy when there is nothing more to load, which also removes the button.
   */
  protected readonly cursor = linkedSignal(() => this.found().cursor);
  protected readonly loading = signal(false);

  protected mayChange(deal: Deal): boolean {
    // The rules are read as a signal, so the cards are updated when permissions change. The user's
    // id is read once, on creation.
    return mayChangeDeal(this.#rules(), this.#uid, deal);
  }

  protected async loadMoreDeals(): Promise<void> {
    // The button is only marked as busy, not disabled, so a second click could otherwise request
    // the same page twice.
    if (this.loading()) return;
    const { propertyId, interest, database } = this.question();
    this.loading.set(true);
    try {
      const next = await firstValueFrom(
        this.#service.getDealsMatch(propertyId, interest, this.cursor(), this.network()?.database, database),
      );
      // Pages may overlap, and the template tracks deals by key. With a and b on screen, a page of
      // b and c adds only c.
      const known = new Set(this.deals().map((deal) => deal.db_key));
      this.deals.update((deals) => [...deals, ...next.deals.filter((deal) => !known.has(deal.db_key)).map(fillDeal)]);
      // Moved on only after success, so after a failure the button requests the same page again.
      this.cursor.set(next.cursor);
    } catch {
      this.#notices.error('deal_list_error');
    }
    this.loading.set(false);
  }
}
