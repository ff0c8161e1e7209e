/*
 * Edits one charge or bonus through a two-way binding. An edit goes to `change`, which builds a
 * new item with `editContractItem`, stores it in the model and then reports through one of two
 * outputs whether the amounts differ. The error messages are computed from the same model, so they
 * follow an edit without a separate validation step.
 */
import { booleanAttribute, Component, computed, input, model, output, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { errorsByField, faultsOf } from '#leases/inputs/faults';
import { ItemFieldsComponent } from '#leases/inputs/items/item-fields.component';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import type { Contract, ContractItem } from '../contract';
import { BONUS, BONUS_UNTIL_DUE_DATE, editContractItem, lacksTotal } from './item-rules';

/** One charge or bonus of a contract or of its invoice: `<contract-invoice-item [(invoiceItem)]="item" />`. */
@Component({
  selector: 'contract-invoice-item',
  imports: [InputFieldComponent, ItemFieldsComponent, SwitchFieldComponent, TranslatePipe],
  templateUrl: './contract-invoice-item.component.html',
  styleUrls: ['../../leases/inputs/blocks.css', '../../leases/inputs/items/invoice-item.component.css'],
  styles: `
    .repetitions {
      display: grid;
      grid-template-columns: 1fr 1fr;
      gap: 12px;
      grid-column: -2;
    }
  `,
})
export class ContractInvoiceItemComponent<T extends ContractItem = ContractItem> {
  readonly invoiceItem = model.required<T>();
  readonly contract = input<Pick<Contract, 'contract_type'> | null>();
  readonly hideRecurrentOption = input(false, { transform: booleanAttribute });
  readonly itemRemoved = output<void>();
  /** Emit after `invoiceItem` has changed: the first one if the invoice's total changes, the second one otherwise. */
  readonly itemValuesChanged = output<void>();
  readonly itemDetailsChanged = output<void>();

  /**
   * Value and shown text are the same string because `editContractItem` recognizes a bonus by its
   * exact description; a translated value would be stored as an ordinary charge.
   */
  protected readonly suggestions = [BONUS, BONUS_UNTIL_DUE_DATE].map((value) => ({ value, display_value: value }));
  protected readonly toggled = signal(false);
  /**
   * A description of blanks counts as missing. Only a value of 0 (or none) is a fault: bonuses are
   * stored as negative amounts, so -50 has to pass.
   */
  protected readonly errors = computed(() => {
    const { description, value } = this.invoiceItem();
    const faults = faultsOf([
      [!description.trim(), 'missing_item_description', 'description'],
      [!value, 'item_value_higher_zero', 'value'],
      [lacksTotal(this.invoiceItem()), 'item_repeat_total_higher_zero', 'repeat_total'],
    ]);
    return errorsByField(faults);
  });

  protected change(changes: Partial<ContractItem>): void {
    const before = this.invoiceItem();
    const edited = editContractItem(before, changes);
    this.invoiceItem.set(edited);
    // Compares the items rather than the keys of `changes`, since one edit can alter other fields.
    // Choosing `BONUS` for an item of 50 changes only the description, but the value becomes -50
    // and the total with it.
    if (before.value !== edited.value || before.until_due_date !== edited.until_due_date) this.itemValuesChanged.emit();
    else this.itemDetailsChanged.emit();
  }
}
