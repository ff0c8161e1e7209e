import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/** The message of an empty list or section. */
@Component({
  selector: 'item-empty-message',
  imports: [TranslatePipe],
  template: `
    @if (icon(); as glyph) {
      <i class="icon" aria-hidden="true">{{ glyph }}</i>
    }
    <p [innerHTML]="message() | translate"></p>
  `,
  styles: `
    :host {
      display: grid;
      justify-items: center;
      gap: 12px;
      padding: 48px 24px;
      color: var(--ink-second);
      text-align: center;
    }
    .icon {
      color: var(--ink-quiet);
      font-size: 40px;
    }
    p {
      max-inline-size: 44ch;
      margin: 0;
      text-wrap: balance;
    }
  `,
})
export class ItemEmptyMessageComponent {
  /** A translation key; the text may contain simple markup. */
  readonly message = input('');
  readonly icon = input('sentiment_very_dissatisfied');
}
