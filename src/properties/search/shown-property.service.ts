import { inject, Injectable } from '@angular/core';
import { MEDIUM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import type { Property } from '../property';

/** Opens a property from a list that is itself a modal. */
@Injectable({ providedIn: 'root' })
export class ShownProperty {
  readonly #navigation = inject(Navigation);

  /** Resolves with true when the user has deleted the property. */
  async show({ code, database }: Pick<Property, 'code'> & Partial<Property>): Promise<boolean> {
    const result = await this.#navigation.openModal('property/show', { code, database: database ?? '' }, MEDIUM);
    return result?.deleted === true;
  }
}
