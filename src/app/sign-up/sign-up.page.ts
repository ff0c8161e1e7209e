/*
 * Asks for an e-mail address, has the server check it and passes it on to the `initial-config`
 * page. The effect fills in an address from the inputs, and a signed-in user is sent on without
 * being asked. On submit, `#check` turns the server's answers into a translation key: a refusal is
 * kept in `#refused` with its address and appears at the field, while a lost connection goes to
 * `failure`.
 */
import {
  Component,
  computed,
  effect,
  type ElementRef,
  inject,
  input,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { form, FormField, required, validate } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { EntranceFrameComponent } from '#app/introduction/entrance-frame.component';
import { Entrance } from '#app/root/entrance.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { Navigation } from '#core/navigation/navigation.service';
import { RequestError } from '#core/requests/request-error';
import type { UserProfile } from '#core/user/user-profile';
import { UsersService } from '#core/user/users.service';
import { AppConstants } from '#core/utils/app-constants';
import { isEmail } from '#core/validation/validation-rules';
import { InputFieldComponent } from '#widgets/fields/input-field.component';

/** The first step of a new agency: the e-mail address of its first user. */
@Component({
  selector: 'page-signup',
  imports: [EntranceFrameComponent, FormField, InputFieldComponent, TranslatePipe],
  templateUrl: './sign-up.page.html',
  styleUrl: '../introduction/entrance.css',
  styles: `
    .lead span {
      display: block;
    }
    .signup-creating-account {
      display: flex;
      align-items: center;
      gap: 10px;
      margin: 0;
      color: var(--ink-second);
    }
    .taken {
      margin: -8px 12px 0;
      text-align: start;
    }
  `,
})
export class SignUpPage {
  /** The signed-in user who opens another agency, if any. Their address is known. */
  readonly userProfile = input<UserProfile>();
  /** Fills in the address. */
  readonly email = input('');

  protected readonly navigation = inject(Navigation);
  readonly #users = inject(UsersService);
  readonly #texts = inject(TranslateUtils);
  readonly #entrance = inject(Entrance);
  protected readonly checking = signal(false);
  protected readonly failure = signal('');
  /**
   * Looks at the page beneath the current one. With a single page there is none, and the result is
   * false.
   */
  protected readonly showsBack = computed(() => this.navigation.pages().at(-2)?.entry.name === 'introduction-page');

  protected readonly address = signal({ email: '' });
  /** The last address that the server has refused, and why. */
  readonly #refused = signal({ email: '', message: '' });
  /**
   * Turns false as soon as the user edits the address, since the refusal belongs to the old one.
   */
  protected readonly exists = computed(
    () => this.#refused().email === this.address().email && this.#refused().message === 'signup_email_already_created',
  );
  protected readonly form = form(this.address, (path) => {
    required(path.email, { message: () => this.#howToWrite() });
    // Leaves an empty field to `required`, so that it doesn't get two errors.
    validate(path.email, ({ value }) =>
      value() && !isEmail(value()) ? { kind: 'email', message: this.#howToWrite() } : undefined,
    );
    validate(path.email, ({ value }) => {
      const { email, message } = this.#refused();
      // `#refused` starts with an empty address, which would match an empty field; the test of
      // `value()` prevents that.
      return value() && email === value() ? { kind: 'refused', message } : undefined;
    });
  });
  protected readonly formElement = viewChild<ElementRef<HTMLFormElement>>('formElement');

  constructor() {
    effect(() => {
      const email = this.userProfile()?.email ?? this.email();
      // `#goOn` reads `address`. Tracked, that read would run the effect again on changes to the
      // address and reset it to the input's value.
      untracked(() => {
        // Has to precede `#goOn`, which takes the address from this signal.
        this.address.set({ email });
        if (AppConstants.BUILD_TO_APPLE) this.login();
        else if (this.userProfile()) void this.#goOn();
      });
    });
  }

  protected async createAccount(event: Event): Promise<void> {
    event.preventDefault();
    // A second submit during the check would start the requests again.
    if (this.checking()) return;
    this.form.email().markAsTouched();
    if (this.form().valid()) {
      this.checking.set(true);
      this.failure.set('');
      // Read before waiting, so that a refusal is stored with the address that was checked, even
      // if the user types on.
      const { email } = this.address();
      // `#check` returns refusals as keys and rejects for the rest, so whatever arrives here
      // counts as a missing connection.
      const message = await this.#check(email).catch(() => 'sign_in_no_connection');
      if (!message) await this.#goOn();
      else if (message === 'sign_in_no_connection') this.failure.set(message);
      else this.#refused.set({ email, message });
      this.checking.set(false);
    }
    // Runs after rendering, when `aria-invalid` reflects the new errors; with no faulty field it
    // does nothing.
    setTimeout(() => this.formElement()?.nativeElement.querySelector<HTMLElement>('[aria-invalid="true"]')?.focus());
  }

  protected login(): void {
    void this.navigation.setRoot('login');
  }

  protected loginToCreateNewAccount(): void {
    void this.#entrance.signInToOpenAgency(this.address().email);
  }

  protected pageBack(): void {
    void this.navigation.back();
  }

  /** Returns the translation key of what is wrong with the address. Rejects if the server doesn't answer. */
  async #check(email: string): Promise<string> {
    try {
      if (!(await firstValueFrom(this.#users.validateEmail(email)))) return 'email_invalid';
    } catch (error) {
      if (!isRefusal(error)) throw error;
      return 'email_invalid';
    }
    try {
      return (await firstValueFrom(this.#users.emailExists(email))) ? 'signup_email_already_created' : '';
    } catch (error) {
      // This error is the good answer: nobody uses the address. It must be tested before
      // `isRefusal`, which could otherwise count it as a refusal and report the address as taken.
      if (RequestError.from(error).message.includes('user_not_found')) return '';
      if (!isRefusal(error)) throw error;
      // Any other refusal counts as an address in use, so the user doesn't go on with it.
      return 'signup_email_already_created';
    }
  }

  #goOn(): Promise<void> {
    return this.navigation.setRoot('initial-config', {
      configType: 'newAccount',
      email: this.address().email,
      userProfile: this.userProfile(),
    });
  }

  #howToWrite(): string {
    return `${this.#texts.getTranslation('email_invalid')} (${this.#texts.getTranslation('email_restritions')})`;
  }
}

/** Whether the server has refused the request. Other errors say nothing about the address. */
function isRefusal(error: unknown): boolean {
  const { status } = RequestError.from(error);
  // 404 counts as a refusal; 0 and 503 don't, so `#check` throws them on and the user can try
  // again with the same address.
  return status > 0 && status < 500;
}
