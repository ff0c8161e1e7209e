/*
 * Asks the user for a source and turns the answer into pictures for the upload. The installed app
 * asks with an action sheet and the browser with a popover menu, which can return chosen files
 * directly. Each picture carries a function that reads it, so photos from the device's library
 * aren't loaded here. A link form or a dismissed menu gives an empty list.
 */
import { inject, Injectable } from '@angular/core';
import { PlatformService } from '#core/environment/platform.service';
import { base64ToBlob, blobToFile } from '#core/files/image-file-utils';
import { MEDIUM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { chooseFiles } from '#platform/device/choose-files';
import { Device } from '#platform/device/device';
import { openActionSheet } from '#widgets/pictures/action-sheet.component';
import { PICTURE } from '#widgets/pictures/camera';
import { PopoverMenuComponent } from '#widgets/popovers/popover-menu.component';
import { GalleryMedia } from '../gallery-media.service';
import { picked, type PickedPicture } from './photo-batch.service';

/**
 * The file is already at hand, so reading only returns it. PhotoBatch puts a capture into its
 * queue unscaled, other pictures resized.
 */
const pickedFile = (file: File, isCapture = false): PickedPicture =>
  picked(file.name, () => Promise.resolve(file), isCapture);

const IN_BROWSER = [
  { name: 'photos', icon: 'collections', type: 'input', accept: 'image/*' },
  { name: 'Youtube', icon: 'videocam' },
  { name: 'virtual_tour', icon: 'streetview' },
];
/**
 * addMultimedia compares these names as text. One that it doesn't know would fall through to the
 * links and open the form for virtual tours.
 */
const IN_APP = [
  { name: 'take_photo', icon: 'photo_camera' },
  { name: 'Youtube', icon: 'videocam' },
  { name: 'virtual_tour', icon: 'man' },
  { name: 'choose_from_library', icon: 'folder_open' },
  { name: 'choose_from_camera', icon: 'image' },
];

/** Offers the ways to add photos and links to a gallery. */
@Injectable()
export class AddChoices {
  readonly #gallery = inject(GalleryMedia);
  readonly #device = inject(Device);
  readonly #platform = inject(PlatformService);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);

  /** Resolves with the picked pictures. Links are saved by their own forms. */
  async addMultimedia(enabled: boolean): Promise<PickedPicture[]> {
    const choice = this.#platform.isInstalledApp
      ? await openActionSheet(this.#navigation, IN_APP)
      : await this.#showSubmenuAddMultimedia(enabled);
    if (choice instanceof FileList) return [...choice].map((file) => pickedFile(file));
    if (choice === 'take_photo') return this.#takePhoto();
    if (choice === 'choose_from_library')
      return (await chooseFiles({ accept: 'image/*', multiple: true })).map((file) => pickedFile(file));
    if (choice === 'choose_from_camera') return this.#pickOnDevice();
    if (choice) await this.#addLink(choice === 'Youtube');
    return [];
  }

  async #showSubmenuAddMultimedia(enabled: boolean): Promise<FileList | string | undefined> {
    const items = IN_BROWSER.map((item) => ({ ...item, enabled }));
    const choice = await this.#navigation.openPopover(PopoverMenuComponent, { items });
    // The menu answers with chosen files, with the chosen item or, when dismissed, with nothing.
    return choice instanceof FileList ? choice : choice?.name;
  }

  async #takePhoto(): Promise<PickedPicture[]> {
    try {
      const taken = await this.#device.getPicture({ ...PICTURE, source: 'camera' });
      // The camera returns only base64 data without a file name, so the time serves as one.
      return [pickedFile(blobToFile(base64ToBlob(taken, 'image/jpeg'), `${Date.now()}.jpg`), true)];
    } catch {
      // A failed capture ends as an empty batch with a notice, so the caller has no rejection to
      // handle.
      this.#notices.error('photo_insert_error');
      return [];
    }
  }

  async #pickOnDevice(): Promise<PickedPicture[]> {
    const { GalleryPhotosDeviceComponent } = await import('./gallery-photos-device.component');
    const chosen = await this.#navigation.openModal(GalleryPhotosDeviceComponent, {}, MEDIUM);
    // Files from the camera tab are at hand. Library photos are fetched by their id only when
    // their turn to upload comes.
    return (chosen ?? []).map((photo) =>
      photo instanceof File
        ? pickedFile(photo)
        : picked(photo.fileName, async () => blobToFile(await this.#device.libraryPhoto(photo.id), photo.fileName)),
    );
  }

  async #addLink(isVideo: boolean): Promise<void> {
    const { PropertyVideoFormComponent, GalleryVirtualTourComponent } = await import('../links/link-forms.component');
    const { _id, db_id, code } = this.#gallery.keys;
    await this.#navigation.openModal(
      isVideo ? PropertyVideoFormComponent : GalleryVirtualTourComponent,
      {
        propertyCode: code,
        propertyDbId: db_id,
        propertyId: _id,
        propertyMultimidias: this.#gallery.media().multimidias,
      },
      { style: 'modal-desktop-slim-size', closeOnOutside: false },
    );
    // Runs however the form was closed, because the form saves the link itself and returns nothing
    // that is used here.
    await this.#gallery.reload();
  }
}
