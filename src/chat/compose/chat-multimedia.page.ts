/*
 * Previews a picked file above a caption bar, or shows a picture by its URL. Both cases meet in
 * address, which the template and the download use, so one of the two inputs must be set before it
 * is read. Sending closes the screen with the file and its caption, and leaves the upload to the
 * opener.
 */
import { Component, computed, DestroyRef, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Screen } from '#core/navigation/screen';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { CaptionBarComponent } from './caption-bar.component';
import { ChatMultimediaTypeEnum, type FileToSend, multimediaTypeOf } from './compose-rules';

/** Shows a picture or video before it is sent, or a sent picture. */
@Component({
  selector: 'chat-multimedia',
  imports: [CaptionBarComponent, PageHeaderComponent, TranslatePipe],
  template: `
    <page-header [title]="multimedia()?.name ?? ('photo' | translate)">
      @if (multimediaType() !== undefined) {
        <button type="button" class="icon-button" [attr.aria-label]="'download' | translate" (click)="download()">
          <i class="icon" aria-hidden="true">download</i>
        </button>
      }
    </page-header>
    @switch (multimediaType()) {
      @case (types.video) {
        <video class="shown" controls autoplay playsinline [src]="address()"></video>
      }
      @case (types.image) {
        <img class="shown" alt="" [src]="address()" />
      }
      @default {
        <p class="shown"><i class="icon" aria-hidden="true">picture_as_pdf</i>{{ multimedia()?.name }}</p>
      }
    }
    @if (multimedia(); as file) {
      <footer><caption-bar (sent)="screen.close({ file, description: $event })" /></footer>
    }
  `,
  styleUrl: './media.css',
})
export class ChatMultimediaPage {
  readonly multimedia = input<File>();
  readonly multimediaURL = input<string>();
  readonly screen = inject<Screen<FileToSend>>(Screen);

  protected readonly types = ChatMultimediaTypeEnum;
  /**
   * A URL without a file counts as an image. A PDF gives undefined, which shows its name and hides
   * the download button.
   */
  protected readonly multimediaType = computed(() => {
    const file = this.multimedia();
    return file ? multimediaTypeOf(file) : ChatMultimediaTypeEnum.image;
  });
  /**
   * Being computed, it makes one object URL for a file and gives the same one to each reader.
   */
  protected readonly address = computed(() => this.multimediaURL() ?? URL.createObjectURL(this.multimedia()!));

  constructor() {
    // An object URL keeps its file in memory until it is revoked. For an ordinary URL this does
    // nothing.
    inject(DestroyRef).onDestroy(() => URL.revokeObjectURL(this.address()));
  }

  protected download(): void {
    const ending = this.multimediaType() === ChatMultimediaTypeEnum.video ? 'mp4' : 'jpeg';
    const link = document.createElement('a');
    // Browsers ignore the download name if the address has another origin. The target then opens
    // it in a new tab instead of replacing the app.
    Object.assign(link, { href: this.address(), download: `${Date.now()}.${ending}`, target: '_blank' });
    document.body.append(link);
    link.click();
    link.remove();
  }
}
