import { Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Screen } from '#core/navigation/screen';
import type { DocumentFeeValues } from '../../document';
import { FeeLinesComponent } from './fee-lines.component';

/** Says what sending a document to be signed will cost, and closes with whether that is agreed to. */
@Component({
  selector: 'document-fee-confirmation',
  imports: [FeeLinesComponent, TranslatePipe],
  template: `
    <h1>{{ 'document_fee_question' | translate }}</h1>
    <fee-lines [documentValue]="documentValue()" [totals]="documentFeeValuesTotal()" />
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
  /** 0 where the document itself is free. */
  readonly documentValue = input<number>();
  readonly documentFeeValuesTotal = input<DocumentFeeValues>();
  readonly screen = inject<Screen<boolean>>(Screen);
}
