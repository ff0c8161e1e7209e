import type { Holiday } from '#calendar/calendar-item';
import { addDays, type Day } from '#core/dates/day';

type Names = readonly [portuguese: string, english: string];

const FIXED: readonly [day: string, ...Names][] = [
  ['01-01', 'Confraternização Universal', "New Year's Day"],
  ['04-21', 'Tiradentes', 'Tiradentes'],
  ['05-01', 'Dia do Trabalho', 'Labor Day'],
  ['09-07', 'Independência do Brasil', 'Independence Day'],
  ['10-12', 'Nossa Senhora Aparecida', 'Our Lady of Aparecida'],
  ['11-02', 'Finados', "All Souls' Day"],
  ['11-15', 'Proclamação da República', 'Republic Day'],
  ['11-20', 'Dia da Consciência Negra', 'Black Consciousness Day'],
  ['12-25', 'Natal', 'Christmas'],
];

/** So many days from Easter Sunday. */
const MOVING: readonly [days: number, ...Names][] = [
  [-48, 'Carnaval', 'Carnival'],
  [-47, 'Carnaval', 'Carnival'],
  [-2, 'Sexta-feira Santa', 'Good Friday'],
  [0, 'Páscoa', 'Easter'],
  [60, 'Corpus Christi', 'Corpus Christi'],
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
export function holidaysOf(year: number, language = 'pt-BR'): Holiday[] {
  if (!(year >= 1900 && year < 3000)) return [];
  const easter = easterOf(year);
  const titleOf = ([portuguese, english]: Names): string => (language.startsWith('en') ? english : portuguese);
  const days: [Day, string][] = [
    ...FIXED.map(([day, ...names]): [Day, string] => [`${year}-${day}`, titleOf(names)]),
    ...MOVING.map(([days_, ...names]): [Day, string] => [addDays(easter, days_), titleOf(names)]),
  ];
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
