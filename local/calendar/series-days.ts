import { type Recurring, weekdayCodes } from '#calendar/recurrence';
import { addDays, addMonths, type Day, firstOfMonth, lastOfMonth, weekdayOf } from '#core/dates/day';

/** The days of a series, beginning with the first. It may be endless, so callers must stop reading. */
export function* seriesDays(
  { freq, interval = 1, until, count = Infinity, by_day }: Recurring,
  first: Day,
): Generator<Day> {
  const step = Math.max(1, Math.trunc(Number(interval)) || 1);
  let given = 0;
  for (let round = 0; ; round += step) {
    for (const day of roundOf(freq, by_day, first, round)) {
      if (day < first) continue;
      if ((until && day > until) || given >= count) return;
      given++;
      yield day;
    }
  }
}

/** The days of the series in one of its periods (day, week, month or year); round 0 is that of the first day. */
function roundOf(freq: Recurring['freq'], by_day: readonly string[], first: Day, round: number): Day[] {
  if (freq === 'daily') return [addDays(first, round)];
  if (freq === 'yearly') return [addMonths(first, round * 12)];
  if (freq === 'weekly') {
    const sunday = addDays(first, round * 7 - weekdayOf(first));
    const chosen = weekdayCodes.flatMap((code, weekday) => (by_day.includes(code) ? weekday : []));
    return (chosen.length ? chosen : [weekdayOf(first)]).map((weekday) => addDays(sunday, weekday));
  }
  const month = addMonths(firstOfMonth(first), round);
  const named = by_day.flatMap((code) => weekdayIn(month, code) ?? []).sort();
  return named.length ? named : [addMonths(first, round)];
}

/** The day that a code means in this month: "2tu" is its second Tuesday, "0fr" its last Friday. */
function weekdayIn(month: Day, code: string): Day | undefined {
  const [, place = '', name = ''] = /^([0-4])([a-z]{2})$/.exec(code) ?? [];
  const weekday = weekdayCodes.findIndex((one) => one === name);
  if (weekday < 0) return undefined;
  if (place === '0') {
    const last = lastOfMonth(month);
    return addDays(last, -((weekdayOf(last) - weekday + 7) % 7));
  }
  return addDays(month, ((weekday - weekdayOf(month) + 7) % 7) + (Number(place) - 1) * 7);
}
