/*
 * Lists the given teams with a checkbox for each and keeps the ticked ones in a signal of its own,
 * so the caller's selection stays as it was. OK closes the screen with the ticked teams, cancel
 * closes it without a value.
 */
import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Screen } from '#core/navigation/screen';
import type { UserTeam } from '#core/user/user-team';
import { InputCheckboxComponent } from '#widgets/fields/input-checkbox.component';

/** Chooses teams of the agency, and closes with them. */
@Component({
  selector: 'teams-choice',
  imports: [InputCheckboxComponent, TranslatePipe],
  template: `
    <h2>{{ 'teams' | translate }}</h2>
    <div>
      @for (team of sorted(); track team.db_id) {
        <input-checkbox [label]="team.name" [checked]="chosen().includes(team)" (checkedChange)="tick(team, $event)" />
      }
    </div>
    <footer>
      <button type="button" class="button" (click)="screen.close()">{{ 'cancel' | translate }}</button>
      <button type="button" class="button main" (click)="screen.close(chosen())">OK</button>
    </footer>
  `,
  styleUrl: './small-dialog.css',
})
export class TeamsChoiceComponent {
  readonly userTeams = input.required<readonly UserTeam[]>();
  readonly teams = input.required<readonly UserTeam[]>();
  readonly screen = inject<Screen<UserTeam[]>>(Screen);

  protected readonly sorted = computed(() => this.userTeams().toSorted((a, b) => a.name.localeCompare(b.name)));
  /**
   * Ids are compared as text, so 7 matches '7'. A team in `teams` that `userTeams` lacks is
   * dropped, and a change of either input discards the user's ticks.
   */
  protected readonly chosen = linkedSignal(() =>
    this.sorted().filter((team) => this.teams().some(({ db_id }) => String(db_id) === String(team.db_id))),
  );

  protected tick(team: UserTeam, wanted: boolean): void {
    // Filtering `sorted` instead of appending keeps the order by name and rules out duplicates.
    this.chosen.update((chosen) => this.sorted().filter((one) => (one === team ? wanted : chosen.includes(one))));
  }
}
