/*
 * Loads a contact's invoices and, separately, the landlord account, and shows each in its own
 * card. Both requests follow the input signals, so another contact starts them anew without any
 * call from outside. The account card appears once its value is there; a contact without an
 * account, or a failed reading, leaves it out. The invoice card is present from the start and
 * shows a spinner until the list arrives. Clicks lead on to the account's page or hand the invoice
 * to the shared invoice actions.
 */
import { Component, computed, inject, input } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import type { Contact } from '#contacts/contact';
import { Navigation } from '#core/navigation/navigation.service';
import { MoneyAmountComponent } from '#financial/inputs/money-amount.component';
import { LandlordAccountsService } from '#financial/landlords/landlord-accounts.service';
import { DetailsCardComponent } from '#widgets/details/details-card.component';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import type { Invoice } from '../invoice';
import { InvoiceActions } from '../invoice-actions.service';
import { InvoiceService } from '../invoice.service';
import { ContactInvoiceComponent } from './contact-invoice.component';

/** A contact's latest invoices, and the account balance if the contact is a landlord. */
@Component({
  selector: 'contact-finances',
  imports: [
    ContactInvoiceComponent,
    DetailsCardComponent,
    ItemEmptyMessageComponent,
    MoneyAmountComponent,
    TranslatePipe,
  ],
  template: `
    @if (landlordAccount.hasValue()) {
      <details-card [heading]="'checking_account' | translate">
        <div class="line balance">
          <span><money-amount [value]="landlordAccount.value().balance" /></span>
          <button type="button" class="button" (click)="showLandlordAccount()">
            {{ 'view_details' | translate }}
          </button>
        </div>
      </details-card>
    }
    <details-card [heading]="'invoices' | translate">
      @if (invoiceResponse.hasValue()) {
        @for (invoice of invoiceResponse.value().invoices; track invoice.invoice_id) {
          <button type="button" class="line" (click)="showInvoice(invoice)">
            <contact-invoice [invoiceItem]="invoice" />
          </button>
        } @empty {
          <item-empty-message icon="" message="contact_without_invoices" />
        }
      } @else if (invoiceResponse.isLoading()) {
        <span class="spinner" role="status" [attr.aria-label]="'loading' | translate"></span>
      }
    </details-card>
  `,
  styleUrl: '../details/invoice-cards.css',
  styles: `
    :host(:not([hidden])) {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: 16px;
      padding: 20px 32px;
    }
    .balance money-amount {
      font-size: 22px;
      font-weight: 650;
      line-height: 30px;
    }
    .spinner {
      margin: 16px 18px;
    }
    @media (max-width: 719px) {
      :host(:not([hidden])) {
        gap: 0;
        padding: 0;
      }
    }
  `,
})
export class ContactFinancesComponent {
  readonly contact = input.required<Contact>();
  readonly contactType = input.required<string>();

  readonly #invoices = inject(InvoiceService);
  readonly #accounts = inject(LandlordAccountsService);
  readonly #actions = inject(InvoiceActions);
  readonly #navigation = inject(Navigation);
  /**
   * Keeps the id apart from the contact. A new contact object with the same db_id leaves this
   * value unchanged, so the invoices aren't requested again.
   */
  readonly #contactId = computed(() => this.contact().db_id);
  /**
   * Null, zero and an empty id all become undefined, the one value for which a resource stays
   * idle.
   */
  protected readonly accountId = computed(() => this.contact().landlord_account_id || undefined);

  /**
   * The list depends on both type and id, so a change of either one cancels a running request and
   * starts a new one.
   */
  protected readonly invoiceResponse = rxResource({
    params: () => ({ contact_type: this.contactType(), contact_id: this.#contactId() }),
    stream: ({ params }) => this.#invoices.getList(params),
  });
  /**
   * With undefined params no request is sent and hasValue() stays false, which is what hides the
   * card for contacts without an account.
   */
  protected readonly landlordAccount = rxResource({
    params: this.accountId,
    stream: ({ params }) => this.#accounts.get(String(params)),
  });

  protected showLandlordAccount(): void {
    // Reached from the account card, which is rendered after the account was loaded, so accountId
    // is set here.
    void this.#navigation.push('financial-landlord-page', { landlordAccountId: this.accountId() });
  }

  protected showInvoice(invoice: Invoice): void {
    void this.#actions.show(invoice);
  }
}
