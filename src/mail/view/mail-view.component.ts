/*
 * Shows one e-mail with its people and history, and runs the actions on it. The view hangs on
 * `details`, which is built from a modal's inputs or read when `userEmailKey` changes. Updates
 * pass through `#ask`, which reports failures; after a move or deletion the view is closed or its
 * host told, while a changed link is read again from the server. On desktop an answer is written
 * in a draft that is kept under the e-mail's key, elsewhere in a modal. Dialogs and requests take
 * time, so link results are checked against the current key.
 */
import { NgTemplateOutlet } from '@angular/common';
import {
  booleanAttribute,
  Component,
  computed,
  DestroyRef,
  effect,
  type ElementRef,
  inject,
  input,
  linkedSignal,
  output,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom, type Observable } from 'rxjs';
import { CalendarItemTypeEnum } from '#calendar/calendar-enums';
import { contactName, type ContactSummary } from '#contacts/contact';
import { Dates } from '#core/dates/dates.service';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { screenType, ScreenType } from '#core/environment/screen-type';
import { download } from '#core/files/image-file-utils';
import { LARGE_FORM, SLIM_FORM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { LocalizedDatePipe } from '#core/pipes/localized-date.pipe';
import { RequestError } from '#core/requests/request-error';
import { CurrentUserService } from '#core/user/current-user.service';
import { saveFile } from '#platform/device/save-file';
import { DetailsBarComponent } from '#widgets/details/details-bar.component';
import { PageBackButtonComponent } from '#widgets/display/page-back-button.component';
import { STANDARD_TOOLBAR } from '#widgets/editor/toolbars';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { PopoverMenuComponent } from '#widgets/popovers/popover-menu.component';
import { type DraftStart, MailDraft } from '../compose/mail-draft';
import { MailWriterComponent } from '../compose/mail-writer.component';
import { type Email, type EmailAction, type EmailAttachment, type EmailDetails, isSent } from '../email';
import { EmailBodyComponent } from '../inputs/email-body.component';
import { hasAddress } from '../inputs/recipient';
import type { MailConfig } from '../mail-config';
import { MailService } from '../mail.service';
import { AnswerDrafts } from './answer-drafts.service';
import { AnswerStarts } from './answer-starts.service';
import type { AnswerType } from './mail-answers';
import { menuOf } from './mail-menu';
import { MailLinks } from './mail-links.service';
import { recipientsOf, senderOf } from './mail-people';

/**
 * `as const` keeps the literal types, so that each entry fits `AnswerType`.
 */
const ANSWERS = ['reply', 'reply_all', 'forward'] as const;

/** Shows an e-mail with its actions. Beside the mailbox it reads the e-mail by its key; a modal passes it in. */
@Component({
  selector: 'mail-view',
  imports: [
    DetailsBarComponent,
    EmailBodyComponent,
    LocalizedDatePipe,
    MailWriterComponent,
    NgTemplateOutlet,
    PageBackButtonComponent,
    PageHeaderComponent,
    TranslatePipe,
  ],
  providers: [AnswerStarts, LocalizedDatePipe],
  templateUrl: './mail-view.component.html',
  styleUrl: './mail-view.component.css',
})
export class MailViewComponent {
  /**
   * Each new key makes the first effect read that e-mail. It stays unset if `emailData` supplies
   * the e-mail.
   */
  readonly userEmailKey = input<string>();
  readonly emailData = input<Email>();
  readonly emailHistory = input<Email[]>();
  readonly emailContact = input<EmailDetails['contact']>();
  readonly emailDeliveredContacts = input<EmailDetails['delivered_contacts']>();
  readonly emailCcContacts = input<EmailDetails['cc_contacts']>();
  readonly emailBccContacts = input<EmailDetails['bcc_contacts']>();
  readonly userMailConfig = input<MailConfig>();
  /**
   * Decides how a finished action ends: a host hears of it through `refreshList` or `mailDeleted`,
   * otherwise the screen closes.
   */
  readonly pageEmail = input(false, { transform: booleanAttribute });
  readonly readOnly = input(false);
  /**
   * Emitted after a read by key, but not for an e-mail that was passed in or read again after a
   * change of its links.
   */
  readonly mailShowing = output<Email>();
  readonly mailDeleted = output<Email>();
  /** The e-mail was moved or marked, so the host closes it. */
  readonly refreshList = output<true>();
  readonly closeDetailsEmitter = output();

  readonly #mails = inject(MailService);
  readonly #answers = inject(AnswerStarts);
  readonly #links = inject(MailLinks);
  /**
   * Comes from outside, unlike `AnswerStarts`, which is provided here and ends with this view.
   */
  readonly #drafts = inject(AnswerDrafts);
  readonly #navigation = inject(Navigation);
  readonly #screen = inject(Screen);
  readonly #notices = inject(NoticeService);
  readonly #dialogs = inject(Dialogs);
  readonly #users = inject(CurrentUserService);
  readonly #dates = inject(Dates);
  readonly #life = inject(DestroyRef);
  /**
   * Set by `writeAnswer` and cleared by the second effect, so a new answer gets the focus once,
   * and a kept draft that shows up again with its e-mail doesn't take it.
   */
  #answerIsNew = false;
  protected readonly writer = viewChild<Pick<MailWriterComponent, 'draft' | 'focus' | 'sending'>>('writer');
  protected readonly answerBox = viewChild<ElementRef<HTMLElement>>('answerBox');
  protected readonly answers = ANSWERS;
  protected readonly toolbar = STANDARD_TOOLBAR;
  protected readonly loadingLinkDeals = this.#links.loadingLinkDeals;
  protected readonly nameOf = contactName;
  /**
   * Raising this number makes the first effect read the same key again.
   */
  protected readonly attempt = signal(0);
  protected readonly failure = signal('');
  /**
   * Writable, because replies from the server are put in here too. A change of the inputs it reads
   * replaces such a reply. Missing lists become empty, so the rest of the class needs to handle
   * only the case without an e-mail.
   */
  protected readonly details = linkedSignal((): EmailDetails | undefined => {
    const email = this.emailData();
    return (
      email && {
        email,
        email_history: this.emailHistory() ?? [],
        contact: this.emailContact() ?? null,
        delivered_contacts: this.emailDeliveredContacts() ?? [],
        cc_contacts: this.emailCcContacts() ?? [],
        bcc_contacts: this.emailBccContacts() ?? [],
      }
    );
  });
  protected readonly onDesktop = computed(() => screenType() === ScreenType.desktop);
  /**
   * Stays equal when `details` is replaced for the same e-mail, for instance after linking a deal,
   * so `unfolded` isn't reset then.
   */
  readonly #key = computed(() => this.details()?.email.user_mail_key ?? '');
  protected readonly infoToggle = linkedSignal({
    source: this.#key,
    computation: () => !!this.details()?.email.original_message?.url,
  });
  protected readonly unfolded = linkedSignal({ source: this.#key, computation: () => '' });
  protected readonly draft = computed(() => this.#drafts.of(this.#key()));
  protected readonly sentView = computed(() => !!this.details() && isSent(this.details()!.email));
  /**
   * Tells only what the user may do. It is also true before an e-mail has loaded, unless
   * `readOnly` is set.
   */
  protected readonly mayFile = computed(() => !this.readOnly() && !this.details()?.email.of_others);
  /**
   * The status alone isn't enough: a sent e-mail from an address other than the user's doesn't
   * count.
   */
  protected readonly isMine = computed(
    () =>
      this.sentView() &&
      hasAddress([this.#users.user()?.profile.email ?? ''], this.details()!.email.received_from[0] ?? ''),
  );
  /** Lets a long address break at its "@" instead of before its last letter. */
  protected readonly breakable = (text: string): string => text.replace('@', '@\u200B');
  /**
   * This and `recipients` need `details` to be set. A computed runs when it is first read, so the
   * template must not read them earlier.
   */
  protected readonly receivedFrom = computed(() => senderOf(this.details()!));
  protected readonly recipients = computed(() => recipientsOf(this.details()!));
  /**
   * Lets only web addresses through. One with another scheme, such as `javascript:`, gives
   * undefined.
   */
  protected readonly originalMessage = computed(
    () => /^https?:.*/i.exec(this.details()?.email.original_message?.url ?? '')?.[0],
  );

  constructor() {
    // Hands over the query itself rather than its value, so a later read gets the writer of that
    // moment.
    this.#drafts.writer = this.writer;
    effect((onCleanup) => {
      const key = this.userEmailKey();
      // Read only to make the effect depend on it.
      this.attempt();
      // Without a key the details come from the inputs, and clearing them below would empty the
      // view.
      if (!key) return;
      // Takes the previous e-mail away, so that no action can hit it while the next one loads.
      this.details.set(undefined);
      this.failure.set('');
      // Signals that are read while subscribing would otherwise become triggers of this effect.
      const load = untracked(() =>
        this.#mails.getEmail(key).subscribe({
          next: (details) => {
            this.details.set(details);
            this.mailShowing.emit(details.email);
          },
          error: (error: unknown) =>
            this.failure.set(RequestError.from(error).status === 404 ? 'email_not_found' : 'error_get_email'),
        }),
      );
      // Drops a slow reply for the previous key, which would replace the e-mail that is now shown.
      // This also runs when the view is destroyed.
      onCleanup(() => load.unsubscribe());
    });
    effect(() => {
      const writer = this.writer();
      // The writer also appears when the user returns to an e-mail with a draft. The flag tells
      // that case from a new answer.
      if (!writer || !this.#answerIsNew) return;
      this.#answerIsNew = false;
      // Waits for the next frame, so that the new writer is in the page before it is focused. With
      // `nearest`, a box that is already in view doesn't move.
      requestAnimationFrame(() => {
        writer.focus();
        this.answerBox()?.nativeElement.scrollIntoView({ block: 'nearest' });
      });
    });
  }

  /**
   * Returns a pattern, not a date: in 2024 an e-mail from 2024 gets `dd MMM`, and one from 2023
   * gets `dd MMM yyyy`.
   */
  protected shortDate({ received_at }: Email): string {
    return this.#dates.format(received_at, 'yyyy') === this.#dates.today().slice(0, 4) ? 'dd MMM' : 'dd MMM yyyy';
  }

  protected async showSubmenu({ email, contact }: EmailDetails, element: HTMLElement): Promise<void> {
    const entries = menuOf(email, contact);
    const items = entries.map(({ name, icon }) => ({ name, icon, enabled: true }));
    const place = { element, style: 'mail-items-menu' };
    const chosen = await this.#navigation.openPopover(PopoverMenuComponent, { items }, place);
    // If the menu was closed without a choice, `does` is undefined and none of the branches runs.
    const does = entries.find(({ name }) => name === chosen?.name)?.does;
    // `forward` and `delete` aren't changes of the e-mail and have their own methods, and
    // unlinking asks first. What remains goes to the server as it is.
    if (does === 'forward') await this.compose(email, does);
    else if (does === 'delete') await this.#deleteEmail(email);
    else if (does === 'unlink_contact' || does === 'unlink_deal') await this.#unlink(email, does);
    else if (does) await this.#updateEmail(email, does);
  }

  /** Opens the contact of an address, or offers to link one. */
  protected async openContact(
    email: Email,
    address: string,
    contact: ContactSummary | null | undefined,
    element: HTMLElement,
  ): Promise<void> {
    // A contact without a code counts as not linked. A linked one opens as a lead if it has both
    // tags, and with neither tag nothing opens.
    if (!contact?.code) {
      // `delivered_name` is read at the position the address has in `delivered_to`. For a cc
      // address that is -1, so the name is undefined.
      const at = email.delivered_to.indexOf(address);
      const name = address === email.received_from[0] ? email.received_from_name[0] : email.delivered_name[at];
      const chosen = await this.#links.chooseContact({ address, name }, element);
      if (chosen) await this.#updateEmailLink(email, this.#mails.updateEmail(email, 'link_contact', chosen));
    } else if (contact.tags?.includes('lead')) await this.#navigation.push('leads-page', { code: contact.code });
    else if (contact.tags?.includes('contact'))
      await this.#navigation.push('contacts-page', { show: `${contact.type}-${contact.code}` });
  }

  protected async linkDeal({ email, contact }: EmailDetails): Promise<void> {
    // Called after the contact's deals have been read, when the view may be gone or show another
    // e-mail.
    const isOpen = (): boolean => !this.#life.destroyed && this.#key() === email.user_mail_key;
    const deal = await this.#links.chooseDeal(contact, isOpen);
    // The deal travels in a copy of the e-mail, so the view doesn't show it before the server has
    // accepted it.
    if (deal) await this.#updateEmailLink(email, this.#mails.updateEmail({ ...email, deal }, 'link_deal'));
  }

  protected openDeal(deal_id: string): void {
    void this.#navigation.push('deal/details', { deal_id });
  }

  protected addCalendarItem({ email: { deal, subject }, contact }: EmailDetails): void {
    const params = { itemType: CalendarItemTypeEnum.task, contact, deal, title: subject };
    void this.#navigation.openModal('CalendarItemFormComponent', params, SLIM_FORM);
  }

  protected async downloadAttachment({ name, url }: EmailAttachment): Promise<void> {
    try {
      saveFile(await download(url), name);
    } catch {
      this.#notices.error('mail_download_error');
    }
  }

  /**
   * Opens the answer in a modal. Forwarding from the menu comes here on desktop too.
   */
  protected async compose(email: Email, type: AnswerType): Promise<void> {
    const start = await this.#answer(email, type);
    await this.#navigation.openModal('SendEmailComponent', start, LARGE_FORM);
  }

  protected async writeAnswer(email: Email, type: AnswerType): Promise<void> {
    if (!this.onDesktop()) return this.compose(email, type);
    const draft = new MailDraft(await this.#answer(email, type));
    // Must be set before the draft, because the writer that the draft brings up triggers the
    // effect that reads this flag.
    this.#answerIsNew = true;
    // Preparing the answer takes time, so the draft is stored under the key of the answered
    // e-mail, whichever is shown by now.
    this.#drafts.set(email.user_mail_key, draft);
  }

  protected onSent({ user_mail_key }: Email): void {
    this.#drafts.set(user_mail_key, undefined);
  }

  protected async discard({ user_mail_key }: Email): Promise<void> {
    const question = { title: 'mail_discard_answer', yes: 'discard', no: 'keep_editing', danger: true };
    // An unchanged draft goes without a question. If the user declines, the draft stays.
    if (!this.draft()?.isChanged() || (await this.#dialogs.confirm(question)))
      this.#drafts.set(user_mail_key, undefined);
  }

  #answer(email: Email, type: AnswerType): Promise<DraftStart> {
    return this.#answers.start(email, type, { contact: this.details()?.contact, config: this.userMailConfig() });
  }

  async #updateEmail(email: Email, action: EmailAction): Promise<void> {
    // `#ask` has already told the user of a failure, and the e-mail stays open.
    if (!(await this.#ask(this.#mails.updateEmail(email, action)))) return;
    if (this.pageEmail()) this.refreshList.emit(true);
    else this.#screen.close();
  }

  async #deleteEmail(email: Email): Promise<void> {
    if (!(await this.#ask(this.#mails.deleteEmail(email.user_mail_key)))) return;
    if (this.pageEmail()) this.mailDeleted.emit(email);
    else this.#screen.close();
  }

  async #unlink(email: Email, action: 'unlink_contact' | 'unlink_deal'): Promise<void> {
    // The action serves as a translation key as well: `unlink_deal` needs the texts `unlink_deal`
    // and `sure_unlink_deal`.
    if (await this.#dialogs.confirm({ title: action, message: `sure_${action}`, yes: 'ok', no: 'cancel' }))
      await this.#updateEmailLink(email, this.#mails.updateEmail(email, action));
  }

  /** Shows a changed link only after the server has saved it. */
  async #updateEmailLink({ user_mail_key }: Email, request: Observable<unknown>): Promise<void> {
    if (!(await this.#ask(request))) return;
    // The link is saved by now, so a failed read gets a notice of its own and leaves the old
    // details in place. A reply for an e-mail that is no longer shown is dropped.
    const details = await firstValueFrom(this.#mails.getEmail(user_mail_key)).catch(() => undefined);
    if (!details) this.#notices.error('error_get_email');
    else if (this.#key() === user_mail_key) this.details.set(details);
  }

  /**
   * Returns whether the request succeeded instead of throwing, so callers can simply stop on
   * false. A request that completes without a value counts as failed too, since `firstValueFrom`
   * then rejects.
   */
  async #ask(request: Observable<unknown>): Promise<boolean> {
    try {
      await this.#dialogs.during(firstValueFrom(request));
      return true;
    } catch {
      this.#notices.error('email_update_error');
      return false;
    }
  }
}
