import type { PropertyCloneSettings } from '#properties/property-answers';

type Numbering = Pick<
  PropertyCloneSettings,
  'availability' | 'unit_per_floor' | 'floor_quantity' | 'start_from_number'
>;

/**
 * The numbers of new units. A building counts by floor: from 1, the third floor's homes are 31, 32
 * and so on, or 301 where a floor has ten or more; from 101, they are 301. Anything without floors
 * is one row.
 */
export function unitNumbers({
  availability = 'vertical',
  unit_per_floor,
  floor_quantity,
  start_from_number,
}: Numbering): number[] {
  const each = wholeCount(unit_per_floor);
  const start = Math.max(0, Math.trunc(Number(start_from_number)) || 0);
  if (availability !== 'vertical') return Array.from({ length: each }, (_, i) => start + i);
  const step = start >= 100 || start % 10 > 10 - each || each > 9 ? 100 : 10;
  const first = start < step ? step + start : start;
  return Array.from({ length: wholeCount(floor_quantity) }, (_, floor) =>
    Array.from({ length: each }, (_, i) => first + floor * step + i),
  ).flat();
}

/** As many as somebody asked for, and one at least. */
export const wholeCount = (value: number | string): number => Math.max(1, Math.trunc(Number(value)) || 1);
