import { inject, Injectable } from '@angular/core';
import { Navigation } from '#core/navigation/navigation.service';
import type { SiteFile } from '../../files/site-file';

const MANAGER = { style: 'modal-tablet-full-screen modal-desktop-large-size custom-modal' };

/** Opens the site's files from the editor of the home page. */
@Injectable({ providedIn: 'root' })
export class SiteMedia {
  readonly #navigation = inject(Navigation);

  manage(singleFile = false): Promise<SiteFile | undefined> {
    return this.#navigation.openModal('FileManagerComponent', { singleFile }, MANAGER);
  }
}
