import { Component, ElementRef, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import type { Range } from '../../property';

/** A range whose ends may be missing. */
export interface OpenRange {
  min?: number | null;
  max?: number | null;
}

/** Two fields for the ends of a range. An empty one counts as 0, which is no limit. */
@Component({
  selector: 'range-fields',
  imports: [InputFieldComponent, TranslatePipe],
  template: `
    <span class="label" aria-hidden="true">{{ label() }}</span>
    <input-field
      [mask]="mask()"
      [label]="'range_least' | translate"
      [value]="range()?.min || null"
      (valueChange)="change($event, range()?.max)"
    />
    <input-field
      [mask]="mask()"
      [label]="'range_most' | translate"
      [value]="range()?.max || null"
      (valueChange)="change(range()?.min, $event)"
    />
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: repeat(2, minmax(0, 1fr));
      gap: 6px 8px;
    }
    .label {
      grid-column: 1 / -1;
      color: var(--ink-quiet);
      font-size: 12px;
      line-height: 16px;
    }
  `,
  host: { role: 'group', '[attr.aria-label]': 'label()', '(focusout)': 'putInOrder($event)' },
})
export class RangeFieldsComponent {
  /** Shown as it is, without translation. */
  readonly label = input.required<string>();
  readonly mask = input.required<'currency' | 'propertyArea'>();
  readonly range = input.required<OpenRange | undefined>();
  readonly changed = output<Range>();

  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  protected change(min: unknown, max: unknown): void {
    this.changed.emit({ min: Number(min) || 0, max: Number(max) || 0 });
  }

  /** Swaps the ends if the first one is larger. */
  protected putInOrder({ relatedTarget }: FocusEvent): void {
    const { min, max } = this.range() ?? {};
    if (min && max && min > max && !this.#host.contains(relatedTarget as Node | null)) this.change(max, min);
  }
}
