import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { queryPair } from '#core/requests/query-text';
import { RequestService } from '#core/requests/request.service';
import type { ReadjustmentIndex } from './lease';

/** A year of a price index: how much each month added, in percent, January first. */
export interface ReadjustmentYear {
  year: number;
  months: { value: number }[];
  /** Nobody published these values: this machine made them up. */
  simulated?: boolean;
}

/** The years of indexes, by their names. */
export type ReadjustmentHistory = Record<string, ReadjustmentYear[]>;

/** The price indexes by which leases, contracts and prices are readjusted. */
@Injectable({ providedIn: 'root' })
export class AnnualReadjustmentService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  getAnnualReadjustments(): Observable<ReadjustmentIndex[]> {
    return this.#requests.read<ReadjustmentIndex[]>(`${this.#api.apiUrl()}/annual-readjustments`);
  }

  /** Of one index, or without a name of all. */
  getAnnualReadjustmentItems(name = ''): Observable<ReadjustmentHistory[]> {
    return this.#requests.read<ReadjustmentHistory[]>(
      `${this.#api.apiUrl()}/annual/readjustment`,
      name && queryPair('name', name),
    );
  }
}
