import { inject, Injectable } from '@angular/core';
import { catchError, map, type Observable, of } from 'rxjs';
import { PropertiesService } from '#properties/properties.service';
import { priceOf } from './asked-price';
import type { PropertyReserve } from './property-reserve';

/** Reads the asked prices of reserved properties, to compare them with proposals. */
@Injectable({ providedIn: 'root' })
export class AskedPrices {
  readonly #properties = inject(PropertiesService);

  /** 0 if the price is unknown. Stays have none, because their proposals are for all nights. */
  read({ property, finality }: Pick<PropertyReserve, 'property' | 'finality'>): Observable<number> {
    if (!property || (finality !== 'sale' && finality !== 'rent')) return of(0);
    return this.#properties.getProperty(null, property.code, property.db_id).pipe(
      map((read) => priceOf(read.property, finality === 'sale' ? 'buy' : 'rent')),
      catchError(() => of(0)),
    );
  }
}
