/*
 * Shows the title and favorite star of a deal, and builds its menu when the user opens it.
 * Favorites are saved here through `OpenedDeal`, and reopening or creating a lease is left to
 * `DealClosing`. Editing and deleting are only emitted, for the parent to carry out.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { TranslateUtils } from '#core/language/translate-utils';
import { Navigation } from '#core/navigation/navigation.service';
import { RecordButtonsComponent } from '#widgets/details/record-buttons.component';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { PopoverMenuComponent } from '#widgets/popovers/popover-menu.component';
import type { DealDetails } from '../../deal';
import { DealClosing } from '../deal-closing.service';
import { OpenedDeal } from '../opened-deal.service';

/** The bar above a deal: its title, the favorite star, and the actions. */
@Component({
  selector: 'deal-toolbar',
  imports: [PageHeaderComponent, RecordButtonsComponent],
  template: `
    <page-header class="toolbar" [title]="dealTitle()">
      @if (dealDetails()?.deal; as deal) {
        <record-buttons
          [favorite]="deal.status === 'in progress' && !opened.isRevision() ? !!deal.favorite : undefined"
          [canWrite]="opened.canWrite()"
          [menuReady]="opened.canWrite()"
          (favoriteChange)="updateDeal($event)"
          (menuOpened)="showSubmenu($event)"
        />
      }
    </page-header>
  `,
  styles: `
    page-header {
      min-block-size: calc(56px + env(safe-area-inset-top));
    }
  `,
})
export class DealToolbarComponent {
  /** Undefined until the deal has been read. */
  readonly dealDetails = input<DealDetails>();
  readonly edit = output();
  readonly delete = output();

  protected readonly opened = inject(OpenedDeal);
  readonly #closing = inject(DealClosing);
  readonly #navigation = inject(Navigation);
  readonly #texts = inject(TranslateUtils);

  /**
   * Uses `||`, so that an empty title falls back as well, to the word for a deal or a card.
   */
  protected readonly dealTitle = computed(
    () => this.dealDetails()?.deal.title || this.#texts.getTranslation(this.opened.word('deal', 'card')),
  );

  /**
   * The star has its own texts for success and failure; `save` shows them and reverts the star if
   * it is refused.
   */
  protected updateDeal(favorite: boolean): void {
    void this.opened.save({ favorite }, { text: 'deal_updated', failure: 'deal_update_error' });
  }

  protected async showSubmenu(event: Event): Promise<void> {
    const { status, interest } = this.opened.deal();
    const deletes = this.opened.canDelete();
    // Entries that aren't offered are left out, while those offered but not enabled stay in the
    // list. For a won vacation rental and a user with `read_write`, the menu has all four, with
    // "delete" and "create_lease" not enabled. A deal without an interest, or one to buy, gets no
    // lease entry.
    const items = [
      { name: 'edit', icon: 'edit', offered: true, enabled: true, run: () => this.edit.emit() },
      { name: 'delete', icon: 'delete', offered: true, enabled: deletes, run: () => this.delete.emit() },
      {
        name: 'reopen',
        icon: 'refresh',
        offered: status !== 'in progress',
        enabled: true,
        run: () => void this.#closing.reopen(),
      },
      {
        name: 'create_lease',
        icon: 'vpn_key',
        offered: !!interest && interest !== 'buy',
        enabled: deletes && this.#closing.erpEnabled(),
        run: () => void this.#closing.createLease(),
      },
    ].filter(({ offered }) => offered);
    const item = await this.#navigation.openPopover(
      PopoverMenuComponent,
      { items },
      { event, style: 'popover-default' },
    );
    // The action starts only after the popover has returned the entry. Closing it without a choice
    // gives undefined, and nothing runs.
    item?.run();
  }
}
