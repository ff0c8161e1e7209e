/*
 * Edits the settings of one mail account and closes its screen with the result of a save or a
 * removal. The input fills a writable signal, which the form fields and the signature editor both
 * change. Saving and removing end in the same private method, which lets one request run at a
 * time, closes the screen on success and shows a message on failure. Until a request has
 * succeeded, differences from the input count as unsaved typing.
 */
import { Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { form, FormField, required, validate } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom, map, type Observable } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { Screen } from '#core/navigation/screen';
import { findRefusal } from '#core/requests/find-refusal';
import { differ } from '#core/utils/differ';
import { isEmail } from '#core/validation/validation-rules';
import { FileManagerService } from '#site/files/file-manager.service';
import { RichEditorComponent } from '#widgets/editor/rich-editor.component';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { keepTyped } from '#widgets/forms/keep-typed';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import { MailAccountService } from '../mail-account.service';
import { fillMailConfig, type MailConfig } from '../mail-config';
import { mailAccountRefusals } from '../server-refusals';

/**
 * The values are translation keys, shown as the form's failure. A refusal that matches none of
 * them gets the general message in #closeWith.
 */
const REFUSALS = {
  mailAccountInvalid: 'mail_account_invalid',
  mailAccountTaken: 'mail_account_of_another_user',
  mailAccountNotFound: 'mail_account_not_found',
};

/** Connects, repairs or removes the user's mail account, and keeps its signature. */
@Component({
  selector: 'mail-account-config',
  imports: [
    FormField,
    FormFrameComponent,
    InputFieldComponent,
    RichEditorComponent,
    SwitchFieldComponent,
    TranslatePipe,
  ],
  template: `
    <form-frame
      savesAbove
      [title]="'account_conf' | translate"
      [saving]="showLoading()"
      [failure]="failure()"
      (save)="submitForm()"
    >
      @if (config().status === 'stopped') {
        <section class="card stopped">
          <h2>{{ 'email_sync_stopped_title' | translate }}</h2>
          <p>{{ 'email_sync_stopped_message' | translate }}</p>
          <button type="button" class="button email_sync_stopped_button" (click)="submitForm()">
            {{ 'email_sync_button' | translate }}
          </button>
        </section>
      } @else if (config().status === 'pending') {
        <p class="card stopped">{{ 'mail_account_pending' | translate }}</p>
      }
      <section class="card">
        <input-field fullwidth [label]="'mail_sender_name' | translate" [formField]="fields.name" />
        <input-field fullwidth type="email" [label]="'email' | translate" [formField]="fields.email" />
        <input-field fullwidth [label]="'mail_server' | translate" [formField]="fields.host" />
      </section>
      <section class="card">
        <h2>{{ 'mail_signature' | translate }}</h2>
        <rich-editor
          [value]="config().signature"
          [upload]="upload"
          [embedPictures]="false"
          (valueChange)="onEditorChange($event ?? '')"
        />
        @if (showLoading()) {
          <span class="spinner" role="status" [attr.aria-label]="'loading' | translate"></span>
        }
        <switch-field [label]="'show_signature' | translate" [formField]="fields.display_signature" />
      </section>
      @if (mailConfig()?.email; as address) {
        <button type="button" class="text-link" (click)="removeMailAccount(address)">
          {{ 'remove-email-sync' | translate }}
        </button>
      }
    </form-frame>
  `,
  styles: `
    .card {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: 8px;
      margin: 0 0 16px;
      padding: 16px;
    }
    h2,
    section p {
      margin: 0;
      font-size: inherit;
    }
    .stopped {
      background: var(--waiting-ground);
      color: var(--waiting);
    }
    .text-link {
      color: var(--danger);
    }
  `,
})
export class MailAccountConfigComponent {
  /**
   * Undefined while there is no account. The removal link reads the address from here rather than
   * from the edited copy, so it names the connected account even after the user has typed another
   * address.
   */
  readonly mailConfig = input<MailConfig>();
  readonly screen = inject<Screen<MailConfig | string>>(Screen);

  readonly #accounts = inject(MailAccountService);
  readonly #dialogs = inject(Dialogs);
  /**
   * The state before any edit, used both to fill the form and to tell whether something was typed.
   * Without an account, the signature is switched on from the start.
   */
  readonly #given = computed(() => fillMailConfig(this.mailConfig() ?? { display_signature: true }));
  /**
   * Tells the guard in the constructor that the edits have been dealt with, although they still
   * differ from #given.
   */
  #saved = false;
  protected readonly upload = inject(FileManagerService).uploadPicture;
  /**
   * Holds the edits. It starts again from #given whenever the input changes, which drops what was
   * typed until then.
   */
  protected readonly config = linkedSignal(() => this.#given());
  protected readonly showLoading = signal(false);
  /**
   * A translation key, or empty if there is nothing to report.
   */
  protected readonly failure = signal('');
  /**
   * Works directly on `config`, so there is no copying back before a save: what the fields show is
   * what is sent.
   */
  protected readonly fields = form(this.config, ({ name, email, host }) => {
    for (const field of [name, email, host]) required(field);
    // An empty address passes here because `required` already reports it, and the user would
    // otherwise see two errors. Spaces around the address don't count against it.
    validate(email, ({ value }) =>
      !value() || isEmail(value().trim()) ? null : { kind: 'email', message: 'field_invalid' },
    );
  });

  constructor() {
    keepTyped({
      isChanged: () => !this.#saved && differ(this.config(), this.#given()),
      isSaving: this.showLoading,
    });
  }

  /**
   * The signature isn't one of the form's fields, so it is written to the signal by hand. A new
   * object is needed for the signal to notice the change.
   */
  protected onEditorChange(signature: string): void {
    this.config.update((config) => ({ ...config, signature }));
  }

  /**
   * Also runs from the button shown for a stopped account, which sends the settings again as they
   * stand. Marking the fields as touched brings out the errors of those that the user never
   * visited. An invalid form sends nothing.
   */
  protected async submitForm(): Promise<void> {
    for (const field of [this.fields.name, this.fields.email, this.fields.host]) field().markAsTouched();
    if (this.fields().invalid()) this.failure.set('mail_account_invalid');
    else await this.#closeWith(this.#accounts.saveMailConfig(this.config()));
  }

  protected async removeMailAccount(address: string): Promise<void> {
    const question = {
      title: 'remove_mail_account',
      message: 'mail_account_remove_question',
      yes: 'remove',
      no: 'cancel',
      danger: true,
    };
    // The answer to the removal is replaced by an empty config, so whoever opened the screen
    // receives a config without an account. If the user declines, nothing happens.
    if (await this.#dialogs.confirm(question))
      await this.#closeWith(this.#accounts.removeMailAccount(address).pipe(map(() => fillMailConfig())));
  }

  /**
   * Doesn't reject: a failure becomes a message, and the screen stays open with what was typed.
   */
  async #closeWith(request: Observable<MailConfig | string>): Promise<void> {
    // A second save would interrupt the redirect to the mail provider.
    if (this.showLoading()) return;
    // Removes the message of an earlier attempt, which would otherwise stay visible during this
    // one.
    this.failure.set('');
    this.showLoading.set(true);
    try {
      // Only the first value counts. A request that completes without one rejects, and so ends in
      // the general message.
      const result = await firstValueFrom(request);
      // Must come before the close, or the typed values would still count as unsaved while the
      // screen closes.
      this.#saved = true;
      this.screen.close(result);
    } catch (message) {
      // Whatever was thrown is compared as text, and only a full match counts as a known refusal.
      const known = findRefusal(String(message), mailAccountRefusals, REFUSALS, { exact: true });
      this.failure.set(known ?? 'mail_account_save_error');
    } finally {
      // Runs after failures too. Otherwise the check at the top would turn away every later
      // attempt.
      this.showLoading.set(false);
    }
  }
}
