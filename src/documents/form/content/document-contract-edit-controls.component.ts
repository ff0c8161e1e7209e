/*
 * Shows one text of a document in a rich text editor, under a header with its title. Read-only
 * texts get a print button that calls the editor directly, editable ones a remove button. The
 * component doesn't touch the document itself: edits and removals go to the parent through
 * outputs. On creation it registers with DocumentTexts, whose settled() then waits for this editor
 * too.
 */
import { Component, DestroyRef, inject, input, output, viewChild } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { FileManagerService } from '#site/files/file-manager.service';
import { RichEditorComponent } from '#widgets/editor/rich-editor.component';
import { type EditorToolbar, STANDARD_TOOLBAR, TEXT_STYLES } from '#widgets/editor/toolbars';
import type { DocumentTextTemplate } from '../../document';
import { DocumentTexts } from './document-texts.service';

/**
 * Toolbar sizes that aren't listed keep their standard buttons. The medium bar gives up its last
 * entry, whichever that is, for 'print' and 'dots', so the order of STANDARD_TOOLBAR.medium
 * matters here.
 */
const TOOLBAR: EditorToolbar = {
  ...STANDARD_TOOLBAR,
  full: STANDARD_TOOLBAR.full.filter((button) => button !== 'source'),
  medium: [...STANDARD_TOOLBAR.medium.slice(0, -1), 'print', 'dots'],
  smallest: [...TEXT_STYLES, 'font', 'fontsize', 'align', 'dots'],
};

/** The editor of one text. */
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
        <button type="button" class="button" (click)="richEditor.print()">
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
  `,
  host: { '[attr.title]': 'null' },
})
export class DocumentContractEditControlsComponent {
  readonly documentTextTemplate = input.required<DocumentTextTemplate>();
  /** A translation key. */
  readonly title = input('contract_template');
  readonly readonly = input(false);
  /**
   * Emits the new content, with '' in place of null. The parent passes it to updateTextTemplate,
   * which stores the text without its template, so later link changes no longer overwrite it.
   */
  readonly edited = output<string>();
  readonly remove = output<DocumentTextTemplate>();

  private readonly editor = viewChild(RichEditorComponent);
  protected readonly editorConfig = TOOLBAR;
  protected readonly upload = inject(FileManagerService).uploadPicture;

  constructor() {
    // The callback looks up the editor only when a save asks for it, because the view child is
    // still undefined in the constructor. The DestroyRef ends the registration together with this
    // component.
    inject(DocumentTexts).waitFor(() => this.editor()?.settled(), inject(DestroyRef));
  }
}
