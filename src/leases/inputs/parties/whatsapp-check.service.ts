import { inject, Injectable, signal } from '@angular/core';
import { catchError, finalize, firstValueFrom, map, of } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { Navigation } from '#core/navigation/navigation.service';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import type { Whatsapp } from '#integrations/integration';
import { fillIntegration } from '#integrations/integration-defaults';
import { IntegrationTypeEnum } from '#integrations/integration-kinds';
import { IntegrationsService } from '#integrations/integrations.service';

/** Options of the WhatsApp integration, one per kind of notice. */
export type WhatsAppOption =
  | 'send_invoice_to_tenant'
  | 'notification_landlord_onlend'
  | `notification_readjustment_${'lease' | 'sale_contract' | 'monthly_contract'}`;

/** Checks whether the agency's WhatsApp integration sends a kind of notice, and offers to set it up. */
@Injectable({ providedIn: 'root' })
export class WhatsAppCheck {
  readonly #integrations = inject(IntegrationsService);
  readonly #dialogs = inject(Dialogs);
  readonly #navigation = inject(Navigation);
  readonly #isAdmin = inject(PermissionStoreService).isAdmin;
  /** The integration is being read. Controls that depend on it show a spinner. */
  readonly loader = signal(false);

  /**
   * Resolves with whether the notice may be switched on. True if the integration can't be read, and without `mustExist`
   * also if the agency has none. After setting it up, the user switches the notice on again.
   */
  async activeIntegration(option: WhatsAppOption, adminsOnly = false, mustExist = false): Promise<boolean> {
    const entry = await this.#read(mustExist);
    if (!entry || (entry.active && entry[option] && (entry.admin || !adminsOnly))) return true;
    if (!entry.admin) await this.#dialogs.alert('integration_whatsapp_user_not_admin');
    else if (
      !(await this.#dialogs.confirm({ title: 'integration_whatsapp_active', style: 'charged-confirmation-alert' }))
    )
      return false;
    await this.#open(entry);
    return false;
  }

  /** Shows the integration's form with the prices of messages. */
  async checkValues(): Promise<void> {
    const entry = await this.#read();
    if (entry && !entry.admin) await this.#dialogs.alert('integration_whatsapp_user_not_admin');
    if (entry) await this.#open(entry);
  }

  /** With `orNew`, returns a new integration if the agency has none. */
  #read(orNew = false): Promise<Whatsapp | undefined> {
    this.loader.set(true);
    return firstValueFrom(
      this.#integrations.getIntegrations('whatsapp').pipe(
        map(
          ({ whatsapp }) => whatsapp ?? (orNew ? fillIntegration('whatsapp', { admin: this.#isAdmin() }) : undefined),
        ),
        catchError(() => of(undefined)),
        finalize(() => this.loader.set(false)),
      ),
    );
  }

  async #open(integration: Whatsapp): Promise<void> {
    await this.#navigation.openModal(
      'IntegrationsFormModalComponent',
      { integration, integrationTypeSelected: IntegrationTypeEnum.whatsapp, formDisabled: integration.admin },
      { style: 'integration-form-modal modal-tablet-full-screen modal-desktop-large-size' },
    );
  }
}
