/*
 * Edits the access data of the bank account and how its transactions are booked. Most fields are
 * bound straight to the form tree, but the category of the bank's fees is picked in a popover and
 * written by hand. The categories for that popover are read as soon as the component is created.
 * The resulting signal has three states: undefined while reading, null after a failure, and
 * otherwise the list. A failed read is reported at once, and again whenever the user tries to pick
 * without a list.
 */
import { Component, computed, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import type { FieldTree } from '@angular/forms/signals';
import { catchError, of } from 'rxjs';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { FinancialCategoriesService } from '#financial/financial-categories.service';
import { InputValueCurrencyComponent } from '#widgets/fields/input-value-currency.component';
import type { PJBank } from '../../integration';
import { SECTION_PARTS } from '../section-parts';
import { LinkedAccountComponent } from './linked-account.component';

/** The agency's account at the digital bank, and the categories for its transactions. */
@Component({
  selector: 'integration-pjbank',
  imports: [InputValueCurrencyComponent, LinkedAccountComponent, SECTION_PARTS],
  template: `
    @let entry = PJBank();
    <form-section heading="integration_access">
      <div class="row">
        <select-field
          [label]="'pjbank_account_type' | translate"
          [items]="accountTypes"
          [formField]="entry.account_type"
        />
        <input-field [label]="'pjbank_credential' | translate" [formField]="entry.credential" />
      </div>
      <div class="row">
        <partner-key [key]="entry.api_key" />
        <partner-key label="pjbank_webhook_key" hint="" [key]="entry.webhook_key" />
      </div>
    </form-section>
    <form-section heading="pjbank_booking">
      <div class="row">
        <linked-account [account]="entry.account" />
        <picked-field
          [label]="'pjbank_fee_category' | translate"
          [text]="feeCategory()"
          [loading]="categories() === undefined"
          [holds]="entry.categories"
          (pick)="selectCategory($event)"
        />
      </div>
      <div class="row">
        <input-value-currency [label]="'pjbank_transference_fee' | translate" [formField]="entry.transference_fee" />
        <input-value-currency
          [label]="'pjbank_transference_split' | translate"
          [formField]="entry.transference_split"
        />
      </div>
    </form-section>
  `,
  styleUrl: '../section.css',
})
export class IntegrationPjbankComponent {
  readonly PJBank = input.required<FieldTree<PJBank>>();

  readonly #navigation = inject(Navigation);
  /**
   * Must stay above `categories`, which subscribes while the fields are being initialised and
   * reports a failure through this service.
   */
  readonly #notices = inject(NoticeService);
  protected readonly accountTypes = ['digital_account', 'receipt_account'];
  /** Null if they couldn't be read. */
  protected readonly categories = toSignal(
    inject(FinancialCategoriesService)
      .getList()
      .pipe(catchError(() => of(this.#tellNoCategories()))),
  );
  /**
   * Joins the parts that exist: name 'Fees' with subcategory 'Bank' gives 'Fees · Bank', and the
   * name alone gives 'Fees'. Without a stored category the text is empty.
   */
  protected readonly feeCategory = computed(() => {
    const category = this.PJBank().categories().value()['bank_fee'];
    return [category?.name, category?.['subcategory']].filter(Boolean).join(' · ');
  });

  protected async selectCategory(element: Element): Promise<void> {
    const categories = this.categories();
    // Covers both undefined and null, so the popover never opens without a list. An empty list
    // passes, as an array is truthy.
    if (!categories) return void this.#tellNoCategories();
    const chosen = await this.#navigation.openPopover(
      'TransactionCategoriesComponent',
      { categories, categoryType: 'expense' },
      { element, style: 'transaction-categories-popover' },
    );
    // Accepts a single category, an array or nothing: A becomes [A], [A, B] stays as it is, and
    // undefined becomes []. The first entry is taken, here A, or undefined for an empty list.
    const [category] = [chosen ?? []].flat();
    // Nothing chosen changes nothing, but a chosen category without a name clears the stored one
    // by writing null. Otherwise a shallow copy is stored, so the form doesn't share the object
    // with the list.
    if (category)
      this.PJBank()
        .categories()
        .value.set({ bank_fee: category.name ? { ...category } : null });
  }

  /**
   * Returns null so that the stream above can use the result as its fallback value, which marks
   * the list as unreadable.
   */
  #tellNoCategories(): null {
    this.#notices.error('financial_category_error_get', { duration: 2000 });
    return null;
  }
}
