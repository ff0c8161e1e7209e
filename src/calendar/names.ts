import type { RecordKey } from '#core/navigation/names';
import type { CalendarItemTypeEnum, CalendarTypeEnum } from './calendar-enums';
import type { CalendarItem, CalendarLink, CalendarParent } from './calendar-item';

/** A contact in the form of any list or record. One that hasn't been uploaded yet has the key "0" and its `_id`. */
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
  address_complement?: string | null;
}

/** A deal, lease or contract. */
export interface ItemRecord {
  db_id?: RecordKey | null;
  db_key?: RecordKey | null;
  code?: RecordKey | null;
  title?: string;
}

/** The user can't change a contact, deal, lease or contract that the opener passes. */
export interface ItemFormParams {
  itemType?: CalendarItemTypeEnum;
  /** The item to edit, with its links and channels. */
  calendarItem?: CalendarItem;
  links?: readonly CalendarLink[];
  notificationBy?: readonly string[];
  initialDate?: Date | string;
  /** Logs an item that has already happened, and saves it as done. */
  callEnded?: boolean;
  contact?: ItemContact | null;
  /** The contact's key, for openers that don't have the whole contact. */
  id?: RecordKey | null;
  name?: string;
  type?: string;
  deal?: ItemRecord | null;
  lease?: ItemRecord | null;
  contract?: ItemRecord | null;
  properties?: readonly ItemProperty[];
  property?: ItemProperty | null;
  /** The code of the property that the user can't remove from the visit. */
  parentPropertyCode?: string | null;
  title?: string;
  showObservations?: boolean;
  /** Shows the details of the new item. Visits do so unless this is false. */
  openAfterCreate?: boolean;
  allowSwitchModal?: boolean;
}

declare module '#core/navigation/names' {
  interface Screens {
    calendar: Opens<{ calendar_type?: CalendarTypeEnum }>;
    /** Closes with the description if it was changed. */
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
