/*
 * Checks the weekday code of monthly repetitions and which choices follow a moved start.
 */
import { followStart, monthlyByWeekday, recurrencePresets } from './recurrence-choices';

const text = (key: string, params?: object): string => key + JSON.stringify(params ?? '');

// 22 May is 22 / 7 rounded up, so 4; a week after 29 May is June, so 0 for the last.
it.each([
  ['2026-03-10', '2tu'],
  ['2026-05-22', '4fr'],
  ['2026-03-27', '0fr'],
  ['2026-05-29', '0fr'],
  ['2026-03-01', '1su'],
])('repeats %s monthly as %s', (day, code) => {
  expect(monthlyByWeekday(day, text).by_day).toEqual([code]);
});

it('lets a preset follow the start to its new day, and leaves a custom choice alone', () => {
  const weekly = recurrencePresets('2026-03-10', text)[2]!;
  // This field alone makes the choice custom; its name still matches the preset.
  const custom = { ...weekly, freq_recurring: 'after' as const };
  expect([weekly, custom].map((one) => followStart(one, '2026-03-10', '2026-03-12', text).by_day)).toEqual([
    ['th'],
    ['tu'],
  ]);
});
