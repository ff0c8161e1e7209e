/*
 * Shows the buttons for attaching something to a chat message and turns the user's pick into one
 * AttachmentChoice event. A click goes through onSelect, which opens another screen, opens a
 * search dialog, or clicks one of two hidden file inputs, whose change event then leads to close.
 * The result is emitted with its kind, so the receiver can tell a file from a property or a
 * contact. Nothing is uploaded or sent here.
 */
import { Component, computed, type ElementRef, inject, input, output, viewChild } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { hasProperties } from '#core/agency/has-properties';
import { SLIM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { getAccountType } from '#core/user/current-agency';
import { type AttachmentChoice, ChatAttachmentTypeEnum, FILE_KINDS } from './compose-rules';

const { Camera, Gallery, Documents, Properties, Contacts } = ChatAttachmentTypeEnum;

/**
 * The menu shows its buttons in this order. The labels are translation keys, also used for the
 * tooltips and accessible names.
 */
const ENTRIES = [
  { kind: Camera, icon: 'camera_alt', label: 'camera' },
  { kind: Gallery, icon: 'image', label: 'gallery' },
  { kind: Documents, icon: 'description', label: 'documents' },
  { kind: Properties, icon: 'home', label: 'properties' },
  { kind: Contacts, icon: 'person', label: 'contacts' },
];

/** The menu of attachments. With the class "icons" it is a row of icons without names. */
@Component({
  selector: 'chat-attachment',
  imports: [TranslatePipe],
  template: `
    @for (entry of entries(); track entry.kind) {
      <button
        type="button"
        class="icon-button"
        [title]="entry.label | translate"
        [attr.aria-label]="entry.label | translate"
        (click)="onSelect(entry.kind)"
      >
        <i class="icon" aria-hidden="true">{{ entry.icon }}</i>
        <span>{{ entry.label | translate }}</span>
      </button>
    }
    <input
      #image
      id="upload-image"
      type="file"
      hidden
      accept="image/jpeg,image/gif,image/png,video/mp4"
      (change)="close(image, kinds.Gallery)"
    />
    <input
      #pdf
      id="upload-document"
      type="file"
      hidden
      accept="application/pdf"
      (change)="close(pdf, kinds.Documents)"
    />
  `,
  styles: `
    :host {
      display: flex;
    }
    :host(.icons) span {
      display: none;
    }
    :host(:not(.icons)) button {
      flex: 1;
      gap: 4px;
      block-size: auto;
      padding-block: 4px;
      color: var(--ink-second);
      font-size: 12px;
    }
    :host(:not(.icons)) .icon {
      box-sizing: content-box;
      padding: 12px;
      border-radius: 50%;
      background: var(--chip);
      color: var(--brand);
      font-size: 24px;
    }
  `,
})
export class ChatAttachmentComponent {
  /**
   * The default is read once, when the component is created. If a parent sets another type,
   * entries is worked out again.
   */
  readonly accountType = input(getAccountType());
  /** Emits undefined if the user cancels. */
  readonly onSelectAttachment = output<AttachmentChoice | undefined>();

  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  private readonly imageInput = viewChild.required<ElementRef<HTMLInputElement>>('image');
  private readonly pdfInput = viewChild.required<ElementRef<HTMLInputElement>>('pdf');
  protected readonly kinds = ChatAttachmentTypeEnum;
  /** Agencies without properties can't attach any. */
  protected readonly entries = computed(() =>
    ENTRIES.filter(({ kind }) => kind !== Properties || hasProperties(this.accountType())),
  );

  /**
   * Gallery and Documents share the last branch, so a new kind needs its own test before it, or it
   * would open the PDF input. The input is clicked within the user's own click, because browsers
   * open a file dialog only in response to a user's action.
   */
  protected onSelect(kind: ChatAttachmentTypeEnum): void {
    if (kind === Camera) void this.#takePhoto();
    else if (kind === Properties) void this.#searchProperty();
    else if (kind === Contacts) void this.#searchContact();
    else (kind === Gallery ? this.imageInput() : this.pdfInput()).nativeElement.click();
  }

  /**
   * The accept attribute is only a hint for the file dialog, so the type is checked again with
   * FILE_KINDS. A text/plain file, for example, gives a notice and no event.
   */
  protected close(input: HTMLInputElement, type: typeof Gallery | typeof Documents): void {
    // Read before the reset below, which also empties the input's list of files.
    const item = input.files?.[0];
    // Allow the user to pick the same file again.
    input.value = '';
    if (!item) return;
    if (FILE_KINDS[item.type]) this.onSelectAttachment.emit({ type, item });
    else this.#notices.error('chat_unsupported_type');
  }

  async #takePhoto(): Promise<void> {
    const item = await this.#navigation.push('ChatCameraPage');
    // Without a photo, the empty result itself is emitted, so the receiver still hears that the
    // camera was closed.
    this.onSelectAttachment.emit(item && { type: Camera, item });
  }

  async #searchProperty(): Promise<void> {
    const asked = { multiSelect: false, showFilter: true, showNetworkProperties: false };
    // The dialog may give one property, a list or nothing. Wrapping and flattening always yields a
    // list: nothing becomes [] and leaves item undefined, while [a, b] stays as it is and only a
    // is used.
    const [item] = [(await this.#navigation.openModal('SearchProperties', asked, SLIM)) ?? []].flat();
    if (item) this.onSelectAttachment.emit({ type: Properties, item });
  }

  async #searchContact(): Promise<void> {
    const found = await this.#navigation.openModal('SearchModalComponent', { searchOption: 'contact' }, SLIM);
    // Flattened like the properties above. A cancelled search gives an empty list, so no event
    // follows.
    const [item] = [found ?? []].flat();
    if (item) this.onSelectAttachment.emit({ type: Contacts, item });
  }
}
