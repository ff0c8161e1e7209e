import type { RecordKey } from '#core/navigation/names';
import type { CalendarItemTypeEnum, CalendarTypeEnum } from './calendar-enums';
import type { CalendarItem, CalendarLink, CalendarParent } from './calendar-item';

/** A contact as any list or record names it. One that is only on this device has the key "0" and its `_id`. */
export interface ItemContact {
  db_id?: RecordKey | null;
  _id?: string;
  type?: string;
  contact_type?: string;
  name?: string | null;
  fullname?: string | null;
  code?: string | null;
  profile_image_url?: string | null;
}

export interface ItemProperty {
  db_id?: RecordKey | null;
  id?: RecordKey;
  code?: string | null;
  address?: string | null;
}

/** A deal, lease or contract. */
export interface ItemRecord {
  db_id?: RecordKey | null;
  db_key?: RecordKey | null;
  code?: RecordKey | null;
  title?: string;
}

/** A contact, deal, lease or contract that the opener gives can't be changed in the form. */
export interface ItemFormParams {
  itemType?: CalendarItemTypeEnum;
  /** The item to edit, with its links and channels. */
  calendarItem?: CalendarItem;
  links?: readonly CalendarLink[];
  notificationBy?: readonly string[];
  initialDate?: Date | string;
  /** It has happened already, and is saved as done. */
  callEnded?: boolean;
  contact?: ItemContact | null;
  /** The contact, of openers that have no record of it. */
  id?: RecordKey | null;
  name?: string;
  type?: string;
  deal?: ItemRecord | null;
  lease?: ItemRecord | null;
  contract?: ItemRecord | null;
  properties?: readonly ItemProperty[];
  property?: ItemProperty | null;
  /** This property can't be taken out of a visit. */
  parentPropertyCode?: string | null;
  title?: string;
  showObservations?: boolean;
  /** Shows the new item's details, as it does for every visit unless this is false. */
  openAfterCreate?: boolean;
  allowSwitchModal?: boolean;
}

declare module '#core/navigation/names' {
  interface Screens {
    calendar: Opens<{ calendar_type?: CalendarTypeEnum }>;
    /** Closes with the description, where it was changed. */
    CalendarEventsDescriptionComponent: Opens<
      { calendar: Pick<CalendarItem, 'description'>; viewType?: 'edit' | 'view' },
      Pick<CalendarItem, 'description'>
    >;
    /** Closes with true when the item was changed or deleted. `CalendarItems.openDetails` reads and opens an item. */
    CalendarItemDetailsComponent: Opens<
      {
        calendar_item: Partial<CalendarItem>;
        item_type?: CalendarItemTypeEnum;
        contact?: CalendarParent | null;
        user?: CalendarItem['user'];
        links?: readonly CalendarLink[];
        read_only?: boolean;
      },
      true
    >;
    /** Closes with the new item as it was sent, or with true after an edit. */
    CalendarItemFormComponent: Opens<ItemFormParams, CalendarItem | true>;
  }
}
