import { Component, inject, input } from '@angular/core';
import { Dates } from '#core/dates/dates.service';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { addressLine } from '#properties/address-line';
import { DatedRowComponent } from '../inputs/dated-row.component';
import { InvoiceStatusComponent } from '../inputs/invoice-status.component';
import type { Invoice } from '../invoice';
import { amountOf } from '../invoice-amounts';

@Component({
  selector: 'contact-invoice',
  imports: [DatedRowComponent, InvoiceStatusComponent, ValueFormatPipe],
  template: `
    @let invoice = invoiceItem();
    <dated-row
      [day]="invoice.due_date"
      [main]="'' + (amountOf(invoice, today) | valueFormat: 'currency')"
      [more]="addressLine(invoice.property)"
    >
      <invoice-status [status]="invoice.status" [due]="invoice.due_date" />
    </dated-row>
  `,
  host: { style: 'display: contents' },
})
export class ContactInvoiceComponent {
  readonly invoiceItem = input.required<Invoice>();
  protected readonly addressLine = addressLine;
  protected readonly amountOf = amountOf;
  protected readonly today = inject(Dates).today();
}
