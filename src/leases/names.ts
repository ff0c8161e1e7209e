import type { Contact, PixKey } from '#contacts/contact';
import type { Deal } from '#deals/deal';
import type { PropertyReserve } from '#deals/property-reserve';
import type { RentalParameters } from '#core/agency/agency-parameters';
import type { Day } from '#core/dates/day';
import type { Property } from '#properties/property';
import type { HiringData } from './guarantee/guarantee-rules';
import type { OnlendingAccount } from './inputs/accounts/accounts';
import type { Lease, LeaseSummary } from './lease';
import type { LeasePageType } from './lease-enums';
import type { LeaseGuaranteeDetails } from './lease-guarantee';
import type { SavedInWizard } from './wizard/lease-form.component';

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
    /** The analysis with that key, or a new one for the given records. Closes with its key once it was saved or deleted. */
    AnalysisFinancingFormComponent: Opens<
      {
        analysisId?: RecordKey;
        contact?: Contact;
        deal?: Deal;
        lease?: Lease;
        leaseCode?: RecordKey;
        property?: Pick<Property, 'db_id' | 'code' | 'address'>;
      },
      RecordKey
    >;
    /**
     * "hiring" edits what the insurer needs of a guarantee's details (`item`), and closes with it. "quotation" asks the
     * price of `guaranteeType` for a deal; its `item` holds `lease_value` and `tenant_document`.
     */
    GuaranteeHiringComponent: Opens<
      {
        guaranteeMode: 'hiring' | 'quotation';
        item?: LeaseGuaranteeDetails;
        property?: Partial<Pick<Property, 'fields' | 'zipcode'>>;
        parameters?: Partial<RentalParameters>;
        /** The agency can't ask the insurer yet. */
        notEnabled?: boolean;
        guaranteeType?: 'migra_surety_bond' | 'credpago';
        tenant?: Contact;
        dealId?: string;
      },
      HiringData
    >;
    /** A stored revision, as it is. */
    LeaseDetailsComponent: Opens<{ lease?: Lease; code?: RecordKey; leaseType: LeasePageType }>;
    /** A new lease, also with a won deal's values; or the given one, which it reads again, from the step `goToStep` (0 to 2). */
    LeaseFormComponent: Opens<
      { lease?: Pick<Lease, 'db_id' | 'code'>; goToStep?: number } & LeaseFromDeal,
      SavedInWizard
    >;
    /** A popover; closes with the period and the due date. */
    LeaseInvoiceReferenceComponent: Opens<
      {
        startAt: Day | null;
        endAt: Day | null;
        dueDate: Day | null;
        isProporcionalValue?: boolean;
        allowEditReference?: boolean;
        isSale?: boolean;
      },
      [start: Day, end: Day, due: Day]
    >;
    LeaseSearch: Opens<
      { owner_id?: RecordKey; owner_type?: string; search_text?: string; search_type?: string },
      LeaseSummary
    >;
    /** With `dealContact` it opens the wizard at once. */
    'leases-page': Opens<
      {
        /** "all" opens none. */
        code?: RecordKey;
        /** The row that was tapped. It shows until the whole lease is there. */
        row?: LeaseSummary;
        /** Go on, once, to the document form, to the invoice of the deposit, or to the lease's documents. */
        openDocument?: boolean;
        bailInvoice?: boolean;
        documentActivity?: boolean;
      } & LeaseFromDeal
    >;
    /** `current` is the Pix key, or the key of the bank account, that is in use. */
    OnlendingAccountSelectComponent: Opens<
      { contact: Contact; landlord_account?: boolean; current?: string },
      OnlendingAccount
    >;
    /** A text is a copied Pix code. */
    PixKeySelectComponent: Opens<{ contact: Contact }, PixKey | string>;
  }
}
