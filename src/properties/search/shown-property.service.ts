import { inject, Injectable } from '@angular/core';
import { MEDIUM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import type { Property } from '../property';

/** Shows a property of a list that is itself a dialog. */
@Injectable({ providedIn: 'root' })
export class ShownProperty {
  readonly #navigation = inject(Navigation);

  /** True when the property was deleted there. */
  async show({ code, database }: Pick<Property, 'code'> & Partial<Property>): Promise<boolean> {
    const result = await this.#navigation.openModal('property/show', { code, database: database ?? '' }, MEDIUM);
    return result?.deleted === true;
  }
}
