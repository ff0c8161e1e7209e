import { Component, computed, inject, input } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, of } from 'rxjs';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { Device } from '#platform/device/device';
import { settings } from '#platform/settings';
import { LoadBarComponent } from '#widgets/display/load-bar.component';
import { type ChatMessage, readMessagePath } from '../chat-message';
import { ChatService } from '../chat.service';
import { storedFile } from './message-rules';

/** A picture, video or document, also while it is on its way. */
@Component({
  selector: 'file-message',
  imports: [LoadBarComponent, TranslatePipe],
  template: `
    @let one = message();
    @if (address() && one.type === 'image') {
      <button type="button" class="open" (click)="openImage()">
        <img loading="lazy" [src]="address()" [alt]="one.fileTitle" />
      </button>
    } @else if (address() && one.type === 'video') {
      <video controls preload="metadata" [src]="address()"></video>
    } @else {
      <button type="button" class="open document" [disabled]="!address()" (click)="device.openInSystem(address())">
        <i class="icon" aria-hidden="true">{{ one.type === 'document' ? 'picture_as_pdf' : 'perm_media' }}</i>{{
          one.fileTitle
        }}
      </button>
    }
    @if (one.status === 'error') {
      <span class="error">{{ 'file_not_sent' | translate }}</span>
    } @else if (own() && !one.fileUrl) {
      <div class="row">
        <load-bar [progress]="progress.value() ?? 0" />
        <button type="button" class="icon-button" [attr.aria-label]="'cancel' | translate" (click)="stopUpload()">
          <i class="icon" aria-hidden="true">close</i>
        </button>
      </div>
    }
  `,
  styleUrl: './carried.css',
})
export class FileMessageComponent {
  readonly message = input.required<ChatMessage>();
  readonly own = input(false);

  readonly #chat = inject(ChatService);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  protected readonly device = inject(Device);
  protected readonly address = computed(() => storedFile(this.message().fileUrl, settings.filesUrl, location.href));
  protected readonly progress = rxResource({
    params: () => (this.message().status === 'in_progress' ? this.message().filePath : undefined),
    stream: ({ params }) =>
      (this.#chat.getUploadTask(params)?.percentage ?? of(0)).pipe(
        catchError(() => {
          this.#notices.show('download_stopped');
          return of(0);
        }),
      ),
  });

  protected async stopUpload(): Promise<void> {
    const { messagePath = '', filePath = '' } = this.message();
    await this.#chat
      .cancelFileUpload(readMessagePath(messagePath).roomId, filePath)
      .catch(() => this.#notices.error('chat_send_error'));
  }

  protected async openImage(): Promise<void> {
    const { ChatMultimediaPage } = await import('../compose/chat-multimedia.page');
    await this.#navigation.openModal(ChatMultimediaPage, { multimediaURL: this.address() });
  }
}
