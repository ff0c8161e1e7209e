import { inject, Injectable } from '@angular/core';
import { LARGE_FORM } from '#core/navigation/modal-sizes';
import type { ParamsOf } from '#core/navigation/names';
import { Navigation } from '#core/navigation/navigation.service';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { mayAdd } from '#core/user/own-rights';
import type { Deal } from '../deal';

/** Opens the form for a new deal, from any screen. */
@Injectable({ providedIn: 'root' })
export class DealCreation {
  readonly #navigation = inject(Navigation);
  readonly #rules = inject(PermissionStoreService).rules;

  allowed(): boolean {
    return mayAdd(this.#rules(), 'deal');
  }

  /** Resolves with the saved deal; undefined if the user cancels. */
  open(params: ParamsOf<'DealFormComponent'>): Promise<Deal | undefined> {
    return this.#navigation.openModal('DealFormComponent', params, LARGE_FORM);
  }
}
