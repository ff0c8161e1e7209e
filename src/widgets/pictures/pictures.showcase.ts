/*
 * Demonstrates the picture widgets and printing on one page. Results of the pickers, the
 * attachment boxes and the photo library go into signals that the template shows again, so each
 * round trip is visible. The results live only in this component.
 */
import { Component, inject, signal } from '@angular/core';
import { Navigation } from '#core/navigation/navigation.service';
import { PrintService } from '#core/printing/print.service';
import type { LibraryPhoto } from '#platform/device/device';
import { ImagePickerComponent } from './image-picker.component';
import { InputFileComponent } from './input-file.component';
import { PhotoLibraryDeviceComponent } from './photo-library-device.component';

@Component({
  selector: 'pictures-showcase',
  imports: [ImagePickerComponent, InputFileComponent],
  template: `
    <h2>Image picker</h2>
    <div class="row">
      <image-picker class="avatar" [imageRounded]="true" [image]="avatar()" (afterGetImage)="avatar.set($event)" />
      <image-picker
        class="logo"
        [image]="logo()"
        [imgStyle]="{ 'object-fit': 'contain' }"
        (afterGetImage)="logo.set($event)"
      />
    </div>
    <h2>Attachment box</h2>
    <div class="boxes">
      <input-file class="any" (fileHandle)="files.set($event)" />
      <input-file
        class="pdf"
        fileType="application/pdf"
        [multipleFiles]="false"
        message="document"
        (fileHandle)="files.set($event)"
      />
      <input-file [disabled]="true" />
    </div>
    <ul class="files">
      @for (file of files(); track file) {
        <li>{{ file.name }} · {{ file.type }} · {{ file.size }}</li>
      }
    </ul>
    <h2>Photo library</h2>
    <button type="button" class="button" (click)="openLibrary()">Open</button>
    <span class="photos">{{ photos().length }}</span>
    <h2>Print</h2>
    <button type="button" class="button" (click)="print()">Print this page</button>
  `,
  styles: `
    .row {
      display: flex;
      gap: 24px;
    }
    .boxes {
      display: grid;
      gap: 12px;
      max-inline-size: 480px;
    }
  `,
})
export class PicturesShowcase {
  readonly #navigation = inject(Navigation);
  readonly #printing = inject(PrintService);
  /**
   * Starts without a picture, which shows the placeholder and the add label.
   */
  protected readonly avatar = signal<string | null>(null);
  /**
   * Starts with a picture, which shows the edit state.
   */
  protected readonly logo = signal<string | null>('assets/icon/kavori.svg');
  /**
   * Shared by the two enabled boxes; a new choice in either replaces the list.
   */
  protected readonly files = signal<File[]>([]);
  /**
   * The page displays only how many there are.
   */
  protected readonly photos = signal<readonly LibraryPhoto[]>([]);

  protected async openLibrary(): Promise<void> {
    const photos = await this.#navigation.openModal(
      PhotoLibraryDeviceComponent,
      {},
      { style: 'modal-tablet-full-screen' },
    );
    // Without a result the former count stays. An empty selection is still an array and passes the
    // check, so the count becomes 0.
    if (photos) this.photos.set(photos);
  }

  protected print(): void {
    // The call returns an observable; its values are not used here.
    this.#printing.print().subscribe();
  }
}
