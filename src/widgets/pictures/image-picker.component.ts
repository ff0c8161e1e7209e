/*
 * A click leads to one of two paths. In a browser it opens the cropping modal, which handles
 * choosing, cropping and removal; in the installed app an action sheet offers the picture sources
 * and removal, and the device delivers the picture. Both paths end in afterGetImage, and the
 * component keeps no copy of the result, so the picture changes only when the parent passes a new
 * image.
 */
import { Component, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { PlatformService } from '#core/environment/platform.service';
import { Navigation } from '#core/navigation/navigation.service';
import { Device, type PictureRequest } from '#platform/device/device';
import { openActionSheet } from './action-sheet.component';
import { PICTURE, PICTURE_SOURCES } from './camera';

/** The picture or logo of a record. A click takes, chooses or removes it. The screen stores the result. */
@Component({
  selector: 'image-picker',
  imports: [TranslatePipe],
  template: `
    <button
      type="button"
      [class.rounded]="imageRounded()"
      [attr.aria-label]="(image() ? 'change_picture' : 'add_picture') | translate"
      (click)="editImage()"
    >
      @if (image(); as address) {
        <img [src]="address" alt="" [style]="imgStyle()" />
      } @else {
        <img class="placeholder" src="assets/icon/camera.svg" alt="" />
      }
      <i class="icon material-icons icon-change-avatar" [class]="image() ? 'edit' : 'create'" aria-hidden="true">{{
        image() ? 'edit' : 'add'
      }}</i>
    </button>
  `,
  styles: `
    :host {
      display: inline-block;
    }
    button {
      position: relative;
      display: grid;
      place-items: center;
      inline-size: 96px;
      block-size: 96px;
      border: 1px solid var(--line);
      border-radius: var(--corner-card);
      background: var(--field);
    }
    button:hover {
      background: var(--chip);
    }
    img {
      inline-size: 100%;
      block-size: 100%;
      border-radius: inherit;
      object-fit: cover;
    }
    .rounded {
      border-radius: 50%;
    }
    .placeholder {
      inline-size: 40px;
      block-size: 40px;
    }
    .icon-change-avatar {
      position: absolute;
      inset: auto -6px -6px auto;
      display: grid;
      place-items: center;
      inline-size: 28px;
      block-size: 28px;
      border: 2px solid var(--card);
      border-radius: 50%;
      background: var(--brand);
      color: var(--on-brand);
      font-size: 16px;
    }
    .rounded .icon-change-avatar {
      inset: auto 0 0 auto;
    }
  `,
})
export class ImagePickerComponent {
  readonly image = input<string | null>();
  readonly imageRounded = input(false);
  /**
   * Applies to the picture only, not to the camera placeholder.
   */
  readonly imgStyle = input<Record<string, string>>({});
  /** The new picture as a data URL; null when the user removed it. */
  readonly afterGetImage = output<string | null>();

  readonly #platform = inject(PlatformService);
  readonly #navigation = inject(Navigation);
  readonly #device = inject(Device);

  async editImage(): Promise<void> {
    if (!this.#platform.isInstalledApp) return this.#editInBrowser();
    const action = await openActionSheet(this.#navigation, [
      ...PICTURE_SOURCES,
      { name: 'remove_photo', icon: 'delete', danger: true },
    ]);
    // A result that matches none of the three names emits nothing, so the picture stays.
    if (action === 'take_photo') await this.#take('camera');
    if (action === 'choose_from_library') await this.#take('library');
    if (action === 'remove_photo') this.afterGetImage.emit(null);
  }

  async #editInBrowser(): Promise<void> {
    // Loaded on demand, so that the picker can be drawn without the cropping code.
    const { ImageCropperModalComponent } = await import('./image-cropper-modal.component');
    const result = await this.#navigation.openModal(
      ImageCropperModalComponent,
      { cropper_image: true, cropper_rounded: this.imageRounded(), profileImage: this.image() },
      { style: 'modal-tablet-full-screen', closeOnOutside: false },
    );
    // No result means that nothing changed. Removal arrives as an object whose imageBase64 is
    // null; the object itself passes this check, so null reaches the parent.
    if (result) this.afterGetImage.emit(result.imageBase64);
  }

  /**
   * Unlike the browser path, this opens no cropping modal: the device's picture goes straight to
   * the parent.
   */
  async #take(source: PictureRequest['source']): Promise<void> {
    try {
      // The source comes after the spread, so it wins over one in PICTURE. The device delivers
      // bare base64, which needs the prefix to work as the address of an image.
      this.afterGetImage.emit(`data:image/jpeg;base64,${await this.#device.getPicture({ ...PICTURE, source })}`);
    } catch {
      // The user cancelled.
    }
  }
}
