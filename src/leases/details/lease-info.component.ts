/*
 * Derives what is shown of a lease's terms: the rent that counts today, the management fee on it,
 * the next readjustment and the value of the next invoice. Stays differ from other leases in how
 * that value is found and how times are written. It saves nothing itself; its outputs ask the
 * parent to create the invoice or to open a wizard step.
 */
import { DecimalPipe, LowerCasePipe, NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { formatDate } from '#core/dates/date-format';
import { Dates } from '#core/dates/dates.service';
import { TextsService } from '#core/language/texts.service';
import { TranslateKnownPipe } from '#core/pipes/translate-known.pipe';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { DetailsCardComponent } from '#widgets/details/details-card.component';
import { TermLineComponent } from '../inputs/cards/term-line.component';
import type { Lease } from '../lease';
import { feeOn } from '../management-fee';
import { nextReadjustment } from '../readjustment-day';
import { priceOn } from '../rent';
import { nextVacationInvoiceValue, rentOrigin } from './lease-figures';

/** The next invoice of a lease, and its terms. */
@Component({
  selector: 'lease-info',
  imports: [
    DecimalPipe,
    DetailsCardComponent,
    LowerCasePipe,
    NgTemplateOutlet,
    TermLineComponent,
    TranslateKnownPipe,
    TranslatePipe,
    ValueFormatPipe,
  ],
  templateUrl: './lease-info.component.html',
  styleUrl: '../inputs/cards/cards.css',
  styles: `
    .button {
      margin-block: 6px;
      padding-block: 4px;
      white-space: normal;
    }
    .spinner {
      inline-size: 16px;
      block-size: 16px;
    }
  `,
})
export class LeaseDataComponent {
  readonly lease = input.required<Lease>();
  readonly canWrite = input(false);
  readonly generation = input<'ready' | 'running' | 'done'>('ready');
  readonly generateNextInvoice = output();
  /** Emits the step of the wizard in which the chosen value is edited. */
  readonly openLeaseWizardSteps = output<number>();

  /**
   * Taken once, when the component is created, so the rent doesn't change while it stays open.
   */
  readonly #today = inject(Dates).today();
  protected readonly locale = inject(TextsService).locale;
  /**
   * Can differ from the lease's `value` while the former price still counts.
   */
  protected readonly rent = computed(() => priceOn(this.#today, this.lease().value, this.lease().former_price));
  protected readonly origin = computed(() => rentOrigin(this.lease()));
  protected readonly readjustedNext = computed(() => nextReadjustment(this.lease()));
  protected readonly isStay = computed(() => this.lease().lease_type === 'vacation_rental');
  protected readonly isManaged = computed(() => this.lease().management_fee.management_type !== 'own_properties');
  /** The stored fee belongs to `value`, which may count only from a later day. */
  protected readonly managementFee = computed(() => {
    // With a `value` of 1100 and a rent of 1000 today, the stored fee belongs to 1100, so the fee
    // is worked out on 1000. If both are equal, the stored fee is used.
    const { value, management_fee: fee } = this.lease();
    return this.rent() === value ? fee.value : feeOn(this.rent(), fee);
  });
  /**
   * Null for a stay that is settled or fully billed. Other leases carry the value in their record.
   */
  protected readonly nextValue = computed(() =>
    this.isStay() ? nextVacationInvoiceValue(this.lease()) : this.lease().next_invoice_value,
  );

  /** The times of a stay are local times that are stored as UTC, so they must not be converted. */
  protected when(at: string): string {
    // A stay stored with 14:00 shows 14:00 in every time zone. For other leases only the first ten
    // characters count, so the time of day can't shift the date.
    return this.isStay()
      ? formatDate(at, 'dd/MM/yyyy HH:mm', { timeZone: 'UTC' })
      : formatDate(at.slice(0, 10), 'dd/MM/yyyy', {});
  }
}
