/*
 * Lists the agency's teams with a search by name and a button for a new team. The rows come from
 * the shared `AgencyPeople` service, and the search runs here over the rows already read. The open
 * team is owned by the parent: a tapped row goes out through an output and comes back as an input
 * that marks the row.
 */
import { Component, computed, inject, input, output, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { screenType, ScreenType } from '#core/environment/screen-type';
import { foldAccents } from '#core/texts/fold-accents';
import type { UserTeam } from '#core/user/user-team';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { AddButtonComponent } from '#widgets/list-pane/add-button.component';
import { ListHeadComponent } from '#widgets/list-pane/list-head.component';
import { ListRowDirective } from '#widgets/lists/list-templates';
import { ListTextComponent } from '#widgets/lists/list-text.component';
import { LongListComponent } from '#widgets/lists/long-list.component';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import { SearchBoxComponent } from '#widgets/search/search-box.component';
import { AgencyPeople } from './agency-people.service';

@Component({
  selector: 'user-teams-list',
  imports: [
    AddButtonComponent,
    ItemEmptyMessageComponent,
    ListHeadComponent,
    ListRowDirective,
    ListTextComponent,
    LongListComponent,
    ProfileImageComponent,
    SearchBoxComponent,
    TranslatePipe,
  ],
  template: `
    <list-head #bar heading="teams" [(searching)]="searching" (listsOpened)="filterOpened.emit()">
      <add-button [options]="[{ name: 'team', icon: 'group_add' }]" (chosen)="createTeam()" />
      @if (bar.showsSearch()) {
        <search-box
          listSearch
          [text]="text()"
          [permanent]="bar.onDesktop()"
          (typed)="text.set($event)"
          (cleared)="text.set('')"
          (left)="text.set(''); searching.set(false)"
        />
      }
    </list-head>
    <long-list
      failedText="error_on_get_teams"
      [label]="'teams' | translate"
      [rows]="userTeams()"
      [openRow]="teamSelected()?.db_id"
      (opened)="onTeamSelected.emit($event)"
    >
      <p listHead class="count">
        @if (count() !== undefined) {
          {{ count() }} {{ ((count() ?? 0) > 1 ? 'teams' : 'team') | translate }}
        }
      </p>
      <ng-container *listRow="let team of userTeams()">
        <profile-image [letterProfileImage]="team.name" />
        <list-text [main]="team.name" />
      </ng-container>
      <item-empty-message whenEmpty icon="groups" [message]="text() ? 'not_found' : 'no_user_found_on_team'" />
    </long-list>
  `,
  styleUrl: './people-list.css',
})
export class UserTeamsListComponent {
  /**
   * Its `db_id` marks the open row. Without a team no `db_id` is passed.
   */
  readonly teamSelected = input<UserTeam>();
  readonly onTeamSelected = output<UserTeam>();
  readonly filterOpened = output();

  readonly #people = inject(AgencyPeople);
  /**
   * Taken from the service's list and not from the filtered rows, so the number stays the same
   * while someone searches. The template leaves the line empty while it is undefined.
   */
  protected readonly count = this.#people.teams.count;
  protected readonly text = signal('');
  protected readonly searching = signal(false);
  /**
   * Returns one of two things: a plain array of matches during a search, or the service's list
   * object itself without one. Passing the object lets the long list work with the list's own
   * state and not just with its rows.
   */
  protected readonly userTeams = computed(() => {
    // Trimming first means that blanks alone count as no search. The text and each name go through
    // the same folding, so they are compared in the same form.
    const [{ teams }, text] = [this.#people, foldAccents(this.text().trim())];
    return text ? teams.rows().filter(({ name }) => foldAccents(name).includes(text)) : teams;
  });

  /**
   * Calls `editTeam` without a team, which stands for creating one. A falsy result means there is
   * nothing to open.
   */
  protected async createTeam(): Promise<void> {
    const team = await this.#people.editTeam();
    // On desktops the new team opens beside the list. On other screens the list stays in view, as
    // opening would lead away from it.
    if (team && screenType() === ScreenType.desktop) this.onTeamSelected.emit(team);
  }
}
