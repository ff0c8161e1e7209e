/*
 * Lists the signers of the document in the shared draft and offers two ways to add one: the
 * section's heading once there are signers, and a large button while there are none. Picked
 * contacts are written into the draft, and the list is computed from that same draft, so no copy
 * is kept here. A request to share by WhatsApp goes to the notices service or, for a document
 * without a key, up to the parent as an event.
 */
import { Component, computed, inject, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import type { DocumentSigner } from '../../document';
import type { DocumentKindEnum } from '../../document-enums';
import { DocumentDraft } from '../document-draft.service';
import { LinkedRecords } from '../linked-records.service';
import { DocumentSignerComponent } from './document-signer.component';
import { SignerNotices } from './signer-notices.service';
import { addSigner, remaining } from './signer-rules';

/** The document's signers. */
@Component({
  selector: 'document-signers-controls',
  imports: [DocumentSignerComponent, FormSectionComponent, TranslatePipe],
  template: `
    @let editable = draft.editSignersPermitted();
    <form-section
      id="lease-signer-container"
      [heading]="'document_signers_' + kind()"
      [action]="signers().length ? 'add' : ''"
      [actionDisabled]="!editable"
      (act)="addSigner()"
    >
      @for (signer of signers(); track signer.contact_id) {
        <document-signer [signer]="signer" (shared)="whatsappShare(signer)" />
      } @empty {
        <button type="button" class="first text-link" [disabled]="!editable" (click)="addSigner()">
          <i class="icon" aria-hidden="true">add_circle_outline</i>
          {{ 'document_add_signer' | translate }}
        </button>
      }
    </form-section>
  `,
  styles: `
    form-section {
      grid-template-columns: minmax(0, 1fr);
    }
    .first {
      display: grid;
      justify-items: center;
      gap: 8px;
      padding: 32px 16px;
      border: 1px dashed var(--brand-third);
      border-radius: var(--corner);
    }
    .first .icon {
      font-size: 32px;
    }
    .first:disabled {
      opacity: 0.5;
    }
  `,
})
export class DocumentSignersControlsComponent {
  readonly saveDocument = output<DocumentSigner>();

  protected readonly draft = inject(DocumentDraft);
  readonly #records = inject(LinkedRecords);
  readonly #notices = inject(SignerNotices);

  /** Attached files have no signers. */
  protected readonly kind = computed(
    () => this.draft.document().document_type as Exclude<DocumentKindEnum, 'attach_file'>,
  );
  /**
   * Signers marked "DELETE" are hidden here but stay in the draft. When the last visible one is
   * marked, the length becomes 0, so the heading loses its action and the large button returns.
   */
  protected readonly signers = computed(() => remaining(this.draft.document().signers));

  protected async addSigner(): Promise<void> {
    // The first await gets the search object and the second the user's choice. If either yields
    // nothing, the list is empty and the signers stay as they are.
    const contacts = (await (await this.#records.searches())?.pickPeople(this.draft)) ?? [];
    // The bare name is the imported rule, not this method. It starts from the draft's whole list
    // rather than from the filtered one, because otherwise signers marked "DELETE" would be lost
    // and could not be brought back.
    this.draft.change(({ signers }) => ({ signers: contacts.reduce<DocumentSigner[]>(addSigner, signers) }));
  }

  /** The message contains the file's fingerprint, which only a stored document has. */
  protected whatsappShare(signer: DocumentSigner): void {
    const document = this.draft.document();
    if (document.db_id) void this.#notices.whatsappShare(document, signer);
    else this.saveDocument.emit(signer);
  }
}
