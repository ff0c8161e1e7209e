import type { Contact, PixKey } from '#contacts/contact';
import type { PropertyReserve } from '#deals/property-reserve';
import type { Lease, LeaseSummary } from './lease';
import type { LeasePageType } from './lease-enums';

/** What a new lease takes over from the deal that it follows. Only a stay has days. */
export interface LeaseFromDeal {
  dealValue?: number;
  dealContact?: Contact | null;
  propertyReserve?: PropertyReserve;
  dealStartDate?: string | null;
  dealEndDate?: string | null;
  dealDuration?: number;
}

declare module '#core/navigation/names' {
  interface Screens {
    'analysis-financing': Opens;
    AnalysisFinancingFormComponent: Opens<{ leaseCode?: RecordKey; analysisId?: RecordKey }, RecordKey>;
    /** A stored revision, as it is. */
    LeaseDetailsComponent: Opens<{ lease?: Lease; code?: RecordKey; leaseType: LeasePageType }>;
    LeaseSearch: Opens<
      { owner_id?: RecordKey; owner_type?: string; search_text?: string; search_type?: string },
      LeaseSummary
    >;
    /** With `dealContact` it opens the wizard at once. */
    'leases-page': Opens<{ code?: RecordKey; bailInvoice?: boolean; documentActivity?: boolean } & LeaseFromDeal>;
    /** A text is a copied Pix code. */
    PixKeySelectComponent: Opens<{ contact: Contact }, PixKey | string>;
  }
}
