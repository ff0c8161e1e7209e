import type { Day } from '#core/dates/day';

/** A monthly price that counts until a day, because another one was agreed from then on. */
export interface FormerPrice {
  value: number;
  until: Day;
}

/** What a month costs on a day. */
export const priceOn = (day: Day, value: number, former: FormerPrice | null | undefined): number =>
  former && day < former.until ? former.value : value;
