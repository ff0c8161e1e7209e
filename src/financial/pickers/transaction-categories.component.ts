/*
 * Offers the financial categories, searchable, and closes the screen with the choice: one
 * category, or an array in multiple mode. The list is the opener's or is loaded from the service,
 * then extended for landlord accounts, and find turns it into rows for the kinds in question.
 * SearchedChoicesComponent calls find with the typed text and reports choices to choose. Adding a
 * subcategory drops the opener's list, so the next one comes from the service.
 */
import { booleanAttribute, Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { of } from 'rxjs';
import { TranslateUtils } from '#core/language/translate-utils';
import { LARGE } from '#core/navigation/modal-sizes';
import type { ResultOf } from '#core/navigation/names';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { noticeComplaints } from '#widgets/forms/notice-complaints';
import { FinancialCategoriesService } from '../financial-categories.service';
import {
  type FinancialCategory,
  type FinancialCategoryList,
  fillFinancialCategory,
  withManagementFee,
} from '../financial-category';
import type { FinancialCategoryTypeEnum } from '../financial-enums';
import { FinancialRights } from '../financial-rights.service';
import { categoryChoices, kindsToShow } from './category-choices';
import { type SearchedChoice, SearchedChoicesComponent } from './searched-choices.component';

/**
 * A single shared object, because choose recognizes this row by identity. A second call of
 * fillFinancialCategory would give an object that is treated as an ordinary category.
 */
const ALL = fillFinancialCategory();

/** Picks the category of an entry, or several for a filter. */
@Component({
  selector: 'transaction-categories',
  imports: [ReadingNoteComponent, SearchedChoicesComponent, TranslatePipe],
  template: `
    <h2 class="visually-hidden">{{ 'category' | translate }}</h2>
    @if (landlordAccount()) {
      <label>
        {{ 'change_to_revenues' | translate }}
        <input
          type="checkbox"
          role="switch"
          [checked]="revenues()"
          [disabled]="disableRevenues()"
          (change)="revenues.set(!revenues())"
        />
      </label>
    }
    @if (list.error()) {
      <reading-note failure="financial_category_error_get" (again)="list.reload()" />
    } @else {
      <searched-choices
        [label]="'category' | translate"
        [find]="find()"
        [selected]="selected()"
        [busy]="list.isLoading()"
        (chosen)="choose($event)"
      />
    }
    <footer>
      @if (offersAdd()) {
        <button type="button" class="text-link" (click)="addSubcategory()">
          {{ 'financial_subcategory_add' | translate }}
        </button>
      }
      @if (multipleSelectEnabled()) {
        <button type="button" class="button main" [disabled]="!selected().length" (click)="screen.close(selected())">
          {{ 'ok' | translate }}
        </button>
      }
    </footer>
  `,
  styleUrl: './picker.css',
  styles: `
    :host {
      inline-size: min(340px, 100vw - 16px);
      block-size: min(480px, 70dvh);
    }
    label {
      display: flex;
      align-items: center;
      justify-content: space-between;
      padding: 12px 16px 0;
    }
    .text-link {
      margin-inline: 4px auto;
    }
  `,
})
export class TransactionCategoriesComponent {
  readonly categories = input<FinancialCategoryList>();
  readonly categoryType = input<FinancialCategoryTypeEnum>();
  readonly transactionType = input<string>();
  /**
   * Left undefined it counts as true: only an explicit false hides the button, as offersAdd shows.
   */
  readonly showButtonAdd = input<boolean>();
  readonly multipleSelectEnabled = input(false, { transform: booleanAttribute });
  readonly filterAll = input(false, { transform: booleanAttribute });
  readonly disableRevenues = input(false, { transform: booleanAttribute });
  readonly landlordAccount = input(false, { transform: booleanAttribute });
  readonly screen = inject<Screen<ResultOf<'TransactionCategoriesComponent'>>>(Screen);

  readonly #service = inject(FinancialCategoriesService);
  readonly #navigation = inject(Navigation);
  readonly #texts = inject(TranslateUtils);
  readonly #rights = inject(FinancialRights);
  /**
   * A writable copy of the input, which addSubcategory can empty. A new list from the opener
   * replaces it again.
   */
  readonly #given = linkedSignal(this.categories);
  readonly #none = fillFinancialCategory({
    subcategory: this.#texts.getTranslation('transaction_destination_account_none'),
  });

  protected readonly list = rxResource({
    // The list is wrapped in an object because a resource whose params are undefined stays idle;
    // without the wrapper, nothing would load when the opener gives no list.
    params: () => ({ given: this.#given() }),
    stream: ({ params: { given } }) => (given ? of(given) : this.#service.getList()),
  });
  /**
   * Used in multiple mode only, in the order of choosing. It becomes the result on OK, which is
   * disabled while this is empty.
   */
  protected readonly selected = signal<FinancialCategory[]>([]);
  /** A landlord's expense is a revenue of the agency. */
  protected readonly revenues = linkedSignal(() => this.transactionType() === 'expense' && !this.disableRevenues());
  protected readonly offersAdd = computed(() => this.showButtonAdd() !== false && this.#rights.mayWrite());
  readonly #kinds = computed(() =>
    kindsToShow(
      {
        categoryType: this.categoryType(),
        transactionType: this.transactionType(),
        landlordAccount: this.landlordAccount(),
      },
      this.revenues(),
    ),
  );
  readonly #lines = computed(() => {
    // hasValue() comes first, as there may be no value to read while the list loads or after a
    // failure. find then returns no rows.
    const list = this.list.hasValue() ? this.list.value() : undefined;
    if (!list || !this.landlordAccount()) return list;
    const names = [this.#texts.getTranslation('financial_revenues'), this.#texts.getTranslation('management_fee')];
    return withManagementFee(list, names[0]!, names[1]!);
  });
  /**
   * Gives a new function whenever the list or the kinds change, which makes the rows below the
   * search box follow, for example after the revenues switch.
   */
  protected readonly find = computed(() => {
    const [list, kinds] = [this.#lines(), this.#kinds()];
    return (search: string) => (list ? this.#choices(list, kinds, search) : []);
  });

  constructor() {
    noticeComplaints(
      () => ({ text: this.list.error() ? 'financial_category_error_get' : '', count: 0 }),
      this.list.isLoading,
    );
  }

  #choices(
    list: FinancialCategoryList,
    kinds: readonly FinancialCategoryTypeEnum[],
    search: string,
  ): SearchedChoice<FinancialCategory>[] {
    // Tells the kinds apart only where several are shown. With two kinds, a revenue gets the
    // translation of "income" and " · " in front; with one kind, the prefix is empty.
    const prefix = (kind: FinancialCategoryTypeEnum): string =>
      kinds.length > 1 ? `${this.#texts.getTranslation(kind === 'revenue' ? 'income' : 'expense')} · ` : '';
    const found = kinds.flatMap((kind) => categoryChoices(list[kind] ?? {}, search, prefix(kind)));
    // The fixed rows below belong to the unfiltered list. If they stayed during a search, Enter
    // would take one of them instead of the first match.
    if (search.trim()) return found;
    return [
      ...(this.filterAll() ? [{ text: this.#texts.getTranslation('filter-all'), value: ALL }] : []),
      ...(this.multipleSelectEnabled() ? [] : [{ text: this.#none.subcategory, value: this.#none }]),
      ...found,
    ];
  }

  /**
   * The row for all closes with an empty array in either mode, which differs from undefined.
   * Otherwise multiple mode toggles: with A and B selected, choosing A leaves B, and choosing A
   * again gives B, A.
   */
  protected choose(line: FinancialCategory): void {
    if (line === ALL) this.screen.close([]);
    else if (!this.multipleSelectEnabled()) this.screen.close(line);
    else
      this.selected.update((lines) => (lines.includes(line) ? lines.filter((one) => one !== line) : [...lines, line]));
  }

  /** The settings open above the form, so nothing typed is lost. */
  protected async addSubcategory(): Promise<void> {
    await this.#navigation.openModal('settings/financial-categories', { categoryType: this.#kinds()[0] }, LARGE);
    // The selection is matched by identity, and a newly loaded list may hold other objects for the
    // same categories, so old choices could remain in the result without a check in the list.
    this.selected.set([]);
    // Emptying the given list changes the params, which loads from the service by itself. Calling
    // reload() with a given list would only return that same list. Without one the params stay
    // equal, so reload() is needed.
    if (this.#given()) this.#given.set(undefined);
    else this.list.reload();
  }
}
