export {};

declare module '#core/navigation/names' {
  interface Screens {
    home: Opens;
    'reports-page': Opens;
    /** The page of revisions knows no more of a restored report than its key. */
    ReportViewPage: Opens<{ report_id: RecordKey }>;
  }
}
