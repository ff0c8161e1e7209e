/*
 * Describes two lease screens behind dynamic imports; only the page has an address, with an
 * optional code.
 */
import type { ScreenEntry } from '#core/navigation/area';

export const leaseLists: ScreenEntry[] = [
  { name: 'leases-page', address: 'leases/:code?', load: () => import('./leases.page').then((m) => m.LeasesPage) },
  { name: 'LeaseSearch', load: () => import('./lease-search.component').then((m) => m.LeaseSearchComponent) },
];
