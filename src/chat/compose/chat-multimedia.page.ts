import { Component, computed, DestroyRef, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Screen } from '#core/navigation/screen';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { FILE_KINDS, type FileToSend } from './compose-rules';

/** A picture or video before it is sent, or a picture that was sent. */
@Component({
  selector: 'chat-multimedia',
  imports: [PageHeaderComponent, TranslatePipe],
  template: `
    <page-header [title]="(isVideo() ? 'video' : 'photo') | translate">
      <a
        class="icon-button"
        target="_blank"
        rel="noopener"
        [href]="address()"
        [download]="opened + (isVideo() ? '.mp4' : '.jpeg')"
        [attr.aria-label]="'download' | translate"
        ><i class="icon" aria-hidden="true">download</i></a
      >
    </page-header>
    @if (isVideo()) {
      <video controls autoplay [src]="address()"></video>
    } @else {
      <img alt="" [src]="address()" />
    }
    @if (multimedia(); as file) {
      <footer>
        <input
          #text
          [attr.aria-label]="'description' | translate"
          [placeholder]="'description' | translate"
          (keydown.enter)="$event.preventDefault(); screen.close({ file, description: text.value })"
        />
        <button type="button" class="button main" (click)="screen.close({ file, description: text.value })">
          {{ 'send' | translate }}
        </button>
      </footer>
    }
  `,
  styleUrl: './media.css',
})
export class ChatMultimediaPage {
  readonly multimedia = input<File>();
  readonly multimediaURL = input('');
  readonly screen = inject<Screen<FileToSend>>(Screen);

  protected readonly opened = Date.now();
  protected readonly isVideo = computed(() => FILE_KINDS[this.multimedia()?.type ?? ''] === 'video');
  protected readonly address = computed(() => {
    const file = this.multimedia();
    return file ? URL.createObjectURL(file) : this.multimediaURL();
  });

  constructor() {
    inject(DestroyRef).onDestroy(() => URL.revokeObjectURL(this.address()));
  }
}
