export {};

declare module '#core/navigation/names' {
  interface Screens {
    'financial-accounts-page': Opens;
    'financial-landlord-page': Opens<{ landlordAccountId?: RecordKey }>;
    'financial-transaction-page': Opens<{ financialTransactionId?: RecordKey }>;
  }
}
