/*
 * Describes the screens for networks, their details and the wizard, with dynamic imports that run
 * when load is called; the wizard's entry has no address.
 */
import type { ScreenEntry } from '#core/navigation/area';

export const networkScreens: ScreenEntry[] = [
  {
    name: 'networks',
    address: 'networks/:database?',
    load: () => import('./networks.page').then((m) => m.NetworksPage),
  },
  {
    name: 'network-details',
    address: 'network-details/:database',
    load: () => import('../details/network-details.page').then((m) => m.NetworkDetailsPage),
  },
  {
    name: 'NetworkWizardComponent',
    load: () => import('../wizard/network-wizard.component').then((m) => m.NetworkWizardComponent),
  },
];
