/*
 * Shows the mail list and the opened e-mail side by side, with the selection held in the inputs
 * key and user_mail_key rather than in a field of its own. A click in the list goes to the split
 * page as new parameters, and the key derived from the inputs decides whether there is a details
 * pane. What happens to the e-mail in the view travels as a function through OpenMail, and the
 * subscription here runs it on this page's list. The mail configuration read at the start chooses
 * between the account prompt and the list.
 */
import { afterNextRender, Component, computed, inject, input, signal, viewChild } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { SLIM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { fetchAhead } from '#widgets/lists/fetch-ahead';
import { SplitPageComponent } from '#widgets/lists/split-page.component';
import { MailAccountPromptComponent } from '../account/mail-account-prompt.component';
import type { Email } from '../email';
import { MailAccountService } from '../mail-account.service';
import { type MailConfig, MailStatus } from '../mail-config';
import { AnswerDrafts } from '../view/answer-drafts.service';
import { MailViewComponent } from '../view/mail-view.component';
import { MailListComponent } from './mail-list.component';
import { OpenMail } from './open-mail.service';

/**
 * Resets both parameters at once. Since user_mail_key takes precedence over key, a leftover value
 * would keep the old e-mail open, so { ...NONE, key: 'b2' } also sets it to undefined.
 */
const NONE = { key: 'all', user_mail_key: undefined };

/** The user's mailbox beside the open e-mail, or the form for a mail account while there is none. */
@Component({
  selector: 'mails-page',
  imports: [MailAccountPromptComponent, MailListComponent, MailViewComponent, SplitPageComponent],
  providers: [AnswerDrafts],
  template: `
    @if (userMailConfig()?.status === '') {
      <mail-account-prompt (configure)="showAccountConfModal()" />
    } @else {
      <split-page
        emptyMessage="mail_not_selected"
        [class.without-details]="!userMailConfig() && !userEmailKey()"
        [list]="list"
        [details]="userEmailKey() ? details : undefined"
      />
    }
    <ng-template #list>
      <mail-list
        [openKey]="userEmailKey()"
        [userMailConfig]="userMailConfig()"
        (mailShow)="onMailShow($event)"
        (mailsEmpty)="onCloseDetails()"
        (configure)="showAccountConfModal()"
      />
    </ng-template>
    <ng-template #details>
      @defer (on immediate) {
        <mail-view
          pageEmail
          [userEmailKey]="userEmailKey()"
          [userMailConfig]="userMailConfig()"
          (mailShowing)="onMailShowing($event)"
          (mailDeleted)="onMailDeleted($event)"
          (refreshList)="onRefreshList()"
          (closeDetailsEmitter)="onCloseDetails()"
        />
      }
    </ng-template>
  `,
  styles: `
    /* Until the mail account is known. */
    .without-details {
      --list-pane: 100%;
    }
  `,
})
export class MailsPage {
  readonly key = input<string>();
  readonly user_mail_key = input<string>();

  readonly #accounts = inject(MailAccountService);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #drafts = inject(AnswerDrafts);
  readonly #open = inject(OpenMail);
  protected readonly panes = viewChild(SplitPageComponent);
  protected readonly mailList = viewChild(MailListComponent);
  protected readonly userMailConfig = signal<MailConfig | undefined>(undefined);
  /**
   * With user_mail_key 'a1' the result is 'a1', whatever key holds. Without it, key 'b2' gives
   * 'b2' and key 'all' gives undefined, which leaves the details pane out.
   */
  protected readonly userEmailKey = computed(
    () => this.user_mail_key() || (this.key() === 'all' ? undefined : this.key()),
  );

  constructor() {
    fetchAhead(() => [import('../view/mail-view.component')]);
    const screen = inject(Screen);
    // Put the e-mail that a push notification opened into the address, so that a reload shows it again.
    const key = screen.params()['user_mail_key'];
    if (key) afterNextRender(() => screen.setParams({ ...NONE, key }));
    // The subject belongs to a root service and outlives the page, so the subscription has to end
    // with it. While the account prompt is shown there is no list, and the change is dropped.
    this.#open.changes.pipe(takeUntilDestroyed()).subscribe((change) => {
      const list = this.mailList();
      if (list) change(list);
    });
    this.#accounts
      .getMailConfig()
      .pipe(takeUntilDestroyed())
      .subscribe({
        next: (config) => {
          this.userMailConfig.set(config);
          // The modal takes its parameters from userMailConfig, so the signal has to be set before
          // this call.
          if (config.status === MailStatus.Pending) void this.showAccountConfModal();
        },
        error: (key: string) => this.#notices.error(key),
      });
  }

  protected onMailShow(key: string): void {
    // While an answer is being sent the click has no effect, and the current e-mail stays open.
    if (!this.#drafts.isSending()) this.panes()?.open({ ...NONE, key });
  }

  protected onCloseDetails(): void {
    if (!this.#drafts.isSending()) this.panes()?.close(NONE);
  }

  protected onMailShowing({ user_mail_key }: Email): void {
    this.#open.changes.next((list) => list.setEmailOnListRead(user_mail_key));
  }

  protected onMailDeleted({ user_mail_key }: Email): void {
    // The list is told first and regardless of drafts, whereas closing is skipped while an answer
    // is being sent.
    this.#open.changes.next((list) => list.mailDelete(user_mail_key));
    this.onCloseDetails();
  }

  protected onRefreshList(): void {
    this.#open.changes.next((list) => list.showFolder());
    this.onCloseDetails();
  }

  /**
   * An empty status counts as no account, so the modal then gets no configuration. A string as
   * result leads to the authentication page, an object replaces the configuration, and without a
   * result nothing changes.
   */
  protected async showAccountConfModal(): Promise<void> {
    const mailConfig = this.userMailConfig();
    const params = mailConfig?.status ? { mailConfig } : {};
    const result = await this.#navigation.openModal('MailAccountConfigComponent', params, SLIM);
    if (typeof result === 'string') this.#accounts.redirectUserToMailAuthenticationPage(result);
    else if (result) this.userMailConfig.set(result);
  }
}
