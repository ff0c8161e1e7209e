/*
 * Shows the log lines in `custom_json` as a form section, translating those with a known key, and
 * renders nothing if there are none. Lines are tracked by their index, because the same text may
 * occur twice.
 */
import { Component, input } from '@angular/core';
import { TranslateKnownPipe } from '#core/pipes/translate-known.pipe';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import type { FinancialEntry } from '../../financial-transaction';

/** The log of an entry. Hidden while it is empty. */
@Component({
  selector: 'transaction-history',
  imports: [FormSectionComponent, TranslateKnownPipe],
  template: `
    @if (transaction().custom_json?.logs; as logs) {
      @if (logs.length) {
        <form-section heading="history_activity">
          @for (log of logs; track $index) {
            <p>{{ log | translateKnown }}</p>
          }
        </form-section>
      }
    }
  `,
  styles: `
    :host {
      display: contents;
    }
    p {
      margin: 0;
      color: var(--ink-second);
    }
  `,
})
export class TransactionHistoryComponent {
  /**
   * Every part is optional, so an entry without `custom_json` can be passed as well.
   */
  readonly transaction = input.required<Partial<Pick<FinancialEntry, 'custom_json'>>>();
}
