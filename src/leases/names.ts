import type { Contact, PixKey } from '#contacts/contact';
import type { Lease, LeaseSummary } from './lease';
import type { LeasePageType } from './lease-enums';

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
    'leases-page': Opens<{ code?: RecordKey; bailInvoice?: boolean; documentActivity?: boolean }>;
    /** A text is a copied Pix code. */
    PixKeySelectComponent: Opens<{ contact: Contact }, PixKey | string>;
  }
}
