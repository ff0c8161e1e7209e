import { Injectable } from '@angular/core';
import { Subject } from 'rxjs';

export interface LeaseChange {
  code: string | null;
  /** Who knows of it already. */
  by?: unknown;
  deleted?: boolean;
}

/** Tells the open lists and details of leases, also those below the page, that one has changed. */
@Injectable({ providedIn: 'root' })
export class LeaseChanges {
  readonly #told = new Subject<LeaseChange>();
  readonly changes = this.#told.asObservable();

  tell(change: LeaseChange): void {
    this.#told.next(change);
  }
}
