export {};

declare module '#core/navigation/names' {
  interface Screens {
    AnalysisFinancingFormComponent: Opens<{ leaseCode?: RecordKey; analysisId?: RecordKey }>;
    'leases-page': Opens<{ code?: RecordKey; bailInvoice?: boolean; documentActivity?: boolean }>;
  }
}
