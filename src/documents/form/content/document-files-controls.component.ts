/*
 * Shows what a document consists of and lets the user add, open, edit, share and remove its files.
 * Listed files take precedence: texts appear only while there are none. The draft holds the
 * document, and the computed values here decide from it what the template offers. Changes to files
 * go through DocumentFiles, which writes them back to the draft, so the list follows without
 * further steps. Forms and menus open through Navigation, and their results are handled here.
 */
import { Component, computed, inject } from '@angular/core';
import { SMALL } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { copyToClipboard } from '#core/utils/app-utils';
import { LeaseFileItemControlsComponent } from '#financial/inputs/lease-file-item-controls.component';
import { Device } from '#platform/device/device';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { InputFileComponent } from '#widgets/pictures/input-file.component';
import { PopoverMenuComponent } from '#widgets/popovers/popover-menu.component';
import type { DocumentFile } from '../../document';
import { documentKinds } from '../../document-kinds';
import { DocumentDraft } from '../document-draft.service';
import { isElectronic, isInUse } from '../document-rules';
import { DocumentFiles } from './document-files.service';
import { DocumentTextTemplateControlsComponent } from './document-text-template-controls.component';
import { wholeAddress } from './file-address';

/** The file types that the signature service accepts. */
const SIGNABLE = '.pdf,.doc,.docx,.odt,image/jpeg,image/png';

/** The document's content: one file or several texts. Filed documents take any number of files. */
@Component({
  selector: 'document-files-controls',
  imports: [
    DocumentTextTemplateControlsComponent,
    FormSectionComponent,
    InputFileComponent,
    LeaseFileItemControlsComponent,
  ],
  template: `
    @let document = draft.document();
    @let editable = draft.editContentPermitted();
    <form-section
      heading="attached_document"
      actionIcon="link"
      [action]="editable && many() ? 'document_add_link' : ''"
      (act)="editLink()"
    >
      @if (!files().length) {
        @for (text of document.text_templates; track $index) {
          @if (isInUse(text) || (editable && !many())) {
            <document-text-template-controls
              [documentTextTemplate]="text"
              [index]="$index"
              [lastTemplate]="$last"
              [readonly]="!editable"
            />
          }
        }
      }
      @if (editable && (many() || isBlank())) {
        <input-file [multipleFiles]="many()" [fileType]="fileType()" (fileHandle)="onFileHandle($event)" />
      }
      @for (file of files(); track $index) {
        <document-file-item-controls
          [leaseFile]="file"
          (showMenu)="showMenu($event.event, file)"
          (open)="openFile(file)"
        />
      }
    </form-section>
  `,
  styles: 'form-section { grid-template-columns: minmax(0, 1fr) }',
  host: { '[hidden]': '!draft.editContentPermitted() && isBlank()' },
})
export class DocumentFilesControlsComponent {
  protected readonly draft = inject(DocumentDraft);
  readonly #files = inject(DocumentFiles);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #device = inject(Device);

  protected readonly isInUse = isInUse;
  /**
   * Depends on the document's kind alone. It switches the link action on, lets the file input take
   * several files and hides texts that aren't in use.
   */
  protected readonly many = computed(() => documentKinds[this.draft.document().document_type].isFiled);
  protected readonly fileType = computed(() => (isElectronic(this.draft.document()) ? SIGNABLE : 'application/all'));
  /** Services may send an entry without a file. */
  protected readonly files = computed(() => this.draft.document().files.filter(({ file_type }) => file_type));
  /**
   * Blank means neither a listed file nor a text in use. An editable document then offers the file
   * input, while one that can't be edited hides this whole component.
   */
  protected readonly isBlank = computed(
    () => !this.files().length && !this.draft.document().text_templates.some(isInUse),
  );

  /**
   * Nothing waits for the uploads: each puts its own entry in the list and turns a failed transfer
   * into an entry with status 'error'. If three files are dropped where one is accepted, only the
   * first is uploaded.
   */
  protected onFileHandle(picked: readonly File[]): void {
    // Users can drop several files even where only one is accepted.
    for (const file of this.many() ? picked : picked.slice(0, 1)) void this.#files.upload(file);
  }

  /**
   * The url is '' during an upload and after a failed one, so there is nothing to open yet.
   */
  protected openFile({ url }: DocumentFile): void {
    if (url) this.#device.openInSystem(wholeAddress(url));
  }

  protected async showMenu(event: Event, file: DocumentFile): Promise<void> {
    // Read once, so the menu shows what was possible when it opened, even if the draft changes
    // while it is open.
    const [editable, isThere] = [this.draft.editContentPermitted(), !!file.url];
    const ofLease = !!this.draft.document().lease;
    const items = [
      { name: 'view', icon: 'visibility', enabled: isThere, run: () => this.openFile(file) },
      { name: 'try_again', icon: 'refresh', enabled: !isThere, run: () => this.#files.uploadAgain(file) },
      { name: 'edit', icon: 'edit', enabled: editable && file.file_type === 'link', run: () => this.editLink(file) },
      { name: 'share', icon: 'share', enabled: isThere && ofLease, run: () => this.#share(file) },
      { name: 'remove', icon: 'delete', enabled: editable, run: () => this.#files.replace(file) },
    ].filter(({ enabled }) => enabled);
    // The popover yields the chosen item, or nothing if the user picks none; then no action runs.
    await (await this.#navigation.openPopover(PopoverMenuComponent, { items }, { event }))?.run();
  }

  /**
   * Without a file, as from the section's link action, the form adds a link; with one, it edits
   * that link. The form's code is loaded on first use.
   */
  protected async editLink(documentFile?: DocumentFile): Promise<void> {
    const { DocumentFileFormComponent } = await import('./document-file-form.component');
    const edited = await this.#navigation.openModal(DocumentFileFormComponent, { documentFile }, SMALL);
    if (!edited) return;
    // The address without its leading scheme serves as the name. The entry is built from scratch,
    // so no other field of an edited link is kept.
    const link = { name: edited.url.replace(/^https?:\/\//i, ''), file_type: 'link', url: edited.url };
    // The link keeps its place in the list. Entries are compared by identity, so documentFile has
    // to be the very object from the draft, not a copy.
    if (documentFile) this.#files.replace(documentFile, link);
    else this.#files.add(link);
  }

  async #share({ name, file_type, size = '', url }: DocumentFile): Promise<void> {
    const { LeaseFileShareComponent } = await import('./lease-file-share.component');
    // The document's name becomes the suggested description, which the user can change in the
    // form.
    const { name: description, contacts } = this.draft.document();
    const leaseFile = { name, file_type, size, description };
    const shared = await this.#navigation.openModal(LeaseFileShareComponent, { leaseFile }, SMALL);
    if (!shared) return;
    const defaultMessage = `${shared.description}\n${wholeAddress(url)}`;
    // Copying ends here. Any other value of share_by goes on to the WhatsApp form, so a further
    // way of sharing needs a branch of its own.
    if (shared.share_by === 'copy') {
      await copyToClipboard(defaultMessage);
      return this.#notices.show('document_file_link_copied');
    }
    // Takes the first contact who isn't a user of the agency. It is undefined if there is none,
    // and the form opens all the same.
    const contact = contacts.find(({ contact_type }) => contact_type !== 'user');
    const options = { style: 'whatsapp-sharing-size' };
    await this.#navigation.openModal('WhatsAppSendComponent', { contact, defaultMessage }, options);
  }
}
