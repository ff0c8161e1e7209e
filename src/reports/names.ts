import type { DashboardItem } from '#core/user/user-profile';
import type { KavoriNews } from './dashboard-answers';
import type { Report } from './report';
import type { ReportFilter } from './report-filter';

declare module '#core/navigation/names' {
  interface Screens {
    home: Opens;
    /** `all_items` are the cards that may be chosen. Closes with true once the user's list is saved. */
    'dashboard-settings': Opens<
      { user_doc_id: string; user_items: readonly DashboardItem[]; all_items: readonly DashboardItem[] },
      boolean
    >;
    KavoriUpdatesComponent: Opens;
    /** It shows the same page whatever the news. */
    KavoriNewsDetailsComponent: Opens<{ kavoriNews?: KavoriNews }>;
    /** Opens without a sign-in, with the token of a public link. */
    'report-shared': Opens<{ report_id: RecordKey; token: string }>;
    /** The key is enough; with source and filters the result is asked for at once. */
    ReportViewPage: Opens<{
      report_id: RecordKey;
      reportSource?: string;
      reportFilters?: readonly ReportFilter[];
      reportTitle?: string;
    }>;
    ReportLinkSharingComponent: Opens<{ reportId: string }>;
    'reports-page': Opens;
    /** A report that the user may not change is only shown. Closes with what was saved. */
    ReportWizardComponent: Opens<{ report?: Report }, Report>;
  }
}
