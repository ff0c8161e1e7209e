/*
 * Signs the user in again for a given address, so that only the password has to be typed. The
 * modal closes with 'signed-in' after a success and with 'left' from the logout button;
 * `SessionWatch` counts only the first as success. A wrong password becomes a validation error on
 * the field, other failures appear as an alert, and in both cases the modal stays open for another
 * try.
 */
import { Component, inject, input, signal } from '@angular/core';
import { form, FormField, required, validate } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { Screen } from '#core/navigation/screen';
import { UsersService } from '#core/user/users.service';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { AuthService } from './auth.service';
import { signInFailure } from './sign-in-failure';

/** Asks for the password above the open page, so that unsaved text is kept. */
@Component({
  selector: 'sign-in-again',
  imports: [FormField, InputFieldComponent, TranslatePipe],
  template: `
    <h2>{{ 'session_has_ended' | translate }}</h2>
    <p>{{ 'sign_in_again_text' | translate: { email: email() } }}</p>
    <form novalidate (submit)="submit($event)">
      <input class="visually-hidden" type="email" autocomplete="username" tabindex="-1" readonly [value]="email()" />
      <input-field
        [formField]="form.password"
        type="password"
        autocomplete="current-password"
        [label]="'password' | translate"
      />
      @if (failure()) {
        <p role="alert">{{ failure() | translate }}</p>
      }
      <div class="buttons">
        <button type="button" class="button" (click)="screen.close('left')">{{ 'logout' | translate }}</button>
        <button type="submit" class="button main" [attr.aria-busy]="busy()">{{ 'sign-in' | translate }}</button>
      </div>
    </form>
  `,
  styles: `
    :host {
      display: block;
      padding: 24px;
    }
    h2 {
      margin: 0;
      font-size: 17px;
      line-height: 24px;
    }
    p {
      margin: 8px 0 16px;
      color: var(--ink-second);
    }
    [role='alert'] {
      color: var(--danger);
    }
    .buttons {
      display: flex;
      justify-content: flex-end;
      gap: 8px;
      margin-block-start: 24px;
    }
  `,
})
export class SignInAgainComponent {
  readonly email = input.required<string>();
  readonly screen = inject<Screen<'left' | 'signed-in'>>(Screen);
  readonly #auth = inject(AuthService);
  readonly #users = inject(UsersService);
  protected readonly busy = signal(false);
  protected readonly failure = signal('');
  /**
   * The password refused last. The validator rejects an equal entry, and the error goes away as
   * soon as the text differs.
   */
  readonly #wrong = signal('');
  protected readonly typed = signal({ password: '' });
  protected readonly form = form(this.typed, (path) => {
    required(path.password);
    validate(path.password, ({ value }) =>
      value() && value() === this.#wrong() ? { kind: 'refused', message: 'wrong_password' } : undefined,
    );
  });

  constructor() {
    // Escape must not close it: the unsaved text would be lost.
    this.screen.mayClose = () => false;
  }

  protected async submit(event: Event): Promise<void> {
    event.preventDefault();
    this.form.password().markAsTouched();
    // The form is also invalid while it holds the password just refused, so submitting that again
    // sends no request.
    if (this.busy() || this.form().invalid()) return;
    this.busy.set(true);
    this.failure.set('');
    // Read once before the wait: if the sign-in fails, `#wrong` must get the password that was
    // sent, not a correction typed in the meantime.
    const { password } = this.typed();
    try {
      await this.#auth.signIn(this.email(), password);
      this.#users.saveAuthStatus('login');
      // The new session isn't registered here. When `SessionWatch` opened the modal because the
      // old session had ended, it calls `begin` after this result.
      this.screen.close('signed-in');
    } catch (error) {
      const { field, message } = signInFailure(error);
      if (field === 'password') this.#wrong.set(password);
      else this.failure.set(message);
    }
    this.busy.set(false);
  }
}
