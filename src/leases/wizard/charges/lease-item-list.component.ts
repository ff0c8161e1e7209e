import { Component, computed, effect, inject, viewChildren } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { InvoiceItemComponent, type ItemLease } from '../../inputs/items/invoice-item.component';
import { isKept, newItem } from '../../inputs/items/item-rules';
import type { LeaseItem } from '../../lease-item';
import { LeaseDraft } from '../lease-draft.service';
import { isStayBilled } from '../terms/lease-term';
import { ChargesCheck } from './charges-check.service';
import { withItems, withTotal } from './lease-items';

/** Charges and credits besides the rent. Removed items stay in the list, marked "DELETE" for the server. */
@Component({
  selector: 'lease-item-list',
  imports: [FormSectionComponent, InvoiceItemComponent, TranslatePipe],
  template: `
    <form-section
      [action]="locked() ? '' : 'lease_item_add'"
      [heading]="draft.isVacationRental() ? 'vacation_rental_invoice_items' : 'lease_invoice_items'"
      (act)="addItem()"
    >
      @if (locked() || !rows().length) {
        <p class="note">{{ (locked() ? 'lease_stay_items_billed' : 'lease_items_empty') | translate }}</p>
      }
      @for (row of rows(); track row.place) {
        <fieldset [disabled]="billed() && row.item.action !== 'POST'">
          <invoice-item
            [invoiceItem]="row.item"
            [lease]="itemLease()"
            [periodStart]="check.periodStart()"
            [invoiceDue]="billsFrom()"
            [invoiceMade]="check.nextInvoice().made"
            [pjBankAccountType]="draft.pjBankAccountType()"
            (invoiceItemChange)="replace(row.place, withTotal(draft.lease(), $event))"
            (itemRemoved)="replace(row.place, { ...row.item, action: 'DELETE' })"
            (addNewItem)="addItem($event)"
          />
        </fieldset>
      }
    </form-section>
  `,
  styleUrl: '../../inputs/blocks.css',
  styles: `
    fieldset {
      min-inline-size: 0;
      margin: 0;
      padding: 0;
      border: 0;
    }
    fieldset:disabled {
      opacity: 0.6;
    }
    fieldset + fieldset {
      padding-block-start: 12px;
      border-block-start: 1px solid var(--line);
    }
  `,
})
export class LeaseItemListComponent {
  protected readonly draft = inject(LeaseDraft);
  protected readonly check = inject(ChargesCheck);
  protected readonly withTotal = withTotal;
  private readonly itemComponents = viewChildren(InvoiceItemComponent);

  protected readonly billed = computed(() => isStayBilled(this.draft.lease()));
  /** A stay's invoices are generated all together. Later items are only charged when it is canceled. */
  protected readonly locked = computed(() => this.billed() && this.draft.lease().status !== 'canceled');
  readonly #items = computed(() => this.draft.lease().items);
  protected readonly rows = computed(() =>
    this.#items()
      .map((item, place) => ({ item, place }))
      .filter(({ item }) => isKept(item)),
  );
  /** New bills are due once the tenant has paid the invoice, or when guests leave: the home is cleaned then. */
  protected readonly billsFrom = computed(() =>
    this.draft.isVacationRental() ? this.draft.lease().end_at.slice(0, 10) : this.check.nextInvoice().due,
  );
  /** Compares only what the editors need, so that typing in one item doesn't give all editors a new input. */
  protected readonly itemLease = computed(
    (): ItemLease => {
      const { lease_type, onlending, property } = this.draft.lease();
      return { lease_type, onlending, property: property && { owners: this.draft.newOwners() } };
    },
    {
      equal: (one, other) =>
        one.lease_type === other.lease_type &&
        one.onlending === other.onlending &&
        one.property?.owners === other.property?.owners,
    },
  );

  /** The translation key of what is missing in a landlord's data, or ''. */
  readonly isInvalid = computed(() => {
    if (this.itemComponents().some((editor) => editor.cpfIsMissing())) return 'lease_owner_cpf_is_missing';
    return this.itemComponents().some((editor) => editor.accountIsMissing())
      ? 'lease_owner_some_account_is_missing'
      : '';
  });

  constructor() {
    effect(() => this.check.landlordFault.set(this.isInvalid()));
  }

  protected addItem(item = newItem(this.draft.today())): void {
    this.draft.change({ items: withItems(this.#items(), item) });
  }

  protected replace(place: number, item: LeaseItem): void {
    this.draft.change({ items: this.#items().with(place, item) });
  }
}
