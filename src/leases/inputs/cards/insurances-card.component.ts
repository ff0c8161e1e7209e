/*
 * Lists insurances with their value, period and optional notes, as the same card for leases and
 * contracts through two selectors. Everything shown comes from the one input; nothing is stored or
 * emitted. An empty list still renders the card with its heading, so the host decides whether the
 * card appears at all.
 */
import { LowerCasePipe } from '@angular/common';
import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { linkifyPlainText } from '#core/markup/linkify-text';
import { SafeHtmlPipe } from '#core/pipes/safe-html.pipe';
import { TranslateKnownPipe } from '#core/pipes/translate-known.pipe';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { DetailsCardComponent } from '#widgets/details/details-card.component';
import type { LeaseInsurance } from '../../lease-guarantee';

type ShownInsurance = Pick<LeaseInsurance, 'description' | 'value' | 'start_at' | 'end_at' | 'notes'> & {
  /**
   * Only `canceled` makes a difference, as a word before the period. Any other status, or none,
   * shows nothing.
   */
  status?: string;
};

/**
 * The `min(300px, 100%)` in the styles keeps a column from overflowing: where only 250px are
 * available, the column gets 250px instead of 300px. Line breaks in the notes survive through
 * `pre-line`.
 */
@Component({
  selector: 'lease-details-insurance, contract-details-insurance',
  imports: [DetailsCardComponent, LowerCasePipe, SafeHtmlPipe, TranslateKnownPipe, TranslatePipe, ValueFormatPipe],
  template: `
    <details-card [heading]="'insurance_and_additional' | translate">
      <div class="rows">
        @for (insurance of insurances(); track $index) {
          <article>
            <b><i class="icon" aria-hidden="true">add_box</i>{{ insurance.description | translateKnown }}</b>
            <small>
              {{ 'value' | translate }} {{ 'of' | translate }} {{ insurance.value | valueFormat: 'currency' }}
            </small>
            <small>
              @if (insurance.status === 'canceled') {
                {{ 'canceled' | translate }} ·
              }
              {{ 'valid_of' | translate }} {{ insurance.start_at | valueFormat: 'date' }}
              {{ 'until' | translate | lowercase }}
              {{ insurance.end_at | valueFormat: 'date' }}
            </small>
            @if (insurance.notes) {
              <small class="notes" [innerHTML]="linked(insurance.notes) | safeHtml"></small>
            }
          </article>
        }
      </div>
    </details-card>
  `,
  styleUrl: './cards.css',
  styles: `
    .rows {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(min(300px, 100%), 1fr));
    }
    article {
      display: grid;
      gap: 2px;
      padding: 12px 18px;
      border-block-start: 1px solid var(--line);
      overflow-wrap: anywhere;
    }
    .icon {
      margin-inline-end: 8px;
      color: var(--ink-quiet);
      font-size: 18px;
      vertical-align: -4px;
    }
    .notes {
      white-space: pre-line;
    }
  `,
})
export class InsurancesCardComponent {
  readonly insurances = input.required<readonly ShownInsurance[]>();

  /**
   * A field because templates can only call members of the class. It takes the notes as plain
   * text, and its result goes through `safeHtml` into `innerHTML`, so don't bind notes there
   * without this step.
   */
  protected readonly linked = linkifyPlainText;
}
