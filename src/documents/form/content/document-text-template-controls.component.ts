/*
 * Wraps the editor of one text and connects it to DocumentTexts. Edits and removals are passed on
 * with the text's index, as the service finds texts by position. The editor's code is loaded only
 * once a text is in use, and a failed load shows an alert in its place.
 */
import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { DocumentTextTemplate } from '../../document';
import { isInUse } from '../document-rules';
import { DocumentContractEditControlsComponent } from './document-contract-edit-controls.component';
import { DocumentTexts } from './document-texts.service';

/** One text of the document. Below the last one, the user can add another template. */
@Component({
  selector: 'document-text-template-controls',
  imports: [DocumentContractEditControlsComponent, TranslatePipe],
  template: `
    @if (inUse()) {
      @defer (on immediate) {
        <document-contract-edit-controls
          title="document_template"
          [documentTextTemplate]="documentTextTemplate()"
          [readonly]="readonly()"
          (edited)="texts.updateTextTemplate(index(), $event)"
          (remove)="texts.remove(index())"
        />
      } @error {
        <p role="alert">{{ 'page_load_error' | translate }}</p>
      }
    }
    @if (lastTemplate() && !readonly()) {
      <button type="button" class="button" (click)="texts.addContract()">
        <i class="icon" aria-hidden="true">post_add</i>
        {{ (inUse() ? 'combine_model_text_template' : 'document_select_text_template') | translate }}
      </button>
    }
  `,
  styles: ':host { display: grid; grid-template-columns: minmax(0, 1fr); gap: 12px }',
})
export class DocumentTextTemplateControlsComponent {
  /**
   * Each edit puts a new object here. The parent tracks texts by index, so this component and its
   * editor stay in place while the user types.
   */
  readonly documentTextTemplate = input.required<DocumentTextTemplate>();
  /** The text's index in the document. */
  readonly index = input.required<number>();
  readonly lastTemplate = input(false);
  readonly readonly = input(false);

  protected readonly texts = inject(DocumentTexts);
  /**
   * Also decides the button's label. A text that isn't in use shows just the button, and
   * addContract drops it when the chosen template's text is added.
   */
  protected readonly inUse = computed(() => isInUse(this.documentTextTemplate()));
}
