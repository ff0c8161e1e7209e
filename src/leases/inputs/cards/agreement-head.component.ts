/*
 * Renders two pairs of texts side by side: heading and description at the start, amount and its
 * name at the end. It keeps no state and formats nothing but the amount, as currency. Up to 719px
 * the amount pair is hidden by the styles, so a host that needs the amount on narrow screens has
 * to show it elsewhere.
 */
import { Component, input } from '@angular/core';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';

/** The title and amount of a lease or contract. All texts are already translated. */
@Component({
  selector: 'agreement-head',
  imports: [ValueFormatPipe],
  template: `
    <p>
      <b>{{ heading() }}</b>
      <span>{{ about() }}</span>
    </p>
    <p class="amount">
      <b>{{ value() | valueFormat: 'currency' }}</b>
      <span>{{ valueName() }}</span>
    </p>
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      justify-content: space-between;
      gap: 8px 24px;
      min-block-size: 84px;
      padding: 18px 32px 10px;
      background: var(--card);
    }
    p {
      display: grid;
      gap: 2px;
      min-inline-size: 0;
      margin: 0;
      overflow-wrap: anywhere;
    }
    b {
      font-size: 20px;
      font-weight: 650;
      line-height: 26px;
      letter-spacing: -0.01em;
    }
    span {
      color: var(--ink-second);
    }
    .amount {
      flex: none;
      font-variant-numeric: tabular-nums;
      text-align: end;
    }
    @media (max-width: 719px) {
      :host {
        padding: 0 20px 16px;
        min-block-size: 0;
        background: var(--brand);
        color: var(--on-brand);
      }
      b {
        font-size: 18px;
        line-height: 24px;
      }
      span {
        color: var(--brand-third);
        font-size: 14px;
      }
      .amount {
        display: none;
      }
    }
  `,
})
export class AgreementHeadComponent {
  readonly heading = input.required<string>();
  readonly about = input('');
  /**
   * Null is passed on to the currency format like a number. The amount pair stays in the layout
   * either way, with `valueName` below it.
   */
  readonly value = input<number | null>(null);
  readonly valueName = input('');
}
