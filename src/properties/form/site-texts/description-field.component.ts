import { Component, input, linkedSignal, model } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { InputTextareaComponent } from '#widgets/fields/input-textarea.component';
import { markupToText, textToMarkup } from '#core/markup/plain-markup';

/** Edits a description as plain text. It is stored as markup, which stays unchanged until the user types. */
@Component({
  selector: 'description-field',
  imports: [InputTextareaComponent, TranslatePipe],
  template: `
    <input-textarea
      [label]="'property_description' | translate"
      [rows]="rows()"
      [helperText]="helperText()"
      [value]="text()"
      (valueChange)="onTyped($event ?? '')"
    />
  `,
})
export class DescriptionFieldComponent {
  readonly value = model.required<string>();
  readonly rows = input(1);
  readonly helperText = input('');
  /** The typed text, which may end in spaces or empty lines that the markup doesn't have. */
  protected readonly text = linkedSignal<string, string>({
    source: this.value,
    computation: (markup, before) =>
      before && textToMarkup(before.value) === markup ? before.value : markupToText(markup),
  });

  protected onTyped(text: string): void {
    this.text.set(text);
    this.value.set(textToMarkup(text));
  }
}
