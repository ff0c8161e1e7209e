import { Component, computed, DestroyRef, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Screen } from '#core/navigation/screen';
import { saveFile } from '#platform/device/save-file';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { downloadName } from '../messages/message-rules';
import { CaptionBarComponent } from './caption-bar.component';
import { FILE_KINDS, type FileToSend } from './compose-rules';

/** Shows a picture or video before it is sent. */
@Component({
  selector: 'chat-multimedia',
  imports: [CaptionBarComponent, PageHeaderComponent, TranslatePipe],
  template: `
    <page-header [title]="multimedia().name">
      @if (kind() !== 'document') {
        <button type="button" class="icon-button" [attr.aria-label]="'download' | translate" (click)="download()">
          <i class="icon" aria-hidden="true">download</i>
        </button>
      }
    </page-header>
    @switch (kind()) {
      @case ('video') {
        <video class="shown" controls autoplay playsinline [src]="multimediaURL()"></video>
      }
      @case ('image') {
        <img class="shown" alt="" [src]="multimediaURL()" />
      }
      @default {
        <p class="shown"><i class="icon" aria-hidden="true">picture_as_pdf</i>{{ multimedia().name }}</p>
      }
    }
    <footer><caption-bar (sent)="screen.close({ file: multimedia(), description: $event })" /></footer>
  `,
  styleUrl: './media.css',
})
export class ChatMultimediaPage {
  readonly multimedia = input.required<File>();
  readonly screen = inject<Screen<FileToSend>>(Screen);

  protected readonly kind = computed(() => FILE_KINDS[this.multimedia().type]);
  protected readonly multimediaURL = computed(() => URL.createObjectURL(this.multimedia()));

  constructor() {
    inject(DestroyRef).onDestroy(() => URL.revokeObjectURL(this.multimediaURL()));
  }

  protected download(): void {
    saveFile(this.multimedia(), downloadName(this.multimedia().type));
  }
}
