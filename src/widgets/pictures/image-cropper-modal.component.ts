/*
 * Holds a chosen file both as a File, which is encoded on saving, and as an object URL, which the
 * page can display. take() and refuse() replace the address through #show(), and the derived
 * signals work out from it what is shown and whether saving is possible. save() encodes the crop
 * tool's result, or the whole file when no tool is present, and closes the screen with a data URL.
 */
import {
  afterNextRender,
  Component,
  computed,
  DestroyRef,
  type ElementRef,
  inject,
  input,
  linkedSignal,
  signal,
  viewChild,
} from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { blobToDataUrl } from '#core/files/image-file-utils';
import { Screen } from '#core/navigation/screen';
import { drawPicture } from '#platform/device/draw-picture';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { CropToolComponent } from './crop-tool.component';

export interface CroppedPicture {
  /** A data URL; null when the user removed the picture. */
  imageBase64: string | null;
}

/** Types that may be transparent become PNG; others become JPEG, which is smaller. */
const TRANSPARENT = ['image/png', 'image/svg+xml', 'image/webp', 'image/gif'];
const LONGEST = 1000;

/** Lets the user choose a picture from the computer, and turn and crop it. */
@Component({
  selector: 'image-cropper-modal',
  imports: [CropToolComponent, PageHeaderComponent, TranslatePipe],
  templateUrl: './image-cropper-modal.component.html',
  styleUrl: './image-cropper-modal.component.css',
})
export class ImageCropperModalComponent {
  readonly cropper_image = input(true);
  readonly cropper_rounded = input(false);
  /** The current picture. */
  readonly profileImage = input<string | null>();

  readonly screen = inject<Screen<CroppedPicture>>(Screen);
  protected readonly chooser = viewChild.required<ElementRef<HTMLInputElement>>('chooser');
  protected readonly tool = viewChild(CropToolComponent);
  readonly #file = signal<File | undefined>(undefined);
  protected readonly address = signal('');
  protected readonly refused = signal(false);
  protected readonly saving = signal(false);
  /**
   * The former picture stays in view until a chosen file has an address.
   */
  protected readonly current = linkedSignal(() => (this.address() ? '' : (this.profileImage() ?? '')));
  /**
   * A missing crop tool counts as ready, because save() then draws the file itself.
   */
  protected readonly canSave = computed(() => !!this.address() && !this.saving() && (this.tool()?.ready() ?? true));

  constructor() {
    // The browser keeps the data behind an object URL until it is revoked, so the last address is
    // released with the component.
    inject(DestroyRef).onDestroy(() => URL.revokeObjectURL(this.address()));
    // Without a current picture, open the file chooser at once.
    afterNextRender(() => !this.profileImage() && this.choose());
  }

  protected choose(): void {
    this.chooser().nativeElement.click();
  }

  protected take(files: FileList | null): void {
    // Read before the reset below, which empties the input's list.
    const file = files?.[0];
    // Reset, so that choosing the same file again fires "change".
    this.chooser().nativeElement.value = '';
    if (!file) return;
    this.refused.set(false);
    this.#file.set(file);
    this.#show(URL.createObjectURL(file));
  }

  protected refuse(): void {
    this.refused.set(true);
    this.#show('');
  }

  protected remove(): void {
    this.screen.close({ imageBase64: null } satisfies CroppedPicture);
  }

  protected async save(): Promise<void> {
    const file = this.#file();
    // Also stops a second click while the first save is running, since canSave depends on saving.
    if (!file || !this.canSave()) return;
    this.saving.set(true);
    try {
      // An image/webp file is requested as PNG, an image/bmp file as JPEG.
      const type = TRANSPARENT.includes(file.type) ? 'image/png' : 'image/jpeg';
      const picture = await (this.tool()?.result(type) ??
        drawPicture(file, { maxWidth: LONGEST, maxHeight: LONGEST, type }));
      this.screen.close({ imageBase64: await blobToDataUrl(picture) } satisfies CroppedPicture);
    } catch {
      // A failure to draw or to encode leaves the screen open, so that the user can choose another
      // file.
      this.refuse();
    } finally {
      this.saving.set(false);
    }
  }

  #show(address: string): void {
    // Releases the former address first; after set() it would be lost.
    URL.revokeObjectURL(this.address());
    this.address.set(address);
  }
}
