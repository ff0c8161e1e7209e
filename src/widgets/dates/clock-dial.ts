/**
 * Places hours and minutes on a round dial and finds the tick nearest to a point. Both lists are
 * built by `tick`, and `tickAt` searches either.
 */
export interface Tick {
  value: number;
  label: string;
  position: { top: number; left: number };
  /** Figures are darker than the dots between them. */
  color: string;
}

/** Both in pixels. */
export const DIAL = 264;
const TICK = 36;
const OUTER = DIAL / 2 - TICK / 2 - 4;
const INNER = OUTER - TICK;

/**
 * Turns run clockwise from the top, and the position is the tick's corner. At 0.25 turns on the
 * outer ring, left is 132 + 110 - 18 = 224.
 */
function tick(value: number, turns: number, radius: number, label = value ? String(value) : '00'): Tick {
  const angle = turns * 2 * Math.PI;
  return {
    value,
    label,
    position: {
      top: DIAL / 2 - radius * Math.cos(angle) - TICK / 2,
      left: DIAL / 2 + radius * Math.sin(angle) - TICK / 2,
    },
    color: label === '•' ? 'var(--brand-third)' : 'var(--ink)',
  };
}

/** The hours 1 to 12. With 24 hours, an inner ring has 13 to 0. */
export function hourTicks(is24HoursView: boolean): Tick[] {
  // The last hour, 0, is at the top of the inner ring.
  return Array.from({ length: is24HoursView ? 24 : 12 }, (_, i) =>
    tick((i + 1) % 24, (i + 1) / 12, i < 12 ? OUTER : INNER),
  );
}

export function minuteTicks(): Tick[] {
  return Array.from({ length: 60 }, (_, minute) => tick(minute, minute / 60, OUTER, minute % 5 ? '•' : undefined));
}

export function tickAt(ticks: readonly Tick[], left: number, top: number): Tick {
  const distance = ({ position }: Tick): number =>
    Math.hypot(position.left + TICK / 2 - left, position.top + TICK / 2 - top);
  // Throws on an empty list.
  return ticks.reduce((nearest, other) => (distance(other) < distance(nearest) ? other : nearest));
}
