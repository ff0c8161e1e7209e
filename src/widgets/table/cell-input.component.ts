import { booleanAttribute, Component, computed, inject, input, output, signal } from '@angular/core';
import { MasksService } from '#core/masks/masks.service';
import { fieldMask } from '#widgets/fields/masks/field-masks';
import { MaskDirective } from '#widgets/fields/masks/mask.directive';

/**
 * An editable cell, light enough for every cell of a large table. Its value is plain, without the format of the mask.
 */
@Component({
  selector: 'cell-input',
  imports: [MaskDirective],
  template: `
    <input
      #field
      autocomplete="off"
      enterkeyhint="next"
      [appMask]="form()"
      [attr.inputmode]="form()?.inputMode"
      [attr.aria-label]="label()"
      [readOnly]="readonly()"
      [value]="text()"
      (focus)="field.select()"
      (input)="type(field.value)"
      (blur)="typed.set(undefined)"
    />
  `,
  styles: `
    :host {
      display: block;
      flex: 1 1 40px;
      min-inline-size: 0;
      margin-inline: -7px;
    }
    input {
      inline-size: 100%;
      block-size: calc(var(--button) - 4px);
      padding: 0 7px;
      border: 0;
      border-radius: 4px;
      background: var(--field);
      font-variant-numeric: inherit;
      text-align: inherit;
      text-overflow: ellipsis;
      outline-offset: -1px;
    }
    input:read-only {
      background: none;
    }
    @media (max-width: 719px) {
      :host(:not(:has(:read-only))) {
        margin-inline: 0;
      }
    }
    @media print {
      input {
        inline-size: auto;
        block-size: auto;
        background: none;
        field-sizing: content;
      }
    }
  `,
})
export class CellInputComponent {
  readonly value = input<string | number | null>();
  /** The name of a mask, such as "currency", "propertyArea" or "wholeNumber"; empty for text. */
  readonly mask = input('');
  /** For screen readers. */
  readonly label = input.required<string>();
  readonly readonly = input(false, { transform: booleanAttribute });
  /** Emits after every keystroke; null when a cell with a mask is emptied. */
  readonly valueChange = output<string | number | null>();

  readonly #masks = inject(MasksService);
  protected readonly form = computed(() => (this.mask() ? fieldMask(this.mask(), this.#masks) : undefined));
  /** The typed text, which isn't formatted until the user leaves the cell. */
  protected readonly typed = signal<string | undefined>(undefined);
  protected readonly text = computed(() => {
    const value = this.value() ?? '';
    return this.typed() ?? (value === '' ? '' : (this.form()?.show(value) ?? String(value)));
  });

  protected type(text: string): void {
    const form = this.form();
    this.typed.set(text);
    this.valueChange.emit(form ? form.read(text) : text);
  }
}
