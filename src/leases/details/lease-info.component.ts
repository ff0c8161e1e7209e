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
import { NextInvoiceBoxComponent } from '../inputs/next-invoice-box.component';
import type { Lease } from '../lease';
import { isOver } from '../lease-enums';
import { feeOn } from '../management-fee';
import { priceOn } from '../rent';
import { nextVacationInvoiceValue, rentOrigin } from './lease-figures';

/** The next invoice of a lease, and its terms. */
@Component({
  selector: 'lease-info',
  imports: [
    DecimalPipe,
    DetailsCardComponent,
    LowerCasePipe,
    NextInvoiceBoxComponent,
    NgTemplateOutlet,
    TermLineComponent,
    TranslateKnownPipe,
    TranslatePipe,
    ValueFormatPipe,
  ],
  templateUrl: './lease-info.component.html',
  styleUrl: '../inputs/cards/cards.css',
  styles: `
    next-invoice-box {
      margin: 12px 18px 6px;
    }
    next-invoice-box p {
      margin: 0;
    }
    .spinner {
      inline-size: 16px;
      block-size: 16px;
    }
    @media (max-width: 719px) {
      .button {
        flex-basis: 100%;
      }
      next-invoice-box {
        flex-wrap: wrap;
        margin-inline: 16px;
      }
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

  readonly #today = inject(Dates).today();
  protected readonly feeOn = feeOn;
  protected readonly locale = inject(TextsService).locale;
  protected readonly rent = computed(() => priceOn(this.#today, this.lease().value, this.lease().former_price));
  protected readonly origin = computed(() => rentOrigin(this.lease()));
  protected readonly isStay = computed(() => this.lease().lease_type === 'vacation_rental');
  protected readonly isManaged = computed(() => this.lease().management_fee.management_type !== 'own_properties');
  protected readonly leftAt = computed(() => (isOver(this.lease()) ? this.lease().termination.move_out_date : null));
  protected readonly nextValue = computed(() =>
    this.isStay() ? nextVacationInvoiceValue(this.lease(), this.#today) : this.lease().next_invoice_value,
  );

  /** The times of a stay are local times that are stored as UTC, so they must not be converted. */
  protected when(at: string): string {
    return this.isStay()
      ? formatDate(at, 'dd/MM/yyyy HH:mm', { timeZone: 'UTC' })
      : formatDate(at.slice(0, 10), 'dd/MM/yyyy', {});
  }
}
