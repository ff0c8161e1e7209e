import { Component, computed, DestroyRef, inject, input, output, viewChild } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Dates } from '#core/dates/dates.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { escapeHtml } from '#core/markup/escape-html';
import { fieldsIn } from '#mail/text-fields';
import { FileManagerService } from '#site/files/file-manager.service';
import { RichEditorComponent } from '#widgets/editor/rich-editor.component';
import { type EditorToolbar, STANDARD_TOOLBAR, TEXT_STYLES } from '#widgets/editor/toolbars';
import type { DocumentTextTemplate } from '../../document';
import { DocumentDraft } from '../document-draft.service';
import { remaining, signerName } from '../signers/signer-rules';
import { DocumentTexts } from './document-texts.service';

const TOOLBAR: EditorToolbar = {
  ...STANDARD_TOOLBAR,
  full: STANDARD_TOOLBAR.full.filter((button) => button !== 'source'),
  medium: [...STANDARD_TOOLBAR.medium.slice(0, -1), 'print', 'dots'],
  smallest: [...TEXT_STYLES, 'font', 'fontsize', 'align', 'dots'],
};

/** The editor of one text, with a warning about template fields that are still empty. */
@Component({
  selector: 'document-contract-edit-controls',
  imports: [RichEditorComponent, TranslatePipe],
  template: `
    @let text = documentTextTemplate();
    <header>
      <span>
        <small>{{ title() | translate }}</small>
        <b>{{ text.title }}</b>
      </span>
      @if (readonly()) {
        <button type="button" class="button" (click)="richEditor.print(signatures())">
          <i class="icon" aria-hidden="true">print</i>
          {{ 'print' | translate }}
        </button>
      } @else {
        <button
          type="button"
          class="icon-button"
          [attr.aria-label]="('remove' | translate) + ' ' + text.title"
          (click)="remove.emit(text)"
        >
          <i class="icon" aria-hidden="true">remove_circle_outline</i>
        </button>
      }
    </header>
    @if (unfilled().length && !readonly()) {
      <p role="status">
        {{ 'document_unfilled_fields' | translate: { count: unfilled().length, example: '{{' + unfilled()[0] + '}}' } }}
      </p>
    }
    <rich-editor
      #richEditor
      [toolbar]="editorConfig"
      [upload]="upload"
      [readonly]="readonly()"
      [value]="text.content"
      (valueChange)="edited.emit($event ?? '')"
    />
  `,
  styles: `
    :host {
      --editor-height: 240px;
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: 8px;
    }
    header {
      display: flex;
      align-items: center;
    }
    span {
      display: grid;
      flex: 1;
    }
    b {
      font-weight: 550;
    }
    small {
      color: var(--ink-quiet);
      font-size: 12px;
      line-height: 16px;
    }
    p {
      margin: 0;
      padding: 8px 12px;
      border-radius: var(--corner);
      background: var(--waiting-ground);
      color: var(--waiting);
      font-size: 13px;
      line-height: 18px;
    }
  `,
  host: { '[attr.title]': 'null' },
})
export class DocumentContractEditControlsComponent {
  readonly documentTextTemplate = input.required<DocumentTextTemplate>();
  /** A translation key. */
  readonly title = input('contract_template');
  readonly readonly = input(false);
  readonly edited = output<string>();
  readonly remove = output<DocumentTextTemplate>();

  readonly #draft = inject(DocumentDraft);
  readonly #dates = inject(Dates);
  readonly #texts = inject(TranslateUtils);
  private readonly editor = viewChild(RichEditorComponent);
  protected readonly editorConfig = TOOLBAR;
  protected readonly upload = inject(FileManagerService).uploadPicture;
  protected readonly unfilled = computed(() => fieldsIn(this.documentTextTemplate().content));

  /** The signers with the dates of their signatures, for the print. Empty before the first one has signed. */
  protected signatures(): string {
    const signers = remaining(this.#draft.document().signers);
    if (!signers.some(({ status }) => status === 'signed')) return '';
    const rows = signers.map((signer) => {
      const { status, signed_at } = signer;
      const at =
        signed_at && `${this.#dates.format(signed_at, 'mediumDate')}, ${this.#dates.format(signed_at, 'HH:mm')}`;
      const state = this.#texts.getTranslation(status === 'signed' ? 'contact_signed' : 'signer_pending');
      return `<p>${escapeHtml(signerName(signer))}<br>${escapeHtml([state, at].filter(Boolean).join(': '))}</p>`;
    });
    const heading = (key: string): string => `<p><b>${this.#texts.getTranslation(key)}</b></p>`;
    // Otherwise the print of a canceled document would look valid.
    const canceled = this.#draft.stored()?.status === 'canceled' ? heading('canceled') : '';
    return `<hr>${canceled}${heading('document_signatures')}${rows.join('')}`;
  }

  constructor() {
    inject(DocumentTexts).waitFor(() => this.editor()?.settled(), inject(DestroyRef));
  }
}
