/*
 * Sets the bank's balance beside the agency's, with an icon between them that tells whether they
 * agree. Both results are computed from the two inputs alone: `agrees` chooses the icon, its label
 * and the `differs` class on the host, and `difference` supplies the amount next to the agency's
 * label. On screens narrower than 720 pixels the styles hide that amount, which leaves the icon to
 * show the verdict.
 */
import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { toCents } from '#core/money/money';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { MoneyAmountComponent } from '../inputs/money-amount.component';
import { agree } from './statement-rules';

/** Shows the balances of bank and agency, and their difference. */
@Component({
  selector: 'balance-comparison',
  imports: [MoneyAmountComponent, TranslatePipe, ValueFormatPipe],
  template: `
    <div class="balance-day">
      <span [title]="bankHint()" [class.getting-day-values]="busy()">{{ bankLabel() }}</span>
      @if (busy()) {
        <span class="spinner dots"></span>
      } @else {
        <money-amount plain [value]="bank()" />
      }
    </div>
    @let verdict = (agrees() ? 'conciliation_agrees' : 'conciliation_differs') | translate;
    <i class="icon" role="img" [title]="verdict" [attr.aria-label]="verdict">{{
      agrees() ? 'check_circle' : 'error_outline'
    }}</i>
    <div class="financial-balance-day" [class.getting-day-values]="busy()">
      <span>
        {{ bookLabel() | translate }}
        @if (difference()) {
          <strong>{{
            'conciliation_difference' | translate: { amount: difference() | valueFormat: 'currency' }
          }}</strong>
        }
      </span>
      @if (busy()) {
        <span class="spinner dots"></span>
      } @else {
        <money-amount plain [value]="book()" />
      }
    </div>
  `,
  styleUrl: './statement-columns.css',
  styles: `
    :host {
      align-items: center;
      padding-block: 6px;
      border-radius: var(--corner);
      background: var(--ground);
      color: var(--ink-second);
      font-size: 13px;
      line-height: 18px;
    }
    div {
      display: flex;
      align-items: center;
      justify-content: space-between;
      gap: 0 8px;
      padding-inline: 12px 13px;
    }
    .balance-day {
      padding-inline-end: 45px;
    }
    money-amount {
      font-weight: 650;
    }
    money-amount:not(.negative) {
      color: var(--ink);
    }
    .icon {
      justify-self: center;
      color: var(--good);
    }
    strong,
    :host(.differs) .icon {
      color: var(--waiting);
      font-weight: 550;
    }
    strong {
      margin-inline-start: 6px;
    }
    .getting-day-values {
      opacity: 0.6;
    }
    .spinner {
      inline-size: 18px;
      block-size: 18px;
      border-width: 2px;
    }
    @media (min-width: 720px) {
      :host(.conciliation-footer) .financial-balance-day {
        flex-direction: row-reverse;
      }
    }
    @media (max-width: 719px) {
      :host(.columns) {
        grid-template-columns: minmax(0, 1fr) 24px minmax(0, 1fr);
      }
      div,
      .balance-day {
        display: grid;
        padding-inline: 12px;
        font-size: 12px;
      }
      .financial-balance-day {
        justify-content: end;
        text-align: end;
      }
      strong {
        display: none;
      }
    }
  `,
  host: { class: 'columns', '[class.differs]': '!agrees()' },
})
export class BalanceComparisonComponent {
  /**
   * Both balances are needed even while `busy` is true: the spinners replace only the two amounts,
   * and the icon and the difference are still computed from these inputs.
   */
  readonly bank = input.required<number>();
  readonly book = input.required<number>();
  /** Both texts are already translated. */
  readonly bankLabel = input.required<string>();
  /**
   * Becomes the tooltip of the bank's label. The template binds it without the translate pipe,
   * unlike `bookLabel`.
   */
  readonly bankHint = input('');
  /** A translation key. */
  readonly bookLabel = input('conciliation_book_balance');
  /** True while the agency's balance is being read. */
  readonly busy = input(false);

  /**
   * The verdict comes from the shared statement rule and not from `difference`, so a change to
   * what counts as agreement belongs in `agree`.
   */
  protected readonly agrees = computed(() => agree(this.bank(), this.book()));
  /**
   * Subtracting decimals can leave binary remainders, as 0.3 - 0.1 gives 0.19999999999999998, so
   * the result goes through `toCents` before it is tested and shown. The sign is dropped: 100
   * against 120 reads the same as 120 against 100, and the two amounts show which is larger. Zero
   * hides the text.
   */
  protected readonly difference = computed(() => Math.abs(toCents(this.bank() - this.book())));
}
