import type { Day } from '#core/dates/day';

/** Whether somebody who was born on a day has their birthday today. */
export function isBirthday(birthday: string | null | undefined, today: Day): boolean {
  return !!birthday && birthday.slice(5, 10) === today.slice(5);
}
