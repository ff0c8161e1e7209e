/*
 * Turns the inputs of the compose screen into one draft, which the writer component edits and
 * sends. After the draft is built in `ngOnInit`, the user's profile and the given properties are
 * requested side by side and added to it as they arrive. The writer becomes ready when the profile
 * request ends, even if it failed, and doesn't wait for the properties. Sending closes the screen
 * with the key of the e-mail, discarding closes it without a result.
 */
import {
  afterNextRender,
  Component,
  DestroyRef,
  inject,
  Injector,
  input,
  type OnInit,
  signal,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, finalize, forkJoin, map, type Observable, of, take } from 'rxjs';
import { getScreenType, ScreenType } from '#core/environment/screen-type';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { UsersService } from '#core/user/users.service';
import { PropertiesService } from '#properties/properties.service';
import type { Property } from '#properties/property';
import { keepTyped } from '#widgets/forms/keep-typed';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { MailStatus } from '../mail-config';
import { type ComposeParams, MailDraft } from './mail-draft';
import { MailWriterComponent } from './mail-writer.component';

/** Writes a new e-mail. Closes with its key. */
@Component({
  selector: 'send-email',
  imports: [MailWriterComponent, PageHeaderComponent, TranslatePipe],
  template: `
    <page-header [title]="'mail_write' | translate" />
    @if (lacksAccount()) {
      <p role="status">{{ 'mail_account_inactive' | translate }}</p>
    }
    <mail-writer
      class="fills"
      [draft]="draft"
      [ready]="ready()"
      (sent)="screen.close($event)"
      (discard)="screen.close()"
    />
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
    }
    p {
      margin: 0;
      padding: 8px 16px;
      background: var(--waiting-ground);
      color: var(--waiting);
    }
  `,
})
export class SendEmailComponent implements OnInit {
  readonly to = input<ComposeParams['to']>();
  readonly cc = input<ComposeParams['cc']>();
  readonly bcc = input<ComposeParams['bcc']>();
  readonly subject = input<string>();
  readonly body = input<string>();
  readonly header = input<ComposeParams['header']>();
  readonly attachments = input<ComposeParams['attachments']>();
  readonly contact = input<ComposeParams['contact']>();
  readonly contactId = input<string>();
  readonly contactType = input<string>();
  readonly deal = input<ComposeParams['deal']>();
  readonly private = input<boolean>();
  readonly propertyKey = input<string>();
  readonly propertiesKeys = input<readonly string[]>();
  readonly showSignature = input(false);
  readonly mailRecipientType = input<ComposeParams['mailRecipientType']>();
  readonly newContactEmails = input<readonly string[]>();
  readonly openTextTemplateOnInit = input(false);
  readonly textTemplateOptions = input<ComposeParams['textTemplateOptions']>();
  readonly screen = inject<Screen<string>>(Screen);

  readonly #users = inject(UsersService);
  readonly #properties = inject(PropertiesService);
  readonly #notices = inject(NoticeService);
  readonly #life = inject(DestroyRef);
  readonly #injector = inject(Injector);
  protected readonly writer = viewChild.required(MailWriterComponent);
  protected readonly ready = signal(false);
  protected readonly lacksAccount = signal(false);
  /**
   * Assigned in `ngOnInit`, which Angular runs before the template first reads it. The constructor
   * may therefore refer to it only inside callbacks.
   */
  protected draft!: MailDraft;

  constructor() {
    keepTyped({ isChanged: () => this.draft.isChanged(), isSaving: () => this.writer().sending() });
    // `writer` is a required view query and throws if it is read before the view exists, so the
    // template modal has to wait for the first render.
    afterNextRender(() => {
      if (this.openTextTemplateOnInit()) void this.writer().openTextTemplate(this.textTemplateOptions());
    });
  }

  ngOnInit(): void {
    // Input values aren't bound yet in the constructor, so the draft can't be built there. The
    // values are copied out of the signals once: a later change of these inputs doesn't reach the
    // draft.
    this.draft = new MailDraft({
      to: this.to(),
      cc: this.cc(),
      bcc: this.bcc(),
      subject: this.subject(),
      body: this.body(),
      header: this.header(),
      attachments: this.attachments(),
      contact: this.contact(),
      contactId: this.contactId(),
      contactType: this.contactType(),
      deal: this.deal(),
      private: this.private(),
      mailRecipientType: this.mailRecipientType(),
      newContactEmails: this.newContactEmails(),
    });
    this.#setUserMailSignature();
    // `flat` drops whichever input is missing: without `propertyKey`, `[[], ['a', 'b']]` becomes
    // `['a', 'b']`.
    this.#loadProperties([this.propertyKey() ?? [], this.propertiesKeys() ?? []].flat());
  }

  #setUserMailSignature(): void {
    // `next` adds the signature before `finalize` calls `#begin`, so the writer isn't ready until
    // the signature is in the text.
    this.#users
      .userProfileGet()
      .pipe(
        takeUntilDestroyed(this.#life),
        finalize(() => this.#begin()),
      )
      .subscribe({
        next: ({ mail_config }) => {
          // A profile without any `mail_config` also counts as lacking an account.
          this.lacksAccount.set(mail_config?.status !== MailStatus.Active);
          // A given body is left without the signature unless `showSignature` asks for it.
          if (mail_config?.display_signature && mail_config.signature && (!this.body() || this.showSignature()))
            this.draft.addSignature(mail_config.signature);
        },
        // A failed request only means that no signature is added and no account warning appears;
        // `finalize` still makes the writer ready.
        error: () => undefined,
      });
  }

  #begin(): void {
    // `finalize` also runs when destroying the screen ends the request. Nothing may be scheduled
    // or focused then.
    if (this.#life.destroyed) return;
    this.ready.set(true);
    // On phones the keyboard would cover the e-mail at once.
    const startsElsewhere = this.openTextTemplateOnInit() || this.draft.addresses('to').length > 0;
    if (getScreenType() === ScreenType.phone || startsElsewhere) return;
    const isTyping = (): boolean => !!document.activeElement?.closest('mail-writer');
    // The user may have started typing while the profile was loading. The check runs after the
    // render, right before focusing, so that the cursor isn't pulled out of their field.
    afterNextRender(() => isTyping() || this.writer().focus(), { injector: this.#injector });
  }

  /**
   * Loads the properties together and adds them in the order of their keys. With no keys,
   * `forkJoin` completes without a value, so nothing is added and no error is shown.
   */
  #loadProperties(keys: readonly string[]): void {
    // `forkJoin` waits for each request to complete, hence `take(1)`. A failure becomes an empty
    // list, because an error would discard the other properties too.
    const load = (key: string): Observable<Property[]> =>
      this.#properties.getProperty(null, '0', key).pipe(
        take(1),
        map(({ property }) => [property]),
        catchError(() => of([])),
      );
    forkJoin(keys.map(load))
      .pipe(takeUntilDestroyed(this.#life))
      .subscribe((found) => {
        this.draft.addProperties(found.flat(), { given: true });
        // Each failed key leaves a gap: with three keys and one failure, two properties are added
        // and 2 < 3 shows the notice.
        if (found.flat().length < keys.length) this.#notices.error('mail_properties_error', { duration: 6000 });
      });
  }
}
