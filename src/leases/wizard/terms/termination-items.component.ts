/*
 * Lists the items that are charged at the end of a lease and turns each edit into a new list of
 * the lease's items. Rows come in through `items`, split into stored ones, of which only the
 * duration can be chosen, and added ones, which can be edited in full. The component never writes
 * to the draft: it reads the current items there, applies the edit to a copy and emits the whole
 * list for the parent to store.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { ChoiceFieldComponent } from '#widgets/forms/choice-field.component';
import { InvoiceItemComponent } from '../../inputs/items/invoice-item.component';
import { newItem } from '../../inputs/items/item-rules';
import { isMonthly, type LeaseItem } from '../../lease-item';
import { withItems } from '../charges/lease-items';
import { LeaseDraft } from '../lease-draft.service';
import { isAdded, type OwedItem } from './items-at-end';

/** What the last invoices charge besides the rent. The user says which repeated items end with the rent. */
@Component({
  selector: 'termination-items',
  imports: [ChoiceFieldComponent, InvoiceItemComponent, TranslatePipe, ValueFormatPipe],
  template: `
    @for (row of stored(); track row.place) {
      <div class="row">
        <span>{{ row.item.description }}</span>
        @if (row.item.recurrent) {
          <choice-field
            label="termination_item_until"
            prefix="termination_item_"
            [options]="['monthly', 'debt']"
            [value]="isMonthly(row.item) ? 'monthly' : 'debt'"
            (valueChange)="replace(row, { monthly: $event === 'monthly' })"
          />
        }
        <b>{{ row.owed | valueFormat: 'currency' }}</b>
      </div>
    }
    @for (row of added(); track row.place) {
      <invoice-item
        ofInvoice
        [invoiceItem]="row.item"
        [lease]="draft.lease()"
        (invoiceItemChange)="replace(row, $event)"
        (itemRemoved)="replace(row, { action: 'DELETE' })"
        (addNewItem)="add($event)"
      />
    }
    <button type="button" class="text-link" (click)="add()">{{ 'termination_item_add' | translate }}</button>
  `,
  styleUrl: '../../inputs/blocks.css',
  styles: `
    .row {
      display: grid;
      grid-template-columns: minmax(0, 1fr) minmax(0, 280px) 110px;
      align-items: center;
      gap: 4px 12px;
      padding-inline: 12px;
    }
    b {
      grid-column: 3;
      font-variant-numeric: tabular-nums;
      font-weight: 550;
      text-align: end;
    }
    @media (max-width: 719px) {
      .row {
        grid-template-columns: minmax(0, 1fr) auto;
        padding-inline: 0;
      }
      b {
        grid-area: 1 / 2;
      }
      choice-field {
        grid-column: 1 / -1;
      }
    }
  `,
})
export class TerminationItemsComponent {
  /**
   * Each `place` is an index into the items of the draft, not into this list. The rows must
   * therefore be derived from the draft's current items, or an edit would hit another item.
   */
  readonly items = input.required<readonly OwedItem[]>();
  readonly itemsChange = output<LeaseItem[]>();

  protected readonly draft = inject(LeaseDraft);
  /**
   * The template can only call members of the class, hence this reference to the imported
   * function.
   */
  protected readonly isMonthly = isMonthly;
  /**
   * Stored and added rows are complements, so a row shows up in exactly one of the two lists.
   */
  protected readonly stored = computed(() => this.items().filter(({ item }) => !isAdded(item)));
  protected readonly added = computed(() => this.items().filter(({ item }) => isAdded(item)));

  protected replace({ item, place }: OwedItem, changes: Partial<LeaseItem>): void {
    // `with` copies the array and throws if the place is out of range. An item that already has an
    // action keeps it, so a new one isn't turned into an update; others get 'PUT'. The changes
    // come last, which lets 'DELETE' win. A removed item stays in the list with that mark, so the
    // places of the others don't shift.
    this.itemsChange.emit(this.draft.lease().items.with(place, { ...item, action: item.action ?? 'PUT', ...changes }));
  }

  /**
   * The button passes nothing and gets a fresh item dated from the draft's today, while an item
   * row passes the one that it wants to add.
   */
  protected add(item = newItem(this.draft.today())): void {
    this.itemsChange.emit(withItems(this.draft.lease().items, item));
  }
}
