/*
 * Lets the user switch between the phone's library and the camera within one screen. Camera photos
 * gather in a list until the button closes the screen with them. The tabs disappear after the
 * first photo, so the user can't leave the camera tab and lose sight of what was taken.
 */
import { Component, inject, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Screen } from '#core/navigation/screen';
import type { LibraryPhoto } from '#platform/device/device';
import { TabBarComponent } from '#widgets/details/tab-bar.component';
import { keepTyped } from '#widgets/forms/keep-typed';
import { PhotoLibraryDeviceComponent } from '#widgets/pictures/photo-library-device.component';
import { CameraPreviewComponent } from './camera-preview.component';

/** Picks several photos from the phone's library or takes them with the camera, and closes with them. */
@Component({
  selector: 'gallery-photos-device',
  imports: [CameraPreviewComponent, PhotoLibraryDeviceComponent, TabBarComponent, TranslatePipe],
  template: `
    <photo-library-device [class.hidden]="tabSegment() !== 'gallery'" />
    @if (tabSegment() === 'camera') {
      <camera-preview (taken)="taken.set([...taken(), $event])">
        <button type="button" class="button" [disabled]="!taken().length" (click)="screen.close(taken())">
          {{ 'advance' | translate }} {{ taken().length || '' }}
        </button>
      </camera-preview>
    }
    @if (!taken().length) {
      <tab-bar [tabs]="tabs" [(selected)]="tabSegment" />
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
    }
    photo-library-device,
    camera-preview {
      flex: 1;
      min-block-size: 0;
    }
    photo-library-device.hidden {
      display: none;
    }
    tab-bar {
      flex: none;
      padding-block-end: env(safe-area-inset-bottom);
      border-block-start: 1px solid var(--line);
    }
  `,
})
export class GalleryPhotosDeviceComponent {
  readonly screen = inject<Screen<readonly (LibraryPhoto | File)[]>>(Screen);

  protected readonly tabs = ['gallery', 'camera'].map((name) => ({ value: name, name }));
  /**
   * The library is only hidden while the camera shows, so it keeps its state. The camera preview
   * is created and destroyed with its tab, which also stops the stream.
   */
  protected readonly tabSegment = signal('gallery');
  /**
   * Each photo replaces the array with a longer one, because a signal doesn't notice a push into
   * the same array.
   */
  protected readonly taken = signal<readonly File[]>([]);

  constructor() {
    // The screen counts as changed from the first camera photo on. A selection in the library
    // doesn't count here.
    keepTyped({ isChanged: () => this.taken().length > 0 });
  }
}
