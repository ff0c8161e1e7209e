/*
 * Reads the banks from the API, with both methods ending in the same request.
 */
import { inject, Injectable } from '@angular/core';
import { catchError, type Observable, throwError } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { RequestService } from '#core/requests/request.service';

export interface Bank {
  db_id: number;
  name: string;
  /** The bank's number for transfers, for example "341". */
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

  /** Rejects with undefined. */
  getBanksWebService(): Observable<Bank[]> {
    // The cause of a failure is dropped here, so a caller can't tell a refusal from a lost
    // connection and has to choose its own message.
    return this.#requests
      .read<Bank[]>(`${this.#api.apiUrl()}/banks`)
      .pipe(catchError(() => throwError(() => undefined)));
  }
}
