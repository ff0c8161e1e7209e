/*
 * Lists the invoices of one lease or contract in the shared table. The owner's id forms the
 * question for the paged list, and a changed refresh value restarts the same question.
 */
import { Component, computed, effect, inject, input, untracked } from '@angular/core';
import { map } from 'rxjs';
import type { Contract } from '#contracts/contract';
import type { Lease } from '#leases/lease';
import { pagedList } from '#widgets/lists/paged-list';
import type { Invoice } from '../invoice';
import { InvoiceService } from '../invoice.service';
import { InvoiceTableComponent } from './invoice-table.component';

@Component({
  selector: 'invoices-list',
  imports: [InvoiceTableComponent],
  template: `<invoice-table ofOne emptyText="message_empty_lease_invoice_list" [rows]="rows" />`,
  styles: `
    :host {
      display: block;
      margin: 20px 32px 88px;
      border: 1px solid var(--line);
      border-radius: var(--corner-card);
      overflow: clip;
    }
    @media (max-width: 719px) {
      :host {
        margin: 0 0 88px;
        border: 0;
        border-radius: 0;
      }
    }
  `,
})
export class InvoicesListComponent {
  readonly lease = input<Lease>();
  readonly contract = input<Contract>();
  /** Reads the invoices again whenever this changes. */
  readonly refresh = input<number>();

  readonly #service = inject(InvoiceService);
  /**
   * Passes on only the id, so a new lease object with the same id doesn't change the question.
   */
  readonly #leaseId = computed(() => this.lease()?.db_id ?? undefined);
  readonly #contractId = computed(() => this.contract()?.db_id ?? undefined);
  protected readonly rows = pagedList({
    question: () => {
      const [lease_id, contract_id] = [this.#leaseId(), this.#contractId()];
      // An owner that isn't stored yet has no id; a filter without one would not be limited to any
      // owner.
      return lease_id || contract_id ? { lease_id, contract_id } : undefined;
    },
    key: (row: Invoice) => row.invoice_id!,
    load: (page, owner) =>
      this.#service
        .getList({ ...owner, without_deleted: true, page })
        .pipe(map(({ invoices: rows, next_page: cursor, count }) => ({ rows, cursor, count }))),
  });

  constructor() {
    let first = true;
    effect(() => {
      this.refresh();
      // The first run only registers the dependency on refresh. Without untracked, the ids read in
      // getInvoices would become dependencies too, and a new owner would also trigger this
      // restart.
      if (!first) untracked(() => this.getInvoices());
      first = false;
    });
  }

  getInvoices(): void {
    if (this.#leaseId() || this.#contractId()) this.rows.restart();
  }
}
