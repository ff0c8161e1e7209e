import { booleanAttribute, Component, computed, HostAttributeToken, inject, input, model, output } from '@angular/core';
import type { FormCheckboxControl, ValidationError } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';

let nextId = 0;

/** A checkbox. Its content follows the label, such as a link to the terms. */
@Component({
  selector: 'input-checkbox',
  imports: [TranslatePipe],
  templateUrl: './input-checkbox.component.html',
  styleUrl: './input-checkbox.component.css',
})
export class InputCheckboxComponent implements FormCheckboxControl {
  readonly checked = model(false);
  /** Names the native control in a form, which would set a name of its own: `controlName="favorite"`. */
  readonly #controlName = inject(new HostAttributeToken('controlName'), { optional: true });
  readonly name = input('', { transform: (name: string) => this.#controlName ?? name });
  /** Already in the user's language. */
  readonly label = input('');
  readonly description = input('');
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly required = input(false, { transform: booleanAttribute });
  readonly errors = input<readonly ValidationError.WithOptionalFieldTree[]>([]);
  readonly touched = input(false);
  readonly touch = output<void>();

  protected readonly role: 'switch' | null = null;
  protected readonly id = `checkbox-${nextId++}`;
  protected readonly showsError = computed(() => this.touched() && !this.disabled() && this.errors().length > 0);
  protected readonly describedBy = computed(
    () =>
      [this.description() && `${this.id}-about`, this.showsError() && `${this.id}-error`].filter(Boolean).join(' ') ||
      null,
  );
}
