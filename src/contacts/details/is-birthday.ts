/*
 * Compares only month and day, so the year of birth plays no part.
 */
import type { Day } from '#core/dates/day';

export function isBirthday(birthday: string | null | undefined, today: Day): boolean {
  // "1990-03-07" and a today of "2024-03-07" both give "03-07"; an empty or missing birthday gives
  // false.
  return !!birthday && birthday.slice(5, 10) === today.slice(5);
}
