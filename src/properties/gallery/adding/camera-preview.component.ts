/*
 * Starts the camera when the component is created, shows its stream and emits a file for each tap
 * on the picture. The stream signal chooses between the picture and the note about a failure,
 * whose button calls start again. Starting and taking are asynchronous, so both check whether the
 * component still exists before they use their result.
 */
import { Component, DestroyRef, inject, output, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { blobToFile } from '#core/files/image-file-utils';
import { NoticeService } from '#core/notices/notice.service';
import { startCamera, stillOf, stopCamera } from '#platform/device/camera-preview';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';

/** Shows the rear camera and takes a photo at each tap, without closing in between. */
@Component({
  selector: 'camera-preview',
  imports: [PageHeaderComponent, ReadingNoteComponent, TranslatePipe],
  template: `
    <page-header [title]="'camera' | translate"><ng-content /></page-header>
    @if (stream(); as stream) {
      <button type="button" [attr.aria-label]="'take_photo' | translate" (click)="take(view)">
        <video #view autoplay playsinline [muted]="true" [srcObject]="stream"></video>
        <span></span>
      </button>
    } @else {
      <reading-note [failure]="failure()" (again)="start()" />
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
    }
    button {
      position: relative;
      flex: 1;
      background: var(--menu);
    }
    video {
      position: absolute;
      inset: 0;
      inline-size: 100%;
      block-size: 100%;
    }
    span {
      position: absolute;
      inset: auto calc(50% - 32px) 24px;
      block-size: 64px;
      border: 4px double var(--menu);
      border-radius: 50%;
      background: var(--card);
    }
    button:active video {
      opacity: 0.4;
    }
  `,
})
export class CameraPreviewComponent {
  readonly taken = output<File>();

  readonly #life = inject(DestroyRef);
  readonly #notices = inject(NoticeService);
  protected readonly stream = signal<MediaStream | undefined>(undefined);
  protected readonly failure = signal('');

  constructor() {
    void this.start();
    // Reads the signal only on destruction, so it stops the stream of a repeated start too.
    this.#life.onDestroy(() => stopCamera(this.stream()));
  }

  protected async start(): Promise<void> {
    this.failure.set('');
    // A rejected start becomes an undefined stream, which leads to the failure below.
    const stream = await startCamera().catch(() => undefined);
    // The destroy hook has already run by now and knew nothing of this stream. Without stopping it
    // here, the camera would stay on.
    if (this.#life.destroyed) return stopCamera(stream);
    this.stream.set(stream);
    if (stream) return;
    this.failure.set('camera_error');
    this.#notices.error('camera_error');
  }

  protected async take(view: HTMLVideoElement): Promise<void> {
    const still = await stillOf(view).catch(() => this.#notices.error('photo_insert_error'));
    // Angular throws when a destroyed component emits, which could happen if the user leaves while
    // the still is being made.
    if (still && !this.#life.destroyed) this.taken.emit(blobToFile(still, `${Date.now()}.jpg`));
  }
}
