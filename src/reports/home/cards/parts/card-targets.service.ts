/*
 * Turns a record's identifiers into the parameters of the list pages, so that cards need not know
 * their form.
 */
import { inject, Injectable } from '@angular/core';
import { Navigation } from '#core/navigation/navigation.service';

/** Opens the records that cards link to, above the home page. */
@Injectable({ providedIn: 'root' })
export class CardTargets {
  readonly #navigation = inject(Navigation);

  /**
   * The type is lowercased: type 'LEAD' with code '12' is shown as 'lead-12'.
   */
  openContactDetail({ code, type }: { code: string; type: string }): void {
    void this.#navigation.push('contacts-page', { show: `${type.toLowerCase()}-${code}` });
  }

  openPropertyDetail({ code, db_id }: { code: string; db_id: string }, database?: string): void {
    void this.#navigation.push('properties-page', { code, propertyDbId: db_id, database });
  }
}
