/*
 * Shows a paged list of invoices that the parent owns, either for a mixed list or for a single
 * lease or contract. The template gets its rules for amounts and due dates from the imported
 * functions, and its dialogs from the shared actions service. When an action reports a change, the
 * table restarts the parent's list instead of editing a row itself. The available room and the
 * kind of list decide which columns appear.
 */
import { booleanAttribute, Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Dates } from '#core/dates/dates.service';
import { MoneyAmountComponent } from '#financial/inputs/money-amount.component';
import { addressLine } from '#properties/address-line';
import { hasRoom } from '#widgets/details/has-room';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { fetchAhead } from '#widgets/lists/fetch-ahead';
import { ListRowDirective } from '#widgets/lists/list-templates';
import { ListTextComponent } from '#widgets/lists/list-text.component';
import type { PagedList } from '#widgets/lists/paged-list';
import { DataTableComponent } from '#widgets/table/data-table.component';
import type { TableColumn } from '#widgets/table/table-columns';
import { TableCellDirective } from '#widgets/table/table-templates';
import { DatedRowComponent } from '../inputs/dated-row.component';
import { InvoiceStatusComponent } from '../inputs/invoice-status.component';
import type { Invoice } from '../invoice';
import { InvoiceActions } from '../invoice-actions.service';
import { amountOf, isOverdue } from '../invoice-amounts';
import { isOwed } from '../invoice-choices';

/** A table of invoices. A tap on a row opens the invoice, a tap on its status pays it off. */
@Component({
  selector: 'invoice-table',
  imports: [
    DataTableComponent,
    DatedRowComponent,
    InvoiceStatusComponent,
    ItemEmptyMessageComponent,
    ListRowDirective,
    ListTextComponent,
    MoneyAmountComponent,
    TableCellDirective,
    TranslatePipe,
  ],
  templateUrl: './invoice-table.component.html',
  styles: `
    :host {
      display: flex;
      flex: 1;
      flex-direction: column;
      min-block-size: 0;
    }
    .status {
      border-radius: 11px;
      line-height: 0;
    }
    .status:hover {
      box-shadow: 0 0 0 1px var(--brand-second);
    }
    .quiet {
      --main-weight: 400;
    }
    money-amount {
      font-weight: 550;
    }
    .void {
      color: var(--ink-quiet);
      text-decoration: line-through;
    }
    .more {
      margin-inline: -6px;
    }
  `,
})
export class InvoiceTableComponent {
  readonly rows = input.required<PagedList<Invoice>>();
  /** All rows belong to one lease or contract, and scroll with its page. */
  readonly ofOne = input(false, { transform: booleanAttribute });
  /** A translation key. */
  readonly emptyText = input.required<string>();

  protected readonly actions = inject(InvoiceActions);
  /**
   * An Angular template sees only members of its component, so the imported functions are repeated
   * here as fields.
   */
  protected readonly isOwed = isOwed;
  protected readonly isOverdue = isOverdue;
  protected readonly addressLine = addressLine;
  protected readonly amountOf = amountOf;
  protected readonly today = inject(Dates).today();
  /**
   * Without either limit the column widths add up to 508. From the lower limit on, the code and a
   * broader text column bring them to 640; the upper one adds the payment date and, in a mixed
   * list, the origin, for 904.
   */
  readonly #wide = hasRoom(1000);
  readonly #roomy = hasRoom(700);
  /** The fewest columns fit next to the list of leases in a window of 1024 px. */
  protected readonly columns = computed((): TableColumn<Invoice>[] => [
    { name: 'due_date', width: 108, fixed: true, format: 'date' },
    ...(this.#roomy() ? [{ name: 'code', title: 'invoice', width: 72, fixed: true }] : []),
    { name: 'text', title: this.ofOne() ? 'description' : 'payer', width: this.#roomy() ? 160 : 100 },
    ...(this.#wide() && !this.ofOne() ? [{ name: 'origin', title: 'invoice_origin', width: 140 }] : []),
    ...(this.#wide() ? [{ name: 'paid_at', width: 124, fixed: true, format: 'date' }] : []),
    { name: 'status', width: 124, fixed: true },
    { name: 'value', width: 128, fixed: true, align: 'end' },
    { name: 'actions', title: '', width: 48, fixed: true },
  ]);

  constructor() {
    // A tap on a row opens this view, so its code is requested before the first tap.
    fetchAhead((registry) => [registry.code('InvoiceDetailsComponent')]);
  }

  /**
   * The first line must match the title of the text column, which switches on the same input. An
   * invoice without a contact gets an empty payer.
   */
  protected linesOf({ description, contact }: Invoice): [string, string] {
    const payer = contact?.name ?? '';
    return this.ofOne() ? [description, payer] : [payer, description];
  }

  protected async follow(change: Promise<boolean>): Promise<void> {
    // Closing without a change yields false and leaves the list, with the pages already loaded, as
    // it is. The input is read after the wait, so the list shown by then is restarted.
    if (await change) this.rows().restart();
  }
}
