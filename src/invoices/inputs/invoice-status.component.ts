import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Dates } from '#core/dates/dates.service';
import type { Day } from '#core/dates/day';
import { isOverdue } from '../invoice-amounts';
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

/** The translation key of a status. "pending" itself is the name of a list, in the plural. */
export function statusName(status: InvoiceStatus | NotaFiscalStatus): string {
  if (notaFiscalStatuses.includes(status as NotaFiscalStatus)) return `nota_fiscal_status_${status}`;
  return status === 'pending' ? 'invoice_pending' : status;
}

/** The status of an invoice or nota fiscal, with its color. */
@Component({
  selector: 'invoice-status',
  imports: [TranslatePipe],
  template: `{{ name() | translate }}`,
  styleUrl: '../../widgets/display/status-pill.css',
  host: { '[class]': 'tone()' },
})
export class InvoiceStatusComponent {
  readonly status = input.required<InvoiceStatus | NotaFiscalStatus>();
  /** The invoice's due date, to mark a partially paid invoice as overdue. */
  readonly due = input<Day>();

  readonly #today = inject(Dates).today();
  readonly #restOverdue = computed(() => {
    const [status, due_date] = [this.status(), this.due()];
    return status === 'partially_paid' && !!due_date && isOverdue({ status, due_date }, this.#today);
  });
  protected readonly name = computed(() =>
    this.#restOverdue() ? 'invoice_partly_overdue' : statusName(this.status()),
  );
  protected readonly tone = computed(() => TONES[this.#restOverdue() ? 'expired' : this.status()]);
}
