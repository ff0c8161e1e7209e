/** Bars and lines mix: a series may name another `type` than its chart's. */
export type ChartKind = 'doughnut' | 'pie' | 'bar' | 'horizontal-bar' | 'line';
export type ChartFormat = 'number' | 'currency' | 'percentage';

export interface ChartSeries {
  /** A text, not a key. */
  label: string;
  /** One for each label of the chart; null leaves a gap. */
  data: readonly (number | null)[];
  type?: 'bar' | 'line';
  /** A color, or a variable of the theme such as "var(--good)"; a list for slices. By default the palette's next. */
  color?: string | readonly string[];
  /** Where it differs from the chart's. */
  format?: ChartFormat;
  /** Measured at an axis of its own, as amounts beside quantities. */
  secondAxis?: boolean;
  /** For what is only predicted. */
  dashed?: boolean;
  /** A line with a tint below it. */
  filled?: boolean;
  /** The place of a line's point that stands out. */
  marked?: number;
}

export interface ChartPoint {
  series: number;
  index: number;
}

export const isRound = (kind: ChartKind): boolean => kind === 'doughnut' || kind === 'pie';

const THEME_COLORS = 8;

/** The theme's colors first; further ones go round the color wheel, each far from the one before. */
export function paletteColor(index: number): string {
  return index < THEME_COLORS ? `var(--chart-${index + 1})` : `hsl(${Math.round(index * 137.5) % 360}, 42%, 52%)`;
}

/** Of a series, or of one of its slices. */
export function colorOf({ color }: ChartSeries, index: number): string {
  return (typeof color === 'string' ? color : color?.[index]) ?? paletteColor(index);
}
