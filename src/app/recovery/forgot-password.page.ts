/*
 * Takes an address, asks `LoginService` to send the e-mail and keeps the outcome in signals. After
 * success, a phone returns to the sign-in page with a message, while larger screens show the
 * message here. After a failure, the warning blocks further submissions until `focusEvent` clears
 * it. The typed address goes along to the sign-in or sign-up page, so the user needn't enter it
 * again.
 */
import { Component, effect, inject, input, signal, untracked } from '@angular/core';
import { form, FormField, required } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { EntranceFrameComponent } from '#app/introduction/entrance-frame.component';
import { LoginService } from '#app/sign-in/login.service';
import { getScreenType, ScreenType } from '#core/environment/screen-type';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { ValidatedTextInputComponent } from '#widgets/fields/validated-text-input.component';

const SENT = 'forgot_password_email_sent_message';

/** Sends the user an e-mail with a link to set a new password. */
@Component({
  selector: 'forgot-password-page',
  imports: [EntranceFrameComponent, FormField, TranslatePipe, ValidatedTextInputComponent],
  templateUrl: './forgot-password.page.html',
  styleUrl: '../introduction/entrance.css',
  styles: `
    .heading {
      margin: 24px 0 -16px;
      color: var(--ink-quiet);
      font-weight: 550;
    }
    .lead {
      margin-block-end: 8px;
    }
    form {
      margin-block-start: 16px;
    }
    .create-account-text {
      color: var(--ink-second);
      text-align: start;
    }
  `,
})
export class ForgotPasswordPage {
  /** The address that the user typed on the sign-in page. */
  readonly email = input('');

  readonly #login = inject(LoginService);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  protected readonly typed = signal({ email: '' });
  /**
   * The form writes into `typed`, so the methods below can read the current text from that signal.
   */
  protected readonly form = form(this.typed, (path) => required(path.email));
  protected readonly sending = signal(false);
  /** Set when the e-mail couldn't be sent. The user must check the address before trying again. */
  protected readonly showWarning = signal(false);
  protected readonly showFieldWithError = signal(false);
  protected readonly showEmailSentMessage = signal(false);
  protected readonly showCreateAccountText = signal(false);

  constructor() {
    // Inputs have no bound value yet in the constructor, so the copy is made in an effect. If
    // `email` changes later, it replaces what the user has typed.
    effect(() => {
      const email = this.email();
      untracked(() => this.typed.set({ email }));
    });
  }

  protected async submitForm(event: Event): Promise<void> {
    event.preventDefault();
    // A second Enter during the request, or one straight after a failure, ends here and sends
    // nothing.
    if (this.showWarning() || this.sending()) return;
    if (this.form().invalid()) {
      this.showFieldWithError.set(true);
      return;
    }
    this.sending.set(true);
    // A rejected request and an answer of false take the same path below. An observable that
    // completes without a value rejects too, so it also counts as not sent.
    const sent = await firstValueFrom(this.#login.forgotPassword(this.typed().email.trim())).catch(() => false);
    this.sending.set(false);
    this.showWarning.set(!sent);
    // This is set after each attempt, so a success also removes the text left by an earlier
    // failure. `focusEvent` leaves it alone.
    this.showCreateAccountText.set(!sent);
    if (!sent) {
      this.#notices.error('error_send_email', { duration: 2000 });
    } else if (getScreenType() === ScreenType.phone) {
      this.backToLogin(SENT);
    } else {
      this.showEmailSentMessage.set(true);
    }
  }

  /** Called when the user enters the field, and when they type: after Enter, the focus is still in the field. */
  protected focusEvent(): void {
    this.showEmailSentMessage.set(false);
    this.showWarning.set(false);
    this.showFieldWithError.set(false);
  }

  protected backToLogin(message = ''): void {
    // Spreading an empty string adds no keys, so without a message the parameters hold just
    // `email`.
    void this.#navigation.setRoot('login', { email: this.typed().email, ...(message && { message }) });
  }

  protected signUp(): void {
    void this.#navigation.setRoot('signup', { email: this.typed().email });
  }
}
