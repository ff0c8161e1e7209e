import { Subject } from 'rxjs';

export interface AgreementChange {
  code: string | null;
  /** Who knows of it already. */
  by?: unknown;
  deleted?: boolean;
}

/** Tells the open lists and details of leases, or of contracts, also those below the page, that one has changed. */
export abstract class AgreementChanges {
  readonly #told = new Subject<AgreementChange>();
  readonly changes = this.#told.asObservable();

  tell(change: AgreementChange): void {
    this.#told.next(change);
  }
}
