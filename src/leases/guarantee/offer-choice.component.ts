/*
 * Shows offers from different partners in one common form, as a group of radio buttons.
 * `bondOffer` and `planOffer` translate the partners' own options into an `Offer`, and the
 * component knows nothing else about them. The choice travels as the offer's `key` through the
 * two-way `chosen`, so the parent has to find the offer by that key.
 */
import { CurrencyPipe } from '@angular/common';
import { Component, inject, input, model } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TextsService } from '#core/language/texts.service';
import type { BrokerPaymentOption, CredPagoPlanOption } from '../lease-guarantee';

/** A partner's offer. Prices are in BRL, whatever the agency's currency is. */
export interface Offer {
  /**
   * Must be unique within a list: the template tracks the offers by it and marks the one that
   * matches as chosen.
   */
  key: string;
  name: string;
  /**
   * The total price, not that of one installment.
   */
  value: number;
  /**
   * With 1 the template shows just the total, without "1x" or an installment amount.
   */
  installments: number;
  installmentValue: number;
}

/**
 * The payment condition is the key, so two options with the same condition can't stand in one
 * list.
 */
export const bondOffer = (option: BrokerPaymentOption): Offer => ({
  key: option.payment_condition,
  name: option.insurance_name,
  value: option.value,
  installments: option.recurrent_total,
  installmentValue: option.recurrent_value,
});

/**
 * A plan has no key but its name. Its value covers twelve installments: 600 becomes 12 of 50. The
 * division isn't rounded here, so 1000 gives 83.333…, and the currency pipe shortens it for
 * display.
 */
export const planOffer = ({ name, value }: CredPagoPlanOption): Offer => ({
  key: name,
  name,
  value,
  installments: 12,
  installmentValue: value / 12,
});

/**
 * Shared by the instances of the component, so it has to live outside the class.
 */
let nextId = 0;

/** Shows a partner's offers side by side and lets the user choose one. */
@Component({
  selector: 'offer-choice',
  imports: [CurrencyPipe, TranslatePipe],
  template: `
    @for (offer of offers(); track offer.key) {
      <label [class.selected]="offer.key === chosen()">
        <input type="radio" [name]="group" [checked]="offer.key === chosen()" (change)="chosen.set(offer.key)" />
        <span>
          <small>{{ offer.name }}</small>
          <b>
            {{ offer.value | currency: 'BRL' : 'symbol-narrow' : undefined : locale() }}
            @if (offer.installments > 1 && !yearly()) {
              {{ 'on' | translate }} {{ offer.installments }}x
            }
          </b>
          @let each = offer.installmentValue | currency: 'BRL' : 'symbol-narrow' : undefined : locale();
          <small>
            @if (yearly()) {
              {{ 'plan_yearly' | translate: { each } }}
            } @else if (offer.installments > 1) {
              {{ 'installment_of' | translate }} {{ each }} {{ 'on_lease' | translate }}
            }
          </small>
        </span>
      </label>
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(min(240px, 100%), 1fr));
      gap: 8px;
    }
    label {
      display: flex;
      align-items: center;
      gap: 12px;
      padding: 10px 14px;
      border: 1px solid var(--line);
      border-radius: var(--corner);
      cursor: pointer;
    }
    .selected {
      border-color: var(--brand);
      background: var(--field);
    }
    span {
      display: grid;
    }
    b {
      font-weight: 650;
      font-variant-numeric: tabular-nums;
    }
    small {
      color: var(--ink-second);
      font-size: 0.9em;
    }
  `,
  host: { role: 'radiogroup', '[attr.aria-label]': 'label()' },
})
export class OfferChoiceComponent {
  /**
   * An empty list is allowed and shows no buttons.
   */
  readonly offers = input.required<readonly Offer[]>();
  /** The `key` of the chosen offer. */
  readonly chosen = model<string>();
  /** A translated text. */
  readonly label = input.required<string>();
  /** Prices are per year, even if paid in installments. */
  readonly yearly = input(false);

  /**
   * The signal itself, so the prices are formatted anew when the language changes. It affects
   * separators, while the currency stays BRL.
   */
  protected readonly locale = inject(TextsService).locale;
  /**
   * Browsers treat radio buttons with the same name as one group. With `offers-0` and `offers-1`,
   * a choice in one list doesn't clear the other on the same page.
   */
  protected readonly group = `offers-${nextId++}`;
}
