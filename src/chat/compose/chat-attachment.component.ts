import { Component, computed, inject, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { FoundContact } from '#contacts/inputs/found-contact.component';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { getAccountType } from '#core/user/current-agency';
import { CurrentUserService } from '#core/user/current-user.service';
import type { Property } from '#properties/property';
import { FILE_KINDS, type FileToSend } from './compose-rules';

/** What can go with a message. */
@Component({
  selector: 'chat-attachment',
  imports: [TranslatePipe],
  template: `
    <button type="button" class="icon-button " [attr.aria-label]="'camera' | translate" (click)="takePhoto()">
      <i class="icon" aria-hidden="true">camera_alt</i>
    </button>
    <button type="button" class="icon-button " [attr.aria-label]="'gallery' | translate" (click)="image.click()">
      <i class="icon" aria-hidden="true">image</i>
    </button>
    <button type="button" class="icon-button " [attr.aria-label]="'documents' | translate" (click)="pdf.click()">
      <i class="icon" aria-hidden="true">description</i>
    </button>
    @if (hasProperties()) {
      <button
        type="button"
        class="icon-button "
        [attr.aria-label]="'properties' | translate"
        (click)="searchProperty()"
      >
        <i class="icon" aria-hidden="true">home</i>
      </button>
    }
    <button type="button" class="icon-button " [attr.aria-label]="'contacts' | translate" (click)="searchContact()">
      <i class="icon" aria-hidden="true">person</i>
    </button>
    <input
      #image
      id="upload-image"
      type="file"
      hidden
      accept="image/jpeg,image/gif,image/png,video/mp4"
      (change)="picked(image, true)"
    />
    <input #pdf id="upload-document" type="file" hidden accept="application/pdf" (change)="picked(pdf, false)" />
  `,
})
export class ChatAttachmentComponent {
  readonly file = output<FileToSend>();
  readonly contact = output<FoundContact>();
  readonly property = output<Property>();

  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #user = inject(CurrentUserService).user;
  protected readonly hasProperties = computed(() => getAccountType(this.#user()?.profile) !== 'saas');

  protected async takePhoto(): Promise<void> {
    const { ChatCameraPage } = await import('./chat-camera.page');
    const photo = await this.#navigation.openModal(ChatCameraPage, {});
    if (photo) await this.#preview(photo);
  }

  protected async picked(input: HTMLInputElement, preview: boolean): Promise<void> {
    const file = input.files?.[0];
    input.value = '';
    if (!file) return;
    const kind = FILE_KINDS[file.type];
    if (!kind) this.#notices.error('chat_unsupported_type');
    else if (preview && kind !== 'document') await this.#preview(file);
    else this.file.emit({ file, description: '' });
  }

  protected async searchProperty(): Promise<void> {
    const found = await this.#navigation.openModal('SearchProperties', {
      multiSelect: false,
      showFilter: true,
      showNetworkProperties: false,
    });
    const [property] = [found ?? []].flat();
    if (property) this.property.emit(property);
  }

  protected async searchContact(): Promise<void> {
    const [contact] = [
      (await this.#navigation.openModal('SearchModalComponent', { searchOption: 'contact' })) ?? [],
    ].flat();
    if (contact) this.contact.emit(contact);
  }

  async #preview(file: File): Promise<void> {
    const { ChatMultimediaPage } = await import('./chat-multimedia.page');
    const confirmed = await this.#navigation.openModal(ChatMultimediaPage, { multimedia: file });
    if (confirmed) this.file.emit(confirmed);
  }
}
