/*
 * Joins the integration endpoints into one area of the local server. Registering it passes the
 * same services to each group of endpoints in turn, and its demo step is handed on unchanged from
 * the demo module.
 */
import type { LocalArea } from '#local/services';
import { registerAdverts } from './adverts.ts';
import { writeDemoIntegrations } from './demo/demo-integrations.ts';
import { registerIntegrations } from './entries.ts';
import { registerMake } from './make.ts';
import { registerOrulo } from './orulo.ts';
import { registerThirdPartyApps } from './third-party-apps.ts';
import { registerWebhooks } from './webhooks.ts';

export const integrations: LocalArea = {
  register(services) {
    registerIntegrations(services);
    registerThirdPartyApps(services);
    registerWebhooks(services);
    registerMake(services);
    registerOrulo(services);
    registerAdverts(services);
  },
  demo: writeDemoIntegrations,
};
