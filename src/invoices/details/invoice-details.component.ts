/*
 * Reads an invoice by its id and shows it with the actions that are possible on it. The input may
 * be a whole invoice from a list or just a key; a whole one is shown at once and replaced when the
 * reading arrives. Actions run elsewhere and hand their promise to follow(), which notes the
 * change and reads the invoice again. The noted change decides how the screen closes: with true,
 * the opener learns that its own data is out of date.
 */
import { Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { Dates } from '#core/dates/dates.service';
import { type Destination, destination } from '#core/navigation/destination';
import type { RecordKey } from '#core/navigation/names';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { MoneyAmountComponent } from '#financial/inputs/money-amount.component';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import { InvoiceStatusComponent } from '../inputs/invoice-status.component';
import type { Invoice } from '../invoice';
import { InvoiceActions } from '../invoice-actions.service';
import { openOn } from '../invoice-amounts';
import { type InvoiceAction, isOwed } from '../invoice-choices';
import { InvoiceService } from '../invoice.service';
import { invoiceRefusals } from '../refusals';
import { InvoiceFactsComponent } from './invoice-facts.component';
import { InvoiceLinesComponent } from './invoice-lines.component';
import { InvoiceSlipComponent } from './invoice-slip.component';

const SENDING: InvoiceAction[] = ['send_email', 'send_whatsapp'];
/** Actions that have their own buttons, and so aren't in the menu. */
const IN_SIGHT: InvoiceAction[] = ['invoice_pay_off', 'invoice_document', ...SENDING];

/** An invoice with its items, payments and payouts, and all actions on it. */
@Component({
  selector: 'invoice-details',
  imports: [
    InvoiceFactsComponent,
    InvoiceLinesComponent,
    InvoiceSlipComponent,
    InvoiceStatusComponent,
    MoneyAmountComponent,
    PageHeaderComponent,
    ProfileImageComponent,
    ReadingNoteComponent,
    TranslatePipe,
    ValueFormatPipe,
  ],
  templateUrl: './invoice-details.component.html',
  styleUrl: './invoice-details.component.css',
})
export class InvoiceDetailsComponent {
  readonly invoice = input.required<{ invoice_id?: RecordKey }>();
  readonly screen = inject<Screen<boolean>>(Screen);

  readonly #refusalOf = invoiceRefusals();
  readonly #service = inject(InvoiceService);
  readonly #navigation = inject(Navigation);
  readonly #today = inject(Dates).today();
  protected readonly actions = inject(InvoiceActions);
  /**
   * Set after the first successful action and not reset, as one change is enough to report.
   */
  readonly #changed = signal(false);

  protected readonly reading = rxResource({
    // A string compares by value, so a new invoice object with the same id doesn't cause another
    // request.
    params: () => String(this.invoice().invoice_id),
    stream: ({ params }) => this.#service.get(params),
  });
  /** Shows the list's row until the invoice has been read: rows are whole invoices. */
  protected readonly shown = linkedSignal<Invoice | undefined, Invoice | undefined>({
    // Checks hasValue() first, because value() throws while the resource is in its error state.
    source: () => (this.reading.hasValue() ? this.reading.value() : undefined),
    // Prefers the fresh reading, then what was shown before, then the input. If a reload fails,
    // the source becomes undefined and the earlier invoice stays on screen. An input without
    // "items" is a mere key and can't be shown.
    computation: (read, before) =>
      read ?? before?.value ?? ('items' in this.invoice() ? (this.invoice() as Invoice) : undefined),
  });
  protected readonly failure = computed(() =>
    this.reading.error() ? this.#refusalOf(this.reading.error(), 'invoice_not_read') : '',
  );
  protected readonly offered = computed(() => (this.shown() ? this.actions.offered(this.shown()!) : []));
  /**
   * What remains for the menu once the actions with their own buttons are taken out.
   */
  protected readonly others = computed(() => this.offered().filter((action) => !IN_SIGHT.includes(action)));
  protected readonly amount = computed(() => {
    const invoice = this.shown();
    // For an owed invoice the amount that is open today counts, not the nominal total. Any other
    // invoice shows its total, labelled as received if it is paid.
    if (invoice && isOwed(invoice)) return { name: 'invoice_open_today', value: openOn(invoice, this.#today).open };
    return { name: invoice?.status === 'paid' ? 'received' : 'total', value: invoice?.total_value };
  });
  protected readonly sending = SENDING;

  constructor() {
    // Closing by the user would carry no result, so after a change the screen is closed with true
    // from here.
    this.screen.mayClose = () => {
      if (this.#changed()) this.screen.close(true);
      return true;
    };
  }

  /**
   * Takes the promise of a running action. False means that nothing was changed, so neither the
   * flag nor the reading is touched.
   */
  protected async follow(change: Promise<boolean>): Promise<void> {
    if (!(await change)) return;
    this.#changed.set(true);
    this.reading.reload();
  }

  protected showLandlordAccount({ landlord_account_id }: { landlord_account_id: string }): Promise<void> {
    return this.leaveFor(destination('financial-landlord-page', { landlordAccountId: landlord_account_id }));
  }

  protected async leaveFor({ name, params }: Destination): Promise<void> {
    // Goes on only if makeRoom() agrees; otherwise the user stays on this invoice.
    if (await this.#navigation.makeRoom()) await this.#navigation.push(name, params);
  }
}
