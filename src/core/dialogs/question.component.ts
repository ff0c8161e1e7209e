/*
 * Shows the question that `Dialogs` opens as a modal and reports the answer by closing its screen.
 * Without choices the answer is true or false; with choices, agreeing gives the selected indexes,
 * which `Dialogs` maps back to values. The choices arrive as names only, so their order must match
 * the caller's array. Refusing closes with false, and the optional close button closes without a
 * value, which lets `ask` tell "no" from no answer.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, inject, input, linkedSignal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { PriceListComponent } from '#core/money/price-list.component';
import { Screen } from '#core/navigation/screen';
import type { DialogText } from './dialogs.service';

/**
 * The refusal button is a template because it is rendered on either side of the main button,
 * depending on `yesFirst`. Enter on a choice calls `agree()` directly, so it doesn't pass through
 * the main button and its `disabled` state.
 */
@Component({
  selector: 'app-question',
  imports: [NgTemplateOutlet, PriceListComponent, TranslatePipe],
  template: `
    <h2>{{ text().title | translate: text().params }}</h2>
    @if (text().message; as key) {
      @let message = key | translate: text().params;
      <p>{{ message }}{{ introduces(message) ? ':' : '' }}</p>
    }
    @if (text().list; as list) {
      <ul>
        @for (line of list; track $index) {
          <li>{{ line }}</li>
        }
      </ul>
    }
    @if (text().amounts; as amounts) {
      <price-list [lines]="amounts" />
    }
    @if (choices().length) {
      <div
        [attr.role]="several() ? 'group' : 'radiogroup'"
        [attr.aria-label]="text().message ?? text().title | translate: text().params"
      >
        @for (name of choices(); track $index) {
          <label>
            <input
              #native
              name="question"
              [type]="several() ? 'checkbox' : 'radio'"
              [checked]="chosen().includes($index)"
              (change)="choose($index, native.checked)"
              (keydown.enter)="$event.preventDefault(); agree()"
            />
            {{ name | translate }}
          </label>
        }
      </div>
    }
    <ng-template #refusal>
      @if (text().no; as no) {
        <!-- The focus stays here with "yesFirst", too, so that a second Enter confirms nothing. -->
        <button
          type="button"
          class="button"
          [attr.cdkFocusInitial]="text().yesFirst ? '' : null"
          (click)="screen.close(false)"
        >
          {{ no | translate }}
        </button>
      }
    </ng-template>
    <div class="buttons">
      <ng-container [ngTemplateOutlet]="text().yesFirst ? null : refusal" />
      <button
        type="button"
        class="button main"
        [class.danger]="text().danger"
        [disabled]="choices().length > 0 && !several() && !chosen().length"
        (click)="agree()"
      >
        {{ text().yes ?? 'ok' | translate }}
      </button>
      <ng-container [ngTemplateOutlet]="text().yesFirst ? refusal : null" />
    </div>
    @if (closes()) {
      <button type="button" class="icon-button" [attr.aria-label]="'close' | translate" (click)="screen.close()">
        <i class="icon" aria-hidden="true">close</i>
      </button>
    }
  `,
  styles: `
    :host {
      position: relative;
      display: block;
      padding: 24px;
    }
    h2 {
      font-size: 17px;
      line-height: 24px;
      margin: 0;
    }
    .icon-button {
      position: absolute;
      inset-block-start: 12px;
      inset-inline-end: 12px;
    }
    :host:has(> .icon-button) h2 {
      margin-inline-end: 32px;
    }
    p {
      color: var(--ink-second);
      margin: 8px 0 0;
    }
    ul {
      max-block-size: 40dvh;
      margin: 8px 0 0;
      padding-inline-start: 20px;
      overflow: auto;
      overflow-wrap: anywhere;
    }
    price-list {
      margin-block-start: 8px;
    }
    [role] {
      max-block-size: 50dvh;
      margin: 12px -8px 0;
      overflow: auto;
    }
    label {
      display: flex;
      align-items: center;
      gap: 10px;
      min-block-size: var(--button);
      padding: 4px 8px;
      border-radius: var(--corner);
      cursor: pointer;
    }
    label:hover {
      background: var(--field);
    }
    .buttons {
      display: flex;
      gap: 8px;
      justify-content: flex-end;
      margin-top: 24px;
    }
  `,
})
export class QuestionComponent {
  readonly text = input.required<DialogText>();
  readonly choices = input<readonly string[]>([]);
  /** The indexes of the choices that are selected at first. */
  readonly first = input<readonly number[]>([]);
  /** Whether the user can check any number of choices. */
  readonly several = input(false);
  /** Whether a button closes the dialog without an answer. */
  readonly closes = input(false);
  /** Closes with yes or no, or with the indexes of the choices. */
  readonly screen = inject<Screen<boolean | readonly number[]>>(Screen);
  /**
   * Starts as `first` and can be changed by the user; a new value of `first` replaces the user's
   * selection.
   */
  protected readonly chosen = linkedSignal(this.first);

  /** Whether the message gets a colon, because it leads to a list or choices and isn't a full sentence. */
  protected introduces(message: string): boolean {
    // Tests the translated text, not its key: with choices, "Pick a file" gets a colon, while
    // "Pick a file." stays as it is.
    return (!!this.text().list || this.choices().length > 0) && !/[.!?:]$/.test(message);
  }

  protected choose(index: number, isChosen: boolean): void {
    // With radio buttons nothing is carried over, so a new choice replaces the old one. With
    // checkboxes the index itself is removed first, so it can't occur twice.
    const others = this.several() ? this.chosen().filter((other) => other !== index) : [];
    // Sorting keeps the answer in the order of the choices, not of the clicks: checking 2 and then
    // 0 gives [0, 2]. The arrays are new each time, so the signal notices the change.
    this.chosen.set(isChosen ? [...others, index].sort((one, other) => one - other) : others);
  }

  /**
   * Repeats the condition of the disabled button, because Enter on a radio button also gets here.
   * With nothing selected there, the dialog stays open. With `several`, an empty array is a valid
   * answer and differs from the false of a refusal.
   */
  protected agree(): void {
    if (!this.choices().length) this.screen.close(true);
    else if (this.several() || this.chosen().length) this.screen.close(this.chosen());
  }
}
