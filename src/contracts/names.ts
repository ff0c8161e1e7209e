import type { Contract } from './contract';

declare module '#core/navigation/names' {
  interface Screens {
    ContractSearchComponent: Opens<
      { contactId?: RecordKey; contactType?: string; searchText?: string; searchType?: string },
      Contract
    >;
    'contracts-page': Opens<{ code?: RecordKey }>;
  }
}
