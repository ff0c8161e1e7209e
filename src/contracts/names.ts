import type { Contract } from './contract';

declare module '#core/navigation/names' {
  interface Screens {
    /** Shows a revision without reading the contract from the server. */
    ContractDetailsComponent: Opens<{ contract?: Contract; code?: RecordKey; contractType: 'revision' }>;
    /**
     * Creates a contract, or edits the given one. If the result has `openDocument`, the opener must open the document
     * form.
     */
    ContractFormComponent: Opens<{ contract?: Contract }, { code: string; openDocument: boolean }>;
    ContractSearchComponent: Opens<
      { contactId?: RecordKey; contactType?: string; searchText?: string; searchType?: string },
      Contract
    >;
    'contracts-page': Opens<{
      /** "all" shows the list without an open contract. */
      code?: RecordKey;
      /** The tapped row, shown until the whole contract has been read. */
      row?: Contract;
      /** Opens the document form once. */
      openDocument?: boolean;
    }>;
  }
}
