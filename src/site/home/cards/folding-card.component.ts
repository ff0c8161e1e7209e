/*
 * Shows a header that's always visible and a body that's rendered only while the card is open. One
 * signal drives the body, the button's words and icon, aria-expanded and the host's `folded`
 * class. That class stretches the button's ::after over the whole card, so there's no click
 * handler on the card itself. Once it's open, the class is gone and the controls in the body get
 * their own clicks. The button repeats the heading in hidden text, so that screen readers can tell
 * the cards' buttons apart.
 */
import { Component, input, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/**
 * A card in the editor of the home page. While collapsed, it shows the elements marked `face`. Clicking it opens the
 * settings.
 */
@Component({
  selector: 'folding-card',
  imports: [TranslatePipe],
  template: `
    <header>
      <div class="face"><ng-content select="[face]" /></div>
      <div>
        <h3>{{ heading() | translate }}</h3>
        <p>{{ description() | translate }}</p>
      </div>
    </header>
    @if (modalIsOpen()) {
      <div class="body"><ng-content /></div>
    }
    <button type="button" [attr.aria-expanded]="modalIsOpen()" (click)="toggle()">
      <span class="visually-hidden">{{ heading() | translate }}: </span>
      <span class="words">{{ (modalIsOpen() ? 'show_less' : 'show_more') | translate }}</span>
      <i class="icon" aria-hidden="true">{{ modalIsOpen() ? 'expand_less' : 'expand_more' }}</i>
    </button>
  `,
  styles: `
    :host {
      position: relative;
      display: grid;
      grid-template-columns: minmax(0, 1fr);
    }
    header {
      display: flex;
      align-items: center;
      gap: 12px;
      padding: 10px 12px;
    }
    .face {
      display: grid;
      flex: none;
      inline-size: 88px;
      block-size: 54px;
      overflow: hidden;
      border: 1px solid var(--line);
      border-radius: 6px;
    }
    h3,
    p {
      margin: 0;
      font-size: 1em;
    }
    p {
      color: var(--ink-second);
      font-size: 0.9em;
      line-height: 18px;
    }
    .body {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: 12px;
      padding: 4px 12px 12px;
    }
    button {
      display: flex;
      align-items: center;
      justify-content: center;
      gap: 4px;
      min-block-size: var(--button);
      padding-inline: 12px;
      border-block-start: 1px solid var(--line);
      outline-offset: -2px;
      color: var(--link);
      font-weight: 550;
      font-size: 12px;
    }
    /* Clicking anywhere on a collapsed card opens it. */
    :host(.folded) button::after {
      content: '';
      position: absolute;
      inset: 0;
    }
    .words {
      text-transform: uppercase;
    }
    @media (min-width: 720px) {
      :host(.folded) {
        grid-template-columns: minmax(0, 1fr) auto;
      }
      :host(.folded) button {
        border: 0;
      }
    }
  `,
  host: { class: 'card', '[class.folded]': '!modalIsOpen()' },
})
export class FoldingCardComponent {
  /** Translation keys. */
  readonly heading = input.required<string>();
  readonly description = input('');
  /**
   * Each card has its own state and starts collapsed, so opening one doesn't close another.
   * Projected content is created by the parent even while it isn't shown, so its components
   * already exist and keep their state when the card is folded.
   */
  protected readonly modalIsOpen = signal(false);

  /**
   * Opens the card from anywhere on it, but closes it only from the button, because the stretched
   * area exists only while it's folded.
   */
  protected toggle(): void {
    this.modalIsOpen.update((open) => !open);
  }
}
