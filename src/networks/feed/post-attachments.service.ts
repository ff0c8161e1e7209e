import { inject, Injectable } from '@angular/core';
import { blobToDataUrl } from '#core/files/image-file-utils';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { Device } from '#platform/device/device';
import { drawAside } from '#platform/device/draw-aside';
import { PropertyPicker } from '#properties/inputs/property-picker.service';
import { openActionSheet } from '#widgets/pictures/action-sheet.component';
import { PICTURE, PICTURE_SOURCES } from '#widgets/pictures/camera';
import type { NetworkPost } from '../network-post';

/** A kind of post with what it carries. */
export type Attachment = Pick<NetworkPost, 'type'> &
  Partial<Pick<NetworkPost, 'deal_profile' | 'property' | 'image_url'>>;

/** The maximum length of a picture's longer side. */
const LONGEST = 1600;

/** Lets the user choose the attachment of a post. Returns undefined if the user cancels. */
@Injectable({ providedIn: 'root' })
export class PostAttachments {
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #picker = inject(PropertyPicker);
  readonly #device = inject(Device);

  async property(): Promise<Attachment | undefined> {
    const property = await this.#picker.pickOne({ chooseOnClick: true, notAllowMultiple: true });
    return property && { type: 'property', property: { ...property, photos: [] } };
  }

  async profile(): Promise<Attachment | undefined> {
    const style = (size: string): { style: string } => ({
      style: `modal-tablet-full-screen modal-desktop-${size}-size`,
    });
    const deal = await this.#navigation.openModal('DealSearchComponent', {}, style('medium'));
    if (!deal?.db_id) return undefined;
    const profile = await this.#navigation.openModal(
      'DealProfileSelectComponent',
      { deal_id: deal.db_id },
      style('slim'),
    );
    return profile && { type: 'deal', deal_profile: profile };
  }

  /** Photos are sent as JPEG, which is much smaller. PNG files keep their format, because they may be transparent. */
  async file(file: File): Promise<Attachment | undefined> {
    const type = file.type === 'image/png' ? file.type : 'image/jpeg';
    try {
      const picture = await drawAside(file, { maxWidth: LONGEST, maxHeight: LONGEST, type, quality: 0.85 });
      return { type: 'image', image_url: await blobToDataUrl(picture) };
    } catch {
      this.#notices.error('post_picture_error');
      return undefined;
    }
  }

  /** Takes a picture with the camera or from the library. Only in the installed app. */
  async photo(): Promise<Attachment | undefined> {
    const action = await openActionSheet(this.#navigation, PICTURE_SOURCES);
    if (!action) return undefined;
    return this.#device.getPicture({ ...PICTURE, source: action === 'take_photo' ? 'camera' : 'library' }).then(
      (picture) => ({ type: 'image', image_url: `data:image/jpeg;base64,${picture}` }),
      () => undefined,
    );
  }
}
