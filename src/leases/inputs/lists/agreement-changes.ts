import { Subject } from 'rxjs';

export interface AgreementChange {
  code: string | null;
  /** The sender, which can ignore its own change. */
  by?: unknown;
  deleted?: boolean;
}

/** Reports changes of leases or contracts to open lists and details, including pages below the current one. */
export abstract class AgreementChanges {
  readonly #emitter = new Subject<AgreementChange>();
  readonly changes = this.#emitter.asObservable();

  tell(change: AgreementChange): void {
    this.#emitter.next(change);
  }
}
