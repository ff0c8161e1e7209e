export {};

declare module '#core/navigation/names' {
  interface Screens {
    'contracts-page': Opens<{ code?: RecordKey }>;
  }
}
