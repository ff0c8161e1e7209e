/*
 * Keeps the integrations of the agency in one signal, from which the other members derive their
 * answers. `start` reads them at once and after each update, and returns the function that stops
 * this and empties the signal.
 */
import { computed, inject, Injectable, signal } from '@angular/core';
import { catchError, EMPTY, retry, startWith, switchMap, throwError, timer } from 'rxjs';
import type { BackgroundWork } from '#core/navigation/area';
import type { RequestError } from '#core/requests/request-error';
import type { Integrations } from './integration';
import type { IntegrationKind } from './integration-kinds';
import { IntegrationsService } from './integrations.service';

/**
 * In milliseconds.
 */
const PAUSE = 10_000;

/** The integrations of the current agency, for the menu and all screens. Read at the sign-in and after each change. */
@Injectable({ providedIn: 'root' })
export class AgencyIntegrations implements BackgroundWork {
  readonly #service = inject(IntegrationsService);
  readonly #all = signal<Integrations>({});
  readonly all = this.#all.asReadonly();
  /** "digital_account" or "receipt_account"; undefined without an integration of the bank. */
  readonly pjBankAccountType = computed(() => {
    const bank = this.#all().PJBank;
    return bank?.active ? bank.account_type : undefined;
  });

  isActive(kind: IntegrationKind): boolean {
    return !!this.#all()[kind]?.active;
  }

  start(): () => void {
    const read = this.#service.getIntegrations().pipe(
      retry({
        // No connection, a 401 and server errors are tried again without limit. Another status,
        // such as 403, ends this reading and leaves the integrations as they were.
        delay: (error: RequestError) =>
          [0, 401].includes(error.status) || error.status >= 500 ? timer(PAUSE) : throwError(() => error),
      }),
      catchError(() => EMPTY),
    );
    // `switchMap` drops a reading or a pause that is still running when an update arrives. Errors
    // are caught inside `read`, so a failed reading doesn't end the subscription.
    const reading = this.#service.updated
      .pipe(
        startWith(undefined),
        switchMap(() => read),
      )
      .subscribe((all) => this.#all.set(all));
    return () => {
      // Unsubscribe first, so that a late answer can't fill the emptied signal.
      reading.unsubscribe();
      this.#all.set({});
    };
  }
}
