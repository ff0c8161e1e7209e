/*
 * Lets the user link an entry to a lease, an unpaid invoice of that lease and a property. The
 * choices are written to the EntryDraft that the surrounding form shares with this component, and
 * nothing is saved here. The links depend on each other: an invoice can be chosen only after a
 * lease, another lease drops the invoice, and a lease that comes with a property sets the property
 * too. Which fields are open is asked from the draft's locks.
 */
import { Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { Dates } from '#core/dates/dates.service';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { MasksService } from '#core/masks/masks.service';
import { MEDIUM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { amountOf } from '#invoices/invoice-amounts';
import { isOwed } from '#invoices/invoice-choices';
import { InvoiceService } from '#invoices/invoice.service';
import { PropertyPicker } from '#properties/inputs/property-picker.service';
import { PickFieldComponent } from '#widgets/forms/pick-field.component';
import { PopoverItemsComponent } from '#widgets/popovers/popover-items.component';
import type { LandlordAccount } from '../landlord-account';
import { fullAddress, ownedBy } from '../owned-property';
import { EntryDraft } from './entry-draft.service';

/**
 * Holds the property fields of an entry together, so that clearing or replacing a property leaves
 * no remains of the former one.
 */
const NO_PROPERTY = { property_id: null, property_address: '', property_address_complement: '', property_code: '' };

/** The lease, invoice and property of an entry. */
@Component({
  selector: 'entry-links',
  imports: [PickFieldComponent, TranslatePipe],
  template: `
    @let entry = draft.entry();
    @if (!draft.isOnlending()) {
      <pick-field
        id="leaseField"
        [class.disable-field]="draft.locked('leaseField')"
        [label]="'lease' | translate"
        [value]="entry.lease?.code ?? ('none' | translate)"
        [disabled]="
          draft.locked('leaseField') ||
          draft.locked('propertyField') ||
          (!!entry.invoice_id && entry.transaction_type !== 'expense')
        "
        (pick)="selectLease()"
      />
    }
    @if (entry.transaction_type === 'expense') {
      <pick-field
        id="invoiceField"
        [class.disable-field]="draft.locked('invoiceField')"
        [label]="'landlord_invoice_title' | translate"
        [value]="entry.invoice_id ?? ('none' | translate)"
        [disabled]="draft.locked('invoiceField')"
        (pick)="selectInvoice($event)"
      />
    }
    <pick-field
      id="propertyField"
      [class.disable-field]="draft.locked('propertyField')"
      [label]="'property' | translate"
      [value]="entry.property_address || ('none' | translate)"
      [disabled]="draft.locked('propertyField')"
      (pick)="selectProperty()"
      [clearable]="!!entry.property_id && !entry.lease && !entry.invoice_id && !draft.locked('propertyField')"
      (cleared)="draft.change(noProperty)"
    />
  `,
  host: { style: 'display: contents' },
})
export class EntryLinksComponent {
  /**
   * Limits both searches to what this landlord owns.
   */
  readonly landlord = input.required<LandlordAccount>();

  readonly #invoices = inject(InvoiceService);
  readonly #picker = inject(PropertyPicker);
  readonly #navigation = inject(Navigation);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  readonly #dates = inject(Dates);
  readonly #masks = inject(MasksService);
  /**
   * Not provided here: it comes from the form above, so changes made through it reach the form's
   * checks and its save.
   */
  protected readonly draft = inject(EntryDraft);
  protected readonly noProperty = NO_PROPERTY;

  protected async selectProperty(): Promise<void> {
    const property = await this.#picker.pickOne(ownedBy(this.landlord().contact_id, this.landlord().contact_type));
    if (property) this.#setProperty(property);
  }

  protected async selectLease(): Promise<void> {
    // The search calls the landlord an owner, hence the renaming.
    const { contact_id: owner_id, contact_type: owner_type } = this.landlord();
    const lease = await this.#navigation.openModal('LeaseSearch', { owner_id, owner_type }, MEDIUM);
    if (!lease) return;
    // An invoice belongs to a lease, so another lease unlinks it. Choosing the same lease again
    // keeps the invoice.
    if (lease.code !== this.draft.entry().lease?.code)
      this.draft.change({ lease: { db_id: Number(lease.db_id), code: lease.code! }, invoice_id: null });
    // This also runs if the same lease was chosen again, so a property that differs is set back to
    // the lease's own.
    if (lease.property) this.#setProperty(lease.property);
  }

  /** Links an invoice. The debit is then booked when the invoice is paid, and subtracted from its payout. */
  protected async selectInvoice(element: Element): Promise<void> {
    // The lease can be asserted because the draft locks the invoice field as long as the entry has
    // none.
    const reading = this.#invoices.getList({ lease_id: this.draft.entry().lease!.db_id, without_deleted: true });
    const list = await this.#dialogs
      .during(firstValueFrom(reading))
      .catch(() => this.#notices.error('invoices_not_read'));
    if (!list) return;
    const today = this.#dates.today();
    // Invoices that are no longer owed are left out. The amount is worked out for today and shown
    // after the due date, so that similar invoices can be told apart.
    const open = list.invoices.filter(isOwed).map((invoice) => ({
      invoice_id: invoice.invoice_id,
      name: `${this.#dates.format(invoice.due_date)} · ${this.#masks.maskFloatFormat(amountOf(invoice, today))}`,
      description: invoice.description,
    }));
    // The first choice carries a null id and so removes an existing link. Closing the list without
    // a choice is different: it returns no item, and the link stays.
    const items = [{ invoice_id: null, name: 'none' }, ...open];
    const item = await this.#navigation.openPopover(PopoverItemsComponent, { items }, { element });
    if (item) this.draft.change({ invoice_id: item.invoice_id });
  }

  /**
   * Starts from the empty fields, because fullAddress fills just property_address. Without them
   * the complement of the former property would remain beside the new address.
   */
  #setProperty(property: Parameters<typeof fullAddress>[0] & { db_id: unknown; code: string }): void {
    this.draft.change({
      ...NO_PROPERTY,
      property_id: String(property.db_id),
      property_code: property.code,
      property_address: fullAddress(property),
    });
  }
}
