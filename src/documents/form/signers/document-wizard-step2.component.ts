/*
 * Puts the signers above a price list for the signature and passes the request to save on to the
 * wizard. The price depends on two inputs from the parent and on the kind and status of the draft
 * document. While one of these is missing or doesn't fit, the price section isn't rendered at all.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { PriceListComponent } from '#core/money/price-list.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import type { DocumentFee, DocumentFeeValues, DocumentSigner } from '../../document';
import { DocumentDraft } from '../document-draft.service';
import { isElectronic } from '../document-rules';
import { feeLines, priceOf } from './document-fees';
import { DocumentSignersControlsComponent } from './document-signers-controls.component';

/** The signers, and the price of the signature. */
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
  /**
   * Used twice: for computing the lines, and in the template, where a non-zero SMS or WhatsApp
   * value adds the "expanded" class.
   */
  readonly documentFeeValues = input<DocumentFeeValues>();
  /** Asks the wizard to save the document before this signer gets a WhatsApp message. */
  readonly emitSaveDocument = output<DocumentSigner>();

  /**
   * Only read here. Changes to the signers are made by the child component on the same draft.
   */
  readonly #draft = inject(DocumentDraft);
  /** Shown until the document was sent, as the fee is charged then. */
  protected readonly lines = computed(() => {
    // Both inputs are optional and stay undefined until the parent supplies them.
    const [fee, totals] = [this.documentFee(), this.documentFeeValues()];
    const document = this.#draft.document();
    const { status } = document;
    // Two statuses count as not yet sent. An electronic document in "draft" shows its price, but
    // the same document in "waiting_signature" doesn't.
    const toCome = isElectronic(document) && (status === 'draft' || status === 'send_to_signature');
    return toCome && fee && totals ? feeLines(priceOf(totals, fee), totals) : undefined;
  });
}
