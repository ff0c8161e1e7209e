/*
 * Lists the applications that hold a key and opens the form in which one is added, changed or
 * deleted. The template shows a note while there is no value, but the tiles appear as soon as
 * there is a value or a failure text, so an application can still be added after a failed read. A
 * tap leads through open() to the dialog, whose result decides whether the list is read again.
 */
import { Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { MEDIUM_FORM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { TranslateKnownPipe } from '#core/pipes/translate-known.pipe';
import { KeptReading } from '#core/requests/reading';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { IntegrationsService } from '../integrations.service';
import type { ThirdPartyApp } from '../third-party-app';
import { IntegrationTileComponent } from './integration-tile.component';

/** The applications that have a key of the agency. */
@Component({
  selector: 'api-keys',
  imports: [IntegrationTileComponent, ReadingNoteComponent, TranslateKnownPipe, TranslatePipe],
  template: `
    @if (!thirdPartyApps.value()) {
      <reading-note [failure]="thirdPartyApps.failureText()" (again)="thirdPartyApps.again()" />
    }
    @if (thirdPartyApps.value() || thirdPartyApps.failureText()) {
      <div class="tiles">
        @for (app of thirdPartyApps.value(); track app.db_id) {
          <button
            integrationTile
            image="assets/images/third-party.svg"
            [heading]="app.name | translateKnown"
            [state]="app.active ? '' : 'inactive'"
            (click)="open(app)"
          >
            {{ 'third_party_key_ends' | translate: { hint: app.key_hint } }}
          </button>
        }
        <button type="button" class="add" (click)="open()">
          <i class="icon" aria-hidden="true">add</i>{{ 'third_party_app_add' | translate }}
        </button>
      </div>
    }
  `,
  styleUrl: './tiles.css',
})
export class ApiKeysComponent {
  readonly #service = inject(IntegrationsService);
  readonly #navigation = inject(Navigation);
  protected readonly thirdPartyApps = new KeptReading(
    () => this.#service.getThirdPartyApps(),
    'third_party_app_get_error',
  );

  /**
   * Without an argument, as from the add button, the form starts a new application; with one it
   * edits that entry.
   */
  protected async open(thirdPartyIntegration?: ThirdPartyApp): Promise<void> {
    // The key of a new application is shown only once, so a tap outside must not close the dialog.
    const options = { ...MEDIUM_FORM, style: `integration-form-modal ${MEDIUM_FORM.style}` };
    // The form closes with true after storing or deleting. Nothing here changes the list itself,
    // so the tiles would stay outdated without the new read.
    if (await this.#navigation.openModal('third-party-form', { thirdPartyIntegration }, options))
      void this.thirdPartyApps.again();
  }
}
