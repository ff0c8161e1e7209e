import { Component, computed, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { PriceListComponent } from '#core/money/price-list.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import type { DocumentFee, DocumentFeeValues, DocumentSigner } from '../../document';
import { DocumentDraft } from '../document-draft.service';
import { feeLines, priceOf } from './document-fees';
import { DocumentSignersControlsComponent } from './document-signers-controls.component';

/** Whom a document is for, and what sending it to be signed will cost. */
@Component({
  selector: 'document-wizard-step2',
  imports: [DocumentSignersControlsComponent, FormSectionComponent, PriceListComponent, TranslatePipe],
  template: `
    <document-signers-controls (saveDocument)="emitSaveDocument.emit($event)" />
    @if (lines(); as lines) {
      @let totals = documentFeeValues();
      <form-section class="document-fee-values" [class.expanded]="totals?.sms_value || totals?.whatsapp_value">
        <price-list [lines]="lines" />
        <small>{{ 'electronic_signature_will_be_charged' | translate }}</small>
      </form-section>
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: 12px;
    }
    small {
      color: var(--ink-second);
      font-size: 13px;
      line-height: 18px;
    }
    @media (min-width: 720px) {
      form-section {
        justify-self: end;
        inline-size: 380px;
      }
    }
  `,
})
export class DocumentWizardStep2Component {
  readonly documentFee = input<DocumentFee>();
  readonly documentFeeValues = input<DocumentFeeValues>();
  /** The document must be stored before this signer can be written to. */
  readonly emitSaveDocument = output<DocumentSigner>();

  readonly #draft = inject(DocumentDraft);
  /** Only while the fee is still to come. */
  protected readonly lines = computed(() => {
    const [fee, totals] = [this.documentFee(), this.documentFeeValues()];
    const { document_type, status } = this.#draft.document();
    const toCome = document_type === 'electronic_signature' && (status === 'draft' || status === 'send_to_signature');
    return toCome && fee && totals ? feeLines(priceOf(totals, fee), totals) : undefined;
  });
}
