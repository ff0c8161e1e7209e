import type { CalendarItemTypeEnum } from './calendar-enums';
import type { CalendarItem } from './calendar-item';

declare module '#core/navigation/names' {
  interface Screens {
    calendar: Opens;
    CalendarItemDetailsComponent: Opens<{
      calendar_item: CalendarItem;
      item_type: CalendarItemTypeEnum;
      contact?: CalendarItem['parent'];
      links?: CalendarItem['links'];
      user?: CalendarItem['user'];
    }>;
    CalendarItemFormComponent: Opens<
      {
        itemType: CalendarItemTypeEnum;
        callEnded?: boolean;
        id?: string;
        initialDate?: string;
        name?: string;
        type?: string;
      },
      CalendarItem
    >;
  }
}
