import type { Contract } from './contract';

declare module '#core/navigation/names' {
  interface Screens {
    /** A stored revision, as it is. */
    ContractDetailsComponent: Opens<{ contract?: Contract; code?: RecordKey; contractType: 'revision' }>;
    ContractSearchComponent: Opens<
      { contactId?: RecordKey; contactType?: string; searchText?: string; searchType?: string },
      Contract
    >;
    'contracts-page': Opens<{ code?: RecordKey }>;
  }
}
