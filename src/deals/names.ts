import type { Contact } from '#contacts/contact';
import type { Property } from '#properties/property';
import type { LinkTargetType } from '#core/utils/enumerations';
import type { Deal } from './deal';
import type { PropertyReserve } from './property-reserve';

declare module '#core/navigation/names' {
  interface Screens {
    'deal/details': Opens<{ deal_id: RecordKey; deal_database?: string }>;
    DealFormComponent: Opens<{ deal?: Deal }, Deal>;
    DealSearchComponent: Opens<
      { contact_id?: RecordKey; contact_type?: string; showAddButton?: boolean; pipeline_type?: string },
      Deal
    >;
    deals: Opens<{ filterParams?: string }>;
    'deals-rotation': Opens;
    DealsMatchingProfileComponent: Opens<{ property: Property; database?: string }>;
    PropertyReserveDetailsComponent: Opens<{ reserve: PropertyReserve; parentPage?: number }>;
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
