/*
 * Takes a user from a screen that needs an integration to an activated one. switchOn reads the
 * current entry, stops early if it is already active or the user may not change it, then asks for
 * consent and opens the form. The outcome is decided by reading the entry again, not by the form's
 * answer alone.
 */
import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { Navigation } from '#core/navigation/navigation.service';
import type { Integration, Integrations } from './integration';
import { IntegrationTypeEnum } from './integration-kinds';
import { IntegrationsService } from './integrations.service';

type Kind = keyof Integrations & keyof typeof IntegrationTypeEnum;

/** Lets administrators activate an integration on the screen that needs it. */
@Injectable({ providedIn: 'root' })
export class IntegrationOffer {
  readonly #integrations = inject(IntegrationsService);
  readonly #dialogs = inject(Dialogs);
  readonly #navigation = inject(Navigation);

  /**
   * Resolves with the integration's new state: "switched_on" if the user has just activated it. Request errors are passed on
   * unchanged.
   */
  async switchOn(
    kind: Kind,
    question: { title: string; message: string },
  ): Promise<'on' | 'switched_on' | 'declined' | 'forbidden'> {
    const integration = await this.#read(kind);
    if (integration?.active) return 'on';
    // An integration that was never set up has no entry, so it also ends here.
    if (!integration?.admin) return 'forbidden';
    if (!(await this.#dialogs.confirm(question))) return 'declined';
    const saved = await this.#navigation.openModal(
      'IntegrationsFormModalComponent',
      { integration, integrationTypeSelected: IntegrationTypeEnum[kind], formDisabled: true, switchOn: true },
      { style: 'integration-form-modal modal-tablet-full-screen modal-desktop-large-size' },
    );
    // A form closed without a result skips the second request. After a save, the entry must also
    // be active, because saving alone doesn't prove that it was switched on.
    return saved && (await this.#read(kind))?.active ? 'switched_on' : 'declined';
  }

  async #read(kind: Kind): Promise<Integration | undefined> {
    // Takes the first answer only. A failed request rejects the promise, and switchOn doesn't
    // catch it.
    return (await firstValueFrom(this.#integrations.getIntegrations(kind)))[kind];
  }
}
