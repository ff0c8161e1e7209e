/*
 * Turns the bank holidays of a year into whole-day calendar items, sorted by day and titled in
 * English or Portuguese.
 */
import type { Holiday } from '#calendar/calendar-item';
import { type BankHoliday, bankHolidaysOf } from '#core/dates/working-days';

/**
 * The Record type demands a name for each BankHoliday. The position in the pair matters:
 * holidaysOf picks 0 for Portuguese and 1 for English.
 */
const NAMES: Record<BankHoliday, readonly [portuguese: string, english: string]> = {
  new_year: ['Confraternização Universal', "New Year's Day"],
  carnival_monday: ['Carnaval', 'Carnival'],
  carnival_tuesday: ['Carnaval', 'Carnival'],
  good_friday: ['Sexta-feira Santa', 'Good Friday'],
  easter: ['Páscoa', 'Easter'],
  tiradentes: ['Tiradentes', 'Tiradentes'],
  labor_day: ['Dia do Trabalho', 'Labor Day'],
  corpus_christi: ['Corpus Christi', 'Corpus Christi'],
  independence: ['Independência do Brasil', 'Independence Day'],
  our_lady_of_aparecida: ['Nossa Senhora Aparecida', 'Our Lady of Aparecida'],
  all_souls: ['Finados', "All Souls' Day"],
  republic: ['Proclamação da República', 'Republic Day'],
  black_consciousness: ['Dia da Consciência Negra', 'Black Consciousness Day'],
  christmas: ['Natal', 'Christmas'],
};

/** Brazil's national holidays. They have no time zone: clients ignore the "Z". */
export function holidaysOf(year: number, language = 'pt-BR'): Holiday[] {
  // Written as a negated range so that NaN, which fails both comparisons, also gives an empty
  // list. 2999 is the last year answered.
  if (!(year >= 1900 && year < 3000)) return [];
  // The days are ISO texts, so sorting them as text puts them in date order.
  return [...bankHolidaysOf(year)]
    .sort(([a], [b]) => a.localeCompare(b))
    .map(([day, name]) => ({
      title: NAMES[name][language.startsWith('en') ? 1 : 0],
      initial_date: `${day}T00:00:00.000Z`,
      final_date: `${day}T23:59:00.000Z`,
      all_day: true,
      item_type: 'holiday',
    }));
}
