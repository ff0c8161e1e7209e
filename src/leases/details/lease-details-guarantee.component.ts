/*
 * Renders a lease's guarantee as a card: its sponsors, its type, the rows of its details and the
 * period in which it is valid. One input feeds two computed values. The first decides whether the
 * note about a guarantee not hired here appears, the second turns the details record into typed
 * rows, and the template formats each row by its kind.
 */
import { LowerCasePipe } from '@angular/common';
import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TranslateKnownPipe } from '#core/pipes/translate-known.pipe';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { DetailsCardComponent } from '#widgets/details/details-card.component';
import { PartyRowComponent } from '../inputs/cards/party-row.component';
import type { LeaseGuarantee } from '../lease-guarantee';
import { prepareGuaranteeDetails } from './lease-figures';

/**
 * A guarantee without a type uses the label key "guarantee_type_none". Rows whose kind is neither
 * "yes_no" nor "currency" are printed as they are.
 */
@Component({
  selector: 'lease-details-guarantee',
  imports: [LowerCasePipe, DetailsCardComponent, PartyRowComponent, TranslateKnownPipe, TranslatePipe, ValueFormatPipe],
  template: `
    @let guarantee = leaseGuarantee();
    <details-card [heading]="'lease_guarantee' | translate">
      @for (sponsor of guarantee.sponsors; track $index) {
        <party-row plain whole [party]="sponsor" />
      }
      <div class="kind">
        <b>{{ 'guarantee_type_' + (guarantee.guarantee_type || 'none') | translate }}</b>
        @if (isUnhired()) {
          <span class="unhired">{{ 'guarantee_not_hired_here' | translate }}</span>
        }
        @for (row of guaranteeDetails(); track row.key) {
          <span>
            {{ row.key | translateKnown }}:
            @switch (row.kind) {
              @case ('yes_no') {
                {{ (row.value ? 'yes' : 'no') | translate }}
              }
              @case ('currency') {
                {{ row.value | valueFormat: 'currency' }}
              }
              @default {
                {{ row.value }}
              }
            }
          </span>
        }
        <small>
          {{ 'valid_of' | translate }} {{ guarantee.start_at | valueFormat: 'date' }}
          {{ 'until' | translate | lowercase }} {{ guarantee.end_at | valueFormat: 'date' }}
        </small>
      </div>
    </details-card>
  `,
  styleUrl: '../inputs/cards/cards.css',
  styles: `
    .kind {
      display: grid;
      gap: 4px;
      padding: 8px 18px 14px;
      overflow-wrap: anywhere;
    }
    .unhired {
      color: var(--waiting);
    }
    party-row + .kind {
      padding-block-start: 12px;
    }
  `,
})
export class LeaseDetailsGuaranteeComponent {
  readonly leaseGuarantee = input.required<LeaseGuarantee>();

  /** The price of a partner was only looked at, or the guarantee was hired elsewhere: both are stored alike. */
  protected readonly isUnhired = computed(() => {
    // Each partner has its own mark of a hired guarantee: property_id for credpago,
    // surety_bond_number for migra_surety_bond. Other types give false, so they get no note.
    const { guarantee_type: kind, details } = this.leaseGuarantee();
    return kind === 'credpago' ? !details.property_id : kind === 'migra_surety_bond' && !details.surety_bond_number;
  });
  /**
   * Missing details count as an empty record and give no rows, because Object.entries throws on
   * null and undefined.
   */
  protected readonly guaranteeDetails = computed(() => prepareGuaranteeDetails(this.leaseGuarantee().details ?? {}));
}
