import { Component, computed, inject, input } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, concat, EMPTY, last, map, of } from 'rxjs';
import { Screen } from '#core/navigation/screen';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import type { Integration } from '../integration';
import { newIntegrations } from '../integration-defaults';
import { type IntegrationTypeEnum, kindOf } from '../integration-kinds';
import { OfferedIntegrations } from '../offered-integrations.service';
import { IntegrationsFormComponent } from './integrations-form.component';

/** The settings of one integration, for all screens that need it. Closes with true after saving. */
@Component({
  selector: 'integrations-form-modal',
  imports: [FormFrameComponent, IntegrationsFormComponent, ReadingNoteComponent, TranslatePipe],
  template: `
    @if (entry.hasValue()) {
      <integrations-form
        [integration]="entry.value()"
        [integrationTypeSelected]="integrationTypeSelected()"
        [formDisabled]="formDisabled()"
        [switchOn]="switchOn()"
        (integrationUpdated)="screen.close(true)"
      />
    } @else {
      <form-frame [title]="blank().name | translate" [readOnly]="true">
        <reading-note [failure]="entry.error() ? 'integrations_get_error' : ''" (again)="entry.reload()" />
      </form-frame>
    }
  `,
  host: { style: 'display: flex; flex-direction: column' },
})
export class IntegrationsFormModalComponent {
  /** Isn't changed. Without it the entry is read from the server. */
  readonly integration = input<Integration>();
  readonly integrationTypeSelected = input.required<IntegrationTypeEnum>();
  /** Despite its name, true lets the user change the settings. */
  readonly formDisabled = input(false);
  /** The user has already agreed to activate the integration. */
  readonly switchOn = input(false);
  readonly screen = inject<Screen<boolean>>(Screen);

  readonly #offered = inject(OfferedIntegrations);
  readonly #kind = computed(() => kindOf(this.integrationTypeSelected()));
  protected readonly blank = computed(() => newIntegrations[this.#kind()]);
  protected readonly entry = rxResource({
    stream: () => {
      const given = this.integration();
      const stored = this.#offered.read().pipe(
        last(),
        map((all): Integration => all[this.#kind()] ?? this.blank()),
      );
      // The opener's copy may be old, and entries are saved as a whole. So the latest entry is read as well.
      return given ? concat(of(given), stored.pipe(catchError(() => EMPTY))) : stored;
    },
  });
}
