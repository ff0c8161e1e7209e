/*
 * Shows an item's description on a screen of its own, in a rich editor or read-only. The text
 * starts as markup derived from the passed item, and edits are kept in a signal on top of it. On
 * leaving, the comparison of the two decides whether the opener gets a new description or nothing,
 * so the button only has to close the screen.
 */
import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Screen } from '#core/navigation/screen';
import { MarkupViewerComponent } from '#widgets/editor/markup-viewer.component';
import { RichEditorComponent } from '#widgets/editor/rich-editor.component';
import { type EditorToolbar, STANDARD_TOOLBAR, TEXT_STYLES } from '#widgets/editor/toolbars';
import { keepTyped } from '#widgets/forms/keep-typed';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import type { CalendarItem } from '../calendar-item';

type Described = Pick<CalendarItem, 'description'>;

/**
 * The installed set is the standard one; the other four are this screen's own, and each begins
 * with the shared text styles.
 */
const TOOLBAR: EditorToolbar = {
  // prettier-ignore
  full: [...TEXT_STYLES, 'brush', 'align', 'undo', 'redo', 'ol', 'ul', 'outdent', 'strikethrough', 'indent', 'font', 'fontsize', 'paragraph', 'link', 'hr', 'eraser', 'source'],
  medium: [...TEXT_STYLES, 'brush', 'font', 'fontsize', 'align', 'ol', 'ul'],
  small: [...TEXT_STYLES, 'brush', 'font', 'fontsize', 'paragraph', 'align', 'ul'],
  smallest: [...TEXT_STYLES, 'brush', 'font', 'fontsize', 'align'],
  installed: STANDARD_TOOLBAR.installed,
};

/** Edits an item's description as formatted text. Every way of closing it returns the text to the form. */
@Component({
  selector: 'calendar-events-description',
  imports: [MarkupViewerComponent, PageHeaderComponent, RichEditorComponent, TranslatePipe],
  template: `
    <page-header [title]="(viewType() === 'edit' ? 'calendar_edit_note' : 'description') | translate" />
    <div class="text">
      @if (viewType() === 'edit') {
        <rich-editor [label]="'description' | translate" [toolbar]="toolbar" [(value)]="text" />
      } @else {
        <markup-viewer [html]="text()" />
      }
    </div>
    <footer>
      <button type="button" class="button main" (click)="screen.close()">{{ 'ok' | translate }}</button>
    </footer>
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
    }
    .text {
      flex: 1;
      min-block-size: 0;
      margin: 16px;
      overflow: auto;
      --editor-height: calc(min(860px, 100dvh) - 300px);
    }
    footer {
      display: grid;
      grid-template-columns: 96px;
      justify-content: end;
      padding: 12px 16px max(12px, env(safe-area-inset-bottom));
      border-block-start: 1px solid var(--line);
    }
  `,
})
export class CalendarEventsDescriptionComponent {
  readonly calendar = input.required<Described>();
  /**
   * The editor appears only for 'edit'. Without a value the description is read-only.
   */
  readonly viewType = input<'edit' | 'view'>();
  readonly screen = inject<Screen<Described>>(Screen);

  protected readonly toolbar = TOOLBAR;
  /** Turns the lines of a plain text into markup. */
  readonly #given = computed(() => {
    const description = this.calendar().description ?? '';
    // A letter right after "<" is taken as the sign of markup: "<p>a</p>" stays as it is, "a\nb"
    // becomes "a<br>b", and "3 < 5" still counts as plain text.
    return /<[a-z]/i.test(description) ? description : description.replaceAll('\n', '<br>');
  });
  /**
   * Holds the user's edits, and starts over from the item's markup if the input brings a different
   * one.
   */
  protected readonly text = linkedSignal<string | null>(this.#given);

  constructor() {
    keepTyped({
      // There is nothing to warn about on leaving, because the text is handed back instead of
      // being dropped.
      isChanged: () => false,
      // Compares with the converted markup and not with the stored description, so opening a plain
      // "a\nb" and closing it untouched returns nothing. A cleared text may be null and is
      // returned as an empty description, which is still a result.
      leftWith: () => (this.text() === this.#given() ? undefined : { description: this.text() ?? '' }),
    });
  }
}
