import { Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { NoticeService } from '#core/notices/notice.service';
import { copyToClipboard } from '#core/utils/app-utils';

/** Copies a text to the clipboard, such as an address that a partner needs. */
@Component({
  selector: 'copy-button',
  imports: [TranslatePipe],
  template: `
    <button
      type="button"
      class="icon-button"
      [title]="'copy' | translate"
      [attr.aria-label]="('copy' | translate) + ': ' + label()"
      (click)="copy()"
    >
      <i class="icon" aria-hidden="true">content_copy</i>
    </button>
  `,
  host: { style: 'display: contents' },
})
export class CopyButtonComponent {
  readonly text = input.required<string>();
  /** The name of the text, already translated. */
  readonly label = input.required<string>();
  readonly #notices = inject(NoticeService);

  protected async copy(): Promise<void> {
    if (await copyToClipboard(this.text())) this.#notices.show('integration_text_copied');
    else this.#notices.error('integration_text_not_copied');
  }
}
