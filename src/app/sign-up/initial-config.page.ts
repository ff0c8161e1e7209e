/*
 * Runs the sign-up wizard on one form whose model is the shared draft. The profile may be filled
 * in beforehand, from a signed-in user or from an invitation read with the token. Each "next"
 * validates the step on show; the last one hands all answers to `AccountOpening`. A failure comes
 * back into `#refused`, from which both the field validators and the general `failure` text are
 * derived. Leaving the page empties the draft, unless the user goes back to correct the address.
 */
import {
  Component,
  computed,
  DestroyRef,
  effect,
  ElementRef,
  inject,
  input,
  type OnInit,
  signal,
  untracked,
} from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import {
  applyEach,
  disabled,
  form,
  minLength,
  required,
  type SchemaPath,
  validate,
  validateAsync,
} from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom, of } from 'rxjs';
import { EntranceFrameComponent } from '#app/introduction/entrance-frame.component';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { RequestError } from '#core/requests/request-error';
import { accountRefusals } from '#core/user/server-refusals';
import type { UserProfile } from '#core/user/user-profile';
import { confirmPassword } from '#core/validation/form-rules';
import { Identity } from '#platform/identity/identity';
import { AccountOpening, type SignupFailure } from './account-opening.service';
import { ConfigWizardStep1Component } from './config-wizard-step1.component';
import { ConfigWizardStep2Component } from './config-wizard-step2.component';
import { MarketingListFormComponent } from './marketing-list-form.component';
import { fillProfile } from './signup';
import { SignupDraft } from './signup-draft.service';
import { type Invitation, SignupService } from './signup.service';

/** The sign-up wizard after the e-mail address: the user's data and, for a new agency, its settings. */
@Component({
  selector: 'initial-config',
  imports: [
    ConfigWizardStep1Component,
    ConfigWizardStep2Component,
    EntranceFrameComponent,
    MarketingListFormComponent,
    TranslatePipe,
  ],
  templateUrl: './initial-config.page.html',
  styleUrls: ['../introduction/entrance.css', './initial-config.page.css'],
})
export class InitialConfigPage implements OnInit {
  /** "newAccount" creates an agency. With any other value, the user joins the agency of the invitation. */
  readonly configType = input('newAccount');
  readonly token = input('');
  readonly email = input('');
  /** The signed-in user who opens another agency, if any. */
  readonly userProfile = input<UserProfile>();

  protected readonly navigation = inject(Navigation);
  readonly #opening = inject(AccountOpening);
  readonly #signup = inject(SignupService);
  readonly #identity = inject(Identity);
  readonly #notices = inject(NoticeService);
  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  readonly #invitation = signal<Invitation | undefined>(undefined);
  /**
   * The signed-in user's address comes first, then the one from the input, then the invitation's.
   * `||` also passes over empty strings, so the default '' of `email` doesn't hide the
   * invitation's address.
   */
  protected readonly address = computed(
    () => this.userProfile()?.email || this.email() || (this.#invitation()?.email ?? ''),
  );
  protected readonly errorType = signal('');
  protected readonly loading = signal(false);
  protected readonly busy = signal(false);
  /** The account exists, and the agency is being opened. */
  protected readonly created = signal(false);
  protected readonly step = signal(0);
  /**
   * A new agency has the steps 0 and 1, so `isFinalStep` becomes true at step 1. Joining an agency
   * has step 0 alone, which is final from the start.
   */
  protected readonly steps = computed(() => (this.configType() === 'newAccount' ? [0, 1] : [0]));
  protected readonly isFinalStep = computed(() => this.step() === this.steps().length - 1);
  /** Removes the second step's entry from the browser's history, with which "back" returns to the first step. */
  #leaveStep: (() => void) | undefined;

  readonly #draft = inject(SignupDraft);
  /** The user corrects the address and comes back, so the answers are kept. */
  #returns = false;
  /**
   * This is the service's own signal, not a copy, so entries outlive this component and are there
   * when the user returns.
   */
  protected readonly answers = this.#draft.answers;
  /** The server's error. It is shown until the user changes the field. */
  readonly #refused = signal<(SignupFailure & { value: string }) | undefined>(undefined);
  /**
   * Shows here what no field on this page can show: failures without a field, or about the
   * address. For a nickname or password the text is empty, because `#holdRefused` reports those at
   * the field.
   */
  protected readonly failure = computed(() =>
    this.#refused()?.field === undefined || this.#refused()?.field === 'email' ? this.#refused()?.message : '',
  );
  protected readonly form = form(this.answers, ({ profile, userPassword, initialConfig }) => {
    // Called within the rules rather than read once, so that they adapt when the profile input
    // arrives or changes. For a signed-in user the personal fields are disabled and not required.
    const known = (): boolean => !!this.userProfile();
    for (const name of ['firstname', 'lastname', 'nickname'] as const) {
      required(profile[name], { when: () => !known() });
      disabled(profile[name], known);
    }
    applyEach(profile.phones, (phone) => required(phone.number, { when: () => !known() }));
    disabled(profile.phones, known);
    // Asks the server for a free nickname once typing has paused for 300 ms. If 'ana' is answered
    // with 'ana', the field passes; if with 'ana2', it is marked as taken. Signed-in users and an
    // unchanged nickname from the invitation are left out.
    validateAsync(profile.nickname, {
      params: ({ value }) => value().trim(),
      when: ({ value }) => !known() && value() !== this.#invitation()?.profile.nickname,
      debounce: 300,
      factory: (nickname) =>
        rxResource({
          params: nickname,
          // An empty nickname causes no request: it is returned as its own answer, equals the
          // trimmed value and gives no error here. `required` reports it instead.
          stream: ({ params }) => (params ? this.#signup.freeNickname(params) : of(params)),
        }),
      onSuccess: (free, { value }) =>
        free === value().trim() ? undefined : { kind: 'taken', message: 'user_nickname_exists' },
      // The server checks the nickname again when the account is created.
      onError: () => undefined,
    });
    this.#holdRefused('nickname', profile.nickname);
    required(userPassword.password);
    // The six characters apply to a password being created. A signed-in user enters an existing
    // one, which may be shorter.
    minLength(userPassword.password, () => (known() ? 0 : 6), { message: 'password_too_short' });
    this.#holdRefused('password', userPassword.password);
    required(userPassword.confirmation, { when: () => !known() });
    confirmPassword(userPassword.password, userPassword.confirmation);
    required(initialConfig.account_type, {
      when: () => this.configType() === 'newAccount',
      message: 'account_type_needed',
    });
  });

  constructor() {
    // The draft lives in a root service and would keep the answers, passwords included, after this
    // page is gone. Only the way back to the address page, which sets `#returns`, preserves them.
    inject(DestroyRef).onDestroy(() => {
      this.#forgetStep();
      if (!this.#returns) this.#draft.begin();
    });
    // Only a new profile may trigger this. Without `untracked`, signals read while filling could
    // become dependencies, and a later run would write the profile over the user's entries.
    effect(() => {
      const profile = this.userProfile();
      if (profile) untracked(() => this.#fill(profile));
    });
  }

  async ngOnInit(): Promise<void> {
    // The invitation brings its own address, so the check below, which would still find none, must
    // not run first.
    if (this.token()) return this.#readInvitation();
    // After a reload, or when opened by its address, the page has no e-mail address.
    if (!this.address()) await this.navigation.setRoot('signup');
  }

  /**
   * Goes back by one level: from the second step to the first, from there to the settings for a
   * signed-in user, otherwise to the address page with the address filled in.
   */
  protected goBack(): void {
    if (this.step()) return this.onBackStep();
    if (this.userProfile()) return void this.navigation.setRoot('settings');
    this.#returns = true;
    void this.navigation.setRoot('signup', { email: this.address() });
  }

  /**
   * Checks just the fields of the step on show: the first covers profile and password, the second
   * the agency's settings. Errors hidden on the other step would leave the user stuck without a
   * visible reason.
   */
  protected async onNextStep(): Promise<void> {
    if (this.busy()) return;
    const fields = this.step() ? [this.form.initialConfig] : [this.form.profile, this.form.userPassword];
    for (const field of fields) field().markAsTouched();
    // `invalid()` stays false while the nickname check is still pending, so a slow answer doesn't
    // hold up the user; `#send` looks at the profile again.
    if (fields.some((field) => field().invalid())) return this.#toFirstError();
    if (this.isFinalStep()) return this.#send();
    this.#leaveStep = this.navigation.coverPage(() => this.onBackStep());
    this.#show(1);
  }

  protected onBackStep(): void {
    this.#forgetStep();
    this.#show(0);
  }

  async #send(): Promise<void> {
    // The nickname may have been taken in the meantime.
    if (this.form.profile().invalid()) return this.#backToError();
    this.busy.set(true);
    // Removes the message of the last attempt, so that it isn't on show while the new one runs.
    this.#refused.set(undefined);
    const newcomer = { email: this.address(), token: this.token(), userProfile: this.userProfile() };
    // The callback takes the second step's entry out of the history, so that "back" no longer
    // leads to the form of an account that exists.
    const failure = await this.#opening.open(this.answers(), newcomer, () => {
      this.created.set(true);
      this.#forgetStep();
    });
    this.busy.set(false);
    if (!failure) return this.#draft.begin();
    const { profile, userPassword } = this.answers();
    // Stores the value along with the failure, so that the error can end when the field changes.
    // Without a matching field the value has no effect.
    this.#refused.set({ ...failure, value: failure.field === 'nickname' ? profile.nickname : userPassword.password });
    // Failures about the address or about no field stay on the current step, where `failure` shows
    // them.
    if (failure.field && failure.field !== 'email') this.#backToError();
  }

  /**
   * Reports the refusal only while the field holds the very value that was refused. After 'ana' is
   * refused, typing 'ana1' clears the error and returning to 'ana' brings it back, with no reset
   * needed.
   */
  #holdRefused(field: 'nickname' | 'password', path: SchemaPath<string>): void {
    validate(path, ({ value }) => {
      const refused = this.#refused();
      return refused?.field === field && refused.value === value()
        ? { kind: 'refused', message: refused.message }
        : undefined;
    });
  }

  /**
   * The order matters: `#show` schedules the focus on the heading first, so the later timeout
   * moves it on to the faulty field, which is rendered by then.
   */
  #backToError(): void {
    if (this.step()) this.onBackStep();
    this.#toFirstError();
  }

  #show(step: number): void {
    this.step.set(step);
    setTimeout(() => this.#host.querySelector<HTMLElement>('h1')?.focus());
  }

  /**
   * Several paths lead here: going back, the created account and the page's end. Clearing the
   * field lets the removal run once per entry.
   */
  #forgetStep(): void {
    this.#leaveStep?.();
    this.#leaveStep = undefined;
  }

  /**
   * Waits for the next task, because `aria-invalid` appears in the page only after Angular has
   * rendered the new state.
   */
  #toFirstError(): void {
    setTimeout(() => this.#host.querySelector<HTMLElement>('[aria-invalid="true"]')?.focus());
  }

  async #readInvitation(): Promise<void> {
    this.loading.set(true);
    try {
      const invitation = await firstValueFrom(this.#signup.readInvitation(this.token()));
      // Signed-in users are on their home page by now.
      if (this.#identity.currentUser)
        this.#notices.show('signup_invitation_for', { params: { email: invitation.email }, duration: 10_000 });
      // Also supplies `address` and the nickname that the validator leaves out.
      this.#invitation.set(invitation);
      this.#fill(invitation.profile);
    } catch (error) {
      this.errorType.set(
        RequestError.from(error).message === accountRefusals.resetExpired ? 'TOKEN_EXPIRED' : 'UNKNOWN',
      );
    }
    this.loading.set(false);
  }

  /**
   * Replaces the profile alone; password and settings keep what the user has entered.
   */
  #fill(known: Partial<UserProfile>): void {
    this.answers.update((answers) => ({ ...answers, profile: fillProfile(answers.profile, known) }));
  }
}
