import { bothWays } from '#core/utils/both-ways';

export const CalendarItemTypeEnum = bothWays({ whatsapp: 0, call: 1, task: 2, visit: 3 });
/** The kind as records store it. `appointmentKinds` says what each means. */
export type CalendarItemKind = Extract<keyof typeof CalendarItemTypeEnum, string>;
export type CalendarItemTypeEnum = (typeof CalendarItemTypeEnum)[CalendarItemKind];

/** The calendar's views; "schedule" is the agenda list. */
export const CalendarPeriodEnum = bothWays({ day: 0, month: 1, schedule: 2, week: 3 });
export type CalendarPeriodEnum = (typeof CalendarPeriodEnum)['day' | 'month' | 'schedule' | 'week'];

/** "normal" shows the users' items, "vacation" the stays of guests. */
export const CalendarTypeEnum = { normal: 'normal', vacation: 'vacation' } as const;
export type CalendarTypeEnum = (typeof CalendarTypeEnum)[keyof typeof CalendarTypeEnum];

export const CalendarActivityFilterEnum = bothWays({
  all_activities: 0,
  all_activities_without_whatsapp: 1,
  tasks: 2,
  calls: 3,
  visits: 4,
  whatsapp: 5,
});
export type CalendarActivityFilterEnum = Extract<keyof typeof CalendarActivityFilterEnum, number>;

/** A canceled visit keeps its record. */
export const CalendarItemStatusEnum = { Active: 'active', Canceled: 'canceled' } as const;
export type CalendarItemStatusEnum = (typeof CalendarItemStatusEnum)[keyof typeof CalendarItemStatusEnum];

/** Which items of a series a change or a deletion is meant for. */
export const recurrenceScopes = ['this', 'following', 'all'] as const;
export type RecurrenceScope = (typeof recurrenceScopes)[number];
