import { addDays, type Day, firstOfMonth, partsOf, weekdayOf } from '#core/dates/day';
import { type RecurrenceConfig, weekdayCodes } from '../recurrence';

export type Translate = (key: string, params?: object) => string;

const WEEKDAYS = ['sunday', 'monday', 'tuesday', 'wednesday', 'thursday', 'friday', 'saturday'];
const MONTHS = 'january february march april may june july august september october november december'.split(' ');

export const NO_REPEAT: RecurrenceConfig = { name: 'recurring_options_no_repeat', freq: '', by_day: [] };

/** The options for an item that begins on this day. */
export function recurrencePresets(start: Day, text: Translate): RecurrenceConfig[] {
  const weekday = weekdayOf(start);
  const { month, day } = partsOf(start);
  const moth_day = text(`recurring_month_${MONTHS[month - 1]}`, { day });
  return [
    { ...NO_REPEAT, name: text(NO_REPEAT.name) },
    { name: text('recurring_options_all_days'), freq: 'daily', by_day: [] },
    {
      name: text('recurring_options_weekly', { day: text(`recurring_${WEEKDAYS[weekday]}`) }),
      freq: 'weekly',
      by_day: [weekdayCodes[weekday]!],
    },
    monthlyByWeekday(start, text),
    { name: text('recurring_options_yearly', { moth_day }), freq: 'yearly', by_day: [] },
    { name: text('recurring_options_all_days_util'), freq: 'weekly', by_day: ['mo', 'tu', 'we', 'th', 'fr'] },
  ];
}

/** Repeats on the same weekday of each month, such as the second Tuesday; the last one if the month has no later one. */
export function monthlyByWeekday(start: Day, text: Translate): RecurrenceConfig {
  const weekday = weekdayOf(start);
  const isLast = firstOfMonth(addDays(start, 7)) !== firstOfMonth(start);
  const place = isLast ? 0 : Math.ceil(partsOf(start).day / 7);
  // In Portuguese, "sábado" and "domingo" have another gender than the other weekdays.
  const weekNumber = text(`recurring_${weekday % 6 ? 'week' : 'weekend'}_of_month_${place}`);
  const name = text('recurring_options_monthly_week_in', {
    weekNumber,
    dayName: text(`recurring_${WEEKDAYS[weekday]}`),
  });
  return { name, freq: 'monthly', by_day: [`${place}${weekdayCodes[weekday]}`], monthly_option: name };
}

export function monthlyByDate(start: Day, text: Translate): RecurrenceConfig {
  const name = text('recurring_options_monthly_day', { day: partsOf(start).day });
  return { name, freq: 'monthly', by_day: [], monthly_option: name };
}

/** Adapts a chosen preset when the item's day changes: "on Mondays" becomes "on Tuesdays". A custom choice stays. */
export function followStart(choice: RecurrenceConfig, from: Day, to: Day, text: Translate): RecurrenceConfig {
  const place = recurrencePresets(from, text).findIndex(({ name }) => name === choice.name);
  return place < 0 || choice.freq_recurring ? choice : recurrencePresets(to, text)[place]!;
}

/** "Every 2 weeks · Mon, Thu · until 31/03/2026". */
export function customName(config: RecurrenceConfig, text: Translate, writeDay: (day: Day) => string): string {
  const { freq, interval = 1, by_day, monthly_option, until, count } = config;
  const every = interval > 1 ? text(`recurring_every_${freq}`, { interval }) : text(`recurring_each_${freq}`);
  const days = freq === 'weekly' ? by_day.map((code) => text(`recurring_day_${code}`)).join(', ') : '';
  const how = monthly_option ? [monthly_option, interval > 1 && every.toLowerCase()] : [every, days];
  const end = until ? text('recurring_until', { day: writeDay(until) }) : text('recurring_times', { count });
  return [...how, end].filter(Boolean).join(' · ');
}
