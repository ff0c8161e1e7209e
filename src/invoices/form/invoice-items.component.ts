/*
 * Shows an editor for each item, and the totals. The list lives in the two-way `items`, and each
 * change writes a new array to it, from which the sums and the parent follow. Items of a lease go
 * to their editor as they are; the others go through `plain` to the simpler contract editor and
 * come back through `replacePlain`. Since an edit replaces the item object, items are found by key
 * and not by identity.
 */
import { Component, computed, inject, input, model } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { ContractItem } from '#contracts/contract';
import { ContractInvoiceItemComponent } from '#contracts/inputs/contract-invoice-item.component';
import { Dates } from '#core/dates/dates.service';
import type { Day } from '#core/dates/day';
import { MoneyAmountComponent } from '#financial/inputs/money-amount.component';
import { isWithholding } from '#leases/lease-item';
import { InvoiceItemComponent } from '#leases/inputs/items/invoice-item.component';
import type { LeaseItem } from '#leases/lease-item';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { sumsOfItems } from '../invoice';
import { type DraftItem, draftItem, withoutLandlords } from './invoice-draft';

/** The items of an invoice in the form, and their total. */
@Component({
  selector: 'invoice-items',
  imports: [
    ContractInvoiceItemComponent,
    FormSectionComponent,
    InvoiceItemComponent,
    MoneyAmountComponent,
    TranslatePipe,
  ],
  template: `
    <form-section heading="invoice_items" action="invoice_item_add" (act)="add()">
      @for (item of items(); track item.key) {
        @if (ofLease()) {
          @defer (on immediate) {
            <invoice-item
              ofInvoice
              [invoiceItem]="item"
              (invoiceItemChange)="replace(item, $event)"
              (itemRemoved)="remove(item)"
              (addNewItem)="add($event)"
            />
          }
        } @else {
          <contract-invoice-item
            hideRecurrentOption
            [invoiceItem]="plain()[$index]!"
            (invoiceItemChange)="replacePlain(item, $event)"
            (itemRemoved)="remove(item)"
          />
        }
      }
      @if (isTaxed()) {
        <small>{{ 'invoice_tax_follows' | translate }}</small>
      }
      <p>
        @if (sums().discount) {
          <span
            >{{ 'invoice_total_in_time' | translate }}
            <money-amount plain [value]="sums().original_value - sums().discount"
          /></span>
        }
        <b>{{ 'total' | translate }} <money-amount plain [value]="sums().original_value" /></b>
      </p>
    </form-section>
  `,
  styles: `
    small {
      color: var(--ink-quiet);
    }
    p {
      display: flex;
      flex-wrap: wrap;
      align-items: baseline;
      justify-content: end;
      gap: 4px 24px;
      margin: 0;
      padding-block-start: 12px;
      border-block-start: 1px solid var(--line);
      color: var(--ink-second);
    }
    b {
      color: var(--ink);
      font-weight: 650;
    }
    b money-amount {
      margin-inline-start: 8px;
      font-size: 19px;
    }
  `,
})
export class InvoiceItemsComponent {
  readonly items = model.required<DraftItem[]>();
  /** Shows for each item who gets the money. */
  readonly ofLease = input.required<boolean>();
  readonly dueDate = input.required<Day | null>();
  /** A part is paid, so withheld taxes stay as they are. */
  readonly isPaid = input(false);

  readonly #today = inject(Dates).today();
  protected readonly sums = computed(() => sumsOfItems(this.items()));
  /**
   * One withheld item is enough for the note, but only for a lease and while no part is paid.
   */
  protected readonly isTaxed = computed(() => this.ofLease() && !this.isPaid() && this.items().some(isWithholding));
  /**
   * The contract editor needs a `start_date`, which draft items lack, so today fills it;
   * `replacePlain` drops it again. The order must stay that of `items`, because the template pairs
   * both by index.
   */
  protected readonly plain = computed((): ContractItem[] =>
    this.items().map((item) => ({ ...item, start_date: this.#today })),
  );

  /**
   * Without `given` this adds a blank item. While the due date is empty, today takes its place.
   */
  protected add(given?: LeaseItem): void {
    this.items.update((items) => [...items, draftItem(this.dueDate() ?? this.#today, given)]);
  }

  protected replace({ key }: DraftItem, edited: LeaseItem): void {
    // The key is put back after the spread because the editor's value needn't have one. It keeps
    // the row's identity, so the editor isn't created anew during typing.
    this.items.update((items) => items.map((item) => (item.key === key ? { ...edited, key } : item)));
  }

  protected replacePlain(item: DraftItem, { description, value, until_due_date }: ContractItem): void {
    // Takes only the three values that this editor changes, so others such as `contract_item`
    // survive. The kind is derived again, since changing 10 to -10 changes it too.
    this.replace(item, withoutLandlords({ ...item, description, value, until_due_date }));
  }

  protected remove({ key }: DraftItem): void {
    // Items with equal contents stay distinct by their keys. The list may become empty, which
    // `draftFaults` reports at the save.
    this.items.update((items) => items.filter((item) => item.key !== key));
  }
}
