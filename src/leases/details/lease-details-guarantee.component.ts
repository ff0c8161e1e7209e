import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TranslateKnownPipe } from '#core/pipes/translate-known.pipe';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { DetailsCardComponent } from '#widgets/details/details-card.component';
import { PartyRowComponent } from '../inputs/cards/party-row.component';
import type { LeaseGuarantee } from '../lease-guarantee';
import { prepareGuaranteeDetails } from './lease-figures';

@Component({
  selector: 'lease-details-guarantee',
  imports: [DetailsCardComponent, PartyRowComponent, TranslateKnownPipe, TranslatePipe, ValueFormatPipe],
  template: `
    @let guarantee = leaseGuarantee();
    <details-card [heading]="'lease_guarantee' | translate">
      <div class="kind">
        <b>{{ 'guarantee_type_' + (guarantee.guarantee_type || 'none') | translate }}</b>
        @if (guarantee.guarantee_type !== 'none' && guarantee.end_at) {
          <small>
            {{ 'valid_of' | translate }} {{ guarantee.start_at | valueFormat: 'date' }} {{ 'date_to' | translate }}
            {{ guarantee.end_at | valueFormat: 'date' }}
          </small>
        }
        <dl>
          @for (row of guaranteeDetails(); track row.key) {
            <dt>{{ row.key | translateKnown }}</dt>
            <dd>
              @switch (row.kind) {
                @case ('yes_no') {
                  {{ (row.value ? 'yes' : 'no') | translate }}
                }
                @case ('text') {
                  {{ row.key.endsWith('_type') ? ($any(row.value) | translateKnown) : row.value }}
                }
                @default {
                  {{ row.value | valueFormat: row.kind }}
                }
              }
            </dd>
          }
        </dl>
      </div>
      @for (sponsor of guarantee.sponsors; track $index) {
        <party-row [party]="sponsor" />
      }
    </details-card>
  `,
  styleUrl: '../inputs/cards/cards.css',
  styles: `
    .kind {
      padding: 8px 18px 14px;
    }
    dl {
      display: grid;
      grid-template-columns: auto auto;
      gap: 4px 16px;
      margin: 10px 0 0;
      font-size: 0.93em;
    }
    dl:empty {
      display: none;
    }
    dt {
      color: var(--ink-second);
    }
    dd {
      margin: 0;
      font-variant-numeric: tabular-nums;
      overflow-wrap: anywhere;
      text-align: end;
    }
  `,
})
export class LeaseDetailsGuaranteeComponent {
  readonly leaseGuarantee = input.required<LeaseGuarantee>();

  protected readonly guaranteeDetails = computed(() => prepareGuaranteeDetails(this.leaseGuarantee().details ?? {}));
}
