import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { InvoiceStatus } from '../invoice-enums';
import { type NotaFiscalStatus, notaFiscalStatuses } from '../nota-fiscal';

const TONES: Record<InvoiceStatus | NotaFiscalStatus, string> = {
  pending: '',
  paid: 'paid',
  partially_paid: 'waiting',
  expired: 'overdue',
  canceled: 'void',
  deleted: 'void',
  draft: '',
  Autorizada: 'paid',
  Negada: 'overdue',
  Cancelada: 'void',
};

/** The key of a status's name. "pending" by itself names a list, in the plural. */
export function statusName(status: InvoiceStatus | NotaFiscalStatus): string {
  if (notaFiscalStatuses.includes(status as NotaFiscalStatus)) return `nota_fiscal_status_${status}`;
  return status === 'pending' ? 'invoice_pending' : status;
}

/** How an invoice or a service invoice stands. */
@Component({
  selector: 'invoice-status',
  imports: [TranslatePipe],
  template: `{{ name() | translate }}`,
  styleUrl: '../../widgets/display/status-pill.css',
  host: { '[class]': 'tone()' },
})
export class InvoiceStatusComponent {
  readonly status = input.required<InvoiceStatus | NotaFiscalStatus>();
  protected readonly name = computed(() => statusName(this.status()));
  protected readonly tone = computed(() => TONES[this.status()]);
}
