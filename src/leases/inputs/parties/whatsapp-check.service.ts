import { inject, Injectable } from '@angular/core';
import { catchError, firstValueFrom, map, of } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { Navigation } from '#core/navigation/navigation.service';
import type { Whatsapp } from '#integrations/integration';
import { IntegrationTypeEnum } from '#integrations/integration-kinds';
import { IntegrationsService } from '#integrations/integrations.service';

/** The options of the integration that let a notice go out. */
export type WhatsAppOption =
  | 'send_invoice_to_tenant'
  | 'notification_landlord_onlend'
  | `notification_readjustment_${'lease' | 'sale_contract' | 'monthly_contract'}`;

/** Whether the agency's WhatsApp integration sends a kind of notice, and the way to set it up where it doesn't. */
@Injectable({ providedIn: 'root' })
export class WhatsAppCheck {
  readonly #integrations = inject(IntegrationsService);
  readonly #dialogs = inject(Dialogs);
  readonly #navigation = inject(Navigation);

  /** Whether a notice that was switched on may stay on. Where nothing can be found out, it stays. */
  async activeIntegration(option: WhatsAppOption, adminsOnly = false): Promise<boolean> {
    const entry = await this.#read();
    const ready = (read?: Whatsapp): boolean => !!read?.active && read[option] && (read.admin || !adminsOnly);
    if (!entry || ready(entry)) return true;
    if (!entry.admin) await this.#dialogs.alert('integration_whatsapp_user_not_admin');
    else if (!(await this.#dialogs.confirm({ title: 'integration_whatsapp_active' }))) return false;
    return (await this.#open(entry)) && ready(await this.#read());
  }

  /** Shows what the messages cost. */
  async checkValues(): Promise<void> {
    const entry = await this.#read();
    if (entry && !entry.admin) await this.#dialogs.alert('integration_whatsapp_user_not_admin');
    if (entry) await this.#open(entry);
  }

  #read(): Promise<Whatsapp | undefined> {
    return firstValueFrom(
      this.#integrations.getIntegrations('whatsapp').pipe(
        map(({ whatsapp }) => whatsapp),
        catchError(() => of(undefined)),
      ),
    );
  }

  async #open(integration: Whatsapp): Promise<boolean> {
    return !!(await this.#navigation.openModal(
      'IntegrationsFormModalComponent',
      { integration, integrationTypeSelected: IntegrationTypeEnum.whatsapp, formDisabled: integration.admin },
      { style: 'integration-form-modal modal-tablet-full-screen modal-desktop-large-size' },
    ));
  }
}
