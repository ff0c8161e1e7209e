import { Component } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/** Opens the search for transactions that match a line. */
@Component({
  selector: 'conciliation-button-search',
  imports: [TranslatePipe],
  template: `
    <button type="button">
      <i class="icon" aria-hidden="true">search</i>{{ 'find_transaction_and_conciliate' | translate }}
    </button>
  `,
  styles: `
    :host {
      display: grid;
    }
    button {
      display: flex;
      align-items: center;
      gap: 8px;
      min-block-size: 52px;
      padding-inline: 12px;
      border: 1px dashed var(--brand-third);
      border-radius: var(--corner-card);
      color: var(--link);
      font-weight: 550;
    }
    button:hover {
      background: var(--field);
    }
  `,
})
export class ConciliationButtonSearchComponent {}
