/*
 * Shows one item's description and amount and reports edits to the host without changing the item
 * itself. An edit goes out through `changed`, and the host must pass the updated item back in for
 * the fields to show it. Because the host may flip the sign of an amount, the number being typed
 * is held separately and takes precedence until the field loses focus. With `signed`, a timer adds
 * the minus to the field when the user pauses after typing a positive amount for a negative item.
 */
import { booleanAttribute, Component, computed, effect, input, output, signal, viewChild } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { InputIconComponent } from '#widgets/fields/input-icon.component';
import { InputValueCurrencyComponent } from '#widgets/fields/input-value-currency.component';
import { InputAutocompleteComponent } from '#widgets/fields/suggestions/input-autocomplete.component';
import type { AutocompleteOption } from '#widgets/fields/suggestions/option-finder';
import type { FieldErrors } from '../faults';

/** How long the user must pause before a bonus gets its minus, in milliseconds. */
const PAUSE = 850;

/**
 * The part of an item that this line needs, so any object with a description and a value can be
 * edited here.
 */
interface ItemLine {
  description: string;
  value: number;
}

/**
 * The first line of an item's editor: description, amount, and buttons to unfold and remove it. Content stands between
 * description and amount.
 */
@Component({
  selector: 'item-fields',
  imports: [InputAutocompleteComponent, InputIconComponent, InputValueCurrencyComponent, TranslatePipe],
  template: `
    <input-autocomplete
      class="description"
      name="auto-complete-description"
      noMatchFoundText="item_own_description"
      [label]="'description' | translate"
      [dataSource]="suggestions()"
      [maxNumList]="6"
      [showAllItemsOnFocus]="!item().description"
      [errors]="errors()('description')"
      [value]="item().description"
      (valueChange)="changed.emit({ description: $event ?? '' })"
    />
    <ng-content />
    <input-value-currency
      [class.negative]="signed() && item().value < 0"
      [allowNegative]="signed()"
      [validation]="signed() ? 'numberGreaterOrLessZero' : ''"
      [label]="valueLabel() | translate"
      [errors]="errors()('value')"
      [value]="amount()"
      (valueChange)="setValue(+($event ?? 0))"
      (blur)="typed.set(undefined)"
    >
      @if (signed()) {
        <input-icon trailing validation />
      }
    </input-value-currency>
    <div class="buttons">
      @if (unfolded() !== undefined) {
        @let options = (unfolded() ? 'show_less_options' : 'show_more_options') | translate;
        <button
          type="button"
          class="icon-button"
          [attr.aria-label]="options"
          [title]="options"
          [attr.aria-expanded]="unfolded()"
          (click)="toggled.emit(!unfolded())"
        >
          <i class="icon" aria-hidden="true">{{ unfolded() ? 'expand_less' : 'tune' }}</i>
        </button>
      }
      <button
        type="button"
        class="icon-button"
        [attr.aria-label]="('remove' | translate) + ' ' + item().description"
        (click)="removed.emit()"
      >
        <i class="icon" aria-hidden="true">remove_circle_outline</i>
      </button>
    </div>
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: var(--item-columns, minmax(0, 1fr) 200px auto);
      align-items: start;
      gap: 8px 12px;
    }
    .negative {
      color: var(--good);
    }
    .buttons {
      display: flex;
      align-items: center;
      block-size: var(--field-height);
    }
    @container (max-width: 640px) {
      :host {
        grid-template-columns: minmax(0, 1fr) auto;
      }
      .description {
        grid-column: 1 / -1;
      }
    }
    /* Without a kind between them, phones and tablets show the remove button beside the description. */
    @media (max-width: 1023px) {
      :host(.signed) {
        grid-template-columns: minmax(0, 1fr) auto;
      }
      :host(.signed) .description {
        grid-column: 1;
      }
      :host(.signed) .buttons {
        grid-area: 1 / 2;
      }
      :host(.signed) input-value-currency {
        grid-column: 1 / -1;
      }
    }
  `,
  host: { '[class.signed]': 'signed()' },
})
export class ItemFieldsComponent {
  readonly item = input.required<ItemLine>();
  readonly suggestions = input.required<readonly AutocompleteOption[]>();
  readonly errors = input.required<(at: string) => FieldErrors>();
  /** A translation key. */
  readonly valueLabel = input.required<string>();
  /** Undefined if the host has its own button for more options. */
  readonly unfolded = input<boolean>();
  /** The user types credits as negative amounts. Otherwise the item's kind determines the sign. */
  readonly signed = input(false, { transform: booleanAttribute });
  /**
   * Carries just the field that was edited, so the host must merge it into the item rather than
   * replace the item.
   */
  readonly changed = output<Partial<ItemLine>>();
  /**
   * Carries the wanted state. The options don't unfold until the host sets `unfolded` to it.
   */
  readonly toggled = output<boolean>();
  readonly removed = output();

  private readonly field = viewChild.required(InputValueCurrencyComponent);
  /** The amount as typed, until the field loses focus. The item's value may get another sign. */
  protected readonly typed = signal<number | undefined>(undefined);
  /**
   * If the user types 50 and the host stores -50, the field still shows 50. After blur it shows
   * -50 when signed, and 50 otherwise, since the item's kind then tells the sign. Zero becomes
   * null, which leaves the field empty instead of showing a 0 to delete.
   */
  protected readonly amount = computed(() => {
    const { value } = this.item();
    return (this.typed() ?? (this.signed() ? value : Math.abs(value))) || null;
  });

  constructor() {
    // Each new amount runs this again, and the cleanup first cancels the waiting timer. Typing 5
    // and then 50 for a negative item thus negates once, 850 ms after the last key. Blur clears
    // `typed`, which also cancels the timer, as does destroying the component.
    effect((onCleanup) => {
      // An undefined `typed` fails the comparison too, so an item that nobody is typing in is left
      // alone.
      if (!this.signed() || !(this.typed()! > 0) || this.item().value >= 0) return;
      const timer = setTimeout(() => this.field().negate(), PAUSE);
      onCleanup(() => clearTimeout(timer));
    });
  }

  /**
   * A cleared field arrives as 0. The typed number is kept beside the emitted one, or the field
   * would switch to the stored sign in the middle of typing.
   */
  protected setValue(value: number): void {
    this.typed.set(value);
    this.changed.emit({ value });
  }
}
