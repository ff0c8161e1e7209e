/*
 * Opens the example wizard in a modal, or asks a question with two choices, when a button is
 * clicked. Both ways wait for the dialog to end and pass its outcome to `#show`, which writes it
 * as JSON into the signal behind the `<output>`.
 */
import { Component, inject, signal } from '@angular/core';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { MEDIUM_FORM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { FormMode } from '#core/utils/enumerations';
import { WizardExampleComponent } from './wizard-example.component';

@Component({
  selector: 'wizard-showcase',
  template: `
    <div>
      <button type="button" class="button" (click)="open(mode.New)">New</button>
      <button type="button" class="button" (click)="open(mode.Edit)">Edit</button>
      <button type="button" class="button" (click)="open(mode.ReadOnly)">Read only</button>
      <button type="button" class="button" (click)="open(mode.New, true)">Not loaded</button>
      <button type="button" class="button" (click)="ask(false)">Question with a choice made</button>
      <button type="button" class="button" (click)="ask()">Question with none made</button>
    </div>
    <p>
      Result: <output>{{ result() }}</output>
    </p>
  `,
  styles: `
    div {
      display: flex;
      flex-wrap: wrap;
      gap: 8px;
    }
    output {
      overflow-wrap: anywhere;
    }
  `,
})
export class WizardShowcase {
  readonly #navigation = inject(Navigation);
  readonly #dialogs = inject(Dialogs);
  /**
   * A template reaches imported names only through the class, so the enum needs a field.
   */
  protected readonly mode = FormMode;
  protected readonly result = signal('');

  /**
   * While the modal is open, the former result stays on the page, and it also stays if the promise
   * rejects.
   */
  protected async open(formType: FormMode, unreachable = false): Promise<void> {
    this.#show(await this.#navigation.openModal(WizardExampleComponent, { formType, unreachable }, MEDIUM_FORM));
  }

  /**
   * `false` is the value of the first choice, while a call without an argument passes `undefined`.
   * A test for truthiness would confuse the two.
   */
  protected async ask(chosen?: boolean): Promise<void> {
    const choices = [
      { value: false, name: 'Só este lançamento' },
      { value: true, name: 'Este e os próximos' },
    ];
    const text = { title: 'attention', message: 'Esta despesa se repete.', yes: 'delete', danger: true };
    this.#show(await this.#dialogs.choose(text, choices, chosen));
  }

  #show(result: unknown): void {
    // `JSON.stringify(undefined)` gives `undefined`, which becomes "none". A result of `null`
    // shows as "null" and `false` as "false".
    this.result.set(JSON.stringify(result) ?? 'none');
  }
}
