import { Injectable } from '@angular/core';
import { Subject } from 'rxjs';

/** Tells the open lists and details of contracts, also those below the page, that one has changed. */
@Injectable({ providedIn: 'root' })
export class ContractChanges {
  /** `by` knows of it already. */
  readonly changes = new Subject<{ code: string | null; by: unknown }>();
}
