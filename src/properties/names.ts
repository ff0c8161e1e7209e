import type { Property } from './property';

declare module '#core/navigation/names' {
  interface Screens {
    'properties-page': Opens<{
      code?: RecordKey;
      db_id?: RecordKey;
      propertyDbId?: RecordKey;
      _id?: string;
      database?: string;
    }>;
    'property/new': Opens;
    SearchProperties: Opens<{ multiSelect?: boolean; showFilter?: boolean; propertySearchType?: string }, Property>;
  }
}
