import { booleanAttribute, Component, computed, input, linkedSignal, output } from '@angular/core';
import { type FieldValue, InputFieldComponent } from '#widgets/fields/input-field.component';

/**
 * An amount or percentage on which other fields depend. An amount counts while the user types. A percentage counts when
 * its field is left: the digits in between would change the amounts that depend on it. The parent component may accept a
 * lower value, which the field shows at the latest when it loses the focus. An empty field means 0.
 */
@Component({
  selector: 'amount-field',
  imports: [InputFieldComponent],
  template: `
    <input-field
      select
      [mask]="percent() ? 'percentage' : 'currency'"
      [placeholderFixed]="percent() ? '%' : ''"
      [label]="label() + (requiredText() ? ' *' : '')"
      [disabled]="disabled()"
      [errors]="errors()"
      [value]="shown()"
      (valueChange)="take($event)"
      (blur)="leave()"
    />
  `,
  styles: `
    :host {
      display: block;
      min-inline-size: 0;
    }
  `,
})
export class AmountFieldComponent {
  readonly amount = input.required<number | null>();
  readonly percent = input(false, { transform: booleanAttribute });
  /** A translated text. */
  readonly label = input.required<string>();
  readonly disabled = input(false);
  /** The translation key of the error for 0, if a value is required. */
  readonly requiredText = input('');
  readonly typed = output<number>();

  /** Percentages show 0, amounts stay empty. */
  protected readonly known = computed(() => this.amount() || (this.percent() ? 0 : null));
  protected readonly shown = linkedSignal<number | null, FieldValue>({
    source: this.known,
    computation: (known, last) => (last && Number(last.value) === Number(known) ? last.value : known),
  });
  protected readonly errors = computed(() =>
    this.requiredText() && !this.amount() ? [{ kind: 'required', message: this.requiredText() }] : [],
  );

  protected take(value: FieldValue): void {
    this.shown.set(value);
    if (!this.percent()) this.#count();
  }

  protected leave(): void {
    if (this.percent()) this.#count();
    this.shown.set(this.known());
  }

  #count(): void {
    const value = Number(this.shown());
    if (value !== Number(this.amount())) this.typed.emit(value);
  }
}
