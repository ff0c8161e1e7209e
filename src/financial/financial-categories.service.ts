/*
 * Turns calls on category lines into requests and reduces the replies to what callers need: a
 * list, a line, a key or plain true. The list and new lines use the plural address, while work on
 * an existing line uses the singular one with its key. Unlike the accounts service, it keeps no
 * access level from replies.
 */
import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { RequestService } from '#core/requests/request.service';
import type { FinancialCategory, FinancialCategoryList } from './financial-category';

/** Reads and writes the agency's categories of expenses and revenues. */
@Injectable({ providedIn: 'root' })
export class FinancialCategoriesService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  getList(): Observable<FinancialCategoryList> {
    return this.#requests.read<FinancialCategoryList>(`${this.#api.apiUrl()}/financial/categories`);
  }

  get(id: string): Observable<FinancialCategory> {
    return this.#requests.read<FinancialCategory>(this.#line(id));
  }

  /** Returns the key of the new category line. */
  create(category: FinancialCategory): Observable<string> {
    // The last argument names the reply's key field, and the map then unwraps it: {"db_id":"7"}
    // becomes "7".
    return this.#requests
      .new_record<{ db_id: string }>(`${this.#api.apiUrl()}/financial/categories`, JSON.stringify(category), 'db_id')
      .pipe(map(({ db_id }) => db_id));
  }

  update(category: FinancialCategory): Observable<true> {
    return this.#requests.new_post(this.#line(category.db_id), JSON.stringify(category)).pipe(map(() => true as const));
  }

  /** Moves all transactions of the line to the target line. */
  moveTransactions(category: FinancialCategory, target: string): Observable<true> {
    // The target is set on the passed object itself, so it goes out in the JSON body and stays on
    // the caller's object afterwards.
    category.move_transactions_to = target;
    // The address is the same as for an update; the action parameter tells the two apart.
    return this.#requests
      .new_post(`${this.#line(category.db_id)}?action=move_transactions`, JSON.stringify(category))
      .pipe(map(() => true as const));
  }

  delete(id: string): Observable<true> {
    return this.#requests.new_delete(this.#line(id)).pipe(map(() => true as const));
  }

  #line(id: string): string {
    return `${this.#api.apiUrl()}/financial/category/${encodeURIComponent(id)}`;
  }
}
