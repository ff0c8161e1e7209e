import { Component, input } from '@angular/core';

/** A card with some of a record's data. On phones the cards join to one sheet. */
@Component({
  selector: 'details-card',
  template: `
    @if (heading()) {
      <h3>{{ heading() }}</h3>
    }
    <ng-content />
  `,
  styles: `
    :host {
      display: block;
      border: 1px solid var(--line);
      border-radius: var(--corner-card);
      background: var(--card);
      overflow: hidden;
    }
    h3 {
      margin: 0;
      padding: 16px 18px 0;
      font-size: 13px;
    }
    @media (max-width: 719px) {
      :host {
        border-width: 0 0 1px;
        border-radius: 0;
      }
      h3 {
        padding: 18px 16px 4px;
        font-size: 15px;
      }
    }
  `,
})
export class DetailsCardComponent {
  /** Already in the user's language. */
  readonly heading = input('');
}
