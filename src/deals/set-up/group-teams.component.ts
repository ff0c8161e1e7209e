/*
 * Lets the user choose which teams may open a pipeline group, and shows their names in a field.
 * The agency's teams are requested on creation, and a click waits for that same request. Depending
 * on its result, the click reports an error, offers to create a first team or opens the choice.
 * The result goes to the parent through the two-way teams model; nothing is saved here.
 */
import { Component, computed, DestroyRef, inject, model } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { MEDIUM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import type { UserTeam } from '#core/user/user-team';
import { UserTeamsService } from '#core/user/user-teams.service';
import { PickerFieldComponent } from '#widgets/forms/picker-field.component';
import { TeamsChoiceComponent } from './teams-choice.component';

/**
 * Extends the medium size with a class for the header, and keeps a click outside from closing the
 * form.
 */
const TEAM_FORM = { style: `${MEDIUM.style} modal-desktop-header-primary-color`, closeOnOutside: false };

/** The teams that may open a pipeline group. Without any, all users may. */
@Component({
  selector: 'group-teams',
  imports: [PickerFieldComponent, TranslatePipe],
  template: `
    <picker-field
      [label]="'restrict_by_team' | translate"
      [text]="teamsInputValues()"
      [helperText]="'user_team_access_description' | translate"
      (asked)="selectTeams()"
    />
  `,
})
export class GroupTeamsComponent {
  readonly teams = model.required<UserTeam[]>();

  readonly #service = inject(UserTeamsService);
  readonly #navigation = inject(Navigation);
  readonly #life = inject(DestroyRef);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  readonly #permissions = inject(PermissionStoreService);
  /**
   * True while a click waits for the teams, so that impatient clicks don't open several modals.
   */
  #asking = false;
  /** The agency's teams; undefined if they couldn't be read. */
  #userTeams = this.#read();

  protected readonly teamsInputValues = computed(() =>
    this.teams()
      .map(({ name }) => name)
      .join(', '),
  );

  protected async selectTeams(): Promise<void> {
    if (this.#asking) return;
    this.#asking = true;
    const userTeams = await this.#userTeams;
    this.#asking = false;
    // The user may have left while the teams were loading; then no modal or message should appear.
    if (this.#life.destroyed) return;
    if (!userTeams) {
      // The failed result would otherwise be kept for good. The next click waits for this new
      // request.
      this.#userTeams = this.#read();
      return this.#notices.error('list_load_error');
    }
    if (!userTeams.length) return this.#createTeam();
    const params = { userTeams, teams: this.teams() };
    const chosen = await this.#navigation.openModal(TeamsChoiceComponent, params, { style: 'modal-question' });
    // An empty array is truthy, so removing all teams is accepted and lifts the restriction.
    // Closing without a result changes nothing.
    if (chosen) this.teams.set(chosen);
  }

  async #createTeam(): Promise<void> {
    // Asks first and checks the rights afterwards, so users who aren't administrators learn why
    // they can't go on.
    if (!(await this.#dialogs.confirm({ title: 'no_team_created', message: 'do_you_want_to_create_a_team' }))) return;
    if (!this.#permissions.isAdmin())
      return this.#notices.error('admin_access_required_to_create_team', { duration: 5000 });
    const team = await this.#navigation.openModal('TeamFormComponent', { formType: 'create_team' }, TEAM_FORM);
    if (!team?.db_id) return;
    this.teams.set([team]);
    // The earlier result was an empty list. Without reading again, the next click would offer to
    // create a team once more.
    this.#userTeams = this.#read();
  }

  #read(): Promise<UserTeam[] | undefined> {
    // Turns a failure into undefined. The promise may wait long for a click, and a rejection would
    // be reported as unhandled until then.
    return firstValueFrom(this.#service.getAll()).catch(() => undefined);
  }
}
