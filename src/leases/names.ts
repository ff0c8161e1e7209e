export {};

declare module '#core/navigation/names' {
  interface Screens {
    'analysis-financing': Opens;
    AnalysisFinancingFormComponent: Opens<{ leaseCode?: RecordKey; analysisId?: RecordKey }>;
    'leases-page': Opens<{ code?: RecordKey; bailInvoice?: boolean; documentActivity?: boolean }>;
  }
}
