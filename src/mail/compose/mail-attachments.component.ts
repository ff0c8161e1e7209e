/*
 * Shows each attached file as a chip with its icon, shortened name and size. It never changes the
 * list itself: a click on remove emits the file's position, and the chip goes when the parent
 * passes in a new list.
 */
import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { formatFileSize } from '#core/files/image-file-utils';
import { FileIconComponent } from '#widgets/display/file-icon.component';

/** Files that were chosen with the device's own file chooser have a `localURL`. */
type Attached = File & { localURL?: string };

@Component({
  selector: 'mail-attachments',
  imports: [FileIconComponent, TranslatePipe],
  template: `
    @for (file of attachments(); track $index) {
      <div class="chip" [title]="file.name">
        <file-icon [fileType]="file.type" />
        <span class="words">
          <b>{{ labelOf(file) }}</b>
          <small>{{ sizeOf(file.size) }}</small>
        </span>
        <button
          type="button"
          class="icon-button"
          [attr.aria-label]="('remove' | translate) + ' ' + file.name"
          (click)="clickRemoveAttachmentButton.emit($index)"
        >
          <i class="icon" aria-hidden="true">cancel</i>
        </button>
      </div>
    }
  `,
  styleUrl: './chip.css',
  styles: `
    :host {
      display: contents;
    }
  `,
  host: { class: 'attachments' },
})
export class MailAttachmentsComponent {
  readonly attachments = input<readonly Attached[]>([]);
  /**
   * The index in the present `attachments`, counted from 0, so the parent must apply it to that
   * same list.
   */
  readonly clickRemoveAttachmentButton = output<number>();
  protected readonly sizeOf = formatFileSize;

  protected labelOf({ localURL, name }: Attached): string {
    // Cuts off the last extension only: "plan.v2.pdf" gives "plan.v2". The dot needs a character
    // before it, so ".env" stays whole.
    return (localURL || name).replace(/(.)\.[^.]*$/, '$1');
  }
}
