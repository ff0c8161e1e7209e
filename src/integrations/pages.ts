import type { Area } from '#core/navigation/area';

export const integrations: Area = {
  background: [() => import('./agency-integrations.service').then((m) => m.AgencyIntegrations)],
};
