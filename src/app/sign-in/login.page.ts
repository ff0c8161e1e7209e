/*
 * Collects the credentials and hands them to `SignInService`. The `credentials` signal feeds the
 * validation, the agencies remembered for the typed address and the attempt that is sent. A
 * failure that concerns a field returns to the form as a validation error, tied to the values that
 * were refused; other failures are shown through `failure`. After a success the page only stops
 * being busy and leaves the navigation to others.
 */
import {
  Component,
  computed,
  effect,
  type ElementRef,
  inject,
  input,
  linkedSignal,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { form, FormField, required, validate } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { PlatformService } from '#core/environment/platform.service';
import { screenType, ScreenType } from '#core/environment/screen-type';
import { Navigation } from '#core/navigation/navigation.service';
import type { AgencyAccount } from '#core/user/user-profile';
import { AppConstants } from '#core/utils/app-constants';
import { isEmail } from '#core/validation/validation-rules';
import { settings } from '#platform/settings';
import { greetingAt } from '#reports/home/greeting';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { KavoriLogoComponent } from '#widgets/logo/kavori-logo.component';
import { accountName } from '#app/root/choose-account';
import { knownAccounts } from './known-accounts';
import { RemoteConfigService } from './remote-config.service';
import type { SignInFailure } from './sign-in-failure';
import { SignInService } from './sign-in.service';

const FALLBACK_COVER = 'assets/images/navigation-background-full.jpg';

/** The sign-in page. */
@Component({
  selector: 'login-page',
  imports: [FormField, InputFieldComponent, KavoriLogoComponent, TranslatePipe],
  templateUrl: './login.page.html',
  styleUrl: './login.page.css',
})
export class LoginPage {
  /** Fills in the address. */
  readonly email = input('');
  /** Translation key of the reason why the user has to sign in. */
  readonly message = input('');

  protected readonly navigation = inject(Navigation);
  protected readonly installed = inject(PlatformService).isInstalledApp;
  protected readonly offersSignUp = !AppConstants.BUILD_TO_APPLE;
  readonly #signIn = inject(SignInService);
  protected readonly busy = signal(false);
  protected readonly failure = signal('');
  protected readonly advert = toSignal(inject(RemoteConfigService).getAdvertLogin, { initialValue: null });
  protected readonly coverFailed = signal(false);
  /**
   * A cover that failed to load takes precedence, so the fallback stays even if an advert arrives
   * later. An advert with an empty `image` gets the standard cover, because `||` skips empty
   * strings.
   */
  protected readonly cover = computed(() =>
    this.coverFailed() ? FALLBACK_COVER : this.advert()?.image || 'assets/images/cover.svg',
  );
  protected readonly showsCover = computed(() => screenType() === ScreenType.desktop);
  protected readonly greeting = greetingAt(Date.now());
  protected readonly constants = AppConstants;
  protected readonly stores = { android: settings.androidStoreUrl, apple: settings.appleStoreUrl };
  protected readonly year = new Date().getFullYear();

  protected readonly credentials = signal({ email: '', password: '' });
  /** The error of the last attempt. It is shown until the user changes one of the two fields. */
  readonly #refused = signal<(SignInFailure & { attempt: { email: string; password: string } }) | undefined>(undefined);
  protected readonly form = form(this.credentials, (path) => {
    required(path.email);
    required(path.password);
    // An empty address is left to `required`, so that it doesn't get two errors. Spaces around the
    // address are accepted here because `AuthService` trims them.
    validate(path.email, ({ value }) => (value() && !isEmail(value().trim()) ? { kind: 'email' } : undefined));
    for (const field of ['email', 'password'] as const) {
      // Shows a refusal only while both fields equal the refused attempt. If 'abc' was refused as
      // the password, typing 'abcd' removes the error, and going back to 'abc' restores it without
      // a request.
      validate(path[field], ({ valueOf }) => {
        const refused = this.#refused();
        const same =
          refused?.attempt.email === valueOf(path.email) && refused.attempt.password === valueOf(path.password);
        return same && refused.field === field ? { kind: 'refused', message: refused.message } : undefined;
      });
    }
  });
  protected readonly formElement = viewChild.required<ElementRef<HTMLFormElement>>('formElement');

  /** Users with several agencies can choose one here if they have signed in on this device before. */
  readonly #email = computed(() => this.credentials().email);
  readonly #known = computed(() => knownAccounts(this.#email()));
  protected readonly accounts = computed(() => this.#known()?.accounts ?? []);
  /**
   * Starts with the agency last used for this address, until the user picks another in the
   * popover. When the address leads to other remembered accounts, the pick is discarded and the
   * start value is worked out again.
   */
  protected readonly accountSelected = linkedSignal<AgencyAccount | undefined>(() =>
    this.accounts().find(({ database }) => database === this.#known()?.database),
  );
  protected readonly accountName = computed(() => accountName(this.accountSelected()));

  constructor() {
    // Runs when the `email` input changes, not while the user types. It keeps the typed password,
    // and an empty input overwrites nothing.
    effect(() => {
      const email = this.email();
      if (email) untracked(() => this.credentials.update((typed) => ({ ...typed, email })));
    });
  }

  protected async submit(event: Event): Promise<void> {
    event.preventDefault();
    if (this.busy()) return;
    this.form().markAsTouched();
    this.form.email().markAsTouched();
    this.form.password().markAsTouched();
    if (this.form().invalid()) return this.#toFirstError();
    this.busy.set(true);
    this.failure.set('');
    // Taken before the wait, so that `#refused` holds the values that were sent even if the fields
    // change meanwhile.
    const attempt = this.credentials();
    // With one remembered agency or none there is nothing to choose, and `signIn` falls back to
    // its default for `database`.
    const database = this.accounts().length > 1 ? this.accountSelected()?.database : undefined;
    const failure = await this.#signIn.signIn(attempt.email, attempt.password, database);
    this.busy.set(false);
    if (!failure) return;
    if (failure.field) {
      // Has to be set before the focus moves, because this is what makes the field invalid.
      this.#refused.set({ ...failure, attempt });
      this.#toFirstError();
    } else {
      this.failure.set(failure.message);
    }
  }

  protected async showOptions(event: Event): Promise<void> {
    event.preventDefault();
    // The browser clears `currentTarget` once the event has been dispatched, so it must be read
    // before the first `await`.
    const field = event.currentTarget as Element;
    const options = { style: 'login-popover', element: field };
    const { AccountsPopoverComponent } = await import('#app/menu/accounts-popover.component');
    const account = await this.navigation.openPopover(AccountsPopoverComponent, { accounts: this.accounts() }, options);
    if (account) this.accountSelected.set(account);
  }

  protected signUp(): void {
    void this.navigation.push('signup');
  }

  protected forgotPassword(): void {
    void this.navigation.push('forgot-password', { email: this.credentials().email });
  }

  #toFirstError(): void {
    // The search relies on an attribute in the page, so it waits for a later task, when the
    // template can reflect the new errors.
    setTimeout(() => this.formElement().nativeElement.querySelector<HTMLElement>('[aria-invalid="true"]')?.focus());
  }
}
