/*
 * Prepares what the template shows about the next invoice, the installment and the readjustment of
 * a contract. The values are computed from the contract input, while the invoicing object from the
 * parent tells whether billing is possible at the moment. The imported functions are exposed as
 * fields because a template reaches only members of its class.
 */
import { LowerCasePipe } from '@angular/common';
import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { readDay } from '#core/dates/day';
import { TranslateKnownPipe } from '#core/pipes/translate-known.pipe';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { TermLineComponent } from '#leases/inputs/cards/term-line.component';
import { DetailsCardComponent } from '#widgets/details/details-card.component';
import { agreedValue, type Contract, nextReadjustment } from '../contract';
import { isOver } from '../contract-enums';
import { isLastDay, lastBilledDay, termEnd } from '../next-invoice';
import { type ContractInvoicing, whyInvoiceWaits } from './contract-invoicing';

/** The next invoice and the contract's terms. The other blocks of the financial summary are its content. */
@Component({
  selector: 'contract-info',
  imports: [DetailsCardComponent, LowerCasePipe, TermLineComponent, TranslateKnownPipe, TranslatePipe, ValueFormatPipe],
  templateUrl: './contract-info.component.html',
  styleUrl: '../../leases/inputs/cards/cards.css',
  styles: `
    :host {
      display: contents;
    }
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
export class ContractInfoComponent {
  readonly contract = input.required<Contract>();
  readonly invoicing = input.required<ContractInvoicing>();

  protected readonly readDay = readDay;
  protected readonly isLastDay = isLastDay;
  protected readonly lastBilledDay = lastBilledDay;
  protected readonly whyInvoiceWaits = whyInvoiceWaits;
  /** A daily contract has a single invoice. */
  protected readonly isMonthly = computed(() => this.contract().contract_type !== 'daily_signature');
  /**
   * ready() covers the right to write and a generation that is running or done; the contract
   * itself must not be over and must have a next due date.
   */
  protected readonly mayBill = computed(
    () => this.invoicing().ready() && !isOver(this.contract()) && !!this.contract().next_invoice_due_date,
  );
  /**
   * Without a due date there is no next invoice to take the value from, so the monthly value
   * stands in.
   */
  protected readonly installment = computed(() => {
    const { next_invoice_due_date: due, next_invoice_value, monthly_value } = this.contract();
    return due ? next_invoice_value : monthly_value;
  });
  /** Null if the contract ends before. */
  protected readonly readjustedNext = computed(() => {
    const [day, over] = [nextReadjustment(this.contract()), termEnd(this.contract())];
    // A readjustment on the very day of termEnd is dropped too: with both on the 10th the result
    // is null, with the 9th and the 10th it is the 9th. Without an end the day stays.
    return day && over && day >= over ? null : day;
  });
  protected readonly originalValue = computed(() => agreedValue(this.contract()));
}
