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

/** Values of the deal that a new lease is made from. The dates are set only for a vacation rental. */
export interface LeaseFromDeal {
  dealValue?: number;
  /** The deal books its commission as income, so the agency keeps nothing from the first rent. */
  dealBooksCommission?: boolean;
  dealContact?: Contact | null;
  propertyReserve?: PropertyReserve;
  dealStartDate?: string | null;
  dealEndDate?: string | null;
  dealDuration?: number;
}

declare module '#core/navigation/names' {
  interface Screens {
    'analysis-financing': Opens;
    /**
     * Opens the analysis `analysisId`, or a new one for the given records. Closes with its key when it was saved or
     * deleted.
     */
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
     * "hiring" edits the guarantee details that the insurer needs (`item`) and closes with them. "quotation" asks the
     * price of `guaranteeType` for a deal; its `item` holds `lease_value` and `tenant_document`.
     */
    GuaranteeHiringComponent: Opens<
      {
        guaranteeMode: 'hiring' | 'quotation';
        item?: LeaseGuaranteeDetails;
        property?: Partial<Pick<Property, 'fields' | 'zipcode'>>;
        parameters?: Partial<RentalParameters>;
        /** The agency hasn't enabled this insurer yet. */
        notEnabled?: boolean;
        guaranteeType?: 'migra_surety_bond' | 'credpago';
        tenant?: Contact;
        dealId?: string;
      },
      HiringData
    >;
    LeaseDetailsComponent: Opens<{ lease?: Lease; code?: RecordKey; leaseType: LeasePageType }>;
    /** Edits the given lease, which is read again, from step `goToStep` (0 to 2). Without `lease` it creates one. */
    LeaseFormComponent: Opens<{ lease?: Lease; goToStep?: number } & LeaseFromDeal, SavedInWizard>;
    /** A popover to choose the period and due date of an invoice. */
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
    /** With `dealContact`, also null, the page opens the wizard for a new lease. */
    'leases-page': Opens<
      {
        /** "all" opens the list without a lease. */
        code?: RecordKey;
        /** The row that the user tapped, shown until the whole lease has loaded. */
        row?: LeaseSummary;
        /** Continue, once, with the document form, the invoice for the deposit, or the lease's documents. */
        openDocument?: boolean;
        bailInvoice?: boolean;
        documentActivity?: boolean;
      } & LeaseFromDeal
    >;
    /** `current` is the Pix key, or the key of the bank account, that is in use now. */
    OnlendingAccountSelectComponent: Opens<
      { contact: Contact; landlord_account?: boolean; current?: string },
      OnlendingAccount
    >;
    /** Closes with a `PixKey` of the contact, or with a copied Pix code as a text. */
    PixKeySelectComponent: Opens<{ contact: Contact }, PixKey | string>;
  }
}
