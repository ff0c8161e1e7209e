import type { Report } from './report';
import type { ReportFilter } from './report-filter';

declare module '#core/navigation/names' {
  interface Screens {
    home: Opens;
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
