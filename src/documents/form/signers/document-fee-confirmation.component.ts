/*
 * Asks the user to accept the price of a signature: the two inputs become the lines of a price
 * list, and either button closes the screen with the answer.
 */
import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { PriceListComponent } from '#core/money/price-list.component';
import { Screen } from '#core/navigation/screen';
import type { DocumentFeeValues } from '../../document';
import { feeLines } from './document-fees';

/** Shows the price of a signature. Closes with true if the user accepts it. */
@Component({
  selector: 'document-fee-confirmation',
  imports: [PriceListComponent, TranslatePipe],
  template: `
    <h1>{{ 'document_fee_question' | translate }}</h1>
    <price-list [lines]="lines()" />
    <p>{{ 'electronic_signature_will_be_charged' | translate }}</p>
    <footer>
      <button type="button" class="button" (click)="screen.close(false)">{{ 'cancel' | translate }}</button>
      <button type="button" class="button main" (click)="screen.close(true)">
        {{ 'document_fee_confirm' | translate }}
      </button>
    </footer>
  `,
  styles: `
    :host {
      display: grid;
      gap: 16px;
      padding: 24px;
    }
    h1 {
      margin: 0;
      font-size: 17px;
    }
    p {
      margin: 0;
      color: var(--ink-second);
    }
    footer {
      display: flex;
      flex-wrap: wrap;
      justify-content: end;
      gap: 8px;
    }
  `,
})
export class DocumentFeeConfirmationComponent {
  /** 0 if the document is free. */
  readonly documentValue = input<number>();
  readonly documentFeeValuesTotal = input<DocumentFeeValues>();
  /**
   * DocumentSaver turns the result into a boolean, so closing without a result counts as a
   * refusal, just like false.
   */
  readonly screen = inject<Screen<boolean>>(Screen);

  /**
   * The last argument keeps the lines for SMS and WhatsApp even if they cost 0. A documentValue of
   * 0 is marked as free, while an undefined one also shows 0 but without that mark.
   */
  protected readonly lines = computed(() => feeLines(this.documentValue(), this.documentFeeValuesTotal(), true));
}
