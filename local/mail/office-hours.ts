import type { DemoBook } from '#local/demo/book';

const [HOUR, DAY] = [3_600_000, 86_400_000];
/** Office hours from 8:00 to 19:00 in São Paulo: their start in UTC, and their length. */
const [OPENS, WORKS] = [11 * HOUR, 11 * HOUR];

/** A number of office hours ago, or a time some days ago. */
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
