/*
 * Lets the user replace the calculated late charges by an agreed amount and closes with that
 * number. Waiving closes with 0, which is a real answer: the caller must tell it apart from
 * undefined. Nothing is stored here.
 */
import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { Day } from '#core/dates/day';
import { Screen } from '#core/navigation/screen';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { InputValueCurrencyComponent } from '#widgets/fields/input-value-currency.component';
import type { Invoice } from '../invoice';
import { amountDueOn } from '../invoice-amounts';

/** Shows fine and interest for late payment, and lets the user charge another amount. */
@Component({
  selector: 'invoice-interest-value',
  imports: [InputValueCurrencyComponent, TranslatePipe, ValueFormatPipe],
  template: `
    <form novalidate (submit)="$event.preventDefault(); screen.close(agreed())">
      <p>
        {{
          'invoice_late_by_terms'
            | translate
              : { fine: due().fine | valueFormat: 'currency', interest: due().interest | valueFormat: 'currency' }
        }}
      </p>
      <input-value-currency
        class="wide"
        [label]="'invoice_late_agreed' | translate"
        [value]="agreed() || null"
        (valueChange)="agreed.set(+($event ?? 0))"
      />
      <footer>
        <button type="button" class="button" (click)="screen.close(0)">{{ 'invoice_late_waive' | translate }}</button>
        <button class="button main">{{ 'apply' | translate }}</button>
      </footer>
    </form>
  `,
  styleUrl: './small-form.css',
})
export class InvoiceInterestValueComponent {
  readonly invoice = input.required<Invoice>();
  readonly day = input.required<Day>();
  readonly value = input.required<number>();
  readonly screen = inject<Screen<number>>(Screen);

  /**
   * Calculated from the terms without regard to the agreed amount, so the text keeps showing what
   * would be due by contract.
   */
  protected readonly due = computed(() => amountDueOn(this.invoice(), this.day()));
  /**
   * Starts with the amount now in force. Zero is shown as an empty field, and an emptied field
   * counts as 0: clearing 12.5 and applying gives the same result as waiving.
   */
  protected readonly agreed = linkedSignal(this.value);
}
