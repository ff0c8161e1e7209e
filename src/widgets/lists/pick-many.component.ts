/*
 * Shows the chosen entries as chips above a text field and offers the others as suggestions.
 * `chosen` is the only record of the choice: the chips and the suggestions are both computed from
 * it. Picking a suggestion appends to it and removing a chip cuts from it, so an entry moves
 * between the two by itself.
 */
import { booleanAttribute, Component, computed, inject, input, model, signal, viewChild } from '@angular/core';
import { TranslateUtils } from '#core/language/translate-utils';
import { InputAutocompleteComponent } from '#widgets/fields/suggestions/input-autocomplete.component';
import { ChosenChipsComponent } from './chosen-chips.component';

/** Chooses several entries of a list, with suggestions for the typed text. */
@Component({
  selector: 'pick-many',
  imports: [ChosenChipsComponent, InputAutocompleteComponent],
  template: `
    <chosen-chips [names]="names()" (removed)="remove($event)" />
    <input-autocomplete
      showAllItemsOnFocus
      arrowDropdown
      several
      [minChars]="never"
      [label]="label()"
      [dataSource]="remaining()"
      [(value)]="typed"
      (valueSelected)="add($event.value)"
    />
  `,
  styles: `
    /* One box for the chosen entries and the text. */
    :host {
      display: block;
      border-radius: var(--corner) var(--corner) 0 0;
      background: var(--field);
    }
    :host(:focus-within) {
      background: color-mix(in srgb, var(--brand-third) 32%, var(--field));
    }
    chosen-chips {
      margin: 0;
      padding: 8px 12px 0;
      --chip: var(--card);
    }
  `,
  host: { '(click)': 'focusInput($event)' },
})
export class PickManyComponent {
  readonly options = input.required<readonly string[]>();
  readonly chosen = model.required<readonly string[]>();
  /** Already in the user's language. */
  readonly label = input.required<string>();
  /** The options are translation keys, not texts of the agency. */
  readonly translated = input(false, { transform: booleanAttribute });

  readonly #texts = inject(TranslateUtils);
  private readonly field = viewChild.required(InputAutocompleteComponent);
  readonly typed = signal<string | null>('');
  /** Hides the list if no suggestion is left. */
  protected readonly never = Infinity;
  /**
   * With options a, b, c and b chosen, a and c remain. `add` doesn't check for duplicates and
   * relies on this filter.
   */
  protected readonly remaining = computed(() =>
    this.options()
      .filter((option) => !this.chosen().includes(option))
      .map((value) => ({ value, display_value: value })),
  );
  /**
   * Must keep the length and order of `chosen`, because `remove` uses the position of a chip as an
   * index into it.
   */
  protected readonly names = computed(() =>
    this.chosen().map((entry) => (this.translated() ? this.#texts.getTranslation(entry) : entry)),
  );

  /** A click beside the chosen entries also puts the cursor into the field. */
  protected focusInput({ target }: Event): void {
    // Clicks on buttons or in the field itself keep their own effect on the focus.
    if (!(target as Element).closest('button, input-autocomplete')) this.field().focus();
  }

  protected add(entry: string): void {
    // A changed copy, since a signal ignores an array that is altered in place.
    this.chosen.update((chosen) => [...chosen, entry]);
  }

  protected remove(index: number): void {
    this.chosen.update((chosen) => chosen.toSpliced(index, 1));
  }
}
