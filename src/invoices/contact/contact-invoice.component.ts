/*
 * Shows one invoice as a row with its due date, total, property address and status. It holds no
 * state and handles no clicks: the surrounding element does that.
 */
import { Component, input } from '@angular/core';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { addressLine } from '#properties/address-line';
import { DatedRowComponent } from '../inputs/dated-row.component';
import { InvoiceStatusComponent } from '../inputs/invoice-status.component';
import type { Invoice } from '../invoice';

/**
 * With "display: contents" the host element has no box of its own, so the row is laid out as if it
 * stood directly in the parent.
 */
@Component({
  selector: 'contact-invoice',
  imports: [DatedRowComponent, InvoiceStatusComponent, ValueFormatPipe],
  template: `
    @let invoice = invoiceItem();
    <dated-row
      class="month-first"
      [day]="invoice.due_date"
      [main]="'' + (invoice.total_value | valueFormat: 'currency')"
      [more]="addressLine(invoice.property)"
    >
      <invoice-status [status]="invoice.status" />
    </dated-row>
  `,
  host: { style: 'display: contents' },
})
export class ContactInvoiceComponent {
  readonly invoiceItem = input.required<Invoice>();
  /**
   * Templates reach members of the class but not imports, so the function is passed on as a field.
   */
  protected readonly addressLine = addressLine;
}
