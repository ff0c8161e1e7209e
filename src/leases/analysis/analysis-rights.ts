import { inject, Injectable } from '@angular/core';
import { PermissionStoreService } from '#core/permissions/permission-store.service';

/** The user's rights on analyses, separately for their own ("own", as every new one is) and those of other brokers. */
@Injectable({ providedIn: 'root' })
export class AnalysisRights {
  readonly #rules = inject(PermissionStoreService).rules;

  mayWrite(whose: 'own' | 'other' = 'own'): boolean {
    return this.#may('read_write', whose);
  }

  mayDelete(whose: 'own' | 'other'): boolean {
    return this.#may('read_write_delete', whose);
  }

  #may(level: string, whose: 'own' | 'other'): boolean {
    const { admin, analysis } = this.#rules();
    return !!admin || !!analysis?.[whose]?.startsWith(level);
  }
}
