import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import type { Day } from '#core/dates/day';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { ApiUrlService } from '#core/requests/api-url.service';
import { toQueryText } from '#core/requests/query-text';
import { RequestService } from '#core/requests/request.service';
import type { Invoice } from './invoice';
import type { InvoiceChannel, InvoiceStatus } from './invoice-enums';

/** What a list of invoices is narrowed to. Absent keys narrow nothing. */
export interface InvoiceFilter {
  contact_type?: string;
  contact_id?: string;
  /** Keys of a lease, a contract or a property. */
  lease_id?: string | number;
  contract_id?: string | number;
  property_id?: string | number;
  status?: InvoiceStatus;
  /** The days between which the invoices fall due. */
  start_at?: Day;
  end_at?: Day;
  /** Beginnings of words of the payer's name or the description, or the code. */
  search_text?: string;
  without_deleted?: boolean;
  /** Asks for the sums, too. */
  with_totals?: boolean;
  /** As the last reply's `next_page` said. */
  page?: string;
}

/** Of all that a filter finds in any status: what came in, and what is still owed today. */
export interface InvoiceTotals {
  received: number;
  open: number;
  overdue: number;
}

export interface InvoiceList {
  /** The latest due date first; deleted invoices stand among them. */
  invoices: Invoice[];
  /** Empty when there are no further pages. */
  next_page: string;
  /** Of all pages. */
  count: number;
  totals?: InvoiceTotals;
}

export interface InvoicePayOff {
  paid_at: Day;
  /** What was received; all that is open when it is missing. Less leaves the invoice partially paid. */
  value?: number;
  /** What was open on that day when the person chose the value. A payment or a change since then would make it wrong. */
  open_before?: number;
  /** For late payment, where it was agreed otherwise than the invoice says. */
  interest_value?: number;
  payment_method?: string;
  /** The agency's account that the money has reached. */
  account_id?: string;
}

/** The agency's invoices to tenants and customers. Failures keep the server's own words. */
@Injectable({ providedIn: 'root' })
export class InvoiceService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);
  readonly #permissions = inject(PermissionStoreService);

  getList(filter: InvoiceFilter = {}): Observable<InvoiceList> {
    return this.#read('/invoices', toQueryText({ ...filter }));
  }

  get(invoiceId: string): Observable<Invoice> {
    return this.#read(one(invoiceId));
  }

  create(invoice: Invoice): Observable<Invoice> {
    return this.#requests.new_post(`${this.#api.apiUrl()}/invoices`, JSON.stringify(invoice));
  }

  update(invoice: Invoice): Observable<Invoice> {
    return this.#change(invoice.invoice_id!, '', invoice);
  }

  delete(invoiceId: string): Observable<true> {
    return this.#requests.new_delete(this.#api.apiUrl() + one(invoiceId)).pipe(map(() => true as const));
  }

  /** The money has come in. */
  payOff(invoiceId: string, payment: InvoicePayOff): Observable<Invoice> {
    return this.#change(invoiceId, '/pay-off', payment);
  }

  /** Takes back what was paid: the invoice is open again. */
  reverse(invoiceId: string): Observable<Invoice> {
    return this.#change(invoiceId, '/reverse');
  }

  cancel(invoiceId: string): Observable<Invoice> {
    return this.#change(invoiceId, '/cancel');
  }

  /** Sends the invoice with its bank slip to its payer. */
  send(invoiceId: string, channel: InvoiceChannel): Observable<Invoice> {
    return this.#change(invoiceId, '/send', { channel });
  }

  /** Registers the bank slip anew, after the bank has refused it. */
  registerBankSlip(invoiceId: string): Observable<Invoice> {
    return this.#change(invoiceId, '/bank-slip');
  }

  /** The address of the invoice as a document, with the bank slip where there is one. */
  getDocument(invoiceId: string): Observable<{ url: string }> {
    return this.#read(`${one(invoiceId)}/document`);
  }

  #change(invoiceId: string, action: string, body: object = {}): Observable<Invoice> {
    return this.#requests.new_post(this.#api.apiUrl() + one(invoiceId) + action, JSON.stringify(body));
  }

  /** Every read tells the user's level on invoices. */
  #read<T>(path: string, query = ''): Observable<T> {
    return this.#requests.new_get<T>(this.#api.apiUrl() + path, query).pipe(
      map(({ body, accessLevel }) => {
        if (accessLevel) this.#permissions.define({ at: 'invoices', access_level: accessLevel });
        return body;
      }),
    );
  }
}

const one = (invoiceId: string): string => `/invoice/${encodeURIComponent(invoiceId)}`;
