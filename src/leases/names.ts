import type { LeaseSummary } from './lease';

declare module '#core/navigation/names' {
  interface Screens {
    'analysis-financing': Opens;
    AnalysisFinancingFormComponent: Opens<{ leaseCode?: RecordKey; analysisId?: RecordKey }>;
    LeaseSearch: Opens<
      { owner_id?: RecordKey; owner_type?: string; search_text?: string; search_type?: string },
      LeaseSummary
    >;
    'leases-page': Opens<{ code?: RecordKey; bailInvoice?: boolean; documentActivity?: boolean }>;
  }
}
