import { afterNextRender, Component, DestroyRef, inject, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { PlatformService } from '#core/environment/platform.service';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { Device } from '#platform/device/device';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { PICTURE } from '#widgets/pictures/camera';

/** Takes a photo: with the phone's own camera in the installed app, else with the browser's. */
@Component({
  selector: 'chat-camera',
  imports: [PageHeaderComponent, TranslatePipe],
  template: `
    <page-header [title]="'camera' | translate" />
    <video #video id="video" autoplay playsinline [srcObject]="stream()"></video>
    <footer>
      <button type="button" class="button main" [disabled]="!stream()" (click)="takePicture(video)">
        {{ 'take_photo' | translate }}
      </button>
    </footer>
  `,
  styleUrl: './media.css',
})
export class ChatCameraPage {
  readonly screen = inject<Screen<File>>(Screen);

  readonly #device = inject(Device);
  readonly #life = inject(DestroyRef);
  protected readonly stream = signal<MediaStream | null>(null);

  constructor() {
    const [installed, notices] = [inject(PlatformService).isInstalledApp, inject(NoticeService)];
    afterNextRender(() => {
      (installed ? this.#askDevice() : this.#turnOnWebcam()).catch(() => {
        notices.error('chat_camera_error');
        this.screen.close();
      });
    });
    this.#life.onDestroy(() => this.#turnOffWebcam());
  }

  protected takePicture(video: HTMLVideoElement): void {
    const canvas = Object.assign(document.createElement('canvas'), {
      width: video.videoWidth,
      height: video.videoHeight,
    });
    canvas.getContext('2d')?.drawImage(video, 0, 0);
    canvas.toBlob((picture) => picture && this.#handBack(picture), 'image/jpeg');
  }

  async #askDevice(): Promise<void> {
    const data = await this.#device.getPicture({ ...PICTURE, source: 'camera' });
    this.#handBack(Uint8Array.from(atob(data), (byte) => byte.charCodeAt(0)));
  }

  async #turnOnWebcam(): Promise<void> {
    this.stream.set(await navigator.mediaDevices.getUserMedia({ video: { facingMode: 'environment' } }));
    // The page may have closed while the browser asked for permission.
    if (this.#life.destroyed) this.#turnOffWebcam();
  }

  #turnOffWebcam(): void {
    this.stream()
      ?.getTracks()
      .forEach((track) => track.stop());
  }

  #handBack(picture: BlobPart): void {
    this.screen.close(new File([picture], 'default.jpeg', { type: 'image/jpeg' }));
  }
}
