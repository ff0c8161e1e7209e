import { Component, input } from '@angular/core';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { DatedRowComponent } from '../inputs/dated-row.component';
import { InvoiceStatusComponent } from '../inputs/invoice-status.component';
import type { Invoice } from '../invoice';

/** One invoice among a contact's. */
@Component({
  selector: 'contact-invoice',
  imports: [DatedRowComponent, InvoiceStatusComponent, ValueFormatPipe],
  template: `
    @let invoice = invoiceItem();
    <dated-row
      [day]="invoice.due_date"
      [main]="'' + (invoice.total_value | valueFormat: 'currency')"
      [more]="invoice.property?.address"
    >
      <invoice-status [status]="invoice.status" />
    </dated-row>
  `,
  host: { style: 'display: contents' },
})
export class ContactInvoiceComponent {
  readonly invoiceItem = input.required<Invoice>();
}
