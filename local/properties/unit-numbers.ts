import type { PropertyCloneSettings } from '#properties/property-answers';

type Numbering = Pick<
  PropertyCloneSettings,
  'availability' | 'unit_per_floor' | 'floor_quantity' | 'start_from_number'
>;

/**
 * The numbers of new units. In a building they depend on the floor: the third floor begins at 31, or at 301 when floors
 * have ten or more units or the numbers start from 101. Without floors the numbers are consecutive.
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

/** The value as a whole number, at least 1. */
export const wholeCount = (value: number | string): number => Math.max(1, Math.trunc(Number(value)) || 1);
