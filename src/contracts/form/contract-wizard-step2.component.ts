/*
 * Puts together the second step: invoice items, the next invoice, the charges and the notices. All
 * of them work on the same draft. The parts for the invoice and the notices inject it themselves
 * and get no inputs, while the items and charges receive values and report changes by events. The
 * item rows are a filtered view of the draft's list, and each carries its place in the full list,
 * which replace() needs to reach the right item. Removal goes through replace() too.
 */
import { Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { ChargeControlsComponent } from '#leases/inputs/charge-controls.component';
import { isKept } from '#leases/inputs/items/item-rules';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import type { ContractItem } from '../contract';
import { ContractInvoiceItemComponent } from '../inputs/contract-invoice-item.component';
import { newContractItem } from '../inputs/item-rules';
import { ContractDraft } from './contract-draft.service';
import { ContractInvoiceTotalComponent } from './contract-invoice-total.component';
import { ContractNotificationComponent } from './contract-notification.component';

/** The additional items, the next invoice and the payment method. */
@Component({
  selector: 'contract-wizard-step2',
  imports: [
    ChargeControlsComponent,
    ContractInvoiceItemComponent,
    ContractInvoiceTotalComponent,
    ContractNotificationComponent,
    FormSectionComponent,
    SwitchFieldComponent,
    TranslatePipe,
  ],
  template: `
    @let contract = draft.contract();
    <contract-invoice-item-list #section formSection heading="invoice_items" action="add" (act)="addItem()">
      <p class="note">{{ 'contract_invoice_items_description' | translate }}</p>
      @for (row of rows(); track row.place) {
        <contract-invoice-item
          [contract]="kind()"
          [invoiceItem]="row.item"
          (invoiceItemChange)="replace(row.place, $event)"
          (itemRemoved)="replace(row.place, { ...row.item, action: 'DELETE' })"
        />
      }
      <button type="button" class="add-block" (click)="section.start($event)">
        <i class="icon" aria-hidden="true">add_circle_outline</i>{{ 'invoice_item_add' | translate }}
      </button>
    </contract-invoice-item-list>
    <contract-invoice-total />
    <contract-charge-controls texts="contract" [charges]="contract" (changed)="draft.change($event)">
      <div id="item-nota-fiscal">
        <switch-field
          [label]="'contract_nota_fiscal' | translate"
          [description]="'contract_nota_fiscal_description' | translate"
          [checked]="contract.nota_fiscal"
          (checkedChange)="draft.change({ nota_fiscal: $event })"
        />
        @if (contract.nota_fiscal) {
          <div class="within">
            <i class="icon" aria-hidden="true">keyboard_arrow_right</i>
            <switch-field
              [label]="'send_with_invoice' | translate"
              [description]="'nota_fiscal_with_invoice_description' | translate"
              [checked]="contract.send_nota_fiscal_in_invoice_create"
              (checkedChange)="draft.change({ send_nota_fiscal_in_invoice_create: $event })"
            />
          </div>
        }
      </div>
      @if (draft.isSale()) {
        <switch-field
          id="item-dimob"
          [label]="'contract_dimob' | translate"
          [description]="'contract_dimob_warning' | translate"
          [checked]="contract.include_in_dimob"
          (checkedChange)="draft.change({ include_in_dimob: $event })"
        />
      }
    </contract-charge-controls>
    <contract-notification />
  `,
  styleUrl: '../../leases/inputs/blocks.css',
  styles: `
    contract-invoice-item + contract-invoice-item {
      padding-block-start: 12px;
      border-block-start: 1px solid var(--line);
    }
    .within {
      display: flex;
      align-items: center;
      gap: 4px;
    }
    .within switch-field {
      flex: 1;
    }
    .within .icon {
      color: var(--ink-quiet);
    }
  `,
})
export class ContractWizardStep2Component {
  /**
   * The template hands what the charge controls report straight to draft.change, so these events
   * have to carry fields of the contract under their own names.
   */
  protected readonly draft = inject(ContractDraft);

  /**
   * Lets the rows depend on the list alone: while the draft holds the same array, a change to
   * another field doesn't filter them again.
   */
  readonly #items = computed(() => this.draft.contract().items);
  /**
   * The type is a plain value, so it compares as equal after other changes, and kind keeps the
   * same object for the item editors.
   */
  readonly #type = computed(() => this.draft.contract().contract_type);
  /** Computed from the type only, so that typing in one item doesn't update the editors of the others. */
  protected readonly kind = computed(() => ({ contract_type: this.#type() }));
  /** Removed items stay in the list, marked for the server, so rows keep the original index. */
  protected readonly rows = computed(() =>
    this.#items()
      .map((item, place) => ({ item, place }))
      .filter(({ item }) => isKept(item)),
  );

  protected addItem(): void {
    // Added at the end, so that the places of the existing items stay valid. At the front it would
    // shift them all, and the rows are tracked by place.
    this.draft.change({ items: [...this.#items(), newContractItem(this.draft.today())] });
  }

  /**
   * Expects the whole item, as nothing is merged with the former one. For this reason the template
   * copies the item before it sets the action to DELETE.
   */
  protected replace(place: number, item: ContractItem): void {
    // The place counts removed items too. If the first of three items is marked as removed, the
    // visible rows have the places 1 and 2, and an edit in the upper one replaces index 1. A place
    // outside the list makes with() throw.
    this.draft.change({ items: this.#items().with(place, item) });
  }
}
