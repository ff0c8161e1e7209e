import type { Holiday } from '#calendar/calendar-item';
import { addDays, type Day } from '#core/dates/day';

const FIXED: readonly [day: string, title: string][] = [
  ['01-01', 'Confraternização Universal'],
  ['04-21', 'Tiradentes'],
  ['05-01', 'Dia do Trabalho'],
  ['09-07', 'Independência do Brasil'],
  ['10-12', 'Nossa Senhora Aparecida'],
  ['11-02', 'Finados'],
  ['11-15', 'Proclamação da República'],
  ['11-20', 'Dia da Consciência Negra'],
  ['12-25', 'Natal'],
];

/** So many days from Easter Sunday. */
const MOVING: readonly [days: number, title: string][] = [
  [-48, 'Carnaval'],
  [-47, 'Carnaval'],
  [-2, 'Sexta-feira Santa'],
  [0, 'Páscoa'],
  [60, 'Corpus Christi'],
];

/** The Sunday after the first full moon of spring, as the Gregorian calendar reckons it. */
export function easterOf(year: number): Day {
  const century = Math.floor(year / 100);
  const golden = year % 19;
  const moon = (19 * golden + century - Math.floor(century / 4) - Math.floor((8 * century + 13) / 25) + 15) % 30;
  const full = moon - Math.floor(moon / 28) * (1 - Math.floor(29 / (moon + 1)) * Math.floor((21 - golden) / 11));
  const weekday = (year + Math.floor(year / 4) + full + 2 - century + Math.floor(century / 4)) % 7;
  return addDays(`${year}-03-28`, full - weekday);
}

/** The holidays of the whole country. Their days are the same everywhere; clients take the "Z" off. */
export function holidaysOf(year: number): Holiday[] {
  if (!(year >= 1900 && year < 3000)) return [];
  const easter = easterOf(year);
  const days = [
    ...FIXED.map(([day, title]) => [`${year}-${day}`, title]),
    ...MOVING.map(([days_, title]) => [addDays(easter, days_), title]),
  ] as [Day, string][];
  return days
    .sort(([a], [b]) => a.localeCompare(b))
    .map(([day, title]) => ({
      title,
      initial_date: `${day}T00:00:00.000Z`,
      final_date: `${day}T23:59:00.000Z`,
      all_day: true,
      item_type: 'holiday',
    }));
}
