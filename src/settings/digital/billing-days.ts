const ALL_DAYS = 'all';
export const LAST_DAY = 'last_day_of_the_month';

/** The options in the order in which they are shown. */
export const billingDayOptions = [ALL_DAYS, ...Array.from({ length: 30 }, (_, i) => String(i + 1)), LAST_DAY];

/** The ticked options for the stored days. */
export function checkedDays(days: readonly string[]): string[] {
  return billingDayOptions.filter((name) => days.includes(ALL_DAYS) || days.includes(name));
}

/** "All" ticks all options, and is ticked when all others are. */
export function withBillingDay(checked: readonly string[], name: string, wanted: boolean): string[] {
  if (name === ALL_DAYS) return wanted ? [...billingDayOptions] : [];
  const days = billingDayOptions.slice(1).filter((day) => (day === name ? wanted : checked.includes(day)));
  return days.length === billingDayOptions.length - 1 ? [...billingDayOptions] : days;
}

export function daysToStore(checked: readonly string[]): string[] {
  return checked.includes(ALL_DAYS) ? [ALL_DAYS] : [...checked];
}

/** The days in one line. The text for the last day is long, so lists that contain it are shortened. */
export function billingDaysInfo(days: readonly string[], translate: (key: string) => string): string {
  if (days.includes(ALL_DAYS)) return translate(ALL_DAYS);
  if (!days.includes(LAST_DAY)) return days.join(',');
  if (days.length > 3) return `${days.slice(0, 3).join(',')}...`;
  return days.map((day) => (day === LAST_DAY ? `  ${translate(day)}` : day)).join(',');
}
