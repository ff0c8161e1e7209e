import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import type { Day } from '#core/dates/day';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { ApiUrlService } from '#core/requests/api-url.service';
import { toQueryText } from '#core/requests/query-text';
import { RequestService } from '#core/requests/request.service';
import { type Invoice, storedInvoice } from './invoice';
import type { InvoiceChannel, InvoiceStatus } from './invoice-enums';

/** Filters a list of invoices. Missing fields don't filter. */
export interface InvoiceFilter {
  contact_type?: string;
  contact_id?: string;
  /** The key of a lease, contract or property. */
  lease_id?: string | number;
  contract_id?: string | number;
  property_id?: string | number;
  status?: InvoiceStatus;
  /** The range of due dates. */
  start_at?: Day;
  end_at?: Day;
  /** The code, or the first letters of words in the payer's name or the description. */
  search_text?: string;
  without_deleted?: boolean;
  /** Only open invoices that a payment of this amount on this day would settle. */
  settled_by?: number;
  settled_on?: Day;
  /** Also returns `totals`. */
  with_totals?: boolean;
  /** `next_page` of the last answer. */
  page?: string;
}

/** Sums over all invoices that match the filter, ignoring `status`. */
export interface InvoiceTotals {
  received: number;
  open: number;
  overdue: number;
}

export interface InvoiceList {
  /** Latest due date first. Includes deleted invoices, unless `without_deleted` is set. */
  invoices: Invoice[];
  /** Empty on the last page. */
  next_page: string;
  /** Over all pages. */
  count: number;
  totals?: InvoiceTotals;
}

export interface InvoicePayOff {
  paid_at: Day;
  /**
   * The amount received; without it, all that is open. A smaller amount leaves the invoice partially paid, unless
   * `isWaived` applies to the rest.
   */
  value?: number;
  /** The amount that was open when the user chose the value. The server refuses the payment if it has changed. */
  open_before?: number;
  /** Fine and interest agreed with the payer instead of the calculated ones. */
  interest_value?: number;
  payment_method?: string;
  /** The agency's account that received the money. */
  account_id?: string;
}

/** The agency's invoices to tenants and customers. Methods fail with the server's own message. */
@Injectable({ providedIn: 'root' })
export class InvoiceService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);
  readonly #permissions = inject(PermissionStoreService);

  getList(filter: InvoiceFilter = {}): Observable<InvoiceList> {
    return this.#read<InvoiceList>('/invoices', toQueryText({ ...filter })).pipe(
      map((list) => ({ ...list, invoices: (list.invoices ?? []).map(storedInvoice) })),
    );
  }

  get(invoiceId: string): Observable<Invoice> {
    return this.#read<Partial<Invoice>>(one(invoiceId)).pipe(map(storedInvoice));
  }

  create(invoice: Invoice): Observable<Invoice> {
    return this.#requests
      .new_post<Partial<Invoice>>(`${this.#api.apiUrl()}/invoices`, JSON.stringify(invoice))
      .pipe(map(storedInvoice));
  }

  update(invoice: Invoice): Observable<Invoice> {
    return this.#change(invoice.invoice_id!, '', invoice);
  }

  delete(invoiceId: string): Observable<true> {
    return this.#requests.new_delete(this.#api.apiUrl() + one(invoiceId)).pipe(map(() => true as const));
  }

  payOff(invoiceId: string, payment: InvoicePayOff): Observable<Invoice> {
    return this.#change(invoiceId, '/pay-off', payment);
  }

  /** Removes the payments, so that the invoice is open again. */
  reverse(invoiceId: string): Observable<Invoice> {
    return this.#change(invoiceId, '/reverse');
  }

  cancel(invoiceId: string): Observable<Invoice> {
    return this.#change(invoiceId, '/cancel');
  }

  /** Sends the invoice and its bank slip to the payer. */
  send(invoiceId: string, channel: InvoiceChannel): Observable<Invoice> {
    return this.#change(invoiceId, '/send', { channel });
  }

  /** Registers the bank slip again, after the bank has refused it. */
  registerBankSlip(invoiceId: string): Observable<Invoice> {
    return this.#change(invoiceId, '/bank-slip');
  }

  /** The address of the invoice as a document, including the bank slip. */
  getDocument(invoiceId: string): Observable<{ url: string }> {
    return this.#read(`${one(invoiceId)}/document`);
  }

  #change(invoiceId: string, action: string, body: object = {}): Observable<Invoice> {
    return this.#requests
      .new_post<Partial<Invoice>>(this.#api.apiUrl() + one(invoiceId) + action, JSON.stringify(body))
      .pipe(map(storedInvoice));
  }

  /** Also stores the user's rights on invoices, which come with each answer. */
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
