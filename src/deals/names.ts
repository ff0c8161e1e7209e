import type { Contact } from '#contacts/contact';
import type { Property } from '#properties/property';
import type { LinkTargetType } from '#core/utils/enumerations';
import type { Deal, DealDetails } from './deal';
import type { PropertyReserve } from './property-reserve';

declare module '#core/navigation/names' {
  interface Screens {
    'deal/details': Opens<{ deal_id: RecordKey; deal_database?: string }>;
    DealFormComponent: Opens<{ deal?: Deal }, Deal>;
    DealRevisionPage: Opens<{ deal: DealDetails }>;
    DealSearchComponent: Opens<
      { contact_id?: RecordKey; contact_type?: string; showAddButton?: boolean; pipeline_type?: string },
      Deal
    >;
    deals: Opens<{ filterParams?: string }>;
    'deals-rotation': Opens;
    DealsMatchingProfileComponent: Opens<{ property: Property; database?: string }>;
    /** A number from 0 on asks its opener to delete the reserve. */
    PropertyReserveDetailsComponent: Opens<{ reserve: PropertyReserve; parentPage?: number }, PropertyReserve | number>;
    PropertyReserveFormComponent: Opens<
      {
        property?: Property;
        canRemoveProperty?: boolean;
        dealId?: string;
        dealTitle?: string;
        dealInterest?: string;
        dealValue?: number;
        contact?: Contact | null;
        proposal?: boolean;
        reserveId?: RecordKey;
      },
      PropertyReserve
    >;
    /** The partnership proposals that wait for an answer. */
    ProposalsListComponent: Opens<{ proposalType: LinkTargetType }>;
  }

  interface Blocks {
    'contact-deals': Shows<
      { contact: Contact; contactType: string; properties?: Contact['properties'] },
      { showDealDetails: string }
    >;
    'proposal-slide-items': Shows<{ itemDbId: string; proposal: LinkTargetType; slideFixed?: boolean }>;
  }
}
