import { inject, Injectable } from '@angular/core';
import { Subject } from 'rxjs';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import type { SiteImage } from '../site-configuration';
import type { SiteFile } from '../../files/site-file';

const MANAGER = { style: 'modal-tablet-full-screen modal-desktop-large-size custom-modal' };

/** The way from the home page's editor to the site's files. */
@Injectable({ providedIn: 'root' })
export class SiteMedia {
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);

  /** Somebody has been among the files, and may have replaced or deleted one that the page shows. */
  readonly visited = new Subject<void>();

  async manage(singleFile = false): Promise<SiteFile | undefined> {
    const file = await this.#navigation.openModal('FileManagerComponent', { singleFile }, MANAGER);
    this.visited.next();
    return file;
  }

  /** The address of a file for the field; nothing when none was picked, or one that can't stand there. */
  async pick(field: SiteImage): Promise<string | undefined> {
    const file = await this.manage(true);
    const featured = field === 'land';
    if (!file || file.type.startsWith('image/') || (featured && file.type === 'video/mp4')) return file?.url;
    this.#notices.error(featured ? 'site_pick_picture_or_video' : 'site_pick_picture');
    return undefined;
  }
}
