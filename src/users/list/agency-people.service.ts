/*
 * Holds the agency's users and teams as two lists and carries out the actions that change them. An
 * action passes the check for the account's owner, then a dialog or a confirmed request, and
 * reports back whether anything changed. Only after a change are the lists updated and read again.
 * Requests share one helper that shows progress, announces success and words the failure, so
 * callers deal with a plain boolean.
 */
import { inject, Injectable, signal } from '@angular/core';
import { firstValueFrom, map, type Observable, tap } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { MEDIUM, SLIM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { refusalKeys } from '#core/requests/refusals';
import { RequestError } from '#core/requests/request-error';
import { getCurrentDatabase } from '#core/user/current-agency';
import { CurrentUserService } from '#core/user/current-user.service';
import type { UserTeam } from '#core/user/user-team';
import { UserTeamsService } from '#core/user/user-teams.service';
import { byName, type UserEntry, UsersService } from '#core/user/users.service';
import { pagedList } from '#widgets/lists/paged-list';
import { userRefusals } from '../server-refusals';
import { UsersContainerView } from '../user-enums';
import { UserInvitationsService } from '../user-invitations.service';
import type { UserOption } from './user-rows';

/**
 * Kept as literal types because each name is also part of a translation key for the warning.
 */
const NOT_FOR_THE_OWNER = ['access_permissions', 'remove', 'inactivate'] as const;
/**
 * Shared by the invitation and team forms, so that a click outside doesn't close them.
 */
const KEPT = { closeOnOutside: false };
const TEAM_FORM = { style: `${MEDIUM.style} modal-desktop-header-primary-color`, ...KEPT };

/** The agency's users and teams, and the administrator's actions on them. */
@Injectable()
export class AgencyPeople {
  readonly #users = inject(UsersService);
  readonly #teams = inject(UserTeamsService);
  readonly #invitations = inject(UserInvitationsService);
  readonly #currentUser = inject(CurrentUserService);
  readonly #navigation = inject(Navigation);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  readonly #texts = inject(TranslateUtils);
  readonly #refusal = refusalKeys();
  /**
   * Read once when the service is created, so a user must be signed in by then. The list of users
   * below depends on it.
   */
  readonly #me = this.#currentUser.user()!;

  readonly currentUserUid = this.#me.uid;
  readonly users = pagedList<UserEntry>({
    load: () =>
      this.#users
        .getProfileByDatabase(getCurrentDatabase(this.#me.profile))
        .pipe(map((all) => ({ rows: byName(all) }))),
  });
  readonly view = signal<UsersContainerView>(UsersContainerView.List);
  readonly teams = pagedList<UserTeam, true | undefined>({
    // True in the Teams view and undefined in any other, so the question changes with the view
    // signal.
    question: () => this.view() === UsersContainerView.Teams || undefined,
    load: () =>
      this.#teams.getAll().pipe(
        map((rows) => ({ rows })),
        tap({ error: () => this.#notices.error('error_on_get_teams') }),
      ),
  });

  /** Teams, too, show the names and photos of users. */
  readAgain(): void {
    this.users.restart();
    if (this.view() === UsersContainerView.Teams) this.teams.restart();
  }

  /** Returns whether the administrator has invited a user. */
  async invite(): Promise<boolean> {
    // Imported on demand, so the form's code is loaded only when someone is invited.
    const { UserInviteFormComponent } = await import('../invite/user-invite-form.component');
    const invited = await this.#navigation.openModal(UserInviteFormComponent, {}, { ...SLIM, ...KEPT });
    if (invited) this.users.restart();
    return !!invited;
  }

  /** Returns whether the action has changed the user. */
  async run(option: UserOption, user: UserEntry): Promise<boolean> {
    // Comes before any dialog or request, so a refused action has no effect but the notice.
    if (!this.#checkUserNamespaceAdministratorSettings(option, user)) return false;
    const changed = await this.#run(option, user);
    // Takes the row out by its id first, then the reload below brings the list in line with the
    // server.
    if (changed && option === 'remove') this.users.remove(user.db_id);
    if (changed) this.readAgain();
    return changed;
  }

  /** Opens the form of a given or a new team. Returns the saved team. */
  async editTeam(teamProfile?: UserTeam): Promise<UserTeam | undefined> {
    // The same form serves both cases; the presence of a team decides which.
    const formType = teamProfile ? 'edit_team' : 'create_team';
    const team = await this.#navigation.openModal('TeamFormComponent', { formType, teamProfile }, TEAM_FORM);
    // A result without an id counts as not saved, and both lists stay as they are.
    if (!team?.db_id) return undefined;
    this.teams.insert(team);
    this.readAgain();
    return team;
  }

  async deleteTeam({ db_id }: UserTeam): Promise<boolean> {
    // The last argument gets the first look at an error, so a team in use is explained in a dialog
    // instead of the general notice.
    const deleted = await this.#send(this.#teams.delete(db_id!), 'team_deleted', 'error_on_delete', (error) =>
      this.#tellTeamInUse(error),
    );
    if (!deleted) return false;
    this.teams.remove(db_id!);
    this.readAgain();
    return true;
  }

  /**
   * Returns true if it has told the user about the error, which keeps #send from showing its own
   * notice too. Any other error returns false and is left to #send.
   */
  #tellTeamInUse(error: unknown): boolean {
    const { message, details } = RequestError.from(error);
    if (message !== userRefusals.teamInUse) return false;
    const list = details?.['used_by'] as string[] | undefined;
    // The dialog isn't awaited, so the deletion is reported as failed while the alert is still
    // open. The list of uses is passed only if the server named them.
    void this.#dialogs.alert('team_in_use', 'team_in_use_text', { ...(list && { list }) });
    return true;
  }

  /**
   * Each case resolves to whether the user was changed; a question answered with no gives false,
   * just like a failed request.
   */
  async #run(option: UserOption, user: UserEntry): Promise<boolean> {
    const { uid } = user;
    // A function rather than a ready request, since the cases need different values and some need
    // none.
    const setActive = (active: boolean): Observable<unknown> => this.#users.updateUser({ uid, active }, false, true);
    switch (option) {
      case 'access_permissions': {
        const { UserRulesComponent } = await import('../rules/user-rules.component');
        return !!(await this.#navigation.openModal(UserRulesComponent, { user, action: 'edit' }, MEDIUM));
      }
      case 'resend_invite':
        return this.#send(this.#invitations.resend(uid), 'user_invited_successfully');
      case 'reactivate':
        return this.#send(setActive(true), 'user_reactivated');
      case 'inactivate':
        // The request is built only after a yes, because && stops at a refused confirmation.
        return (await this.#confirm(option, user)) && this.#send(setActive(false), 'user_inactivated');
      case 'remove':
        return (await this.#confirm(option, user)) && this.#send(this.#invitations.remove(uid), 'user_removed');
    }
  }

  /** The user who opened the agency's account always keeps all rights. */
  #checkUserNamespaceAdministratorSettings(option: UserOption, { uid }: UserEntry): boolean {
    const owner = this.#currentUser.agencyParameters?.namespace_administrator;
    // Finds the action among those barred for the owner; undefined means that it is open to
    // everyone. For "remove" the warning key becomes "user_option_remove_warning".
    const refused = NOT_FOR_THE_OWNER.find((one) => one === option);
    if (uid !== owner || !refused) return true;
    const params = { warning: this.#texts.getTranslation(`user_option_${refused}_warning`) };
    this.#notices.show('user_option_warning', { params, duration: 16_000 });
    return false;
  }

  /**
   * The option supplies the texts as well as the button: "inactivate" gives
   * "user_inactivate_title" and "user_inactivate_question".
   */
  #confirm(option: 'inactivate' | 'remove', { fullname: name }: UserEntry): Promise<boolean> {
    const question = { title: `user_${option}_title`, message: `user_${option}_question`, params: { name } };
    return this.#dialogs.confirm({ ...question, yes: option, no: 'cancel', danger: true });
  }

  /**
   * Never rejects because of a failed write: the error ends in a notice or in the caller's
   * explanation, and the result is false.
   */
  async #send(
    write: Observable<unknown>,
    done: string,
    failed = 'user_change_error',
    explain: (error: unknown) => boolean = () => false,
  ): Promise<boolean> {
    try {
      // firstValueFrom subscribes and thereby starts the write. It rejects if the stream completes
      // without a value, which would count as a failure here.
      await this.#dialogs.during(firstValueFrom(write));
      this.#notices.show(done);
      return true;
    } catch (error) {
      if (!explain(error)) this.#notices.error(this.#refusal(error, failed));
      return false;
    }
  }
}
