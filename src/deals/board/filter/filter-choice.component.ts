/*
 * Shows options as chips, which work with names, and translates between those names and the
 * options' values in both directions.
 */
import { Component, computed, input, output } from '@angular/core';
import type { RadioOption } from '#widgets/fields/radio-group.component';
import { OptionChipsComponent } from '#widgets/forms/option-chips.component';

/** One filter criterion as chips, for options whose value isn't their translation key. */
@Component({
  selector: 'filter-choice',
  imports: [OptionChipsComponent],
  template: `<option-chips
    translated
    [label]="label()"
    [options]="names()"
    [value]="name()"
    (valueChange)="choose($event)"
  />`,
})
export class FilterChoiceComponent<T> {
  /** A translated text. */
  readonly label = input.required<string>();
  readonly options = input.required<readonly RadioOption<T>[]>();
  readonly value = input.required<T>();
  readonly chosen = output<T>();

  protected readonly names = computed(() => this.options().map(({ name }) => name));
  /**
   * Null if no option has the current value, so no name is passed as chosen.
   */
  protected readonly name = computed(() => this.options().find(({ value }) => value === this.value())?.name ?? null);

  protected choose(name: unknown): void {
    // The first option with this name wins, so names must be distinct within one list.
    this.chosen.emit(this.options().find((option) => option.name === name)!.value);
  }
}
