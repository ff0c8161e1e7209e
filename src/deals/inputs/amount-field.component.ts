import { booleanAttribute, Component, computed, input, linkedSignal, output } from '@angular/core';
import { type FieldValue, InputFieldComponent } from '#widgets/fields/input-field.component';

/**
 * An amount or a percentage that others follow while it is typed. Its host may take less than was typed;
 * the field shows what was taken, at the latest when it is left. Empty stands for 0.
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
      (blur)="shown.set(amount() || null)"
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
  /** Already in the user's language. */
  readonly label = input.required<string>();
  readonly disabled = input(false);
  /** Where 0 won't do, the key of what to say about it. */
  readonly requiredText = input('');
  readonly typed = output<number>();

  protected readonly shown = linkedSignal<number | null, FieldValue>({
    source: this.amount,
    computation: (amount, last) => (last && Number(last.value) === Number(amount) ? last.value : amount || null),
  });
  protected readonly errors = computed(() =>
    this.requiredText() && !this.amount() ? [{ kind: 'required', message: this.requiredText() }] : [],
  );

  protected take(value: FieldValue): void {
    this.shown.set(value);
    if (Number(value) !== Number(this.amount())) this.typed.emit(Number(value));
  }
}
