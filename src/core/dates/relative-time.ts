import { formatDate, type DateStyle } from '#core/dates/date-format';
import { instantOf, readInstant } from '#core/dates/instant';
import { isDay } from '#core/dates/day';

/** Gets the keys "few_seconds", "a_minute" and "at". */
type Translate = (key: string) => string;

/**
 * The time between now and the value, in short: "2min", "3h", "5d"; the date itself if that is more than 25 days. Past
 * and future look the same. A number is the age in minutes.
 */
export function relativeTime(
  value: string | number | Date | null | undefined,
  translate: Translate,
  pattern = '',
  style: DateStyle = {},
  now = new Date(),
): string {
  const counted = typeof value === 'number';
  const instant = counted
    ? new Date(now.getTime() - value * 60_000)
    : isDay(value)
      ? instantOf(value, '00:00', style.timeZone)
      : readInstant(value);
  if (!instant || Number.isNaN(instant.getTime())) return '';
  const seconds = counted ? undefined : Math.round(Math.abs(now.getTime() - instant.getTime()) / 1000);
  const minutes = counted ? value : Math.round(seconds! / 60);
  const hours = Math.round(minutes / 60);
  const days = Math.round(hours / 24);
  if (seconds !== undefined && seconds <= 45) return translate('few_seconds');
  if (seconds !== undefined && seconds <= 90) return translate('a_minute');
  if (minutes <= 45) return `${minutes}min`;
  if (hours <= 23) return `${hours}h`;
  if (hours <= 36) return '1d';
  if (days <= 25) return `${days}d`;
  const shown = counted ? instant : value;
  return pattern
    ? formatDate(shown, pattern, style)
    : `${formatDate(shown, 'dd LLL', style)} ${translate('at')} ${formatDate(shown, 'HH:mm', style)}`;
}
