/*
 * Lets the user search for a target subcategory and sends the move to the server. The choice in
 * `categorySelected` drives the sentence at the top, the marked line and the main button.
 * `moveTransactions` closes the modal only after the server has accepted; after a failure it stays
 * open with the choice kept, so the user can try again.
 */
import { Component, computed, inject, input, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { FinancialCategoriesService } from '../financial-categories.service';
import type { FinancialCategory, FinancialCategoryGroups } from '../financial-category';
import { type SearchedChoice, SearchedChoicesComponent } from '../pickers/searched-choices.component';

/** Moves all transactions of a subcategory to another one. */
@Component({
  selector: 'move-transactions',
  imports: [PageHeaderComponent, SearchedChoicesComponent, TranslatePipe],
  template: `
    <page-header [title]="'financial_move_transactions' | translate" />
    @let from = currentFinancialCategory().subcategory;
    <p aria-live="polite">
      @if (categorySelected(); as target) {
        {{ 'financial_move_from_to' | translate: { from, to: target.subcategory } }}
      } @else {
        {{ 'financial_move_from' | translate: { from } }}
      }
    </p>
    <searched-choices
      checksAll
      selectedClass="category-selected"
      [label]="'subcategory' | translate"
      [find]="find()"
      [selected]="[categorySelected()]"
      (chosen)="categorySelected.set($event)"
    />
    <footer>
      <button type="button" class="button" (click)="screen.close()">{{ 'cancel' | translate }}</button>
      <button
        type="button"
        class="button main"
        [disabled]="!categorySelected()"
        [attr.aria-busy]="showLoading()"
        (click)="moveTransactions()"
      >
        <i class="icon" [class.turning]="showLoading()" aria-hidden="true">{{
          showLoading() ? 'autorenew' : 'check'
        }}</i>
        {{ 'financial_move' | translate }}
      </button>
    </footer>
  `,
  styleUrl: '../pickers/picker.css',
  styles: `
    :host {
      block-size: 640px;
    }
    p {
      min-block-size: 2lh;
      margin: 12px 16px 0;
      color: var(--ink-second);
    }
  `,
})
export class MoveTransactionsComponent {
  /**
   * The source of the move. The service receives this whole line, but only the `db_id` of the
   * target.
   */
  readonly currentFinancialCategory = input.required<FinancialCategory>();
  /**
   * Category names with their lines. The categories page passes the groups of its current tab, so
   * an expense can't be moved to a revenue there.
   */
  readonly categoriesGroups = input.required<FinancialCategoryGroups>();

  readonly #service = inject(FinancialCategoriesService);
  readonly #notices = inject(NoticeService);
  protected readonly screen = inject(Screen);
  protected readonly categorySelected = signal<FinancialCategory | undefined>(undefined);
  protected readonly showLoading = signal(false);
  /**
   * Gives the list a search function, and a new one only when the groups change. Each category
   * becomes a heading without a value, followed by its matching lines, ignoring case. With "Home"
   * holding "Rent" and "Power", searching "re" gives the heading "Home" and then "Rent". Headings
   * remain without matches, an empty search finds all named lines, and lines without a subcategory
   * never appear.
   */
  protected readonly find = computed(() => {
    const groups = Object.entries(this.categoriesGroups());
    return (search: string): SearchedChoice<FinancialCategory>[] =>
      groups.flatMap(([text, lines]) => [
        { text },
        ...lines
          .filter(({ subcategory: name }) => name && name.toLowerCase().includes(search.toLowerCase()))
          .map((value) => ({ text: value.subcategory, value })),
      ]);
  });

  protected async moveTransactions(): Promise<void> {
    const target = this.categorySelected();
    // The button is marked as busy but not disabled during the request, so this check is what
    // keeps a second click from sending the move twice.
    if (!target || this.showLoading()) return;
    this.showLoading.set(true);
    try {
      await firstValueFrom(this.#service.moveTransactions(this.currentFinancialCategory(), target.db_id));
      this.screen.close();
    } catch {
      this.#notices.error('financial_category_error_move_transactions');
    } finally {
      // Runs after success and failure alike; otherwise a failed move would block every further
      // attempt at the check above.
      this.showLoading.set(false);
    }
  }
}
