/*
 * Edits the description within a draft that is shared with the parent through a two-way model. A
 * new item begins with a plain text area, whose input is turned into markup on each change. Once
 * the rich editor closes with a description present, or when an existing item is edited, a preview
 * of the markup replaces the area. The typed characters are kept apart, because the draft holds
 * only the converted text.
 */
import { Component, computed, inject, input, model, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { plainToHtml } from '#core/markup/escape-html';
import { LARGE } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { SafeHtmlPipe } from '#core/pipes/safe-html.pipe';
import { InputTextareaComponent } from '#widgets/fields/input-textarea.component';
import type { Draft } from './item-draft';

/** The description field: plain text until the user formats it in the editor. The item always stores markup. */
@Component({
  selector: 'item-description',
  imports: [InputTextareaComponent, SafeHtmlPipe, TranslatePipe],
  template: `
    <i class="icon" aria-hidden="true">receipt</i>
    @if (isPlain()) {
      <input-textarea [label]="'add_note' | translate" [maxHeight]="200" [value]="typed()" (valueChange)="type($event)">
        <button
          type="button"
          class="icon-button"
          [attr.aria-label]="'calendar_format_note' | translate"
          (click)="openEditorDescription()"
        >
          <i class="icon" aria-hidden="true">html</i>
        </button>
      </input-textarea>
    } @else {
      <div class="preview">
        @if (item().description) {
          <div class="markup" [innerHTML]="item().description | safeHtml"></div>
        }
        <button type="button" (click)="openEditorDescription()">
          <span [class.visually-hidden]="item().description">{{
            (item().description ? 'calendar_edit_note' : 'add_note') | translate
          }}</span>
          <i class="icon" aria-hidden="true">edit_note</i>
        </button>
      </div>
    }
  `,
  styles: `
    :host {
      display: flex;
      gap: 8px;
    }
    :host > .icon {
      inline-size: 28px;
      padding-block-start: 14px;
      color: var(--ink-quiet);
      text-align: center;
    }
    input-textarea,
    .preview {
      flex: 1;
      min-inline-size: 0;
    }
    .preview {
      position: relative;
      min-block-size: var(--field-height);
      padding: 16px 48px 14px 12px;
      border-radius: var(--corner);
      background: var(--field);
    }
    .markup {
      max-block-size: 160px;
      overflow: hidden;
      overflow-wrap: anywhere;
      white-space: pre-line;
    }
    .preview button {
      position: absolute;
      inset: 0;
      display: flex;
      inline-size: 100%;
      padding: 16px 14px 0 12px;
      border-radius: inherit;
      color: var(--ink-quiet);
    }
    .preview .icon {
      margin-inline-start: auto;
    }
  `,
})
export class ItemDescriptionComponent {
  readonly item = model.required<Draft>();
  readonly edit = input(false);

  readonly #navigation = inject(Navigation);
  readonly #richEditorOpened = signal(false);
  protected readonly typed = signal('');
  /**
   * An item being edited never gets the plain area, even with an empty description, so its stored
   * markup is not shown as raw text.
   */
  protected readonly isPlain = computed(() => !this.edit() && !this.#richEditorOpened());

  /**
   * The field keeps the text as typed and the draft gets it trimmed: after "a " the space stays in
   * the field, ready for the next word, while the description holds just "a".
   */
  protected type(text: string | null): void {
    this.typed.set(text ?? '');
    const description = plainToHtml(this.typed().trim());
    this.item.update((item) => ({ ...item, description }));
  }

  protected async openEditorDescription(): Promise<void> {
    const edited = await this.#navigation.openModal(
      'CalendarEventsDescriptionComponent',
      { calendar: this.item(), viewType: 'edit' },
      LARGE,
    );
    // No result means an unchanged text, so the description stays. An emptied text arrives as an
    // object with an empty string, which passes this test and clears the description. The draft is
    // read again here, after the wait.
    if (edited) this.item.update((item) => ({ ...item, description: edited.description }));
    // If the plain area comes back, it must not show text that the description no longer holds.
    this.typed.set('');
    // Has to follow the update, as it reads the new description. Text typed before opening the
    // editor also leads to the preview, even if nothing was changed there; an empty description
    // brings a new item back to the plain area.
    this.#richEditorOpened.set(!!this.item().description);
  }
}
