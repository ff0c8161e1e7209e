import type { CalendarItem, CalendarParent } from '#calendar/calendar-item';
import type { Property } from '#properties/property';

declare module '#core/navigation/names' {
  interface Screens {
    DocumentFormComponent: Opens<{
      documentId?: RecordKey;
      documentType?: string;
      property?: Property;
      contact?: CalendarParent;
      visit?: Pick<CalendarItem, 'db_id' | 'title' | 'properties' | 'initial_date' | 'final_date'>;
    }>;
    documents: Opens;
  }
}
