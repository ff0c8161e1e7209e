import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { queryPair } from '#core/requests/query-text';
import { RequestService } from '#core/requests/request.service';
import type { ReadjustmentIndex } from './lease';

/** One year of a price index: the change of each month in percent, January first. */
export interface ReadjustmentYear {
  year: number;
  months: { value: number }[];
  /** True from the local services, which invent these values. */
  simulated?: boolean;
}

/** Years by index name. */
export type ReadjustmentHistory = Record<string, ReadjustmentYear[]>;

/** The price indexes by which leases, contracts and prices are readjusted. */
@Injectable({ providedIn: 'root' })
export class AnnualReadjustmentService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  getAnnualReadjustments(): Observable<ReadjustmentIndex[]> {
    return this.#requests.read<ReadjustmentIndex[]>(`${this.#api.apiUrl()}/annual-readjustments`);
  }

  /** Returns all indexes if `name` is empty. */
  getAnnualReadjustmentItems(name = ''): Observable<ReadjustmentHistory[]> {
    return this.#requests.read<ReadjustmentHistory[]>(
      `${this.#api.apiUrl()}/annual/readjustment`,
      name && queryPair('name', name),
    );
  }
}
