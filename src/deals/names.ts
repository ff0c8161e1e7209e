import type { Contact } from '#contacts/contact';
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
    PropertyReserveDetailsComponent: Opens<{ reserve: PropertyReserve; parentPage?: number }>;
  }

  interface Blocks {
    'contact-deals': Shows<
      { contact: Contact; contactType: string; properties?: Contact['properties'] },
      { showDealDetails: string }
    >;
  }
}
