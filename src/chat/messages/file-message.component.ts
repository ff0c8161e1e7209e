import { Component, computed, inject, input, signal } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, defaultIfEmpty, of } from 'rxjs';
import { NoticeService } from '#core/notices/notice.service';
import { Device } from '#platform/device/device';
import { saveFile } from '#platform/device/save-file';
import { settings } from '#platform/settings';
import { LoadBarComponent } from '#widgets/display/load-bar.component';
import { PictureViewerComponent } from '#widgets/viewer/picture-viewer.component';
import type { ChatMessage } from '../chat-message';
import { ChatService } from '../chat.service';
import { downloadName, storedFile } from './message-rules';

const ICONS: Partial<Record<string, string>> = { document: 'picture_as_pdf', image: 'image', video: 'videocam' };

/** A picture, video or document, with the progress of its upload. Text and time are projected into it. */
@Component({
  selector: 'file-message',
  imports: [LoadBarComponent, PictureViewerComponent, TranslatePipe],
  template: `
    @let one = message();
    @if (address() && one.type === 'image') {
      <button type="button" class="open" (click)="viewing.set(true)">
        <img loading="lazy" [src]="address()" [alt]="one.fileTitle || ('photo' | translate)" />
      </button>
    } @else if (address() && one.type === 'video') {
      <video preload="metadata" [controls]="one.status === 'sended'" [src]="address()"></video>
    } @else {
      <button type="button" class="open document" [disabled]="!address()" (click)="openDocument()">
        <i class="icon" aria-hidden="true">{{ icons[one.type] }}</i>
        <span>{{ one.fileTitle }}</span>
      </button>
    }
    @if (one.status === 'error') {
      <small [class]="'error ' + one.type + '-error'"
        ><i class="icon" aria-hidden="true">close</i>{{ 'file_not_sent' | translate }}</small
      >
    } @else if (!one.fileUrl && one.userFrom === userUid()) {
      <div class="upload">
        <load-bar [progress]="progress.value() ?? 0" />
        <button
          type="button"
          class="icon-button"
          [attr.aria-label]="'chat_stop_upload' | translate"
          (click)="stopUpload()"
        >
          <i class="icon" aria-hidden="true">{{ one.type === 'document' ? 'close' : 'stop' }}</i>
        </button>
      </div>
    }
    <ng-content />
    @if (viewing()) {
      <picture-viewer [pictures]="pictures()" (closed)="viewing.set(false)">
        <button
          viewerAction
          type="button"
          class="icon-button"
          [attr.aria-label]="'download' | translate"
          (click)="download()"
        >
          <i class="icon" aria-hidden="true">download</i>
        </button>
      </picture-viewer>
    }
  `,
  styleUrl: './carried.css',
})
export class FileMessageComponent {
  readonly message = input.required<ChatMessage>();
  readonly roomId = input.required<string>();
  readonly userUid = input<string>();

  readonly #chat = inject(ChatService);
  readonly #notices = inject(NoticeService);
  readonly #device = inject(Device);
  readonly #uploading = computed(() => (this.message().status === 'in_progress' ? this.message().filePath : undefined));
  protected readonly icons = ICONS;
  protected readonly viewing = signal(false);
  protected readonly address = computed(() => storedFile(this.message().fileUrl, settings.filesUrl, location.href));
  protected readonly pictures = computed(() => [{ url: this.address(), description: this.message().content }]);
  protected readonly progress = rxResource({
    params: this.#uploading,
    stream: ({ params }) =>
      (this.#chat.getUploadTask(params)?.percentage ?? of(0)).pipe(
        catchError(() => {
          this.#notices.show('download_stopped');
          return of(0);
        }),
        // The stream of a finished upload is empty.
        defaultIfEmpty(100),
      ),
  });

  protected stopUpload(): void {
    this.#chat
      .cancelFileUpload(this.roomId(), this.message().filePath ?? '')
      .catch(() => this.#notices.error('chat_send_error'));
  }

  protected openDocument(): void {
    this.#device.openInSystem(this.address());
  }

  protected async download(): Promise<void> {
    const reply = await fetch(this.address()).catch(() => undefined);
    const picture = reply?.ok && (await reply.blob().catch(() => undefined));
    if (picture) saveFile(picture, downloadName(picture.type));
    else this.#notices.error('chat_download_error');
  }
}
