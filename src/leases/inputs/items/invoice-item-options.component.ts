import { Component, computed, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { contactName } from '#contacts/contact';
import type { FoundContact } from '#contacts/inputs/found-contact.component';
import { LinksComponent } from '#contacts/inputs/links.component';
import type { Day } from '#core/dates/day';
import { LocalizedDatePipe } from '#core/pipes/localized-date.pipe';
import { InputDatePickerComponent } from '#widgets/dates/input-date-picker.component';
import { InputCheckboxComponent } from '#widgets/fields/input-checkbox.component';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import type { LeaseOwner } from '../../lease';
import { concernsLandlords, isCredit, isManaged } from '../../item-kinds';
import { earliestBillDate, isWithholding, type LeaseItem } from '../../lease-item';
import type { FieldErrors } from '../faults';
import { ownerKey } from '../parties/parties';

/** The less common fields of an item: its first invoice, the bill to pay, landlords, fees and taxes. */
@Component({
  selector: 'invoice-item-options',
  imports: [
    InputCheckboxComponent,
    InputDatePickerComponent,
    InputFieldComponent,
    LinksComponent,
    LocalizedDatePipe,
    TranslatePipe,
  ],
  templateUrl: './invoice-item-options.component.html',
  styleUrl: '../blocks.css',
  styles: `
    :host {
      gap: 8px;
      padding-inline-start: 12px;
      border-inline-start: 2px solid var(--brand-third);
    }
    .ticks {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      column-gap: 24px;
    }
  `,
})
export class InvoiceItemOptionsComponent {
  readonly item = input.required<LeaseItem>();
  readonly owners = input.required<readonly LeaseOwner[]>();
  readonly errors = input.required<(at: string) => FieldErrors>();
  readonly periodStart = input<Day | null>(null);
  readonly invoiceMade = input<Day | null>(null);
  /** The user may choose the first invoice that charges the item. */
  readonly startsLater = input(true);
  readonly paysBills = input(false);
  readonly changed = output<Partial<LeaseItem>>();
  readonly duplicate = output<void>();

  protected readonly managed = computed(() => isManaged(this.item()));
  protected readonly credit = computed(() => isCredit(this.item()));
  /** Whether the item may be a discount on the rent, which also lowers the landlords' income. */
  protected readonly lowersIncome = computed(
    () => this.credit() && concernsLandlords(this.item()) && !isWithholding(this.item()),
  );
  protected readonly earliest = computed(() => {
    const start = this.periodStart();
    return start && earliestBillDate(start);
  });
  /** The day on which the cash book gets the bill, if that is too late. Old leases still have the date of a paid bill. */
  protected readonly bookedLate = computed(() => {
    const [{ due_date }, made] = [this.item(), this.invoiceMade()];
    return made && due_date < made && due_date >= (this.earliest() ?? made) ? made : null;
  });
  /** Empty unless there are several landlords to choose from. */
  protected readonly landlords = computed(() => {
    const chosen = this.item().landlords;
    const all = concernsLandlords(this.item()) && this.owners().length > 1 ? this.owners() : [];
    return all.map((owner) => {
      const key = ownerKey(owner);
      return { key, name: owner.name, concerned: !chosen.length || chosen.includes(key) };
    });
  });
  protected readonly concerned = computed(() => this.landlords().filter(({ concerned }) => concerned).length);
  protected readonly payee = computed(() => {
    const { contact } = this.item();
    return contact && { name: contact.name };
  });

  protected setLandlord(key: string, concerned: boolean): void {
    const chosen = this.landlords().filter((one) => (one.key === key ? concerned : one.concerned));
    this.changed.emit({ landlords: chosen.length === this.landlords().length ? [] : chosen.map((one) => one.key) });
  }

  protected setPayee(contact: FoundContact): void {
    this.changed.emit({ contact: { db_id: contact.db_id, type: contact.type, name: contactName(contact) } });
  }
}
