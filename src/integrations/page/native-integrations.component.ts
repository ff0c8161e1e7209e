/*
 * Shows the partners as tiles in two groups and opens the settings of the one tapped.
 * OfferedIntegrations delivers the entries in up to two steps, which are merged into the value
 * already shown. The groups follow from that value and the account type, and a new read after
 * saving renews both.
 */
import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { map, type Observable } from 'rxjs';
import { Navigation } from '#core/navigation/navigation.service';
import { KeptReading } from '#core/requests/reading';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import type { Integrations } from '../integration';
import { type IntegrationKind, IntegrationTypeEnum } from '../integration-kinds';
import { separateIntegrations } from '../integration-lists';
import { OfferedIntegrations } from '../offered-integrations.service';
import { IntegrationTileComponent } from './integration-tile.component';

/** A card for each partner, the active ones first. */
@Component({
  selector: 'native-integrations',
  imports: [IntegrationTileComponent, ReadingNoteComponent, TranslatePipe],
  template: `
    @if (integrations.value(); as all) {
      @for (group of groups(); track group.heading) {
        <h3>{{ group.heading | translate }}</h3>
        <div class="tiles" role="group" [attr.aria-label]="group.heading | translate">
          @for (kind of group.kinds; track kind) {
            @let entry = all[kind]!;
            @let waits = kind === 'kavoriBankSlip' && all.kavoriBankSlip?.status === 'in_approval';
            <button
              integrationTile
              [image]="'assets/images/' + entry.name + '.svg'"
              [heading]="entry.name | translate"
              [state]="entry.active ? 'active' : waits ? 'in_approval' : ''"
              (click)="setIntegrationType(kind)"
            >
              {{ entry.name + '_summary' | translate }}
            </button>
          }
        </div>
      }
    } @else {
      <reading-note [failure]="integrations.failureText()" (again)="integrations.again()" />
    }
  `,
  styleUrl: './tiles.css',
})
export class NativeIntegrationsComponent {
  readonly accountType = input('');

  readonly #offered = inject(OfferedIntegrations);
  readonly #navigation = inject(Navigation);
  /**
   * The first answer of a read lacks what is completed from the agency's data. Spreading the old
   * value first keeps such a card in sight, and spreading the new one last lets it win for the
   * kinds it contains. The types are written out because the function refers to the field being
   * initialised, which hinders inference.
   */
  protected readonly integrations = new KeptReading<Integrations>(
    // Keep the old cards until the second answer has arrived.
    (): Observable<Integrations> =>
      this.#offered.read().pipe(map((read): Integrations => ({ ...this.integrations.value(), ...read }))),
    'integrations_get_error',
  );
  /**
   * Drops a group without kinds, so no heading stands alone: with nothing active, just
   * integrations_all remains. The template looks up an entry for each kind listed here without
   * checking, so the kinds must exist in the current value. The headings also identify the groups
   * for tracking and must differ.
   */
  protected readonly groups = computed(() => {
    const { active, inactive } = separateIntegrations(this.integrations.value() ?? {}, this.accountType());
    return [
      { heading: 'integrations_actives', kinds: active },
      { heading: 'integrations_all', kinds: inactive },
    ].filter(({ kinds }) => kinds.length);
  });

  /**
   * Opens the form with the entry as last read. Despite its name, formDisabled set to true lets
   * the user change the settings. The form edits a copy, so the tile changes only through a new
   * read.
   */
  protected async setIntegrationType(kind: IntegrationKind): Promise<void> {
    const saved = await this.#navigation.openModal(
      'IntegrationsFormModalComponent',
      {
        integration: this.integrations.value()?.[kind],
        integrationTypeSelected: IntegrationTypeEnum[kind],
        formDisabled: true,
      },
      { style: 'integration-form-modal modal-tablet-full-screen modal-desktop-large-size' },
    );
    // A certificate is stored separately, even if the form isn't saved.
    if (saved || kind === 'eNotas') void this.integrations.again();
  }
}
