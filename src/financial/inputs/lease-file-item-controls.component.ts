/*
 * Draws an attachment as a row with icon, name, size and actions. It changes nothing itself:
 * clicks go to the parent as `open` or `showMenu`, together with the file. The status decides what
 * is shown beside the name: a spinner replaces the menu button during a transfer, so no action can
 * start then, and a failed file gets a warning icon but keeps its menu.
 */
import { Component, computed, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { EntryAttachment } from '../entry-attachments.service';

/**
 * All fields are optional, so rows for other kinds of documents fit too.
 */
type ShownFile = Partial<EntryAttachment> & { description?: string };

/**
 * Icon names by `file_type`; `link` is not a MIME type but marks an attachment that is a web
 * address.
 */
const ICONS: Record<string, string> = {
  'application/pdf': 'picture_as_pdf',
  'image/jpeg': 'image',
  'image/png': 'image',
  link: 'link',
};

/** Shortens long names in the middle, so that the file extension stays visible. */
function textMiddleCropping(text = ''): string {
  // A longer name is cut to 31 characters: the first 18, three dots and the last 10. Names of up
  // to 35 characters stay whole.
  return text.length > 35 ? `${text.slice(0, 18)}...${text.slice(-10)}` : text;
}

/** One row of a list of attachments. */
@Component({
  selector: 'lease-file-item-controls, document-file-item-controls, analysis-report-item-controls',
  imports: [TranslatePipe],
  template: `
    @let file = leaseFile();
    <button type="button" class="info" [title]="name()" (click)="open.emit(file)">
      <i class="icon" aria-hidden="true">{{ fileIcon() }}</i>
      <span>
        <span class="name">{{ shortName() }}</span>
        <small>{{ file.size || 'URL' }}</small>
      </span>
    </button>
    @if (file.status === 'error') {
      <i class="icon" role="img" [title]="'attachment_not_sent' | translate">clear</i>
    }
    @if (file.status === 'in_transfer') {
      <span class="spinner" role="status" [attr.aria-label]="'wait' | translate"></span>
    } @else {
      <button
        type="button"
        class="icon-button"
        [attr.aria-label]="('actions' | translate) + ': ' + name()"
        (click)="showMenu.emit({ file, event: $event })"
      >
        <i class="icon" aria-hidden="true">more_vert</i>
      </button>
    }
  `,
  styles: `
    :host,
    .info {
      display: flex;
      align-items: center;
      gap: 12px;
      min-inline-size: 0;
    }
    .info {
      flex: 1;
      min-block-size: var(--button);
      text-align: start;
    }
    .info span {
      display: grid;
    }
    .info .name {
      display: block;
      overflow: hidden;
      text-overflow: ellipsis;
      white-space: nowrap;
    }
    .info .icon,
    small {
      color: var(--ink-second);
    }
    :host(.error) .icon:not(button *) {
      color: var(--danger);
    }
    .spinner {
      margin: 7px;
    }
  `,
  host: {
    '[class.in_transfer]': 'leaseFile().status === "in_transfer"',
    '[class.error]': 'leaseFile().status === "error"',
  },
})
export class LeaseFileItemControlsComponent<T extends ShownFile> {
  /**
   * The emitted file is this same object, which matters to a parent that finds its rows by
   * identity.
   */
  readonly leaseFile = input.required<T>();
  /**
   * Carries the click event along, so that the parent can place a popover at the button.
   */
  readonly showMenu = output<{ file: T; event: Event }>();
  readonly open = output<T>();

  protected readonly name = computed(() => {
    const { file_type, description, name } = this.leaseFile();
    // A link shows its description if it has one; other files show their name even if they have a
    // description. The full text stays available as the button's title.
    return (file_type === 'link' && description) || name || '';
  });
  protected readonly shortName = computed(() => textMiddleCropping(this.name()));
  protected readonly fileIcon = computed(() => LeaseFileItemControlsComponent.getFileIcon(this.leaseFile().file_type));

  static getFileIcon(fileType = ''): string {
    // Unknown or absent types get the general file icon.
    return ICONS[fileType] ?? 'insert_drive_file';
  }
}
