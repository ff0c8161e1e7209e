import { Component, computed, inject, signal } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { form, FormField, required } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom, map } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { findRefusal } from '#core/requests/find-refusal';
import { RequestError } from '#core/requests/request-error';
import { UsersService } from '#core/user/users.service';
import { DealRotationService } from '#deals/deal-rotation.service';
import { ChecksFieldComponent } from '#settings/inputs/checks-field.component';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { keepTyped } from '#widgets/forms/keep-typed';
import { SaveAttempts } from '#widgets/forms/save-attempts';
import { userRefusals } from '../server-refusals';

const TAKEN = {
  userIsColleague: 'user_linked_in_database',
  userIsElsewhere: 'user_linked_another_database',
};

/** Invites a user by e-mail. Closes with true after the invitation was sent. */
@Component({
  selector: 'user-invite-form',
  imports: [
    ChecksFieldComponent,
    FormField,
    FormFrameComponent,
    FormSectionComponent,
    InputFieldComponent,
    TranslatePipe,
  ],
  template: `
    <form-frame
      saveLabel="user_invite_send"
      [title]="'user_invite' | translate"
      [saving]="showLoading()"
      [faults]="attempts.faults()"
      [failure]="attempts.failure()"
      (save)="submitForm()"
    >
      <form-section id="user-invite-form">
        <input-field
          type="email"
          validation="email"
          [label]="'email' | translate"
          [formField]="fields.email"
          (keydown.enter)="submitForm()"
        />
        <div class="pair">
          <input-field
            [label]="'firstname' | translate"
            [formField]="fields.firstname"
            (keydown.enter)="submitForm()"
          />
          <input-field [label]="'lastname' | translate" [formField]="fields.lastname" (keydown.enter)="submitForm()" />
        </div>
        @if (rotationsOffered()) {
          <checks-field label="deals_rotations" [options]="rotations" [(chosen)]="rotationKeys" />
        }
        <p class="note">{{ 'user_invite_hint' | translate }}</p>
      </form-section>
    </form-frame>
  `,
  styleUrl: '../../settings/inputs/field-grid.css',
})
export class UserInviteFormComponent {
  readonly screen = inject<Screen<true>>(Screen);

  readonly #users = inject(UsersService);
  readonly #rotations = inject(DealRotationService);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);

  readonly #profile = signal({ email: '', firstname: '', lastname: '' });
  protected readonly fields = form(this.#profile, ({ email }) => required(email));
  protected readonly attempts = new SaveAttempts(this.fields, 'user-invite-form');
  protected readonly showLoading = signal(false);
  protected readonly rotationKeys = signal<readonly string[] | null>([]);
  protected readonly rotations = rxResource({
    stream: () =>
      this.#rotations
        .getDealsRotations({ type: 'rotation', active: '' })
        .pipe(map((reply) => reply.rotations.map((one) => ({ name: one.description, reference: String(one.db_id) })))),
  });
  protected readonly rotationsOffered = computed(() => !this.rotations.hasValue() || this.rotations.value().length > 0);

  constructor() {
    keepTyped({ isChanged: () => Object.values(this.#profile()).some(Boolean), isSaving: this.showLoading });
  }

  protected async submitForm(): Promise<void> {
    if (this.showLoading() || !this.attempts.check()) return;
    const profile = this.#profile();
    this.showLoading.set(true);
    try {
      const doubt = { title: 'user_valid_email_title', message: 'user_valid_email_description' };
      if (!(await firstValueFrom(this.#users.validateEmail(profile.email))) && !(await this.#dialogs.confirm(doubt)))
        return;
      await firstValueFrom(this.#users.createUser({ profile, deals_rotations_ids: this.rotationKeys() }));
      this.#notices.show('user_invited_successfully');
      this.screen.close(true);
    } catch (error) {
      const taken = findRefusal(RequestError.from(error).message, userRefusals, TAKEN);
      this.attempts.refuse(taken ?? 'error_registering_user', taken ? this.fields.email : undefined);
    } finally {
      this.showLoading.set(false);
    }
  }
}
