import { LowerCasePipe } from '@angular/common';
import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { readDay } from '#core/dates/day';
import { Dates } from '#core/dates/dates.service';
import { TranslateKnownPipe } from '#core/pipes/translate-known.pipe';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { TermLineComponent } from '#leases/inputs/cards/term-line.component';
import { NextInvoiceBoxComponent } from '#leases/inputs/next-invoice-box.component';
import { priceOn } from '#leases/rent';
import { DetailsCardComponent } from '#widgets/details/details-card.component';
import { agreedValue, type Contract } from '../contract';
import { isOver } from '../contract-enums';
import { endFrom, isLastDay, lastBilledDay, singleDays } from '../next-invoice';
import { type ContractInvoicing, whyInvoiceWaits } from './contract-invoicing';

/** The next invoice and the contract's terms. */
@Component({
  selector: 'contract-info',
  imports: [
    DetailsCardComponent,
    LowerCasePipe,
    NextInvoiceBoxComponent,
    TermLineComponent,
    TranslateKnownPipe,
    TranslatePipe,
    ValueFormatPipe,
  ],
  templateUrl: './contract-info.component.html',
  styleUrl: '../../leases/inputs/cards/cards.css',
  styles: `
    next-invoice-box {
      margin: 12px 18px 6px;
    }
    p {
      margin: 0;
    }
    .actions {
      display: flex;
      flex-wrap: wrap;
      gap: 8px;
      margin-block-start: 10px;
    }
    .spinner {
      inline-size: 16px;
      block-size: 16px;
    }
    @media (max-width: 719px) {
      next-invoice-box {
        margin-inline: 16px;
      }
      .actions .button {
        flex-basis: 100%;
      }
    }
  `,
})
export class ContractInfoComponent {
  readonly contract = input.required<Contract>();
  readonly canWrite = input(false);
  readonly invoicing = input.required<ContractInvoicing>();

  readonly #today = inject(Dates).today();
  protected readonly readDay = readDay;
  protected readonly isLastDay = isLastDay;
  protected readonly lastBilledDay = lastBilledDay;
  protected readonly whyInvoiceWaits = whyInvoiceWaits;
  protected readonly singleDays = computed(() => singleDays(this.contract()));
  protected readonly price = computed(() =>
    priceOn(this.#today, this.contract().monthly_value, this.contract().former_price),
  );
  /** Some daily contracts were stored with the day after their last one. */
  protected readonly endsOn = computed(() => {
    const [start, end] = [this.contract().start_at, this.contract().end_at].map(readDay);
    return start && end && !this.isMonthly() ? endFrom(this.contract(), start) : end;
  });
  /** A daily contract has a single invoice. */
  protected readonly isMonthly = computed(() => this.contract().contract_type !== 'daily_signature');
  protected readonly originalValue = computed(() => agreedValue(this.contract()));
  protected readonly follows = computed(() => {
    const contract = this.contract();
    return !!contract.next_invoice_due_date && !isOver(contract) && (this.isMonthly() || !contract.has_invoice);
  });
}
