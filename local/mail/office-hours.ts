import type { DemoBook } from '#local/demo/book';

const [HOUR, DAY] = [3_600_000, 86_400_000];
/** People write between 8:00 and 19:00 in São Paulo: when that begins in UTC, and how long it lasts. */
const [OPENS, WORKS] = [11 * HOUR, 11 * HOUR];

/** So many hours ago, nights left out; or a day that many days ago, with its time. */
export type When = number | [days: number, time: string];

export function momentOf(book: DemoBook, when: When, now = Date.now()): string {
  if (typeof when !== 'number') return book.at(-when[0], when[1]);
  let left = when * HOUR;
  for (let day = Math.floor((now - OPENS) / DAY); ; day--) {
    const opens = day * DAY + OPENS;
    const closes = Math.min(now, opens + WORKS);
    if (closes - opens >= left) return new Date(closes - left).toISOString();
    left -= closes - opens;
  }
}
