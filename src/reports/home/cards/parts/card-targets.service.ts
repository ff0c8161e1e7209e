import { inject, Injectable } from '@angular/core';
import { Navigation } from '#core/navigation/navigation.service';

/** The records that cards lead to. They open above home, which stays as it was. */
@Injectable({ providedIn: 'root' })
export class CardTargets {
  readonly #navigation = inject(Navigation);

  openContactDetail({ code, type }: { code: string; type: string }): void {
    void this.#navigation.push('contacts-page', { show: `${type.toLowerCase()}-${code}` });
  }

  openPropertyDetail({ code, db_id }: { code: string; db_id: string }, database?: string): void {
    void this.#navigation.push('properties-page', { code, propertyDbId: db_id, database });
  }
}
