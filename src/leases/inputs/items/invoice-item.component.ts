import { booleanAttribute, Component, computed, ElementRef, inject, input, model, output, signal } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { forkJoin, map } from 'rxjs';
import { Dates } from '#core/dates/dates.service';
import type { Day } from '#core/dates/day';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { leaveOpenField } from '#widgets/forms/catch-up';
import { ChoiceFieldComponent } from '#widgets/forms/choice-field.component';
import type { Lease, LeaseOwner } from '../../lease';
import { LeaseItemBehavior } from '../../lease-enums';
import { concernsLandlords, isCredit, isManaged } from '../../item-kinds';
import { isWithholding, type LeaseItem } from '../../lease-item';
import { errorsByField } from '../faults';
import { InvoiceItemOptionsComponent } from './invoice-item-options.component';
import { ItemDescriptions } from './item-descriptions.service';
import { ItemFieldsComponent } from './item-fields.component';
import { billDate, editItem, itemFaults, newItem } from './item-rules';
import { documentOf, ownerAsParty, ownerKey } from '../parties/parties';
import { PartyContacts } from '../parties/party-contacts.service';

/** The fields of the lease that an item depends on. */
export type ItemLease = Pick<Lease, 'lease_type' | 'property' | 'onlending'>;

/** Fields that affect the invoice's amount. */
const AMOUNTS = ['value', 'behavior', 'until_due_date', 'start_date', 'charge_management_fee', 'repeat_total'] as const;
/** Fields with their own place outside the options. */
const ROW = ['description', 'value', 'repeat_index', 'repeat_total'];
/** How often an item is charged. */
const FREQUENCIES = {
  once: { recurrent: false },
  monthly: { recurrent: true, ongoing: true },
  parts: { recurrent: true, ongoing: false, repeat_total: 0 },
} satisfies Record<string, Partial<LeaseItem>>;
const NO_OWNERS: readonly LeaseOwner[] = [];

/** Edits one charge or credit of a lease or invoice: `<invoice-item [(invoiceItem)]="item" [lease]="lease" />`. */
@Component({
  selector: 'invoice-item',
  imports: [
    ChoiceFieldComponent,
    InputFieldComponent,
    InvoiceItemOptionsComponent,
    ItemFieldsComponent,
    TranslatePipe,
    ValueFormatPipe,
  ],
  templateUrl: './invoice-item.component.html',
  styleUrls: ['../blocks.css', './invoice-item.component.css'],
})
export class InvoiceItemComponent {
  readonly invoiceItem = model.required<LeaseItem>();
  readonly lease = input<ItemLease | null>(null);
  /** Bills can be paid automatically only from a "digital_account". */
  readonly pjBankAccountType = input<string | null>();
  /** The item is on a single invoice, so it can't repeat or start later. */
  readonly ofInvoice = input(false, { transform: booleanAttribute });
  /** The start of the invoice's period. A bill may be due at most 30 days before it. */
  readonly periodStart = input<Day | null>(null);
  /** The day from which new bills are due, and the day on which the invoice is generated. */
  readonly invoiceDue = input<Day | null>(null);
  readonly invoiceMade = input<Day | null>(null);
  readonly itemRemoved = output<void>();
  /**
   * Emit after `invoiceItem` has changed: the first for fields that affect the invoice's amount, the second for others.
   */
  readonly itemValuesChanged = output<void>();
  readonly itemDetailsChanged = output<void>();
  /** Emits a copy of the item for the host to append. */
  readonly addNewItem = output<LeaseItem>();

  readonly #people = inject(PartyContacts);
  readonly #dates = inject(Dates);
  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  readonly #leaveField = leaveOpenField();
  readonly #words = inject(ItemDescriptions);
  protected readonly behaviors = Object.values(LeaseItemBehavior);
  protected readonly descriptions = rxResource({
    params: () => (this.ofInvoice() ? 'Invoice' : 'Lease'),
    stream: ({ params }) => this.#words.of(params),
    defaultValue: [],
  });
  protected readonly withholding = computed(() => !!this.invoiceItem().owner && isWithholding(this.invoiceItem()));
  protected readonly credit = computed(() => isCredit(this.invoiceItem()));
  protected readonly spread = computed(() => !this.ofInvoice() && this.lease()?.lease_type === 'vacation_rental');
  protected readonly owners = computed(() => this.lease()?.property?.owners ?? NO_OWNERS);
  protected readonly frequencies = FREQUENCIES;
  protected readonly frequency = computed((): keyof typeof FREQUENCIES => {
    const { recurrent, ongoing } = this.invoiceItem();
    if (!recurrent) return 'once';
    return ongoing && !this.spread() ? 'monthly' : 'parts';
  });
  readonly #faults = computed(() => itemFaults(this.invoiceItem(), this.periodStart()));
  protected readonly errors = computed(() => errorsByField(this.#faults()));

  protected readonly unfolded = signal(false);
  /** Options with a fault are always shown. */
  protected readonly showsOptions = computed(
    () => this.unfolded() || this.#faults().some(({ at }) => !at || !ROW.includes(at)),
  );
  /** Labels for the options that are set, shown while they are folded. */
  protected readonly marks = computed(() => {
    const item = this.invoiceItem();
    const all = {
      item_until_due_date: item.until_due_date,
      item_autopay: item.autopay_on_due_date,
      item_charge_management_fee: item.charge_management_fee,
      item_include_in_dimob: item.include_in_dimob,
      item_starts_later: (item.start_date ?? '') > this.#dates.today(),
      item_some_landlords: item.landlords.length,
    };
    return Object.entries(all).flatMap(([key, set]) => (set ? key : []));
  });

  /**
   * Keys of the landlords whose contact must be complete: withheld tax needs a CPF, an automatic payout needs an
   * account.
   */
  readonly #checkedKeys = computed(() => {
    const item = this.invoiceItem();
    const { owner, landlords } = item;
    if (owner && this.withholding()) return owner.db_id;
    const automatic = (this.lease()?.onlending.onlending_type ?? 'manual') !== 'manual';
    return automatic && concernsLandlords(item) && !isCredit(item) ? landlords.join() : '';
  });
  readonly #incomplete = rxResource({
    params: () => {
      const keys = this.#checkedKeys().split(',');
      const owners = this.owners().filter((owner) => keys.includes(ownerKey(owner)));
      return this.#checkedKeys() && owners.length ? owners : undefined;
    },
    stream: ({ params }) =>
      forkJoin(params.map((owner) => this.#people.read(ownerAsParty(owner)))).pipe(
        map((contacts) =>
          contacts.find(
            (one) => one && (this.withholding() ? !documentOf(one) : !one.bank_data.length && !one.pix.length),
          ),
        ),
      ),
  });
  protected readonly incomplete = this.#incomplete.value;
  readonly cpfIsMissing = computed(() => !!this.incomplete() && this.withholding());
  readonly accountIsMissing = computed(() => !!this.incomplete() && !this.withholding());

  protected change(changes: Partial<LeaseItem>): void {
    const before = this.invoiceItem();
    const edited = editItem(before, changes, this.spread());
    const needsOptions = isManaged(edited) || (isCredit(edited) && concernsLandlords(edited));
    const due_date = billDate(before, edited, this.invoiceDue() ?? this.periodStart());
    this.invoiceItem.set({ ...edited, due_date });
    if (needsOptions && edited.behavior !== before.behavior) this.unfolded.set(true);
    if (AMOUNTS.some((field) => before[field] !== edited[field])) this.itemValuesChanged.emit();
    else this.itemDetailsChanged.emit();
  }

  /** Folding the options would drop a date without its year, so they stay open. */
  protected unfold(unfolded: boolean): void {
    this.#leaveField();
    const unresolved = this.#host.querySelectorAll<HTMLInputElement>('[data-unresolved]');
    this.unfolded.set(unfolded || [...unresolved].some(({ value }) => value));
  }

  protected duplicate(): void {
    // Don't copy the bill: it would be paid twice.
    const bill = { bar_code: '', autopay_on_due_date: false };
    this.addNewItem.emit(newItem(this.#dates.today(), { ...this.invoiceItem(), ...bill }));
  }

  protected async completeLandlord(): Promise<void> {
    const section = this.withholding() ? 'cpf' : 'banks-container';
    if (await this.#people.complete(this.incomplete()!, section)) this.#incomplete.reload();
  }
}
