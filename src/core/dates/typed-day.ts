import { dayOf, type Day, isDay, partsOf, toDay } from '#core/dates/day';

/** Two-digit years up to this far ahead belong to this century. Users type due dates as well as dates of birth. */
const YEARS_AHEAD = 30;

/**
 * Reads a typed or pasted day: "1/3/26", "01032026", "01.03.2026" and "2026-03-01" are the same. The day comes before
 * the month. Null for other texts, incomplete ones, and days that the calendar doesn't have.
 */
export function readTypedDay(typed: string, today: Day = toDay(new Date())): Day | null {
  const text = typed.trim();
  const [, iso] = /^(\d{4}-\d{2}-\d{2})(?:[T ].*)?$/.exec(text) ?? [];
  if (iso) return isDay(iso) ? iso : null;
  const [, day, month, year] =
    /^(\d{1,2})[/.\- ](\d{1,2})[/.\- ](\d{4}|\d{2})$/.exec(text) ?? /^(\d{2})(\d{2})(\d{4}|\d{2})$/.exec(text) ?? [];
  return year ? dayOf(fullYear(year, today), Number(month), Number(day)) : null;
}

function fullYear(year: string, today: Day): number {
  if (year.length === 4) return Number(year);
  const now = partsOf(today).year;
  const near = now - (now % 100) + Number(year);
  return near > now + YEARS_AHEAD ? near - 100 : near;
}
