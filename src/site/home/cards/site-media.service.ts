import { inject, Injectable } from '@angular/core';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import type { SiteImage } from '../site-configuration';
import type { SiteFile } from '../../files/site-file';

const MANAGER = { style: 'modal-tablet-full-screen modal-desktop-large-size custom-modal' };

/** Opens the site's files from the editor of the home page. */
@Injectable({ providedIn: 'root' })
export class SiteMedia {
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);

  manage(singleFile = false): Promise<SiteFile | undefined> {
    return this.#navigation.openModal('FileManagerComponent', { singleFile }, MANAGER);
  }

  /** The URL of a picked file for the field; undefined if none was picked or the file doesn't fit. */
  async pick(field: SiteImage): Promise<string | undefined> {
    const file = await this.manage(true);
    const featured = field === 'land';
    if (!file || file.type.startsWith('image/') || (featured && file.type === 'video/mp4')) return file?.url;
    this.#notices.error(featured ? 'site_pick_picture_or_video' : 'site_pick_picture');
    return undefined;
  }
}
