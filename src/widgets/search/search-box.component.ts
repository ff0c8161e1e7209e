/*
 * Draws a search input with its buttons and reports what the user does, without changing the text
 * itself. Typing emits typed, the parent stores the text, and the text input brings it back into
 * the box. The first button depends on the mode: it searches again with withButton, is a plain
 * icon in a permanent box without text, and otherwise emits left. Keys go to the parent through
 * pressed, which is how Enter and Escape get their meaning.
 */
import { afterNextRender, booleanAttribute, Component, type ElementRef, input, output, viewChild } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { screenType, ScreenType } from '#core/environment/screen-type';
import { coverPageWhile } from '#core/navigation/cover-page';

/** The text box of all searches. The parent keeps the text. */
@Component({
  selector: 'search-box',
  imports: [TranslatePipe],
  template: `
    @if (withButton()) {
      <button type="button" class="icon-button" [attr.aria-label]="'search' | translate" (click)="searched.emit()">
        <i class="icon" aria-hidden="true">search</i>
      </button>
    } @else if (permanent() && !text()) {
      <i class="icon" aria-hidden="true">search</i>
    } @else {
      <button type="button" class="icon-button" [attr.aria-label]="'back' | translate" (click)="left.emit()">
        <i class="icon" aria-hidden="true">arrow_back</i>
      </button>
    }
    <input
      #box
      type="search"
      enterkeyhint="search"
      autocomplete="off"
      spellcheck="false"
      [placeholder]="hint() | translate"
      [attr.aria-label]="'search' | translate"
      [attr.aria-activedescendant]="activeId()"
      [value]="text()"
      (input)="typed.emit(box.value)"
      (focus)="entered.emit()"
      (keydown)="pressed.emit($event)"
    />
    @if (loading()) {
      <span class="spinner" role="status" [attr.aria-label]="'loading' | translate"></span>
    }
    @if (text()) {
      <button type="button" class="icon-button" [attr.aria-label]="'clear' | translate" (click)="clear()">
        <i class="icon" aria-hidden="true">clear</i>
      </button>
    }
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      --height: max(40px, var(--button));
      min-block-size: var(--height);
      border-radius: var(--corner);
      background: var(--field);
      color: var(--ink);
    }
    :host(:focus-within) {
      outline: 2px solid var(--brand-second);
    }
    :host > .icon {
      inline-size: var(--button);
      color: var(--ink-quiet);
      text-align: center;
    }
    input {
      flex: 1;
      min-inline-size: 0;
      block-size: var(--height);
      padding: 0 4px;
      border: 0;
      outline: 0;
      background: none;
      text-overflow: ellipsis;
    }
    input::placeholder {
      color: var(--ink-quiet);
      opacity: 1;
    }
    input::-webkit-search-cancel-button {
      display: none;
    }
    .spinner {
      inline-size: 16px;
      block-size: 16px;
      border-width: 2px;
    }
    @media (pointer: coarse) {
      input {
        /* iPhones zoom into fields with smaller text. */
        font-size: max(16px, 1em);
      }
    }
  `,
  host: { role: 'search' },
})
export class SearchBoxComponent {
  /**
   * The parent must store each typed text here. The clear button and the back arrow of a permanent
   * box depend on this value, not on what the input element holds.
   */
  readonly text = input.required<string>();
  /** A translation key that says what can be searched for. */
  readonly hint = input('search');
  /** The box is always visible, so it doesn't take the focus when it appears. */
  readonly permanent = input(false, { transform: booleanAttribute });
  /** Shows a button that searches again, instead of the one that closes the search. */
  readonly withButton = input(false, { transform: booleanAttribute });
  readonly loading = input(false);
  /** The id of the suggestion that the arrow keys have reached. */
  readonly activeId = input<string>();

  readonly typed = output<string>();
  /**
   * Follows the input's focus event, so a call of focus can cause it as well as the user.
   */
  readonly entered = output();
  /**
   * Hands over the event itself, so that the parent can prevent the key's default action.
   */
  readonly pressed = output<KeyboardEvent>();
  /**
   * Comes only from the button shown with withButton; Enter arrives through pressed.
   */
  readonly searched = output();
  /**
   * A request: the text stays until the parent empties it.
   */
  readonly cleared = output();
  /** The user wants to close the search. */
  readonly left = output();

  protected readonly box = viewChild.required<ElementRef<HTMLInputElement>>('box');

  constructor() {
    // Waits for the first render, because neither the input element nor the parent's value of
    // permanent is available in the constructor.
    afterNextRender(() => this.permanent() || this.focus());
    // Passes functions for the same reason: permanent would still be false if it were read here.
    // The second one emits the same output as the back arrow, so the parent needs only one handler
    // for closing.
    coverPageWhile(
      () => !this.permanent() && screenType() !== ScreenType.desktop,
      () => this.left.emit(),
    );
  }

  /**
   * Can be called from outside, but only after the first render; before that the required box
   * query throws an error.
   */
  focus(): void {
    this.box().nativeElement.focus({ preventScroll: true });
  }

  /**
   * The clear button disappears once the parent has emptied the text, so the focus goes back to
   * the input and the user can type on.
   */
  protected clear(): void {
    this.cleared.emit();
    this.focus();
  }
}
