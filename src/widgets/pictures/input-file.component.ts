/*
 * Collects files from two kinds of source and emits both as an array of File objects. In a browser
 * the file input does the work, by click or drop, and reports through detectFiles(). In the
 * installed app a button calls addMultimedia(), which on Android asks for the source first and
 * elsewhere clicks the hidden input. A camera photo arrives as base64 and is turned into a File,
 * so that parents need not tell the two apart.
 */
import { Component, computed, type ElementRef, inject, input, output, viewChild } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { PlatformService } from '#core/environment/platform.service';
import { base64ToBlob, blobToFile } from '#core/files/image-file-utils';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { Device } from '#platform/device/device';
import { openActionSheet } from './action-sheet.component';
import { PICTURE, PICTURE_SOURCES } from './camera';

/** Accepts every file. */
const ALL = 'application/all';
/**
 * Shared by all instances, so that each label points to its own input: input-file-0, then
 * input-file-1.
 */
let nextId = 0;

/** The box for attachments. Emits files that the user chooses or drops, or a new photo. */
@Component({
  selector: 'input-file',
  imports: [TranslatePipe],
  template: `
    <i class="icon" aria-hidden="true">cloud_upload</i>
    @if (isMobile) {
      <button type="button" [disabled]="disabled()" (click)="addMultimedia()">
        {{ 'click_here_attach_file_photos' | translate }}
      </button>
    } @else {
      <label [for]="_uid">{{ message() | translate }}</label>
    }
    <!-- Covers the whole box, so that files can be dropped anywhere on it. -->
    <input
      #chooser
      type="file"
      name="files[]"
      [id]="_uid"
      [hidden]="isMobile"
      [multiple]="multipleFiles()"
      [disabled]="disabled()"
      [accept]="accept()"
      (change)="detectFiles(chooser.files)"
    />
  `,
  styleUrl: './input-file.component.css',
  host: { '[class.disabled]': 'disabled()' },
})
export class InputFileComponent {
  /** The accepted files, in the format of the "accept" attribute. */
  readonly fileType = input(ALL);
  readonly multipleFiles = input(true);
  readonly disabled = input(false);
  /** A translation key. */
  readonly message = input('select_file_to_save');
  readonly fileHandle = output<File[]>();

  readonly #navigation = inject(Navigation);
  readonly #platform = inject(PlatformService);
  readonly #device = inject(Device);
  readonly #notices = inject(NoticeService);
  protected readonly chooser = viewChild.required<ElementRef<HTMLInputElement>>('chooser');
  protected readonly isMobile = this.#platform.isInstalledApp;
  protected readonly _uid = `input-file-${nextId++}`;
  /**
   * ALL is a marker of this component, not a filter for the browser; a value such as
   * application/pdf passes unchanged.
   */
  protected readonly accept = computed(() => (this.fileType() === ALL ? '' : this.fileType()));

  async addMultimedia(): Promise<void> {
    // The file chooser of iPhones offers the camera itself.
    if (!this.#platform.is('android')) return this.clickOnInput();
    const action = await openActionSheet(this.#navigation, PICTURE_SOURCES);
    if (action === 'take_photo') await this.takePhoto();
    if (action === 'choose_from_library') this.clickOnInput();
  }

  clickOnInput(): void {
    // A hidden file input still opens its chooser when clicked from code.
    this.chooser().nativeElement.click();
  }

  async takePhoto(): Promise<void> {
    try {
      const photo = base64ToBlob(await this.#device.getPicture({ ...PICTURE, source: 'camera' }), 'image/jpeg');
      this.fileHandle.emit([blobToFile(photo, `image_${Date.now()}`)]);
    } catch {
      // A failure to take, decode or wrap the photo ends here, and no file is emitted.
      this.#notices.error('photo_insert_error', { duration: 2000 });
    }
  }

  protected detectFiles(chosen: FileList | null): void {
    // Copied before the reset, which empties the input's own list.
    const files = [...(chosen ?? [])];
    // Reset, so that choosing the same file again fires "change".
    this.chooser().nativeElement.value = '';
    // An empty choice emits nothing, so an emitted array from here holds at least one file.
    if (files.length) this.fileHandle.emit(files);
  }
}
