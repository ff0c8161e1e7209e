/*
 * Edits the amount as masked text while the `transaction` model holds it as a number. Typing goes
 * through `type`, which keeps the text and stores the number `#read` finds in it. In the other
 * direction, a value set from outside is formatted by `written` and replaces the text. On blur the
 * text is rewritten in the mask's full format. The entry's type selects both the mask and the
 * color.
 */
import {
  afterNextRender,
  booleanAttribute,
  Component,
  computed,
  type ElementRef,
  inject,
  input,
  linkedSignal,
  model,
  output,
  viewChild,
} from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { MasksService } from '#core/masks/masks.service';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { fieldMask } from '#widgets/fields/masks/field-masks';
import { MaskDirective } from '#widgets/fields/masks/mask.directive';
import type { FinancialEntry } from '../../financial-transaction';

/**
 * The type is widened to string because forms for fees and onlendings use this field with types of
 * their own.
 */
type Valued = Pick<FinancialEntry, 'value' | 'onlending_total_value'> & { transaction_type: string };

/**
 * CSS classes by type. A type without an entry gets no class, and a class without a rule below
 * keeps the label's default color.
 */
const MARKS: Record<string, string> = {
  expense: 'value_expense',
  income: 'value_income',
  transference: 'value_transfer',
  onlending: 'value_onlending',
  management_fee: 'value_management_fee',
  first_management_fee: 'value_management_fee',
};

/** The amount at the top of a financial form, colored by the entry's type. */
@Component({
  selector: 'transaction-value-input',
  imports: [MaskDirective, TranslatePipe, ValueFormatPipe],
  template: `
    <label [class]="mark()" [class.mdc-text-field--invalid]="!!error()">
      <span class="name">{{ label() | translate }}</span>
      <span class="prefix" aria-hidden="true">{{ mask().prefix }}</span>
      <input
        #native
        id="inputValueFinancial"
        inputmode="decimal"
        autocomplete="off"
        cdkFocusInitial
        [appMask]="mask()"
        [placeholder]="mask().show(0)"
        [value]="text()"
        [disabled]="disabled()"
        [attr.aria-invalid]="!!error()"
        (input)="type(native.value)"
        (focus)="scrollTo.emit(native.offsetTop)"
        (blur)="native.value = written(); text.set(written())"
      />
    </label>
    @if (error(); as key) {
      <p class="mdc-text-field-helper-text mdc-text-field-helper-text--validation-msg" role="alert">
        {{ key | translate }}
      </p>
    }
    @if (transaction().onlending_total_value; as total) {
      <p class="mdc-text-field-helper-text">
        {{ 'onlending_value_not_permitted_edit_message_1' | translate }} {{ total | valueFormat: 'currency' }}
        {{ 'onlending_value_not_permitted_edit_message_2' | translate }}
      </p>
    }
  `,
  styles: `
    :host {
      display: block;
    }
    label {
      display: grid;
      grid-template-columns: auto minmax(0, 1fr);
      align-items: baseline;
      gap: 0 8px;
      padding: 8px 12px;
      border-radius: var(--corner) var(--corner) 0 0;
      background: var(--field);
      box-shadow: inset 0 -1px currentcolor;
      color: var(--brand);
    }
    label:focus-within {
      box-shadow: inset 0 -2px currentcolor;
    }
    .value_income {
      background: var(--good-ground);
      color: var(--good);
    }
    .value_expense {
      color: var(--danger);
    }
    .value_management_fee {
      background: var(--waiting-ground);
      color: var(--waiting);
    }
    .mdc-text-field--invalid {
      background: var(--danger-ground);
      color: var(--danger);
    }
    label:has(:disabled) {
      background: none;
      box-shadow: inset 0 -1px var(--line);
    }
    .name {
      grid-column: 1 / -1;
      color: var(--ink-second);
      font-size: 12px;
      line-height: 16px;
    }
    .prefix {
      font-size: 18px;
      font-weight: 550;
    }
    input {
      padding: 0;
      border: 0;
      outline: 0;
      background: none;
      font-size: 28px;
      font-weight: 650;
      font-variant-numeric: tabular-nums;
      line-height: 40px;
    }
  `,
})
export class TransactionValueInputComponent<T extends Valued> {
  readonly transaction = model.required<T>();
  readonly disabled = input(false, { transform: booleanAttribute });
  /** Translation keys of the label and the error. */
  readonly label = input('value');
  readonly error = input<string>();
  /**
   * Emits the input's `offsetTop` on each focus, including the one set in the constructor, so the
   * parent can do the scrolling.
   */
  readonly scrollTo = output<number>();

  readonly #masks = inject(MasksService);
  protected readonly native = viewChild.required<ElementRef<HTMLInputElement>>('native');
  /**
   * Split off from the transaction, which is a new object after each keystroke. The mask and the
   * class are thus recomputed only when the type really changes.
   */
  readonly #kind = computed(() => this.transaction().transaction_type);
  /**
   * A missing value counts as 0. Changes to other fields of the entry leave this number equal, so
   * they don't touch the text being typed.
   */
  readonly #value = computed(() => this.transaction().value || 0);
  protected readonly mark = computed(() => MARKS[this.#kind()] ?? '');
  /** Negative amounts reverse an entry, for example for a refund. Transfers swap their accounts instead. */
  protected readonly mask = computed(() =>
    fieldMask(this.#kind() === 'transference' ? 'currency' : 'currencyNegative', this.#masks)!,
  );
  /**
   * Empty for 0, so that the placeholder shows instead and the user needn't delete a zero before
   * typing.
   */
  protected readonly written = computed(() => (this.#value() ? this.mask().show(this.#value()) : ''));
  /** Keeps the typed text as long as it means the same value. */
  protected readonly text = linkedSignal<number, string>({
    source: this.#value,
    // Typing a text that reads as 5 makes the value 5; the text still means 5 and stays, even if
    // the mask would write it differently. If the parent then sets 7, the two differ and the text
    // becomes the formatted 7. On the first run there is no earlier text.
    computation: (value, before) => (before && this.#read(before.value) === value ? before.value : this.written()),
  });

  constructor() {
    // Neither the required model nor the input element can be read while the constructor runs.
    afterNextRender(() => {
      // Stores 0 for a missing value, so the parent has a number even if the user types nothing.
      if (typeof this.transaction().value !== 'number') this.type('');
      // The browser's own jump is suppressed; the focus handler emits `scrollTo` instead.
      this.native().nativeElement.focus({ preventScroll: true });
    });
  }

  protected type(text: string): void {
    this.text.set(text);
    this.transaction.update((transaction) => ({ ...transaction, value: this.#read(text) }));
  }

  #read(text: string): number {
    // Text that is empty or no number gives 0, so NaN doesn't reach the entry.
    return Number(this.mask().read(text)) || 0;
  }
}
