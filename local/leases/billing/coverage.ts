import { randomUUID } from 'node:crypto';
import { addDays, type Day } from '#core/dates/day';
import { sumMoney, toCents } from '#core/money/money';
import type { InvoiceItem } from '#invoices/invoice';
import { concernsLandlords, isCredit } from '#leases/item-kinds';
import { type Coverage, fillLeaseItem, isMonthly, type LeaseItem } from '#leases/lease-item';
import { billAfter } from './invoice-periods.ts';
import { rentFor } from './rent.ts';

/** A line of an invoice, as far as it says what it is for. */
export type Covering = Pick<InvoiceItem, 'value' | 'covers'>;

interface Days {
  start: Day;
  end: Day;
}

/** Gives new items a key. A copy of an item that the client has made gets one of its own. */
export const withIds = (items: readonly LeaseItem[]): LeaseItem[] =>
  items.map((item, i) =>
    item.id && items.findIndex(({ id }) => id === item.id) === i ? item : { ...item, id: randomUUID().slice(0, 13) },
  );

/** Whether an amount is for the days of its invoice: monthly items, and credits that lower the rent. */
const isForDays = (item: LeaseItem): boolean =>
  isMonthly(item) || item.until_due_date || (isCredit(item) && concernsLandlords(item) && item.include_in_dimob);

/** What an invoice for these days charges of an item: the next part of it, or all remaining ones. */
export function coverageOf(item: LeaseItem, { start, end }: Days, all = false): Coverage {
  const { id = '', value: each, repeat_index: part, repeat_total: of, ongoing } = item;
  return {
    ...(isForDays(item) && { from: start, until: end }),
    item: { id, each, part, of, ends: all || (!ongoing && part >= of) },
  };
}

/** The part of a line that is for days after `last`. */
export function partAfter<T extends Covering>(line: T, last: Day): T[] {
  const { covers, value } = line;
  if (!covers?.from || !covers.until || covers.until <= last) return [];
  if (covers.from > last) return [line];
  // Divide a large amount: cents would be too rough.
  const share = rentFor(1_000_000, covers.from, last) / rentFor(1_000_000, covers.from, covers.until);
  return [{ ...line, value: toCents(value - toCents(value * share)), covers: { ...covers, from: addDays(last, 1) } }];
}

/** The amount of a line without its days after `last`. */
export const valueUntil = (line: Covering, last: Day): number =>
  toCents(line.value - (partAfter(line, last)[0]?.value ?? 0));

/** The part of a line that is for the days from `start` to `end`. */
export const partBetween = <T extends Covering>(line: T, start: Day, end: Day): T[] =>
  partAfter(line, addDays(start, -1)).flatMap((part) => {
    const value = valueUntil(part, end);
    return value ? { ...part, value } : [];
  });

type Part = NonNullable<Coverage['item']> & { line: InvoiceItem };

/** A line that returns what another has charged has the opposite sign. */
const isReturn = ({ line, each }: Part): boolean => line.value < 0 !== each < 0;

/**
 * The items of a lease whose invoices no longer have these lines: what they charged is still to be billed, and what they
 * returned is billed.
 */
export function withoutLines(items: readonly LeaseItem[], lines: readonly InvoiceItem[]): LeaseItem[] {
  const parts = lines.flatMap((line): Part[] => (line.covers?.item ? [{ line, ...line.covers.item }] : []));
  const [monthly, debts] = [
    parts.filter(({ line }) => line.covers!.from),
    parts.filter(({ line }) => !line.covers!.from),
  ];
  const [returned, charged] = [monthly.filter(isReturn), monthly.filter((part) => !isReturn(part))];
  const forward = returned.reduce<LeaseItem[]>(
    (all, { id, part }) =>
      all.map((item) =>
        item.id === id && item.repeat_index <= part ? { ...item, repeat_index: part + 1, ...billAfter(item) } : item,
      ),
    [...items],
  );
  return debtsBack(charged.reduce(monthBack, forward), debts).filter(
    ({ ongoing, repeat_index, repeat_total }) => ongoing || repeat_index <= repeat_total,
  );
}

/** The item that a line has charged, from that part on. Amounts for days become monthly, so that only open days are charged. */
const itemOf = ({ line: { covers, ...line }, id, each, part, of }: Part): LeaseItem =>
  fillLeaseItem({
    ...line,
    id,
    value: each,
    recurrent: of > 1 || !!covers!.from,
    repeat_index: part,
    repeat_total: of,
    ...(covers!.from && { monthly: true }),
  });

/** A month is charged again: its part of the item comes next. */
function monthBack(items: LeaseItem[], part: Part): LeaseItem[] {
  const place = items.findIndex(({ id }) => id === part.id);
  const item = items[place];
  if (!item) return part.ends ? [...items, itemOf(part)] : items;
  if (item.repeat_index <= part.part) return items;
  return items.with(place, { ...item, repeat_index: part.part, due_date: part.line.due_date ?? item.due_date });
}

/** The latest parts of a debt come back as they were. Other amounts become items of their own. */
function debtsBack(items: LeaseItem[], lines: readonly Part[]): LeaseItem[] {
  const parts = [...Map.groupBy(lines, ({ id, part }) => `${id} ${part}`).values()].toSorted(
    (one, other) => other[0]!.part - one[0]!.part,
  );
  return parts.reduce((all, group) => {
    const [first] = group as [Part];
    const value = sumMoney(group.map(({ line }) => line.value));
    const place = all.findIndex(({ id }) => id === first.id);
    const next = all[place]?.repeat_index ?? first.of + 1;
    if (toCents(first.each * (next - first.part)) !== value)
      return [...all, itemOf({ ...first, id: '', each: value, part: 1, of: 1 })];
    return place < 0 ? [...all, itemOf(first)] : all.with(place, { ...all[place]!, repeat_index: first.part });
  }, items);
}
