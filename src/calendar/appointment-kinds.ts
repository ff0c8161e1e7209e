import { hasProperties } from '#core/agency/has-properties';
import type { CalendarActivityFilterEnum, CalendarItemKind } from '#calendar/calendar-enums';

interface AppointmentKind {
  icon: string;
  /** The icon of its notifications. */
  noticeIcon: string;
  /** The calendar's filter that shows only this kind; the history's filter is called "timeline_" + this name. */
  filter: Extract<keyof typeof CalendarActivityFilterEnum, string>;
  /** Meetings have an end, a place and guests, and can take whole days. The other kinds need only a phone. */
  meeting: boolean;
  /** Not offered by agencies without properties. */
  needsProperties: boolean;
}

/**
 * What each kind of calendar item means, for client and services. Menus, filters, notifications, histories and reports
 * offer every kind of this table.
 */
export const appointmentKinds: Readonly<Record<CalendarItemKind, AppointmentKind>> = {
  visit: { icon: 'home', noticeIcon: 'home', filter: 'visits', meeting: true, needsProperties: true },
  call: { icon: 'call', noticeIcon: 'phone', filter: 'calls', meeting: false, needsProperties: false },
  task: { icon: 'event_available', noticeIcon: 'done', filter: 'tasks', meeting: true, needsProperties: false },
  whatsapp: { icon: 'chat', noticeIcon: 'phone', filter: 'whatsapp', meeting: false, needsProperties: false },
};

/** All kinds: first the given ones, then the others in the order of the table. */
export const allAppointmentKinds = (...first: CalendarItemKind[]): CalendarItemKind[] => [
  ...new Set([...first, ...(Object.keys(appointmentKinds) as CalendarItemKind[])]),
];

/** The kinds that an agency of the given type can plan, in the order of `allAppointmentKinds`. */
export const kindsOffered = (accountType: string, ...first: CalendarItemKind[]): CalendarItemKind[] =>
  allAppointmentKinds(...first).filter((kind) => hasProperties(accountType) || !appointmentKinds[kind].needsProperties);

export const isMeeting = (kind: CalendarItemKind): boolean => appointmentKinds[kind].meeting;

export const isAppointment = (type: string): type is CalendarItemKind => Object.hasOwn(appointmentKinds, type);
