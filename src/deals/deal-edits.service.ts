import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { Merging } from '#core/notices/merging.service';
import { keepAgency } from '#core/requests/keep-agency';
import { RequestError } from '#core/requests/request-error';
import { type Deal, type DealDetails, fillDeal, settledDeal } from './deal';
import { DealService } from './deal.service';
import { asSent, wholeDeal } from './form/deal-draft';
import { isInProgress } from './inputs/deal-card';
import { dealRefusals } from './server-refusals';

/** The fields to change. To change a list, pass a function: it gets the latest deal. */
export type DealChange = Partial<Deal> | ((deal: Deal) => Partial<Deal>);

export const changesOf = (deal: Deal, change: DealChange): Partial<Deal> =>
  typeof change === 'function' ? change(deal) : change;

/** Saves a change of a stored deal. Sends the whole deal as it is now, because others may have changed the rest. */
@Injectable({ providedIn: 'root' })
export class DealEdits {
  readonly #deals = inject(DealService);
  readonly #merging = inject(Merging);

  /** `shown` is the deal that the user sees. Resolves with the saved one; fails with a `RequestError`. */
  save(shown: Deal, change: DealChange): Promise<Deal> {
    const here = keepAgency();
    const { db_id } = shown;
    return this.#merging.saveOver(
      { ...changesOf(shown, change), db_id },
      () => here(() => this.#deals.getDeal(db_id!)),
      async ({ deal: details }) => {
        const now = settledDeal(fillDeal(details.deal));
        const changes = changesOf(now, change);
        requirePossible(changes, shown, now, details);
        await firstValueFrom(here(() => this.#deals.updateDeal(asSent(wholeDeal(now, changes, now)))));
        return settledDeal({ ...now, ...changes });
      },
    );
  }
}

/** Since the page was opened, another user may have closed the deal, or deleted the stage. */
function requirePossible({ status, stage }: Partial<Deal>, shown: Deal, now: Deal, { pipelines }: DealDetails): void {
  if ((status || stage) && isInProgress(shown) && !isInProgress(now))
    throw new RequestError(409, dealRefusals.dealHasEnded);
  if (stage && !status && !pipelines.some(({ db_id }) => String(db_id) === String(stage)))
    throw new RequestError(409, dealRefusals.stageIsGone);
}
