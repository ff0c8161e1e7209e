/*
 * Turns an invoice into a list of labelled facts and shows those that have a text. Facts about
 * linked records carry an open function and become buttons; the others are plain lines. Opening a
 * linked record emits a destination instead of navigating, so the parent can first make room for
 * the new page. The nota fiscal is the exception and is opened from here.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Dates } from '#core/dates/dates.service';
import { TextsService } from '#core/language/texts.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { type Destination, destination } from '#core/navigation/destination';
import { Navigation } from '#core/navigation/navigation.service';
import { addressLine } from '#properties/address-line';
import { DetailsCardComponent } from '#widgets/details/details-card.component';
import type { Invoice } from '../invoice';
import { openNotaFiscal } from '../notas/open-nota-fiscal';

/**
 * One line of the card. Labels also serve as track keys in the template, so no two facts may share
 * one.
 */
interface Fact {
  /** A translation key. */
  label: string;
  /**
   * An empty, null or undefined text removes the whole line.
   */
  text: string | null | undefined;
  /**
   * Present if the line can be clicked.
   */
  open?: (() => unknown) | undefined;
}

/** The records that an invoice belongs to, and its terms. */
@Component({
  selector: 'invoice-facts',
  imports: [DetailsCardComponent, TranslatePipe],
  template: `
    <details-card [heading]="'details' | translate">
      @for (fact of facts(); track fact.label) {
        @if (fact.open; as open) {
          <button type="button" class="line" (click)="open()">
            <span
              ><small>{{ fact.label | translate }}</small
              >{{ fact.text }}</span
            >
            <i class="icon" aria-hidden="true">chevron_right</i>
          </button>
        } @else {
          <div class="line">
            <span
              ><small>{{ fact.label | translate }}</small
              >{{ fact.text }}</span
            >
          </div>
        }
      }
    </details-card>
  `,
  styleUrl: './invoice-cards.css',
})
export class InvoiceFactsComponent {
  readonly invoice = input.required<Invoice>();
  /** Emits the page that the user wants to open. */
  readonly left = output<Destination>();

  readonly #navigation = inject(Navigation);
  readonly #dates = inject(Dates);
  readonly #texts = inject(TranslateUtils);
  readonly #locale = inject(TextsService).locale;

  /**
   * The locale is a signal read inside, so the percentages are formatted anew when it changes.
   */
  protected readonly facts = computed(() => {
    const { contact, lease, contract, property, start_at, end_at, nota_fiscal_key, ...terms } = this.invoice();
    const say = (key: string, params?: object): string => this.#texts.getTranslation(key, params);
    // Wraps a page in a function that emits it. A missing record gives null and so no function,
    // which makes the line plain.
    const to = (page: Destination | null): Fact['open'] => (page ? () => this.left.emit(page) : undefined);
    // Both percentages must be numbers, since they are formatted before it is known whether they
    // are shown. In a Brazilian locale 2 and 1.5 become "2" and "1,5". The line below appears if
    // either differs from zero: with a fine of 0 and interest of 1, both are named.
    const [fine, interest] = [terms.fine_percent, terms.interest_percent].map((percent) =>
      percent.toLocaleString(this.#locale()),
    );
    // The order here is the order on screen. The period needs both of its dates, and an invoice
    // with a bank slip gets an empty payment method, so that line is dropped.
    const facts: Fact[] = [
      {
        label: 'payer',
        text: contact?.name,
        open: to(contact && destination('contacts-page', { show: `${contact.type}-${contact.code}` })),
      },
      { label: 'lease', text: lease?.code, open: to(lease && destination('leases-page', { code: lease.code })) },
      {
        label: 'contract',
        text: contract?.code,
        open: to(contract && destination('contracts-page', { code: contract.code })),
      },
      {
        label: 'property',
        text: addressLine(property),
        open: to(property && destination('properties-page', { code: property.code })),
      },
      {
        label: 'period',
        text: start_at && end_at && `${this.#dates.format(start_at)} – ${this.#dates.format(end_at)}`,
      },
      { label: 'payment_method', text: terms.bank_slip ? '' : say(`invoice_receipt_method_${terms.receipt_method}`) },
      {
        label: 'invoice_late_charges',
        text: terms.fine_percent || terms.interest_percent ? say('invoice_late_terms', { fine, interest }) : '',
      },
      { label: 'category', text: terms.subcategory || terms.category },
      { label: 'invoice_sent_at', text: terms.sent_at && this.#dates.format(terms.sent_at, 'dd/MM/yyyy HH:mm') },
      {
        label: 'nota_fiscal_title',
        text: nota_fiscal_key && say('view_nota_fiscal'),
        // Set even without a key, but then the text is empty as well and the filter removes the
        // fact before it can be clicked.
        open: () => openNotaFiscal(this.#navigation, { notaFiscal: { db_key: nota_fiscal_key } }),
      },
    ];
    // Drops facts without a text, so the entries above can be written without conditions around
    // them.
    return facts.filter(({ text }) => text);
  });
}
