/*
 * Declares the adverts screens, each loaded by a dynamic import; the two without an address are
 * opened through `openModal`, whose calls must use the same names.
 */
import type { ScreenEntry } from '#core/navigation/area';

export const advertScreens: ScreenEntry[] = [
  {
    name: 'adverts',
    address: 'adverts',
    query: ['open'],
    load: () => import('./adverts.page').then((m) => m.AdvertsPage),
  },
  {
    name: 'AdvertFormComponent',
    load: () => import('./form/advert-form.component').then((m) => m.AdvertFormComponent),
  },
  {
    name: 'ReportTableModalComponent',
    load: () => import('./log/advert-logs-report.component').then((m) => m.AdvertLogsReportComponent),
  },
];
