import type { CalendarItem, CalendarParent } from '#calendar/calendar-item';

declare module '#core/navigation/names' {
  interface Screens {
    DocumentFormComponent: Opens<{
      documentId?: RecordKey;
      contact?: CalendarParent;
      visit?: Pick<CalendarItem, 'db_id' | 'title' | 'properties' | 'initial_date' | 'final_date'>;
    }>;
    documents: Opens;
  }
}
