/*
 * Shows the categories of the chosen tab with their subcategories and runs the actions on them.
 * Everything displayed derives from one reading, `list`, narrowed by the current tab. Adding and
 * editing share `#edit`, which collects the input in a popover; it and `#delete` send their
 * requests through `#write`, which reads the list again after a success and shows a notice after a
 * failure. Moving transactions is left to a modal that gets the groups of the current tab.
 */
import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom, type Observable, switchMap } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { SLIM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { Merging } from '#core/notices/merging.service';
import { NoticeService } from '#core/notices/notice.service';
import { KeptReading } from '#core/requests/reading';
import { type Tab, TabBarComponent } from '#widgets/details/tab-bar.component';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { PopoverMenuComponent } from '#widgets/popovers/popover-menu.component';
import { FinancialCategoriesService } from '../financial-categories.service';
import { type FinancialCategory, fillFinancialCategory } from '../financial-category';
import type { FinancialCategoryTypeEnum } from '../financial-enums';
import { FinancialRights } from '../financial-rights.service';
import { refusalTexts } from '../refusals';

/** The agency's categories of expenses and revenues. Subcategories are edited here. */
@Component({
  selector: 'financial-categories-page',
  imports: [ItemEmptyMessageComponent, PageHeaderComponent, ReadingNoteComponent, TabBarComponent, TranslatePipe],
  templateUrl: './financial-categories.page.html',
  styleUrl: './financial-categories.page.css',
})
export class FinancialCategoriesPage {
  readonly categoryType = input<FinancialCategoryTypeEnum>();
  /** Inputs that every settings page receives from the administrator's page. */
  readonly pageOrigin = input<string>();
  readonly accountType = input<string>();

  readonly #refusalOf = refusalTexts();
  readonly #service = inject(FinancialCategoriesService);
  readonly #merging = inject(Merging);
  readonly #navigation = inject(Navigation);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  readonly #rights = inject(FinancialRights);

  protected readonly tabs: Tab[] = [
    { value: 'expense', name: 'financial_expenses' },
    { value: 'revenue', name: 'financial_revenues' },
  ];
  protected readonly mayWrite = computed(() => this.#rights.mayWrite());
  protected readonly list = new KeptReading(() => this.#service.getList(), 'financial_category_error_get', {
    duration: 2000,
  });
  /**
   * Follows the `categoryType` input and falls back to expenses. A tab chosen by the user holds
   * until the input changes.
   */
  protected readonly categoryCurrentTab = linkedSignal(() => this.categoryType() ?? 'expense');
  /**
   * Maps each category name to its lines, and is empty as long as the list has no value.
   */
  readonly #groups = computed(() => this.list.value()?.[this.categoryCurrentTab()] ?? {});
  /**
   * Lines without a subcategory are left out, but their category stays, with an empty list if it
   * has no others.
   */
  protected readonly categories = computed(() =>
    Object.entries(this.#groups()).map(([name, lines]) => ({ name, lines: lines.filter((line) => line.subcategory) })),
  );

  protected showKind(kind: string): void {
    // Narrows the tab bar's plain string to the two known kinds; whatever isn't `revenue` counts
    // as `expense`.
    this.categoryCurrentTab.set(kind === 'revenue' ? kind : 'expense');
  }

  protected add(name: string, event: Event): Promise<void> {
    const line = fillFinancialCategory({ name, category_type: this.categoryCurrentTab() });
    return this.#edit(line, event.currentTarget as Element);
  }

  protected async showSubcategoryOptions(event: Event, line: FinancialCategory): Promise<void> {
    // Must be read before the first `await`: the browser resets `currentTarget` once the event has
    // been dispatched, and the edit popover needs the element later.
    const element = event.currentTarget as Element;
    const items = [
      { name: 'edit', icon: 'edit', enabled: true },
      { name: 'financial_move_transactions', icon: 'drive_file_move', enabled: true },
      { name: 'delete', icon: 'delete', enabled: this.#rights.mayDelete() },
    ];
    // Dismissing the menu gives no item, so none of the branches below runs.
    const item = await this.#navigation.openPopover(PopoverMenuComponent, { items }, { element });
    if (item?.name === 'edit') await this.#edit(line, element);
    if (item?.name === 'delete') await this.#delete(line);
    if (item?.name === 'financial_move_transactions')
      await this.#navigation.openModal(
        'MoveTransactionsComponent',
        { currentFinancialCategory: line, categoriesGroups: this.#groups() },
        SLIM,
      );
  }

  /** Opens the popover again with the typed text if the server refuses it. */
  async #edit(financialCategory: FinancialCategory, element: Element, before = financialCategory): Promise<void> {
    // An existing line is recognised by its `db_id`, here for the popover's title and below for
    // the choice between update and create.
    const popoverState = financialCategory.db_id ? 'edit' : 'new';
    const line = await this.#navigation.openPopover(
      'FinancialSubcategoryLayerComponent',
      { popoverState, financialCategory, categories: Object.keys(this.#groups()) },
      { element },
    );
    // Cancelling ends here. It is also the user's way out of the repeated attempts after a
    // refusal.
    if (!line) return;
    // Merge the edit into the latest stored line: a colleague may have renamed its category meanwhile.
    const request = line.db_id
      ? this.#service
          .get(line.db_id)
          .pipe(switchMap((now) => this.#service.update(this.#merging.over(line, before, now))))
      : this.#service.create(line);
    // The typed line becomes the popover's new content, while `before` stays the line as first
    // opened. If "Rent" was changed to "Rents" and refused, the next popover shows "Rents", but
    // the merge still compares with "Rent" and recognises the edit.
    if (!(await this.#write(request, 'financial_subcategory_not_saved'))) await this.#edit(line, element, before);
  }

  async #delete({ db_id, subcategory }: FinancialCategory): Promise<void> {
    const question = { title: 'financial_subcategory_delete', params: { name: subcategory } };
    // The result of `#write` isn't needed: after a failure the line simply stays in the list, and
    // the notice has been shown.
    if (await this.#dialogs.confirmDeletion(question))
      await this.#write(this.#service.delete(db_id), 'financial_subcategory_not_deleted');
  }

  /**
   * Reports failure as false instead of throwing, so that `#edit` can offer the text again. In an
   * update this covers the preceding `get` as well, because the whole chain is subscribed to here.
   */
  async #write(request: Observable<unknown>, failure: string): Promise<boolean> {
    try {
      // `firstValueFrom` also rejects if the request completes without emitting, so a write has to
      // emit a value to count as successful.
      await this.#dialogs.during(firstValueFrom(request));
      // Not awaited: the write has succeeded already, and the caller needn't wait for the new
      // list.
      void this.list.again();
      return true;
    } catch (error) {
      this.#notices.error(this.#refusalOf(error, failure), { duration: 5000 });
      return false;
    }
  }
}
