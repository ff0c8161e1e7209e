/*
 * Projects its content into an `option` element whose `selected` input drives the highlight, the
 * ARIA state and the scrolling.
 */
import { afterRenderEffect, Component, ElementRef, inject, input } from '@angular/core';

/** A row of a `<suggestion-list>`. The active one, which Enter chooses, scrolls into view. */
@Component({
  selector: 'suggestion-row',
  template: '<ng-content />',
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: 10px;
      min-block-size: var(--button);
      padding: 6px 10px;
      border-radius: var(--corner);
      cursor: pointer;
    }
    :host(:hover) {
      background: var(--field);
    }
    :host(.selected) {
      background: var(--chip);
    }
  `,
  host: {
    class: 'option-item',
    role: 'option',
    '[class.selected]': 'selected()',
    '[attr.aria-selected]': 'selected()',
  },
})
export class SuggestionRowComponent {
  readonly selected = input(false);

  constructor() {
    const row = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    // Runs after rendering, when the row has its layout, and again when `selected` changes,
    // because the effect reads that signal.
    afterRenderEffect(() => {
      // `nearest` scrolls as little as possible, and not at all if the row is already in view.
      if (this.selected()) row.scrollIntoView({ block: 'nearest' });
    });
  }
}
