import { computed, inject, Injectable } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { firstValueFrom } from 'rxjs';
import { Navigation } from '#core/navigation/navigation.service';
import { IntegrationOffer } from '#integrations/integration-offer.service';
import { IntegrationsService } from '#integrations/integrations.service';
import type { Document } from '../document';
import { DocumentService } from '../document.service';
import { DocumentDraft } from './document-draft.service';
import { documentRequireIntegration } from './document-rules';
import { DocumentFeeConfirmationComponent } from './signers/document-fee-confirmation.component';
import { calculateDocumentFee, priceOf } from './signers/document-fees';

const ACTIVATE = { title: 'document_d4sign_activate', message: 'document_d4sign_activate_text' };

/** Saves a document. Before it goes out for signature, the service must be active and the user must accept the fee. */
@Injectable()
export class DocumentSaver {
  readonly #documents = inject(DocumentService);
  readonly #integrations = inject(IntegrationsService);
  readonly #offer = inject(IntegrationOffer);
  readonly #navigation = inject(Navigation);
  readonly #draft = inject(DocumentDraft);
  readonly #prices = rxResource({
    params: () => (this.#draft.may().write ? true : undefined),
    stream: () => this.#documents.getDocumentFee(),
  });
  readonly #known = computed(() => (this.#prices.hasValue() ? this.#prices.value() : undefined));

  /** Both are undefined until the prices have been read. */
  readonly documentFee = computed(() => this.#known()?.fee);
  readonly documentFeeValuesTotal = computed(() => {
    const prices = this.#known();
    return prices && calculateDocumentFee(this.#draft.document().signers, prices);
  });

  /**
   * Returns the stored document, the translation key of why it wasn't sent, or undefined if the user declined the fee.
   * Rejects if a request fails.
   */
  async save(document: Document): Promise<Document | string | undefined> {
    if (documentRequireIntegration(document)) {
      const { d4sign } = await firstValueFrom(this.#integrations.getIntegrations('d4sign'));
      if (!d4sign?.active) return 'd4sign/integration_required';
    }
    if (document.status === 'send_to_signature') {
      const service = await this.#offer.switchOn('d4sign', ACTIVATE);
      if (service === 'forbidden') return 'd4sign/integration_not_enabled';
      if (service === 'declined') return 'document_d4sign_still_off';
      if (!(await this.#confirmFee(document))) return undefined;
    }
    return firstValueFrom(
      document.db_id ? this.#documents.updateDocument(document) : this.#documents.insertDocument(document),
    );
  }

  /** Reads the prices again: a colleague may have used the free document meanwhile. */
  async #confirmFee({ signers }: Document): Promise<boolean> {
    const prices = await firstValueFrom(this.#documents.getDocumentFee());
    this.#prices.set(prices);
    const documentFeeValuesTotal = calculateDocumentFee(signers, prices);
    const params = { documentValue: priceOf(documentFeeValuesTotal, prices.fee), documentFeeValuesTotal };
    const options = { style: 'modal-question', closeOnOutside: false };
    return !!(await this.#navigation.openModal(DocumentFeeConfirmationComponent, params, options));
  }
}
