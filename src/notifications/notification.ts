import type { CalendarItemKind } from '#calendar/calendar-enums';

/** The server's types of notification. Unknown types are displayed like a failed upload, which the "sync" types are. */
export const NotificationTypeEnum = {
  call: 0,
  whatsapp: 1,
  reminder: 2,
  reminder_shortly: 3,
  reminder_tomorrow: 4,
  system: 5,
  task: 6,
  visit: 7,
  property_review: 8,
  reserve_expired: 9,
  temp_access: 10,
  sync_lead: 11,
  sync_organization: 12,
  sync_person: 13,
  sync_property: 14,
  start_vacation_rental: 15,
  end_vacation_rental: 16,
  start_vacation_rental_tomorrow: 17,
  end_vacation_rental_tomorrow: 18,
  start_vacation_rental_shortly: 19,
  end_vacation_rental_shortly: 20,
} as const;
export type NotificationType = keyof typeof NotificationTypeEnum;

/** The usual actions. The opening rules know a few more. */
export const NotificationActionEnum = {
  OpenLease: 'open_lease',
  OpenInvoice: 'open_invoice',
  OpenNotaFiscal: 'open_nota_fiscal',
  OpenReport: 'open_report',
  DownloadReport: 'download_report',
  PropertyMatch: 'property_match',
  RevokeAccess: 'revoke_access',
  OpenLead: 'open_lead',
  OpenPerson: 'open_person',
  OpenOrganization: 'open_organization',
  OpenProperty: 'open_property',
  OpenDIMOB: 'open_dimob',
  OpenLandlordIncomeReport: 'open_landlord_income_reports',
  OpenLandlordAccount: 'open_landlord_account',
  OpenDocument: 'open_document',
  OpenAnalysis: 'open_analysis',
  OpenDeal: 'open_deal',
  Custom: 'custom',
  CreateDocument: 'create_document',
} as const;

/** The record of a notification. */
export interface NotificationLink {
  type?: 'Person' | 'Organization' | 'Property' | 'Calendar' | 'PropertyReserve' | 'Lead' | (string & {});
  db_id?: string | number;
  db_key?: string;
  code?: string | number;
  /** The kind of a calendar item. */
  calendar_type?: CalendarItemKind | (string & {});
  lease_code?: string | number;
  landlord_account_id?: string | number;
  transaction_id?: string | number;
  document?: string | number;
}

export interface Notification {
  db_id: string | number;
  type: NotificationType | (string & {});
  /** What it opens: a key of `ACTIONS` in opening/opening-rules.ts. */
  action?: string;
  /** Texts or translation keys. The description may contain markup. */
  title: string;
  description?: string;
  date: string;
  /** Time of the event, such as "15:30". */
  hour?: string;
  read: boolean;
  /** The visit, call or task is done. */
  done?: boolean;
  /** The address of a report file. */
  url?: string;
  /** The photo of the person in the notification. */
  photo?: string;
  /** The code of the linked record. */
  code?: string | number;
  /** Key of the record on the device whose upload has failed. */
  app_client_database_id?: string;
  link?: NotificationLink;
  /** The link that the user tapped in the description. It is only set in the open list. */
  innerhtml_link?: string;
}

/** The fields of a new notification. The server adds the others. */
export type NewNotification = Omit<Notification, 'db_id' | 'date' | 'read' | 'innerhtml_link'> &
  Partial<Pick<Notification, 'date' | 'read'>>;

export interface NotificationListReply {
  notifications: Notification[];
  /** Null or missing on the last page. */
  next_cursor?: string | null;
  /** The count of the user's unseen e-mails. */
  emails_count: number;
}
