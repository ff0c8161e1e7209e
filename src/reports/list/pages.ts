/*
 * Registers the screens that list, show, write and share reports. Their code is imported when
 * `load` is called, not with this list. The wizard and the link sharing have no address, and the
 * list page opens them as modals by name.
 */
import type { ScreenEntry } from '#core/navigation/area';
import type { ReportViewPage } from '../view/report-view.page';

/**
 * Shared by the signed-in address and the public one with a token, so both open the same page.
 */
const reportView = (): Promise<typeof ReportViewPage> =>
  import('../view/report-view.page').then((m) => m.ReportViewPage);

export const reportScreens: ScreenEntry[] = [
  {
    name: 'reports-page',
    address: 'reports',
    load: () => import('./reports-list.page').then((m) => m.ReportsListPage),
  },
  { name: 'ReportViewPage', address: 'reports/:report_id', load: reportView },
  { name: 'report-shared', address: 'reports/:report_id/:token', public: true, load: reportView },
  {
    name: 'ReportWizardComponent',
    load: () => import('../wizard/report-wizard.component').then((m) => m.ReportWizardComponent),
  },
  {
    name: 'ReportLinkSharingComponent',
    load: () => import('../sharing/report-link-sharing.component').then((m) => m.ReportLinkSharingComponent),
  },
];
