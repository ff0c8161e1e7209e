export {};

declare module '#core/navigation/names' {
  interface Screens {
    DocumentFormComponent: Opens<{ documentId?: RecordKey }>;
    documents: Opens;
  }
}
