import { Component, computed, inject, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import type { DocumentContact, DocumentSigner } from '../../document';
import type { DocumentKindEnum } from '../../document-enums';
import { DocumentDraft } from '../document-draft.service';
import { LinkedRecords } from '../linked-records.service';
import { DocumentSignerComponent } from './document-signer.component';
import { SignerNotices } from './signer-notices.service';
import { addSigner, remaining } from './signer-rules';

/** The document's signers, and its contacts as suggestions for more. */
@Component({
  selector: 'document-signers-controls',
  imports: [DocumentSignerComponent, FormSectionComponent, TranslatePipe],
  template: `
    @let editable = draft.editSignersPermitted();
    <form-section
      id="lease-signer-container"
      [heading]="'document_signers_' + kind()"
      [action]="editable && signers().length ? 'add' : ''"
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
      @if (editable && others().length) {
        <div class="others">
          <span>{{ 'document_linked_contacts' | translate }}</span>
          @for (contact of others(); track contact.db_id) {
            <button
              type="button"
              class="button"
              [attr.aria-label]="('add' | translate) + ' ' + contact.name"
              (click)="addContact(contact)"
            >
              <i class="icon" aria-hidden="true">add</i>
              {{ contact.name }}
            </button>
          }
        </div>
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
    .others {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: 8px;
      color: var(--ink-second);
    }
    .others .button {
      white-space: normal;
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
  protected readonly signers = computed(() => remaining(this.draft.document().signers));
  protected readonly others = computed(() => {
    const contacts = new Map(this.draft.document().contacts.map((contact) => [contact.db_id, contact]));
    for (const { contact_id } of this.signers()) contacts.delete(contact_id);
    return [...contacts.values()];
  });

  protected async addSigner(): Promise<void> {
    this.#add((await (await this.#records.searches())?.pickPeople()) ?? []);
  }

  protected async addContact(contact: DocumentContact): Promise<void> {
    const searches = contact.email ? undefined : await this.#records.searches();
    this.#add([(await searches?.reachable(this.draft, contact)) ?? contact]);
  }

  /** The message contains the file's fingerprint, which only a stored document has. */
  protected whatsappShare(signer: DocumentSigner): void {
    const document = this.draft.document();
    if (document.db_id) void this.#notices.whatsappShare(document, signer);
    else this.saveDocument.emit(signer);
  }

  #add(contacts: readonly DocumentContact[]): void {
    this.draft.change(({ signers }) => ({ signers: contacts.reduce<DocumentSigner[]>(addSigner, signers) }));
  }
}
