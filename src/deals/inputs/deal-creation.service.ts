import { inject, Injectable } from '@angular/core';
import { readChoice } from '#core/choices/local-choices';
import { userRules } from '#core/choices/shared-choices';
import { LARGE_FORM } from '#core/navigation/modal-sizes';
import type { ParamsOf } from '#core/navigation/names';
import { Navigation } from '#core/navigation/navigation.service';
import type { Deal } from '../deal';
import { mayCreateDeals } from './deal-rights';

/** The way to a new deal, from wherever somebody needs one. */
@Injectable({ providedIn: 'root' })
export class DealCreation {
  readonly #navigation = inject(Navigation);

  allowed(rules = readChoice(userRules) ?? {}): boolean {
    return mayCreateDeals(rules);
  }

  /** The deal as it is stored; nothing when the form was left. */
  open(params: ParamsOf<'DealFormComponent'>): Promise<Deal | undefined> {
    return this.#navigation.openModal('DealFormComponent', params, LARGE_FORM);
  }
}
