import {
  afterNextRender,
  Component,
  computed,
  type ElementRef,
  inject,
  Injector,
  input,
  output,
  signal,
  viewChild,
  viewChildren,
} from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { TranslateUtils } from '#core/language/translate-utils';
import { LARGE, MEDIUM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { findRefusal } from '#core/requests/find-refusal';
import { RequestError } from '#core/requests/request-error';
import { DealService } from '#deals/deal.service';
import { PropertyPicker } from '#properties/inputs/property-picker.service';
import { FileManagerService } from '#site/files/file-manager.service';
import { SeparateLineComponent } from '#widgets/display/separate-line.component';
import { RichEditorComponent } from '#widgets/editor/rich-editor.component';
import type { EditorToolbar } from '#widgets/editor/toolbars';
import { MailSearchComponent } from '../inputs/mail-search.component';
import type { RecipientChange, RecipientKind } from '../inputs/recipient';
import { MailService } from '../mail.service';
import { mailRefusals } from '../server-refusals';
import { type TextTemplatesParams, TextTemplateViewTypeEnum } from '../text-template';
import { TextTemplateService } from '../text-template.service';
import { MailAttachmentsComponent } from './mail-attachments.component';
import type { MailDraft } from './mail-draft';
import { MailEditorToolbarComponent } from './mail-editor-toolbar.component';
import { MailPropertyItemComponent } from './mail-property-item.component';
import { fileAsMarkup, maySeeSiteFiles } from './site-files';
import { MAIL_TOOLBAR } from './toolbars';

const TEMPLATES: TextTemplatesParams = {
  pageOrigin: 'emails',
  transform: true,
  viewType: TextTemplateViewTypeEnum.list,
  excludeTabs: ['system', 'lease', 'invoice', 'digital_real_estate', 'whatsapp'],
};
const REFUSALS = {
  mailAccountInactive: 'mail_account_inactive',
  mailAddressInvalid: 'email_invalid_address',
  mailTooLarge: 'email_too_large',
  mailDealIsGone: 'deal_not_found',
};
const FAILED = 'email_send_error';

/**
 * Writes and sends an e-mail, in the compose modal and below an open e-mail. All input is stored in the draft. A host
 * with several drafts renders one component for each.
 */
@Component({
  selector: 'mail-writer',
  imports: [
    MailAttachmentsComponent,
    MailEditorToolbarComponent,
    MailPropertyItemComponent,
    MailSearchComponent,
    RichEditorComponent,
    SeparateLineComponent,
    TranslatePipe,
  ],
  templateUrl: './mail-writer.component.html',
  styleUrl: './mail-writer.component.css',
})
export class MailWriterComponent {
  readonly draft = input.required<MailDraft>();
  /** False until the signature has been added. */
  readonly ready = input(true);
  readonly toolbar = input<EditorToolbar>(MAIL_TOOLBAR);
  /**
   * Whom an answer below an e-mail is for. It has no fields for its subject and deal, nor for recipients, unless it is
   * forwarded.
   */
  readonly addressee = input<string>();
  /** Emits the key of the sent e-mail. */
  readonly sent = output<string>();
  /** The user wants to discard the draft. The host asks for confirmation if it was changed. */
  readonly discard = output<void>();
  readonly sending = signal(false);

  readonly #navigation = inject(Navigation);
  readonly #mails = inject(MailService);
  readonly #texts = inject(TranslateUtils);
  readonly #notices = inject(NoticeService);
  readonly #templates = inject(TextTemplateService);
  readonly #deals = inject(DealService);
  readonly #properties = inject(PropertyPicker);
  readonly #injector = inject(Injector);
  protected readonly editor = viewChild(RichEditorComponent);
  protected readonly searches = viewChildren(MailSearchComponent);
  protected readonly chosen = viewChild<ElementRef<HTMLElement>>('chosen');

  protected readonly formatting = signal(true);
  protected readonly upload = inject(FileManagerService).uploadPicture;
  readonly #rules = inject(PermissionStoreService).rules;
  protected readonly filesButton = computed(() =>
    maySeeSiteFiles(this.#rules()) ? { icon: './assets/icon/perm_media.svg', name: 'mail_site_files' } : undefined,
  );
  protected readonly isAnswer = computed(() => this.addressee() !== undefined);
  protected readonly kinds = computed((): RecipientKind[] => {
    if (this.isAnswer() && this.draft().isAddressed) return [];
    return this.draft().expanded() ? ['to', 'cc', 'bcc'] : ['to'];
  });
  protected readonly known = computed(() => {
    const contact = this.draft().contact();
    return contact?.name ? [contact] : [];
  });

  /** Focuses the recipient while there is none, and the text otherwise. */
  focus(): void {
    if (this.draft().addresses('to').length) this.focusText();
    else this.searches()[0]?.setFocus();
  }

  async openTextTemplate(options?: TextTemplatesParams): Promise<void> {
    const draft = this.draft();
    const transformLink = draft.transformLink();
    const params = options ?? { ...TEMPLATES, ...(transformLink && { transformLink }) };
    const template = await this.#navigation.openModal('settings/text-templates', params, LARGE);
    if (template) draft.useTemplate(template);
  }

  protected focusText(): void {
    this.editor()?.focus();
  }

  protected expand(): void {
    this.draft().expanded.set(true);
    afterNextRender(() => this.searches()[1]?.setFocus(), { injector: this.#injector });
  }

  protected insertEmail(change: RecipientChange, kind: RecipientKind): void {
    if (!this.draft().insertEmail(change, kind)) return;
    void this.#getDeal(this.draft());
    void this.#refill(this.draft());
  }

  protected removeEmail(change: RecipientChange, kind: RecipientKind): void {
    const draft = this.draft();
    const { deal } = draft.email();
    if (!draft.removeEmail(change, kind)) return;
    // An answer below its e-mail has no field to choose the deal again.
    if (this.isAnswer()) draft.set({ deal });
    if (draft.contact()) void this.#getDeal(draft);
    void this.#refill(draft);
  }

  protected async searchDeal(): Promise<void> {
    const draft = this.draft();
    const params = {
      contact_id: draft.contact()?.db_id ?? '',
      contact_type: draft.contact()?.type ?? '',
      showAddButton: true,
    };
    const deal = await this.#navigation.openModal('DealSearchComponent', params, MEDIUM);
    if (deal) draft.set({ deal: { db_key: deal.db_key, title: deal.title } });
  }

  protected async searchProperty(): Promise<void> {
    const draft = this.draft();
    const property = await this.#properties.pickOne({ showFilter: true });
    if (!property) return;
    draft.addProperties([property]);
    afterNextRender(() => this.chosen()?.nativeElement.scrollIntoView({ block: 'nearest' }), {
      injector: this.#injector,
    });
    await this.#refill(draft);
  }

  protected onRemoveProperty(index: number): void {
    this.draft().emailProperties.update((properties) => properties.toSpliced(index, 1));
    void this.#refill(this.draft());
  }

  protected onAddAttachment(added: readonly File[]): void {
    this.draft().attachments.update((files) => [...files, ...added]);
  }

  protected onRemoveAttachment(index: number): void {
    this.draft().attachments.update((files) => files.toSpliced(index, 1));
  }

  protected async openFileManager(): Promise<void> {
    const file = await this.#navigation.openModal('FileManagerComponent', { singleFile: true }, LARGE);
    if (file) this.editor()?.insert(fileAsMarkup(file));
  }

  protected async onClickSendButton(): Promise<void> {
    if (this.sending() || !this.#check()) return;
    const draft = this.draft();
    this.sending.set(true);
    // Dismiss the notices of the last try.
    for (const { id, text } of this.#notices.notices())
      if ([...Object.values(REFUSALS), FAILED].includes(text)) this.#notices.dismiss(id);
    try {
      // The editor has removed a picture that couldn't be uploaded. Let the user decide whether to send without it.
      if ((await this.editor()?.settled()) === false) return;
      const email = draft.toSend(this.#texts.getTranslation('no_subject'));
      const { message, db_key } = await firstValueFrom(this.#mails.sendEmail(email, draft.attachments()));
      this.#notices.show(message);
      this.sent.emit(db_key);
    } catch (error) {
      const { status, message } = RequestError.from(error);
      const known = status === 413 ? 'email_too_large' : findRefusal(message, mailRefusals, REFUSALS, { exact: true });
      this.#notices.error(known ?? FAILED, { duration: 6000 });
    } finally {
      this.sending.set(false);
    }
  }

  /** Returns whether the e-mail can be sent. Otherwise shows why and focuses the incomplete field. */
  #check(): boolean {
    const unfinished = this.searches().find((search) => !search.takeTyped());
    const fault = this.draft().fault();
    if (fault === 'email_body_missing') this.focusText();
    else if (unfinished || fault) (unfinished ?? this.searches()[0])?.setFocus();
    if (fault) this.#notices.error(fault);
    return !fault && !unfinished;
  }

  /**
   * Fills an untouched template in again after the contact or the property has changed. Without a contact, their fields
   * are empty again.
   */
  async #refill(draft: MailDraft): Promise<void> {
    const [template, link] = [draft.untouchedTemplate(), draft.transformLink()];
    if (!template) return;
    try {
      const filled = await firstValueFrom(
        this.#templates.getTextTemplateTransformed(template.db_id, link ?? {}, template.group_name),
      );
      if (link === draft.transformLink()) draft.refillTemplate(filled);
    } catch (key) {
      this.#notices.error(key as string);
    }
  }

  /** Links the contact's deal in progress if there is only one. An answer has no field that would show it. */
  async #getDeal(draft: MailDraft): Promise<void> {
    if (this.isAnswer()) return;
    const contact = draft.contact()!;
    const query = { contact_id: contact.db_id!, contact_type: contact.type, status: 'in progress' } as const;
    const found = await firstValueFrom(this.#deals.searchDeals(query)).catch(() => undefined);
    const deal = found?.count === 1 ? found.deals[0] : undefined;
    if (!deal || draft.contact() !== contact || draft.email().deal) return;
    draft.set({ deal: { db_key: deal.db_key, title: deal.title } });
  }
}
