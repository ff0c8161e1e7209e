/*
 * Joins the lists of users and teams with the details of the open user or team. What is open lives
 * in the screen's parameters, which arrive as inputs; handlers change them through the split page
 * or the screen, and computed signals derive the shown details from them. `AgencyPeople` is
 * provided here, so the page and its child lists share one instance with the rows and the current
 * view. Tapped rows serve as a stand-by until the lists hold the same entry.
 */
import { Component, computed, effect, inject, input, signal, untracked, viewChild } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { screenType, ScreenType } from '#core/environment/screen-type';
import { Screen } from '#core/navigation/screen';
import type { UserProfile } from '#core/user/user-profile';
import type { UserTeam } from '#core/user/user-team';
import type { UserEntry } from '#core/user/users.service';
import { PageBackButtonComponent } from '#widgets/display/page-back-button.component';
import { ListPaneComponent } from '#widgets/list-pane/list-pane.component';
import { fetchAhead } from '#widgets/lists/fetch-ahead';
import { SplitPageComponent } from '#widgets/lists/split-page.component';
import { UserProfileComponent } from '../profile/user-profile.component';
import { UserFilter, UsersContainerView } from '../user-enums';
import { AgencyPeople } from './agency-people.service';
import { UserFilterComponent } from './user-filter.component';
import { UserTeamProfileComponent } from './user-team-profile.component';
import { UserTeamsListComponent } from './user-teams-list.component';
import { UsersListComponent } from './users-list.component';

/**
 * Names all three parameters with undefined, so that spreading it overwrites whatever was open. An
 * empty object would clear nothing.
 */
const NOBODY = { userNickname: undefined, userSelected: undefined, teamSelected: undefined };

/** The agency's users and teams, beside the details of the open one. */
@Component({
  selector: 'users-page',
  imports: [
    ListPaneComponent,
    PageBackButtonComponent,
    SplitPageComponent,
    UserFilterComponent,
    UserProfileComponent,
    UserTeamProfileComponent,
    UserTeamsListComponent,
    UsersListComponent,
  ],
  templateUrl: './users.page.html',
  styles: `
    :host {
      display: block;
    }
    /* It keeps its search and its place while the teams show. */
    .away {
      position: absolute;
      inset: 0;
      visibility: hidden;
    }
  `,
  providers: [AgencyPeople],
})
export class UsersPage {
  readonly userNickname = input<string>();
  /** The tapped rows, shown until the lists have newer data. */
  readonly userSelected = input<UserEntry>();
  readonly teamSelected = input<UserTeam>();

  readonly #screen = inject(Screen);
  readonly #people = inject(AgencyPeople);
  /**
   * Exists once the view has been created. The handlers and the delayed opening of a team run
   * later than that, so they can read it.
   */
  protected readonly panes = viewChild.required(SplitPageComponent);
  protected readonly filters = UserFilter;
  /**
   * The last choice in the filter, which may be the teams. `userFilter` below keeps the last
   * choice that applies to users.
   */
  protected readonly filter = signal<UserFilter>(UserFilter.actives);
  protected readonly views = UsersContainerView;
  protected readonly view = this.#people.view;
  protected readonly userFilter = signal<UserFilter>(UserFilter.actives);

  /**
   * Prefers the list's entry over the tapped one, so changes in the list reach the details. A
   * tapped user is matched by uid, because a nickname may be absent or change. With just a
   * nickname from the address, the result is undefined until the list holds that user.
   */
  protected readonly user = computed(() => {
    const [tapped, nickname] = [this.userSelected(), this.userNickname()];
    const isOpen = (user: UserEntry): boolean => (tapped ? user.uid === tapped.uid : user.nickname === nickname);
    return tapped || nickname ? (this.#people.users.rows().find(isOpen) ?? tapped) : undefined;
  });
  /**
   * A cast for the type checker. At run time it is the same list entry, with no fields added.
   */
  protected readonly profile = computed(() => this.user() as UserProfile | undefined);
  /**
   * Looks up the newer entry by `db_id` and falls back to the tapped team. Without a tapped team
   * the result is undefined.
   */
  protected readonly team = computed(() => {
    const tapped = this.teamSelected();
    return this.#people.teams.rows().find(({ db_id }) => db_id === tapped?.db_id) ?? tapped;
  });
  /** On small screens, a tapped team has a page of its own, which shows neither list. */
  protected readonly opened = computed(() => {
    // A nickname alone is enough for 'user', even before the list has the entry. In the list view
    // a user wins over a team: with both set the result is 'user', and after switching to the
    // teams it is 'team'. The filter view shows neither.
    const view = this.view();
    if (view === UsersContainerView.List && (this.user() || this.userNickname())) return 'user';
    return view !== UsersContainerView.Filter && this.team() ? 'team' : undefined;
  });

  constructor() {
    fetchAhead(() => [import('../profile/user-profile.component')]);
    // `takeUntilDestroyed` without an argument needs an injection context, so this subscription
    // belongs in the constructor.
    this.#screen.shownAgain.pipe(takeUntilDestroyed()).subscribe(() => this.#people.readAgain());
    // Close the details when the user is gone, for example after an invitation was withdrawn.
    effect(() => {
      const [{ users }, open] = [this.#people, this.userSelected()];
      // The check waits until the list is read to its end, as the user could still be on a later
      // page. `untracked` keeps signals read while closing from becoming triggers of this effect.
      if (open && users.ended() && !users.rows().some(({ uid }) => uid === open.uid)) untracked(() => this.close());
    });
    // On desktops, open the first team soon after the list has been read.
    effect((onCleanup) => {
      const [first] = this.#people.teams.rows();
      // Reading `teamSelected` untracked means that closing a team doesn't run the effect again
      // and open the first one at once.
      if (!first || untracked(this.teamSelected) || screenType() !== ScreenType.desktop) return;
      // The selection is checked again after 500 ms, so a team opened in the meantime stays. If
      // the rows change or the page goes away first, the cleanup cancels the timer.
      const timer = setTimeout(() => !this.teamSelected() && this.openTeam(first), 500);
      onCleanup(() => clearTimeout(timer));
    });
  }

  /**
   * Choosing the teams returns early and leaves `userFilter` alone, so the users list keeps its
   * rows for the way back. Any other filter switches to the users and drops the open team.
   */
  protected filterUsers(filter: UserFilter): void {
    this.filter.set(filter);
    if (filter === UserFilter.teams) return this.view.set(UsersContainerView.Teams);
    this.userFilter.set(filter);
    this.view.set(UsersContainerView.List);
    this.#screen.setParams({ teamSelected: undefined });
  }

  protected openUser(user: UserEntry): void {
    this.panes().open({ ...NOBODY, userNickname: user.nickname, userSelected: user });
  }

  /**
   * Passes just the team. The user's parameters are left out here, unlike in `openUser`, which
   * resets the team.
   */
  protected openTeam(teamSelected: UserTeam): void {
    this.panes().open({ teamSelected });
  }

  protected close(): void {
    this.panes().close(NOBODY);
  }

  protected closeTeam(): void {
    this.panes().close({ teamSelected: undefined });
  }

  /** After a deletion, desktops open the first team. */
  protected teamUpdated(team: UserTeam | undefined = this.#people.teams.rows()[0]): void {
    if (team && screenType() === ScreenType.desktop) this.openTeam(team);
    else this.closeTeam();
  }

  /**
   * Puts a saved profile into the list at once and then has the lists read again. `db_id` comes
   * last in the object, so the uid wins over both spreads and is the key for the replacement.
   */
  protected edited(profile: UserProfile): void {
    const user = { ...this.user(), ...profile, db_id: profile.uid };
    this.#people.users.replace(user.db_id, user);
    // The parameters must follow the save. If 'ana' became 'ana2', a page opened by nickname alone
    // would no longer find its user under the old one.
    this.#screen.setParams({ userNickname: user.nickname, userSelected: user });
    this.#people.readAgain();
  }
}
