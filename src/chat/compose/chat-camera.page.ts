/*
 * Lets the user take a photo and returns it with a caption to the screen that opened the page. The
 * picture comes from the device or from a webcam stream, and both ways end with a data URL in
 * dataURL. That signal decides what the template shows: the live video while it is empty, the
 * photo with its caption bar once it is set. send decodes it into a file and closes the screen
 * with the result.
 */
import { afterNextRender, Component, DestroyRef, inject, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { PlatformService } from '#core/environment/platform.service';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { Device } from '#platform/device/device';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { CaptionBarComponent } from './caption-bar.component';
import type { FileToSend } from './compose-rules';

const JPEG = 'image/jpeg';
/** Larger photos are scaled down, because iPhones limit the size of a canvas. A higher quality makes uploads large. */
const PHOTO = { quality: 80, targetWidth: 4096, targetHeight: 4096 };

/** Takes a photo with the phone's camera app in the installed app, otherwise with the browser's camera. */
@Component({
  selector: 'chat-camera',
  imports: [CaptionBarComponent, PageHeaderComponent, TranslatePipe],
  template: `
    <page-header [title]="'camera' | translate" />
    <canvas #canvas id="canvas" hidden></canvas>
    @if (dataURL()) {
      <img class="shown" alt="" [src]="dataURL()" />
      <footer>
        <caption-bar (sent)="send($event)">
          @if (!isMobile) {
            <button
              type="button"
              class="icon-button"
              [title]="'chat_take_another' | translate"
              [attr.aria-label]="'chat_take_another' | translate"
              (click)="start()"
            >
              <i class="icon" aria-hidden="true">replay</i>
            </button>
          }
        </caption-bar>
      </footer>
    } @else {
      <video
        #video
        id="video"
        class="shown"
        autoplay
        playsinline
        [srcObject]="stream()"
        (playing)="live.set(true)"
      ></video>
      <footer>
        <button type="button" class="button main" [disabled]="!live()" (click)="takePicture(video, canvas)">
          <i class="icon" aria-hidden="true">camera_alt</i>{{ 'take_photo' | translate }}
        </button>
      </footer>
    }
  `,
  styleUrl: './media.css',
})
export class ChatCameraPage {
  readonly screen = inject<Screen<FileToSend>>(Screen);

  readonly #device = inject(Device);
  readonly #notices = inject(NoticeService);
  readonly #life = inject(DestroyRef);
  protected readonly isMobile = inject(PlatformService).isInstalledApp;
  protected readonly stream = signal<MediaStream | null>(null);
  /**
   * True once the video plays. Until then the button is disabled, because a video without data has
   * a width and height of 0.
   */
  protected readonly live = signal(false);
  protected readonly dataURL = signal('');

  constructor() {
    afterNextRender(() => this.start());
    this.#life.onDestroy(() => this.#turnOffWebcam());
  }

  protected start(): void {
    // Brings the template back to the video, so that a retake doesn't go on showing the old photo.
    this.dataURL.set('');
    // Both ways return a promise, so a refused permission and a failed device call end here alike:
    // with a notice, and the page closed without a result.
    (this.isMobile ? this.#askDevice() : this.#turnOnWebcam()).catch(() => {
      this.#notices.error('chat_camera_error');
      this.screen.close();
    });
  }

  protected takePicture(video: HTMLVideoElement, canvas: HTMLCanvasElement): void {
    // Setting the size of a canvas clears it, so this must come before drawing. It takes the
    // video's own resolution, not its size on the page.
    Object.assign(canvas, { width: video.videoWidth, height: video.videoHeight });
    canvas.getContext('2d')?.drawImage(video, 0, 0);
    this.dataURL.set(canvas.toDataURL(JPEG));
    this.#turnOffWebcam();
  }

  protected send(description: string): void {
    // The data follows the comma of the data URL. atob gives one character for each byte, and
    // charCodeAt turns it into a number from 0 to 255.
    const bytes = Uint8Array.from(atob(this.dataURL().split(',')[1] ?? ''), (byte) => byte.charCodeAt(0));
    // Both types are keys of FILE_KINDS, so the upload becomes an image message.
    const type = this.isMobile ? 'image/png' : 'image/octet-stream';
    this.screen.close({ file: new File([bytes], 'default.jpeg', { type }), description });
  }

  async #askDevice(): Promise<void> {
    this.dataURL.set(`data:${JPEG};base64,${await this.#device.getPicture({ ...PHOTO, source: 'camera' })}`);
  }

  async #turnOnWebcam(): Promise<void> {
    if (!(navigator.mediaDevices as MediaDevices | undefined)?.getUserMedia) return;
    this.stream.set(await navigator.mediaDevices.getUserMedia({ video: { facingMode: 'environment' } }));
    // The page may have closed while the browser asked for permission.
    if (this.#life.destroyed) this.#turnOffWebcam();
  }

  /**
   * May run more than once, since without a stream there is nothing to stop. The tracks are
   * stopped before the signal is cleared, because dropping the stream alone can leave the camera
   * on.
   */
  #turnOffWebcam(): void {
    for (const track of this.stream()?.getTracks() ?? []) track.stop();
    this.stream.set(null);
    this.live.set(false);
  }
}
