import type { DashboardItem } from '#core/user/user-profile';
import type { KavoriNews } from './dashboard-answers';
import type { Report } from './report';
import type { ReportFilter } from './report-filter';

declare module '#core/navigation/names' {
  interface Screens {
    home: Opens;
    /**
     * `all_items` are the cards that the agency and the user's rights allow. Closes with true once the user's list is
     * saved.
     */
    'dashboard-settings': Opens<
      { user_doc_id: string; user_items: readonly DashboardItem[]; all_items: readonly DashboardItem[] },
      boolean
    >;
    KavoriUpdatesComponent: Opens;
    /** The page always shows the recent posts, whatever news it is opened with. */
    KavoriNewsDetailsComponent: Opens<{ kavoriNews?: KavoriNews }>;
    /** Opens without a sign-in, with the token of a public link. */
    'report-shared': Opens<{ report_id: RecordKey; token: string }>;
    /** The key is enough. With source and filters, the page can ask for the result at once. */
    ReportViewPage: Opens<{
      report_id: RecordKey;
      reportSource?: string;
      reportFilters?: readonly ReportFilter[];
      reportTitle?: string;
    }>;
    ReportLinkSharingComponent: Opens<{ reportId: string }>;
    'reports-page': Opens;
    /** The user can only read a report that they may not change. Closes with the saved report. */
    ReportWizardComponent: Opens<{ report?: Report }, Report>;
  }
}
