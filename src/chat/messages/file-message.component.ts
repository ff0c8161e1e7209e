/*
 * Renders a file message by its type and address: a picture button, a video player or a document
 * button, followed by an error line or a stop button. The address goes through storedFile, so a
 * fileUrl outside the file store counts as no address and leaves nothing to open. While the
 * message has no fileUrl, the words template receives the load bar, which shows the progress
 * resource. That resource follows the upload named by filePath as long as the status is
 * 'in_progress'.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject, input, type TemplateRef } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, defaultIfEmpty, of } from 'rxjs';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { Device } from '#platform/device/device';
import { settings } from '#platform/settings';
import { LoadBarComponent } from '#widgets/display/load-bar.component';
import { UploadCanceled } from '../attachment-uploads.service';
import type { ChatMessage } from '../chat-message';
import { ChatService } from '../chat.service';
import { storedFile } from './message-rules';

/** A picture, video or document, with the progress of its upload. */
@Component({
  selector: 'file-message',
  imports: [LoadBarComponent, NgTemplateOutlet, TranslatePipe],
  template: `
    @let one = message();
    @if (address() && one.type === 'image') {
      <button type="button" class="open" (click)="openImage()">
        <img loading="lazy" [src]="address()" [alt]="one.fileTitle || ('photo' | translate)" />
      </button>
    } @else if (one.type === 'video') {
      <video preload="metadata" [controls]="one.status === 'sended'" [attr.src]="address() || null"></video>
    } @else {
      <button type="button" class="open document" [disabled]="!address()" (click)="openDocument()">
        <i class="icon" aria-hidden="true">{{ one.type === 'image' ? 'image' : 'picture_as_pdf' }}</i>
        <span>{{ one.fileTitle }}</span>
      </button>
    }
    @if (one.status === 'error') {
      <small [class]="'error ' + one.type + '-error'"
        ><i class="icon" aria-hidden="true">close</i>{{ 'file_not_sent' | translate }}</small
      >
    } @else if (!one.fileUrl && one.userFrom === userUid()) {
      <button
        type="button"
        class="icon-button stop"
        [attr.aria-label]="'chat_stop_upload' | translate"
        (click)="stopUpload()"
      >
        <span class="spinner"></span>
        <i class="icon" aria-hidden="true">{{ one.type === 'document' ? 'close' : 'stop' }}</i>
      </button>
    }
    <ng-container *ngTemplateOutlet="words(); context: { $implicit: one.fileUrl ? null : bar }" />
    <ng-template #bar><load-bar [progress]="progress.value() ?? 0" /></ng-template>
  `,
  styleUrl: './carried.css',
})
export class FileMessageComponent {
  readonly message = input.required<ChatMessage>();
  readonly roomId = input.required<string>();
  /**
   * Compared with userFrom, so that a message with a known sender shows the stop button to nobody
   * but that sender, and only while there is no fileUrl and no error.
   */
  readonly userUid = input<string>();
  /** Text and time. Takes a template to show between them. */
  readonly words = input.required<TemplateRef<unknown>>();

  readonly #chat = inject(ChatService);
  readonly #notices = inject(NoticeService);
  readonly #device = inject(Device);
  readonly #navigation = inject(Navigation);
  /**
   * A new message object with the same filePath gives the same string, so the upload stream isn't
   * subscribed again. Any status other than 'in_progress' gives undefined, which leaves the
   * resource idle, and the bar falls back to 0.
   */
  readonly #uploading = computed(() => (this.message().status === 'in_progress' ? this.message().filePath : undefined));
  protected readonly address = computed(() => storedFile(this.message().fileUrl, settings.filesUrl, location.href));
  protected readonly progress = rxResource({
    params: this.#uploading,
    // Without a known upload task for this path, the bar stays at 0 and nothing fails.
    stream: ({ params }) =>
      (this.#chat.getUploadTask(params)?.percentage ?? of(0)).pipe(
        catchError((error) => {
          // Stopping an upload on purpose also ends its stream with an error, which needs no
          // notice. Other errors show one, and both set the bar back to 0.
          if (!(error instanceof UploadCanceled)) this.#notices.show('download_stopped');
          return of(0);
        }),
        // The stream of a finished upload is empty.
        defaultIfEmpty(100),
      ),
  });

  /**
   * Depends on the room and the filePath to find the upload. A refused cancellation ends in a
   * notice and not in an unhandled rejection.
   */
  protected stopUpload(): void {
    this.#chat
      .cancelFileUpload(this.roomId(), this.message().filePath ?? '')
      .catch(() => this.#notices.error('chat_send_error'));
  }

  /**
   * The template disables the button while the address is '', so the device gets an address from
   * the file store.
   */
  protected openDocument(): void {
    this.#device.openInSystem(this.address());
  }

  /**
   * The picture button exists only with an address, so the page gets one that storedFile has
   * accepted.
   */
  protected openImage(): void {
    void this.#navigation.push('ChatMultimediaPage', { multimediaURL: this.address() });
  }
}
