/*
 * Edits a working copy of the cash book's filter and hands the result back through the screen that
 * shows it. The controls write into `draft` by way of `change`, and what they display is computed
 * from `draft` again, so the template holds no filter state of its own. Applying closes with the
 * fields that have content, clearing closes with an empty object, and closing passes no value,
 * which lets the opener tell an emptied filter from an abandoned one.
 */
import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, of } from 'rxjs';
import { Screen } from '#core/navigation/screen';
import type { TransactionType } from '#core/user/user-rules';
import { OptionChipsComponent } from '#widgets/forms/option-chips.component';
import { PickFieldComponent } from '#widgets/forms/pick-field.component';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import { FilterPanelComponent } from '#widgets/list-pane/filter-panel.component';
import { ChosenChipsComponent } from '#widgets/lists/chosen-chips.component';
import { paymentMethods } from '../financial-enums';
import type { FinancialTransactionFilter } from '../financial-transaction';
import { FinancialTransactionsService } from '../financial-transactions.service';
import { categoryPicker } from '../pickers/category-picker';

/** Fields with fixed options. `names` maps each value to its translation key. */
const CHOICES = [
  {
    field: 'transaction_type',
    label: 'type',
    all: 'transaction_type_all',
    names: { income: 'income', expense: 'expense', transference: 'transference' },
  },
  {
    field: 'status',
    label: 'status',
    all: 'all',
    names: { paid: 'paid', pending: 'transaction_open', overdue: 'transaction_overdue' },
  },
  {
    field: 'repeat_type',
    label: 'transaction_repetition',
    all: 'all',
    names: { unique: 'transaction_unique', recurrent: 'transaction_recurrent', installment: 'transaction_installment' },
  },
] as const;
/**
 * The union of the three entries. Because `CHOICES` is `as const`, `field` keeps its literal names
 * and can index the filter with type checking.
 */
type Choice = (typeof CHOICES)[number];
/**
 * Shown, disabled, when there are no tags to choose from, which includes a failed request.
 */
const NO_TAGS = { name: 'not_found', reference: '', disabled: true };

/** The filter of the cash book. Closes with the fields that the user has set. */
@Component({
  selector: 'transaction-filter',
  imports: [
    ChosenChipsComponent,
    FilterPanelComponent,
    OptionChipsComponent,
    PickFieldComponent,
    SelectFieldComponent,
    TranslatePipe,
  ],
  template: `
    <filter-panel [clearable]="true" (applied)="apply()" (cleared)="screen.close({})" (closed)="screen.close()">
      @for (part of choices(); track part.choice.field) {
        <option-chips
          translated
          [label]="part.choice.label | translate"
          [options]="part.options"
          [value]="part.value"
          (valueChange)="choose(part.choice, $event)"
        />
      }
      <div>
        <pick-field [label]="'category' | translate" (pick)="pickCategories($event)" />
        <chosen-chips [names]="draft().subcategory ?? []" (removed)="removeCategory($event)" />
      </div>
      <select-field
        [label]="'tags' | translate"
        [items]="tags()"
        [value]="draft().tags?.[0] ?? 'filter_all'"
        (chosen)="change({ tags: $event.reference ? [$event.reference] : [] })"
      />
      <option-chips
        multiple
        translated
        [label]="'payment_method' | translate"
        [options]="methods"
        [value]="$any(draft().payment_method ?? null)"
        (valueChange)="change({ payment_method: $any($event) })"
      />
    </filter-panel>
  `,
})
export class TransactionFilterComponent {
  readonly filter = input.required<FinancialTransactionFilter>();
  /** The transaction types that the user may see. */
  readonly kinds = input.required<readonly TransactionType[]>();
  readonly screen = inject<Screen<FinancialTransactionFilter>>(Screen);

  readonly #chooseCategories = categoryPicker();
  protected readonly methods = paymentMethods;
  /**
   * Without `catchError`, a failed request would make every read of this signal throw and break
   * the template; so a failure counts as an empty list.
   */
  readonly #knownTags = toSignal(
    inject(FinancialTransactionsService)
      .getTags()
      .pipe(catchError(() => of([]))),
    { initialValue: [] },
  );
  protected readonly tags = computed(() => {
    const tags = this.#knownTags().map((name) => ({ name, reference: name }));
    return [{ name: 'filter_all', reference: '' }, ...(tags.length ? tags : [NO_TAGS])];
  });
  /**
   * Can be written locally, but starts again from `filter` when that input changes. At first it is
   * the very object of the opener, so edits must replace it and never mutate it.
   */
  protected readonly draft = linkedSignal(this.filter);
  /**
   * The chips work with translation keys, the filter with values: a draft with status `pending`
   * shows `transaction_open` as chosen.
   */
  protected readonly choices = computed(() =>
    CHOICES.map((choice) => {
      const names: Record<string, string> = choice.names;
      const offered = choice.field === 'transaction_type' ? this.kinds() : Object.keys(names);
      // The "all" option makes sense only beside two or more values. If `kinds` is just `income`,
      // the single option is `income`, and the fallback to `options[0]` shows it as chosen
      // although the draft has no type.
      const options = [...(offered.length > 1 ? [choice.all] : []), ...offered.map((name) => names[name]!)];
      return { choice, options, value: names[this.draft()[choice.field] ?? ''] ?? options[0]! };
    }),
  );

  protected choose({ field, names }: Choice, chosen: unknown): void {
    // Turns the key back into its value, so `transaction_overdue` becomes `overdue`. The "all"
    // keys match no entry and give undefined, which lifts the restriction.
    this.change({ [field]: Object.entries(names).find(([, name]) => name === chosen)?.[0] });
  }

  /** `category` and `subcategory` are parallel lists. */
  protected async pickCategories(element: Element): Promise<void> {
    const { transaction_type, category = [], subcategory = [] } = this.draft();
    // Transferences are left out, so `other` is set only if the user may see both remaining kinds.
    // With `expense` and `transference`, `one` is `expense` and the picker is limited to it; with
    // `income` and `expense` it stays unlimited unless the draft names a type.
    const [one, other] = this.kinds().filter((kind) => kind !== 'transference');
    const transactionType = transaction_type ?? (other ? undefined : one);
    const params = { transactionType, multipleSelectEnabled: true, showButtonAdd: false };
    // The picker's result may be nothing, one line or a list; wrapping and flattening turns each
    // into a list. Lines already in the filter are dropped by comparing both names, since two
    // categories can have subcategories of the same name.
    const lines = [(await this.#chooseCategories(params, { element })) ?? []]
      .flat()
      .filter((line) => !subcategory.some((name, i) => name === line.subcategory && category[i] === line.name));
    this.change({
      category: [...category, ...lines.map((line) => line.name)],
      subcategory: [...subcategory, ...lines.map((line) => line.subcategory)],
    });
  }

  protected removeCategory(index: number): void {
    const { category, subcategory } = this.draft();
    // Both lists lose the same index, or the later pairs would shift against each other.
    // `toSpliced` copies, so arrays shared with the opener's filter stay intact.
    this.change({ category: category?.toSpliced(index, 1), subcategory: subcategory?.toSpliced(index, 1) });
  }

  protected change(changes: FinancialTransactionFilter): void {
    // A shallow merge: a list in `changes` replaces the old one entirely, so callers pass complete
    // lists.
    this.draft.update((filter) => ({ ...filter, ...changes }));
  }

  protected apply(): void {
    // Keeps values that have a length above zero: `{ status: 'paid', tags: [], repeat_type:
    // undefined }` closes with `{ status: 'paid' }`. A number or boolean has no length and would
    // be dropped too.
    this.screen.close(Object.fromEntries(Object.entries(this.draft()).filter(([, value]) => value?.length)));
  }
}
