/*
 * Reads the summary of the automation platform, shows its scenarios as tiles and passes the
 * summary on to the parent. Below the tiles stands the card for requesting automations, filled
 * from the same summary. An agency with a team but no scenarios gets a message; one without a team
 * sees just the card.
 */
import { Component, inject, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { map, tap } from 'rxjs';
import { KeptReading } from '#core/requests/reading';
import { Device } from '#platform/device/device';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { type MakeScenario, type MakeScenarios, MakeService } from '../make.service';
import { IntegrationTileComponent } from './integration-tile.component';
import { MakeInfoComponent } from './make-info.component';

/** The agency's scenarios on the automation platform. They are edited there, in another window. */
@Component({
  selector: 'make',
  imports: [
    IntegrationTileComponent,
    ItemEmptyMessageComponent,
    MakeInfoComponent,
    ReadingNoteComponent,
    TranslatePipe,
  ],
  template: `
    @if (makeScenarios.value(); as summary) {
      @if (summary.team_id && !summary.scenarios?.length) {
        <item-empty-message icon="account_tree" message="make_no_scenarios" />
      }
      <div class="tiles">
        @for (scenario of summary.scenarios; track scenario.id) {
          <button
            integrationTile
            image="assets/images/automation.svg"
            [heading]="scenario.name"
            [state]="scenario.active ? 'active' : 'inactive'"
            (click)="editMakeScenario(scenario)"
          >
            {{ 'make_open_scenario' | translate }}
          </button>
        }
      </div>
      <make-info
        [teamId]="summary.team_id ?? ''"
        [phoneNumber]="summary.user_phone ?? ''"
        [userName]="summary.user_name ?? ''"
        [realEstate]="summary.real_estate_name ?? ''"
      />
    } @else {
      <reading-note [failure]="makeScenarios.failureText()" (again)="makeScenarios.again()" />
    }
  `,
  styleUrl: './tiles.css',
})
export class MakeScenariosComponent {
  /**
   * Emits the summary after each successful read, a repeated one included, so the parent must cope
   * with receiving it several times.
   */
  readonly operations = output<MakeScenarios>();

  readonly #service = inject(MakeService);
  readonly #device = inject(Device);
  /**
   * An empty answer is turned into an empty object before it is emitted or kept. The parent takes
   * fields out of the summary and would fail on null, and the template would take null for a
   * missing value and show the reading note.
   */
  protected readonly makeScenarios = new KeptReading(
    () =>
      this.#service.getMakeScenarios().pipe(
        map((summary) => summary ?? {}),
        tap((summary) => this.operations.emit(summary)),
      ),
    'error_on_get_scenarios',
    { duration: 5000 },
  );

  /**
   * Opens the address as the server gave it. No new read starts here, so the tile keeps its name
   * and state after an edit on the platform.
   */
  protected editMakeScenario({ url }: MakeScenario): void {
    this.#device.openInSystem(url);
  }
}
