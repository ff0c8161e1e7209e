/*
 * Renders one row of the phone list from a single document summary: an icon for its kind, its name
 * with a second line, its status and its creation date. The icon and the second line are derived
 * from the input and follow it when the row gets another document.
 */
import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TranslateUtils } from '#core/language/translate-utils';
import { LocalizedDatePipe } from '#core/pipes/localized-date.pipe';
import { ListTextComponent } from '#widgets/lists/list-text.component';
import type { DocumentSummary } from '../document';
import { documentKinds } from '../document-kinds';
import { DocumentStatusComponent } from '../document-status.component';
import { aboutOf } from './document-lines';

/** A document in the list on phones. Projected content stands at the end of the row. */
@Component({
  selector: 'document-item-mobile',
  imports: [DocumentStatusComponent, ListTextComponent, LocalizedDatePipe, TranslatePipe],
  template: `
    @let document = documentItem();
    <i class="icon" role="img" [attr.aria-label]="document.document_type | translate">{{ icon() }}</i>
    <div>
      <list-text [main]="document.name" [more]="about() || (document.document_type | translate)" />
      <span>
        <document-status [status]="document.status" />
        {{ document.created_at | localizedDate: 'shortDate' }}
      </span>
    </div>
    <ng-content />
  `,
  styles: `
    :host,
    span {
      display: flex;
      align-items: center;
      gap: 12px;
    }
    :host,
    div {
      flex: 1;
      min-inline-size: 0;
    }
    :host {
      margin-inline-end: -12px;
      padding-block: 2px;
    }
    .icon {
      color: var(--brand-second);
      font-size: 24px;
    }
    span {
      gap: 8px;
      margin-block-start: 4px;
      color: var(--ink-second);
      font-size: 13px;
    }
  `,
})
export class DocumentItemMobileComponent {
  /**
   * Required, so reading it before the parent has bound it throws. The computed values below are
   * safe from this, as they are first evaluated when the template reads them.
   */
  readonly documentItem = input.required<DocumentSummary>();

  readonly #texts = inject(TranslateUtils);
  /**
   * The icon depends on the kind alone. The template labels it with the translated kind, as the
   * glyph says nothing to a screen reader.
   */
  protected readonly icon = computed(() => documentKinds[this.documentItem().document_type].icon);
  /**
   * The helper gets the translation as a function and so needs no service itself. If it returns an
   * empty text, the template shows the translated kind instead, so the second line isn't left
   * blank.
   */
  protected readonly about = computed(() => aboutOf(this.documentItem(), (key) => this.#texts.getTranslation(key)));
}
