import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { InvoiceStatus } from '../invoice-enums';
import type { NotaFiscalStatus } from '../nota-fiscal';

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

/** How an invoice or a service invoice stands. */
@Component({
  selector: 'invoice-status',
  imports: [TranslatePipe],
  template: `{{ prefix() + status() | translate }}`,
  styleUrl: '../../financial/inputs/status-bubble.css',
  host: { '[class]': 'tone()' },
})
export class InvoiceStatusComponent {
  readonly status = input.required<InvoiceStatus | NotaFiscalStatus>();
  /** What the key of the status's name begins with. */
  readonly prefix = input('');
  protected readonly tone = computed(() => TONES[this.status()]);
}
