/*
 * Puts buttons for inserting fields and formatting above a textarea. It doesn't choose the field
 * itself: it emits pickField, and the parent calls insert with the text. Inserting and formatting
 * share one path, which reads the selection from the DOM, lets a function of the template rules
 * compute the new text and caret, and writes the result to both the textarea and the form field.
 */
import { Component, ElementRef, inject, input, output } from '@angular/core';
import { type FieldTree, FormField } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { InputTextareaComponent } from '#widgets/fields/input-textarea.component';
import { replaceSelection, type SelectedText, wrapSelection } from './template-rules';

/** The signs by which WhatsApp formats the text between them. */
const FORMATS = [
  { name: 'editor_bold', sign: '*', icon: 'B' },
  { name: 'editor_italic', sign: '_', icon: 'I' },
  { name: 'editor_strikethrough', sign: '~', icon: 'S' },
  { name: 'monospaced', sign: '```', icon: 'Mono' },
];

/** The text field of templates without markup. */
@Component({
  selector: 'plain-body',
  imports: [FormField, InputTextareaComponent, TranslatePipe],
  template: `
    @if (!field()().disabled()) {
      <div>
        <button
          type="button"
          class="button"
          [title]="'text_template_insert_field' | translate"
          [attr.aria-label]="'text_template_insert_field' | translate"
          (click)="pickField.emit()"
        >
          {{ '{}' }}
        </button>
        @for (format of withFormats() ? formats : []; track format.name) {
          <button
            type="button"
            class="button"
            [class]="format.name"
            [title]="format.name | translate"
            [attr.aria-label]="format.name | translate"
            (click)="formatSelection(format.sign)"
          >
            {{ format.icon }}
          </button>
        }
      </div>
    }
    <input-textarea [label]="'editor_text' | translate" [rows]="25" [formField]="field()" />
  `,
  styles: `
    div {
      display: flex;
      flex-wrap: wrap;
      gap: 4px;
      margin-block-end: 8px;
    }
    .editor_bold {
      font-weight: 800;
    }
    .editor_italic {
      font-style: italic;
    }
    .editor_strikethrough {
      text-decoration: line-through;
    }
    .monospaced {
      font-family: ui-monospace, monospace;
    }
  `,
})
export class PlainBodyComponent {
  readonly field = input.required<FieldTree<string>>();
  readonly withFormats = input(false);
  readonly pickField = output<void>();
  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  protected readonly formats = FORMATS;

  /** Replaces the selected text, or inserts at the caret. */
  insert(text: string): void {
    this.#change((selection) => replaceSelection(selection, text));
  }

  protected formatSelection(sign: string): void {
    this.#change((selection) => wrapSelection(selection, sign));
  }

  /**
   * With 'Olá Ana', 'Ana' selected (4 to 7) and the sign '*', the text becomes 'Olá *Ana*' and the
   * caret lands behind it, at 4 + 5 = 9.
   */
  #change(change: (selection: SelectedText) => SelectedText): void {
    const area = this.#host.querySelector('textarea')!;
    const { text, start, end } = change({ text: area.value, start: area.selectionStart, end: area.selectionEnd });
    area.value = text;
    // Has to follow the new text: assigning value moves the caret, and offsets beyond the end of
    // the current text would be cut to its length.
    area.setSelectionRange(start, end);
    area.focus();
    // Assigning value from code fires no input event, so the form field has to be set separately.
    this.field()().value.set(text);
  }
}
