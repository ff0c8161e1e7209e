import { inject, Injectable } from '@angular/core';
import { catchError, type Observable, throwError } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { RequestService } from '#core/requests/request.service';

/** A bank as accounts and the bank data of contacts name it. */
export interface Bank {
  db_id: number;
  name: string;
  /** The number by which transfers know the bank: "341". */
  code: string;
  logo_url?: string;
}

@Injectable({ providedIn: 'root' })
export class BanksService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  getBanks(): Observable<Bank[]> {
    return this.getBanksWebService();
  }

  /** Fails without a value. */
  getBanksWebService(): Observable<Bank[]> {
    return this.#requests
      .read<Bank[]>(`${this.#api.apiUrl()}/banks`)
      .pipe(catchError(() => throwError(() => undefined)));
  }
}
