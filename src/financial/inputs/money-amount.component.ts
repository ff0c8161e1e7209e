import { booleanAttribute, Component, computed, input } from '@angular/core';
import { isNumericValue } from '#core/masks/phone-format';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';

/** An amount in the agency's currency, or a dash if there is none. Negative is red, positive green unless `plain` is set. */
@Component({
  selector: 'money-amount',
  imports: [ValueFormatPipe],
  template: `{{ shown() | valueFormat: 'currency' }}`,
  styles: `
    :host {
      font-variant-numeric: tabular-nums;
      white-space: nowrap;
    }
    :host(.negative) {
      color: var(--danger);
    }
    :host(.positive) {
      color: var(--good);
    }
  `,
  host: { '[class.negative]': '(value() ?? 0) < 0', '[class.positive]': '!plain() && (value() ?? 0) > 0' },
})
export class MoneyAmountComponent {
  readonly value = input.required<number | null | undefined>();
  readonly plain = input(false, { transform: booleanAttribute });
  protected readonly shown = computed(() => (isNumericValue(this.value()) ? this.value() : '–'));
}
