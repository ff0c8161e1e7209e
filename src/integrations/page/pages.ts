/*
 * Ties the names used to open the integrations page and its two forms to their components, which
 * are imported dynamically when load is called.
 */
import type { ScreenEntry } from '#core/navigation/area';

export const integrationsPage: ScreenEntry[] = [
  {
    name: 'integrations',
    address: 'integrations',
    administrators: true,
    load: () => import('./integrations.page').then((m) => m.IntegrationsPage),
  },
  {
    name: 'third-party-form',
    load: () => import('./third-party-form.component').then((m) => m.ThirdPartyFormComponent),
  },
  { name: 'webhooks-form', load: () => import('./webhooks-form.component').then((m) => m.WebhooksFormComponent) },
];
