import { appointmentKinds, isAppointment } from '#calendar/appointment-kinds';
import type { CalendarItemKind } from '#calendar/calendar-enums';
import { type Notification, NotificationActionEnum, type NotificationType } from '../notification';

export interface NotificationLook {
  icon: string;
  /** A translation key, or the name of the product. */
  label: string;
  /** Add the time of the event to the label. */
  atHour?: boolean;
}

const OTHER: NotificationLook = { icon: 'sync_problem', label: 'sync_error' };

/** The types whose look doesn't follow from a rule in `lookOf`. */
type OtherType = Exclude<
  NotificationType,
  CalendarItemKind | `reminder${string}` | `${string}_vacation_rental${string}` | `sync_${string}`
>;
const LOOKS: Readonly<Record<OtherType, NotificationLook>> = {
  system: { icon: 'info', label: 'Kavori' },
  property_review: { icon: 'home', label: 'property' },
  temp_access: { icon: 'settings_remote', label: 'temp_access' },
  reserve_expired: { icon: 'settings_remote', label: 'reserve_expired' },
};

type Time = '' | '_tomorrow' | '_shortly';
const isReminder = (type: string): type is `reminder${Time}` => /^reminder(_tomorrow|_shortly)?$/.test(type);
const isVacationRental = (type: string): type is `${'start' | 'end'}_vacation_rental${Time}` =>
  /^(start|end)_vacation_rental(_tomorrow|_shortly)?$/.test(type);

/** Icon and label of a type of notification. Unknown types look like a failed upload. */
export function lookOf({ type, link }: Pick<Notification, 'type' | 'link'>): NotificationLook {
  const icon = 'notifications_active';
  if (isReminder(type)) {
    return { icon, label: link?.calendar_type ? `${type}_${link.calendar_type}` : 'reminder', atHour: true };
  }
  // The appointment begins now.
  if (isAppointment(type)) return { icon: appointmentKinds[type].noticeIcon, label: `scheduled_${type}`, atHour: true };
  if (isVacationRental(type)) return { icon, label: type, atHour: true };
  return Object.hasOwn(LOOKS, type) ? LOOKS[type as OtherType] : OTHER;
}

/** Whether the notification is about a person. Only those show a picture. */
export function concernsPerson({ type, link, description }: Notification): boolean {
  return (
    !!link && !!description && !['system', 'temp_access', 'reserve_expired'].includes(type) && !isVacationRental(type)
  );
}

export interface NotificationButton {
  text: string;
  does: 'done' | typeof NotificationActionEnum.RevokeAccess | 'open';
}

const BUTTONS: Readonly<Record<string, NotificationButton>> = {
  temp_access: { text: 'revoke_btn', does: NotificationActionEnum.RevokeAccess },
  sync_person: { text: 'edit', does: 'open' },
  sync_organization: { text: 'edit', does: 'open' },
  sync_lead: { text: 'edit', does: 'open' },
  sync_property: { text: 'edit', does: 'open' },
};

export function buttonOf({ type, done }: Pick<Notification, 'type' | 'done'>): NotificationButton | undefined {
  if (done) return undefined;
  if (isAppointment(type) && type !== 'whatsapp') return { text: 'conclude_btn', does: 'done' };
  return Object.hasOwn(BUTTONS, type) ? BUTTONS[type] : undefined;
}
