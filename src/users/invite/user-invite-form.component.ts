/*
 * Collects an e-mail address, a name and optional deal rotations, and creates the invited user
 * from them. Submitting runs in two stages: the address is tested first, with a question to the
 * user if the test fails, and only then is the user created. One loading flag spans both stages
 * and blocks further submits. Refusals from the server go to the shared save attempts, which feed
 * the faults and the failure that the frame shows.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { form, FormField, required } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { findRefusal } from '#core/requests/find-refusal';
import { RequestError } from '#core/requests/request-error';
import { UsersService } from '#core/user/users.service';
import type { DealRotation } from '#deals/deal-rotation';
import { DealRotationService } from '#deals/deal-rotation.service';
import { joinNames } from '#settings/inputs/checks-field.component';
import { ChecksComponent } from '#settings/inputs/checks.component';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { keepTyped } from '#widgets/forms/keep-typed';
import { PickFieldComponent } from '#widgets/forms/pick-field.component';
import { SaveAttempts } from '#widgets/forms/save-attempts';
import { userRefusals } from '../server-refusals';

/** How long the user can read that the invitation was sent, in milliseconds. */
const SENT = 2500;
/**
 * Asked when the test calls the address invalid; the user may still send the invitation.
 */
const DOUBT = { title: 'user_valid_email_title', message: 'user_valid_email_description', yesFirst: true };
/**
 * Texts for the two refusals that concern the address itself. Their keys are the names by which
 * findRefusal looks them up.
 */
const TAKEN = {
  userIsColleague: 'user_linked_in_database',
  userIsElsewhere: 'user_linked_another_database',
};

/** Invites a user by e-mail. Closes with true after the invitation was sent. */
@Component({
  selector: 'user-invite-form',
  imports: [
    FormField,
    FormFrameComponent,
    FormSectionComponent,
    InputFieldComponent,
    PickFieldComponent,
    TranslatePipe,
  ],
  template: `
    <form-frame
      saveLabel="user_invite_send"
      [title]="'user_invite' | translate"
      [saving]="showLoading()"
      [faults]="attempts.faults()"
      [failure]="attempts.failure()"
      [noticeDuration]="5000"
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
        <pick-field
          [label]="'deals_rotations' | translate"
          [value]="dealsRotationsInputValue()"
          (pick)="getDealsResults()"
        />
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
  readonly #navigation = inject(Navigation);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  readonly #texts = inject(TranslateUtils);

  /**
   * The form is built on this signal, so what is typed can be read from here when testing and
   * sending.
   */
  readonly #profile = signal({ email: '', firstname: '', lastname: '' });
  protected readonly fields = form(this.#profile, ({ email }) => required(email));
  protected readonly attempts = new SaveAttempts(this.fields, 'user-invite-form');
  protected readonly showLoading = signal(false);
  /** Undefined until the user chooses. */
  readonly #dealsRotations = signal<readonly DealRotation[] | undefined>(undefined);
  protected readonly dealsRotationsInputValue = computed(() =>
    joinNames(this.#dealsRotations()?.map(({ description }) => description) ?? [], this.#texts.getTranslation('and')),
  );

  constructor() {
    // All three texts start empty, so any text that is not empty counts as a change.
    keepTyped({ isChanged: () => Object.values(this.#profile()).some(Boolean), isSaving: this.showLoading });
  }

  /**
   * Loads the rotations anew each time, lets the user tick some, and stores whole rotations,
   * because the field shows their descriptions while the request needs their ids.
   */
  protected async getDealsResults(): Promise<void> {
    const asked = firstValueFrom(this.#rotations.getDealsRotations({ type: 'rotation', active: '' }));
    // A failed load becomes undefined, and the next line then leaves the choice untouched.
    const reply = await this.#dialogs.during(asked, 'loading').catch(() => undefined);
    if (!reply) return;
    // The checklist works with string references, so numeric ids are converted here and compared
    // as strings again below.
    const options = reply.rotations.map((one) => ({ name: one.description, reference: String(one.db_id) }));
    const chosen = this.#dealsRotations()?.map(({ db_id }) => String(db_id)) ?? [];
    const params = { heading: 'deals_rotations', options, chosen };
    const ticked = await this.#navigation.openModal(ChecksComponent, params, { style: 'modal-question' });
    // A dialog closed without a result keeps the earlier choice. An empty array is truthy, so
    // unticking everything is stored as an empty choice, which differs from undefined.
    if (ticked) this.#dealsRotations.set(reply.rotations.filter(({ db_id }) => ticked.includes(String(db_id))));
  }

  protected async submitForm(): Promise<void> {
    // Enter in any of the three fields and the save button all lead here, so a second call during
    // a running one must end at once.
    if (this.showLoading() || !this.attempts.check()) return;
    this.showLoading.set(true);
    const test = this.#users.validateEmail(this.#profile().email);
    // Three outcomes: true goes on, false asks the user, and undefined stands for a failed request
    // and stops.
    const valid = await firstValueFrom(test).catch(() => undefined);
    // If the address can't be tested, the form stays as it is.
    const invites = valid === false ? await this.#dialogs.confirm(DOUBT) : valid;
    // The flag is reset only if nothing was sent. After a success it stays on, so the form can't
    // send a second invitation in the 2.5 seconds before it closes.
    if (!invites || !(await this.#createUser())) this.showLoading.set(false);
  }

  async #createUser(): Promise<boolean> {
    // Stays undefined if the user never chose, and is an empty array if everything was unticked.
    const deals_rotations_ids = this.#dealsRotations()?.map(({ db_id }) => db_id);
    try {
      await firstValueFrom(this.#users.createUser({ profile: this.#profile(), deals_rotations_ids }));
      this.#notices.show('user_invited_successfully');
      // Not awaited: the method returns true at once and the screen closes later, when the notice
      // has been readable for a while.
      setTimeout(() => this.screen.close(true), SENT);
      return true;
    } catch (error) {
      const taken = findRefusal(RequestError.from(error).message, userRefusals, TAKEN);
      // A known refusal is tied to the e-mail field; any other error gets the general text and no
      // field.
      this.attempts.refuse(taken ?? 'error_registering_user', taken ? this.fields.email : undefined);
      return false;
    }
  }
}
