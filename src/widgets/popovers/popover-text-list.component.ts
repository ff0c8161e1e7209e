/*
 * Shows the given texts as a list whose long words wrap. The box scrolls once it is taller than
 * 560px or the window less 16px.
 */
import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/** A list of texts to read. */
@Component({
  selector: 'popover-text-list',
  imports: [TranslatePipe],
  template: `
    <h2 class="visually-hidden">{{ 'more' | translate }}</h2>
    <ul>
      @for (text of items(); track $index) {
        <li>{{ text }}</li>
      }
    </ul>
  `,
  styles: `
    :host {
      display: block;
      max-inline-size: 360px;
      max-block-size: min(560px, 100dvh - 16px);
      padding: 8px 20px;
      overflow: auto;
      outline-offset: -2px;
    }
    ul {
      margin: 0;
      padding: 0;
      list-style: none;
    }
    li {
      padding-block: 6px;
      overflow-wrap: anywhere;
    }
  `,
  // Focusable, so that the arrow keys scroll it.
  host: { tabindex: '0' },
})
export class PopoverTextListComponent {
  /**
   * Shown as given, without translation. Rows are tracked by index, so the same text may occur
   * twice.
   */
  readonly items = input<readonly string[]>([]);
}
