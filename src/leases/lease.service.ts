/*
 * Turns calls about leases into requests to the server and hands back the answers as observables.
 * Reads and lists go through `#get`, which also stores the user's access level on leases, while
 * saves, hires and calculations go through `#post`. Calculations share one address and differ by
 * the `type` in its query. The service keeps no leases itself, so callers hold the cursor, the
 * page count and the lease they edit.
 */
import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import type { Day } from '#core/dates/day';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { ApiUrlService } from '#core/requests/api-url.service';
import { type QueryValue, toQueryText } from '#core/requests/query-text';
import { RequestService } from '#core/requests/request.service';
import { keepLevel } from '#financial/keep-level';
import type { OwnerShare } from '#properties/property';
import { leaseEndBody, nextInvoiceBody } from './calculation-bodies';
import type { Lease, LeaseChecklistItem, LeaseEdit, LeaseOwner } from './lease';
import type {
  CredPagoQuote,
  CredPagoRequest,
  GuaranteeRequest,
  HireRequest,
  InstallmentsAnswer,
  InsuranceQuote,
  InsuranceRequest,
  LeaseEndAnswer,
  LeaseList,
  LeaseSearch,
  NextInvoiceAnswer,
} from './lease-answers';
import type { VacationRentalReceiptMethod } from './lease-enums';
import type { GuaranteeQuote } from './lease-guarantee';

/**
 * The keys to go on with after saving. They can differ from the ones that were sent, as
 * `updateContract` explains.
 */
export interface SavedLease {
  db_id: string;
  code: string;
}

/** Reads and saves leases, and asks the server for calculations. Methods fail with the request's own error. */
@Injectable({ providedIn: 'root' })
export class LeaseService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);
  readonly #permissions = inject(PermissionStoreService);

  getContract(dbId: string): Observable<Lease> {
    return this.#get(this.#one(dbId));
  }

  getLeaseByCode(code: string): Observable<Lease> {
    return this.#get(`/lease/code/${encodeURIComponent(code)}`);
  }

  /** Active leases except vacation rentals. `page` is the number of pages loaded so far. */
  getContracts(cursor?: string, page = 0): Observable<LeaseList> {
    // Sends no filter; the choice of leases is the server's default for this address.
    return this.#list('/leases', {}, cursor, page);
  }

  searchLeases(search: LeaseSearch, cursor?: string, page = 0): Observable<LeaseList> {
    // Blank search fields may be passed as they are, since `#list` drops them.
    return this.#list('/leases/search', { ...search }, cursor, page);
  }

  /** The server uses the days only for `rangedLeaseLists`. */
  searchLeasesBySmartList(
    smart_list: string,
    start_at: Day,
    end_at: Day,
    cursor?: string,
    page = 0,
  ): Observable<LeaseList> {
    return this.#list('/leases', { smart_list, start_at, end_at }, cursor, page);
  }

  /** Pass `owners` only if the user changed the owners of the property. */
  insertContract(lease: Lease, owners?: readonly OwnerShare[]): Observable<SavedLease> {
    // Without `owners` the value is undefined, and JSON leaves the key out. An empty array would
    // be sent.
    return this.#requests.new_record(`${this.#api.apiUrl()}/leases`, JSON.stringify({ ...lease, owners }), 'db_id');
  }

  /**
   * If the owners of a lease with invoices change, the server ends that lease and continues it as a new one; the answer
   * then has the new lease's keys. Fields that are missing in `lease` stay unchanged.
   */
  updateContract(lease: LeaseEdit, owners?: readonly OwnerShare[]): Observable<SavedLease> {
    // A field set to undefined is dropped by JSON and so counts as missing, whereas null is sent
    // as a value.
    return this.#post(this.#one(lease.db_id), { ...lease, owners });
  }

  /** The error message is a translation key. */
  deleteContract(dbId: string): Observable<unknown> {
    return this.#requests.new_delete(this.#api.apiUrl() + this.#one(dbId));
  }

  /** Skips files whose upload hasn't finished. */
  updateLeaseFiles({ db_id, files }: Pick<Lease, 'db_id' | 'files'>): Observable<true> {
    // Tests for the key, not its value, so a file with `blob_key: null` is kept. Links have
    // nothing to upload and are kept by their type.
    const stored = files.filter((file) => 'blob_key' in file || file.file_type === 'link');
    return this.#post(this.#one(db_id), { files: stored }).pipe(map(() => true as const));
  }

  /** The agency's checklist for new leases, with nothing checked. */
  getChecklist(): Observable<LeaseChecklistItem[]> {
    return this.#get('/leases/checklist');
  }

  updateLeaseChecklist({ db_id, checklist }: Pick<Lease, 'db_id' | 'checklist'>): Observable<SavedLease> {
    // Sends the checklist alone, so an outdated copy of the lease can't overwrite its other
    // fields.
    return this.#post(this.#one(db_id), { checklist });
  }

  /** Suggestions for the description of an item. */
  getItemDescriptions(kind: 'Invoice' | 'Lease' | 'Landlord', language: string): Observable<string[]> {
    // Doesn't go through `#get`, so no access level is taken from this answer.
    return this.#requests.read<string[]>(
      `${this.#api.apiUrl()}/leases/item-descriptions`,
      toQueryText({ kind, language }),
    );
  }

  calculateEndDate(start_at: Day, duration: number, duration_type: string): Observable<{ end_at: Day }> {
    return this.#calculate('end_date', { start_at, duration, duration_type });
  }

  calculateStartAt(duration: number, end_at: Day, duration_type: string): Observable<{ start_at: Day }> {
    // The inverse of `calculateEndDate`: the end is given and the start is asked for.
    return this.#calculate('start_date', { duration, end_at, duration_type });
  }

  /** Pass `owners` only if they differ from the property's owners. */
  calculateNextInvoice(
    lease: Lease,
    forGeneration = false,
    withReference = false,
    owners?: readonly LeaseOwner[],
  ): Observable<NextInvoiceAnswer> {
    // With both flags false, the body has none of the `next_invoice` dates. `forGeneration` adds
    // the period, the due date and a reference date, and `withReference` adds just the period.
    return this.#calculate('invoice', nextInvoiceBody(lease, forGeneration, withReference, owners));
  }

  /** Whether the server would generate the next invoice today. */
  generateNextInvoiceNow({ next_invoice_due_date }: Pick<Lease, 'next_invoice_due_date'>): Observable<boolean> {
    return this.#calculate<{ generate_next_invoice_now: boolean }>('generate_next_invoice_now', {
      next_invoice_due_date,
    }).pipe(map((answer) => answer.generate_next_invoice_now));
  }

  calculateVacationRentalInstallments(
    due_day: string,
    method: VacationRentalReceiptMethod,
    value: number,
    amount?: number,
  ): Observable<InstallmentsAnswer> {
    return this.#calculate('vacation_rental_installments', {
      due_day,
      method,
      value,
      installments_amount: amount || 1,
    });
  }

  calculateProportionalDaysTermination(lease: Lease, lastDay: Day | null): Observable<LeaseEndAnswer> {
    return this.#calculate('lease_rescission_value', leaseEndBody(lease, lastDay));
  }

  calculateGuarantee(request: GuaranteeRequest): Observable<GuaranteeQuote> {
    return this.#calculate('guarantee', request);
  }

  calculateCredPagoGuarantee(request: CredPagoRequest): Observable<CredPagoQuote> {
    return this.#calculate('credpago', request);
  }

  calculateInsurance(request: InsuranceRequest): Observable<InsuranceQuote> {
    return this.#calculate('fire_insurance', request);
  }

  contractInsurance(request: HireRequest): Observable<unknown> {
    // The three hire methods post to the same address, so what is being hired must follow from the
    // request itself.
    return this.#post('/lease/hire', request);
  }

  contractGuarantee(request: HireRequest): Observable<unknown> {
    return this.#post('/lease/hire', request);
  }

  contractCredPago(request: HireRequest): Observable<{ property_id: string }> {
    return this.#post('/lease/hire', request);
  }

  cancelFireInsurance(leaseDbId: string, insuranceId: string): Observable<unknown> {
    // Both ids are encoded separately, so a slash in one can't change the path.
    return this.#requests.new_delete(
      `${this.#api.apiUrl()}${this.#one(leaseDbId)}/insurance/${encodeURIComponent(insuranceId)}`,
    );
  }

  /**
   * Meant for stored leases: "7" gives "/lease/7", but null gives "/lease/" with no id.
   */
  #one(dbId: string | null): string {
    return `/lease/${encodeURIComponent(dbId ?? '')}`;
  }

  #get<T>(path: string, query = ''): Observable<T> {
    // `keepLevel` sees successful answers only; after an error the level stored before stays. An
    // answer with level "read" grants `read` on `lease_management` but not `read_write`.
    return this.#requests
      .new_get<T>(this.#api.apiUrl() + path, query)
      .pipe(map(keepLevel(this.#permissions, 'lease_management')));
  }

  #list(
    path: string,
    query: Record<string, QueryValue>,
    cursor: string | undefined,
    page: number,
  ): Observable<LeaseList> {
    // Page 0 becomes undefined and is dropped with the other blanks, so a first request has
    // neither cursor nor page. Cursor "x&y" with page 2 gives "?cursor=x%26y&page=2". Both come
    // after the spread and would replace fields of the same name in `query`.
    const given = Object.entries({ ...query, cursor, page: page || undefined }).filter(
      ([, value]) => value !== undefined && value !== '',
    );
    return this.#get(path, toQueryText(Object.fromEntries(given)));
  }

  #post<T>(path: string, body: object): Observable<T> {
    // The body is turned into text here, so callers pass plain objects.
    return this.#requests.new_post(this.#api.apiUrl() + path, JSON.stringify(body));
  }

  #calculate<T>(type: string, body: object): Observable<T> {
    // `type` selects the calculation, such as "/lease/calculate?type=invoice"; the input goes in
    // the body.
    return this.#post(`/lease/calculate?${toQueryText({ type })}`, body);
  }
}
