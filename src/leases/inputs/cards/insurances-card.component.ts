import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { linkifyPlainText } from '#core/markup/linkify-text';
import { SafeHtmlPipe } from '#core/pipes/safe-html.pipe';
import { TranslateKnownPipe } from '#core/pipes/translate-known.pipe';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { DetailsCardComponent } from '#widgets/details/details-card.component';
import type { LeaseInsurance } from '../../lease-guarantee';

type ShownInsurance = Pick<LeaseInsurance, 'description' | 'value' | 'start_at' | 'end_at' | 'notes'> & {
  status?: string;
};

@Component({
  selector: 'lease-details-insurance, contract-details-insurance',
  imports: [DetailsCardComponent, SafeHtmlPipe, TranslateKnownPipe, TranslatePipe, ValueFormatPipe],
  template: `
    <details-card [heading]="'insurance_and_additional' | translate">
      <div class="rows">
        @for (insurance of insurances(); track $index) {
          <article>
            <b>{{ insurance.description | translateKnown }}</b>
            <b class="value">{{ insurance.value | valueFormat: 'currency' }}</b>
            <small>
              @if (insurance.status === 'canceled') {
                {{ 'canceled' | translate }} ·
              }
              {{ 'valid_of' | translate }} {{ insurance.start_at | valueFormat: 'date' }} {{ 'date_to' | translate }}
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
    article {
      display: grid;
      grid-template-columns: minmax(0, 1fr) auto;
      gap: 2px 12px;
      padding: 12px 18px;
      border-block-start: 1px solid var(--line);
      overflow-wrap: anywhere;
    }
    .value {
      font-variant-numeric: tabular-nums;
    }
    small {
      grid-column: 1 / -1;
    }
    .notes {
      white-space: pre-line;
    }
  `,
})
export class InsurancesCardComponent {
  readonly insurances = input.required<readonly ShownInsurance[]>();

  protected readonly linked = linkifyPlainText;
}
