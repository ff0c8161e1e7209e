import type { Contract } from './contract';

declare module '#core/navigation/names' {
  interface Screens {
    /** A stored revision, as it is. */
    ContractDetailsComponent: Opens<{ contract?: Contract; code?: RecordKey; contractType: 'revision' }>;
    /** A new contract, or the given one, freshly read. With `openDocument` the opener is to go on to the document form. */
    ContractFormComponent: Opens<{ contract?: Contract }, { code: string; openDocument: boolean }>;
    ContractSearchComponent: Opens<
      { contactId?: RecordKey; contactType?: string; searchText?: string; searchType?: string },
      Contract
    >;
    'contracts-page': Opens<{
      /** "all" opens none. */
      code?: RecordKey;
      /** The row that was tapped. It shows until the whole contract is there. */
      row?: Contract;
      /** Go on, once, to the document form. */
      openDocument?: boolean;
    }>;
  }
}
