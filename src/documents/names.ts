import type { CalendarItem, CalendarParent } from '#calendar/calendar-item';
import type { Contract } from '#contracts/contract';
import type { Deal } from '#deals/deal';
import type { Lease } from '#leases/lease';
import type { Property } from '#properties/property';

declare module '#core/navigation/names' {
  interface Screens {
    /** Closes with the document's key if the document was saved or deleted. */
    DocumentFormComponent: Opens<
      {
        documentId?: RecordKey;
        goToStep?: number;
        /** The kind of the new document. It is linked to the records below. */
        documentType?: string;
        /** The name of the new document. */
        name?: string;
        property?: Property;
        contact?: CalendarParent;
        deal?: Deal;
        lease?: Lease;
        contract?: Contract;
        visit?: Pick<CalendarItem, 'db_id' | 'title' | 'properties' | 'initial_date' | 'final_date'>;
      },
      RecordKey
    >;
    documents: Opens;
  }
}
