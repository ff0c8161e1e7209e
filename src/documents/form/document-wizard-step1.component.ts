/*
 * Shows the kind, status, name and content of a document for editing. The draft service holds the
 * document and this component keeps no copy, so every value on the page is read from the draft.
 * Both pickers follow one path: a press hands over its element, a popover opens for it, and the
 * picked value goes back through the draft's change method. The draft's permissions decide which
 * fields are locked and which explanation stands below them.
 */
import { Component, computed, inject, input } from '@angular/core';
import { FormField } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { hasProperties } from '#core/agency/has-properties';
import { TranslateUtils } from '#core/language/translate-utils';
import { Navigation } from '#core/navigation/navigation.service';
import { getAccountType } from '#core/user/current-agency';
import { CurrentUserService } from '#core/user/current-user.service';
import { settings } from '#platform/settings';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { PickFieldComponent } from '#widgets/forms/pick-field.component';
import type { PopoverItem } from '#widgets/popovers/popover-item';
import { PopoverItemsComponent } from '#widgets/popovers/popover-items.component';
import { DocumentKindEnum, type DocumentStatusEnum } from '../document-enums';
import { documentKinds } from '../document-kinds';
import { DocumentFilesControlsComponent } from './content/document-files-controls.component';
import { DocumentDraft } from './document-draft.service';
import { DocumentLinksComponent } from './document-links.component';
import { statusesFor, withKind } from './document-rules';

/** The kind, status, name, links and content of a document. */
@Component({
  selector: 'document-wizard-step1',
  imports: [
    DocumentFilesControlsComponent,
    DocumentLinksComponent,
    FormField,
    FormSectionComponent,
    InputFieldComponent,
    PickFieldComponent,
    TranslatePipe,
  ],
  template: `
    @let document = draft.document();
    <form-section>
      @if (draft.may().write) {
        <input-field [label]="'document_name' | translate" [formField]="draft.fields.name" />
      } @else {
        <input-field readonly [label]="'document_name' | translate" [value]="document.name" />
      }
      <div class="pair">
        <pick-field
          [label]="'type' | translate"
          [value]="document.document_type | translate"
          [disabled]="!draft.editLinksPermitted()"
          (pick)="chooseKind($event)"
        />
        <pick-field
          [label]="'status' | translate"
          [value]="document.status | translate"
          [disabled]="!draft.may().write || statuses().length < 2"
          (pick)="chooseStatus($event)"
        />
      </div>
      <p [innerHTML]="explanation()"></p>
    </form-section>
    <document-links [saas]="saas" [class.settled]="!draft.editLinksPermitted()" />
    <document-files-controls />
  `,
  styles: `
    :host,
    .pair {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      align-items: start;
      gap: 12px;
    }
    p {
      margin: 0;
      color: var(--ink-second);
      font-size: 13px;
      line-height: 18px;
    }
    /* Of what has gone out, the file matters most. */
    @media (max-width: 1023px) {
      .settled {
        order: 1;
      }
    }
    @media (min-width: 720px) {
      .pair {
        grid-template-columns: 1fr 1fr;
      }
    }
    @media (min-width: 1024px) {
      :host {
        grid-template: auto 1fr / minmax(0, 1fr) 340px;
      }
      document-links {
        grid-row: span 2;
      }
    }
  `,
})
export class DocumentWizardStep1Component {
  /** Whether the agency's next electronic signature is free. */
  readonly free_document = input(false);

  protected readonly draft = inject(DocumentDraft);
  readonly #navigation = inject(Navigation);
  readonly #texts = inject(TranslateUtils);

  /**
   * True for accounts whose type has no properties. It is worked out once, when the component is
   * created, so a later change of the user doesn't reach it. It narrows the kinds on offer,
   * selects some of the texts and is passed on to the links.
   */
  protected readonly saas = !hasProperties(getAccountType(inject(CurrentUserService).user()?.profile));
  /**
   * Depends on the kind in the draft and on the stored document, so picking another kind can
   * change the list. With fewer than two entries there is nothing to choose, and the template
   * disables the field.
   */
  protected readonly statuses = computed(() => statusesFor(this.draft.document().document_type, this.draft.stored()));
  /**
   * The first match wins, so the order matters. A stored document that waits for its safe shows
   * that text even to users who may not write, and missing write permission is named before locked
   * content. The kind is described only while the content can still be edited.
   */
  protected readonly explanation = computed(() => {
    if (this.draft.stored()?.status === 'pending_safe_creation')
      return this.#texts.getTranslation('document_d4sign_safe_pending');
    if (!this.draft.may().write) return this.#texts.getTranslation('document_only_read');
    if (!this.draft.editContentPermitted()) return this.#texts.getTranslation('document_has_gone_out');
    return this.#describe(this.draft.document().document_type);
  });

  protected async chooseKind(element: Element): Promise<void> {
    // Request kinds are left out for accounts without properties. The list comes from the enum, so
    // a new kind turns up here by itself, but it needs an entry in documentKinds, or reading
    // isRequest fails for these accounts.
    const kinds = Object.values(DocumentKindEnum).filter((kind) => !this.saas || !documentKinds[kind].isRequest);
    const items = kinds.map((type) => ({
      name: type,
      type,
      richDescription: this.#describe(type),
    }));
    const kind = await this.#showOptions<DocumentKindEnum>(element, items);
    // Without a pick, the draft stays untouched. A kind isn't set alone: withKind derives the
    // change from the whole document.
    if (kind) this.draft.change((document) => withKind(document, kind));
  }

  protected async chooseStatus(element: Element): Promise<void> {
    // Only the label differs from the status: 'canceled' becomes { name: 'cancel', type:
    // 'canceled' }, so the option reads as an action while the draft still gets the real status.
    const items = this.statuses().map((type) => ({ name: type === 'canceled' ? 'cancel' : type, type }));
    const status = await this.#showOptions<DocumentStatusEnum>(element, items);
    if (status) this.draft.change(() => ({ status }));
  }

  /**
   * The cast relies on the popover returning one of the items it was given, since each of them
   * carries a T as its type. Without a result, the method gives undefined, which both callers take
   * as no choice.
   */
  async #showOptions<T>(element: Element, items: (PopoverItem & { type: T })[]): Promise<T | undefined> {
    const options = { element, style: 'popover-default document-wizard-step-1' };
    return (await this.#navigation.openPopover(PopoverItemsComponent, { items }, options))?.type as T | undefined;
  }

  /**
   * The result is HTML, since the template binds it with innerHTML and one kind contains a link.
   * It serves both the explanation below the fields and the descriptions in the popover of kinds.
   */
  #describe(kind: DocumentKindEnum): string {
    const text = (key: string, params?: object): string => this.#texts.getTranslation(key, params);
    const ending = this.saas ? '_saas' : '';
    if (kind === 'notify_signers') {
      const help = `<a class="text-link" target="_blank" rel="noopener" href="${settings.notifySignersHelpUrl}">${text('read_more').toLowerCase()}</a>`;
      return `${text('notify_signers_description_1')}, ${help}. ${text(`notify_signers_description_2${ending}`)}`;
    }
    // Other kinds build their key from their own name, so a new kind needs a translation named
    // after it, with the ending '_description'.
    if (kind !== 'electronic_signature') return text(`${kind}_description`);
    // The note about the free signature is a parameter of the description, so the translated text
    // decides where it stands.
    const free_document_description = this.free_document() ? text('have_won_free_document_submission') : '';
    return text(`electronic_signature_description${ending}`, { free_document_description });
  }
}
