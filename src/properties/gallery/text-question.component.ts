/*
 * Shows a modal with one text field and hands back what the user typed. `askText` is the way in:
 * it opens the component with the question as its inputs and returns the modal's promise, which
 * `screen.close` settles. Submitting closes with the trimmed text and canceling with nothing, so a
 * caller can tell an empty answer, '', from a canceled one, undefined.
 */
import { Component, inject, input, linkedSignal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { InputFieldComponent } from '#widgets/fields/input-field.component';

/** Asks for a line of text and closes with it. */
@Component({
  selector: 'text-question',
  imports: [InputFieldComponent, TranslatePipe],
  template: `
    <form (submit)="$event.preventDefault(); screen.close(typed().trim())">
      <h2>{{ heading() | translate }}</h2>
      <input-field
        [name]="name()"
        [label]="'description' | translate"
        [value]="typed()"
        (valueChange)="typed.set('' + ($event ?? ''))"
      />
      <footer>
        <button type="button" class="button" (click)="screen.close()">{{ 'cancel' | translate }}</button>
        <button type="submit" class="button main">{{ yes() | translate }}</button>
      </footer>
    </form>
  `,
  styles: `
    form {
      display: grid;
      gap: 16px;
      padding: 24px;
    }
    h2 {
      margin: 0;
      font-size: 17px;
    }
    footer {
      display: flex;
      justify-content: end;
      gap: 8px;
    }
  `,
})
class TextQuestionComponent {
  /** Translation keys. */
  readonly heading = input.required<string>();
  readonly yes = input.required<string>();
  /** The name of the field. */
  readonly name = input.required<string>();
  readonly text = input('');
  readonly screen = inject<Screen<string>>(Screen);

  /**
   * Starts with the given text and then holds what the user types. A new value of `text` would
   * replace the typing.
   */
  protected readonly typed = linkedSignal(this.text);
}

export function askText(
  navigation: Navigation,
  question: { heading: string; yes: string; name: string; text?: string },
): Promise<string | undefined> {
  // A stray click beside the dialog must not discard typed text, so only its own controls should
  // end it.
  const options = { style: 'modal-question alert-description', closeOnOutside: false };
  return navigation.openModal(TextQuestionComponent, question, options);
}
