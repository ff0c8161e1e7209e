/*
 * Adds the page of leads to the app's screens; its code loads on first use.
 */
import type { ScreenEntry } from '#core/navigation/area';

export const leadLists: ScreenEntry[] = [
  { name: 'leads-page', address: 'leads/:code?', load: () => import('./leads.page').then((m) => m.LeadsPage) },
];
