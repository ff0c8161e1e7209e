/*
 * Edits a draft of one team and closes the screen with the team that the service emits after
 * saving. The draft is a linked signal over the team passed in: the form writes its name, and the
 * member popover replaces its users. Saving checks the form first, then either creates the team or
 * reads the stored teams and merges the edits into the current one. `showLoading` blocks a second
 * save and tells `keepTyped` that one is running.
 */
import { Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { form, FormField, pattern, required, validate } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom, type Observable, switchMap } from 'rxjs';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { teamOver, type UserSelection, type UserTeam } from '#core/user/user-team';
import { UserTeamsService } from '#core/user/user-teams.service';
import { UsersService } from '#core/user/users.service';
import { refusalKeys } from '#core/requests/refusals';
import { differ } from '#core/utils/differ';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { keepTyped } from '#widgets/forms/keep-typed';
import { PickFieldComponent } from '#widgets/forms/pick-field.component';
import { SaveAttempts } from '#widgets/forms/save-attempts';
import { isPicked } from '#widgets/users/user-selection';
import { UsersSelectComponent } from '#widgets/users/users-select.component';

/** Creates or edits a team. Closes with the saved team. */
@Component({
  selector: 'team-form',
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
      [title]="formType() === 'create_team' ? ('create_team' | translate) : (teamProfile()?.name ?? '')"
      [saving]="showLoading()"
      [faults]="attempts.faults()"
      [failure]="attempts.failure()"
      (save)="save()"
    >
      <form-section id="team-form" heading="manage_team">
        <p class="note">{{ 'manage_team_description' | translate }}</p>
        <input-field [label]="'name' | translate" [formField]="fields.name" (keydown.enter)="save()" />
        <pick-field
          required
          [label]="'users' | translate"
          [value]="memberNames()"
          [busy]="users.isLoading()"
          (pick)="chooseMembers($event)"
        />
      </form-section>
    </form-frame>
  `,
  styleUrl: '../../settings/inputs/field-grid.css',
})
export class TeamFormComponent {
  readonly formType = input<'create_team' | 'edit_team'>('create_team');
  readonly teamProfile = input<UserTeam>();
  readonly screen = inject<Screen<UserTeam>>(Screen);

  readonly #teams = inject(UserTeamsService);
  readonly #users = inject(UsersService);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #refusal = refusalKeys();

  /**
   * A new team starts with an empty name and no users, so the form and the comparison have a
   * complete object to work on.
   */
  readonly #original = computed((): UserTeam => this.teamProfile() ?? { name: '', users: [] });
  /**
   * The form and `chooseMembers` both write to this draft. It starts again from `#original`
   * whenever `teamProfile` changes, which drops the edits made so far.
   */
  readonly #team = linkedSignal(this.#original);
  /**
   * Entries that `isPicked` rejects stay in the draft and still reach the save. They are only left
   * out of the names shown.
   */
  readonly #members = computed(() => this.#team().users.filter(isPicked));
  protected readonly memberNames = computed(() =>
    this.#members()
      .map(({ name }) => name)
      .join(', '),
  );
  protected readonly users = rxResource({ stream: () => this.#users.getAllUsers() });
  protected readonly showLoading = signal(false);
  protected readonly fields = form(this.#team, ({ name, users }) => {
    required(name);
    // `required` accepts a name made of spaces. The pattern needs one other character, so "  " is
    // refused while " A" passes.
    pattern(name, /\S/, { message: 'field_required' });
    // The length of the list isn't enough: a list in which `isPicked` rejects every entry counts
    // as empty.
    validate(users, ({ value }) => (value().some(isPicked) ? undefined : { kind: 'required' }));
  });
  protected readonly attempts = new SaveAttempts(this.fields, 'team-form');

  constructor() {
    const isChanged = (): boolean => differ(this.#team(), this.#original());
    keepTyped({ isChanged, isSaving: this.showLoading });
  }

  protected async chooseMembers(element: Element): Promise<void> {
    // Reading `value()` of a failed resource throws, so this check must come first. The tap then
    // only starts another read, and the user has to tap again to choose.
    if (!this.users.hasValue()) {
      this.#notices.error('list_load_error');
      return void this.users.reload();
    }
    const [active, usersSelected] = [this.users.value(), this.#team().users];
    // Include inactive members, so that they can be removed.
    const gone = usersSelected.filter((member) => !active.some(({ db_id }) => db_id === member.db_id));
    // Members carry `name` and the listed users `fullname`, so the added members are converted.
    // With users 1 and 2 listed and members 2 and 3 selected, the popover offers 1, 2 and 3.
    const users = [...active, ...gone.map(({ db_id, name = '' }) => ({ db_id, fullname: name }))];
    const params = { multipleSelectEnabled: true, users, usersSelected, userTeam: true };
    const picks = await this.#navigation.openPopover(UsersSelectComponent, params, { element, style: 'users-popover' });
    // Closing without a result leaves the draft alone. An empty array is truthy, so choosing
    // nobody does clear the members, and the form then refuses to save.
    if (picks) this.#team.update((team) => ({ ...team, users: picks as UserSelection[] }));
  }

  /** Merges the edits into the latest stored team, as a colleague may have saved it meanwhile. */
  #update(team: UserTeam): Observable<UserTeam> {
    return this.#teams.getAll().pipe(
      switchMap((teams) => {
        const now = teams.find(({ db_id }) => db_id === team.db_id);
        // The merge needs three versions: the edited team, the team as it was opened and the one
        // stored now. If the stored list no longer has the team, the edited one is sent unchanged.
        return this.#teams.update(now ? teamOver(team, this.#original(), now) : team);
      }),
    );
  }

  protected async save(): Promise<void> {
    // Enter in the name field also calls this, so the running save is tested first: a repeated key
    // press neither checks the form nor sends again.
    if (this.showLoading() || !this.attempts.check()) return;
    const team = this.#team();
    this.showLoading.set(true);
    try {
      const write = this.formType() === 'edit_team' ? this.#update(team) : this.#teams.create(team);
      // The screen closes only once the write has emitted. An error skips this line and leaves the
      // screen open with the draft.
      this.screen.close(await firstValueFrom(write));
    } catch (error) {
      this.attempts.refuse(this.#refusal(error, 'team_save_error'));
    } finally {
      this.showLoading.set(false);
    }
  }
}
