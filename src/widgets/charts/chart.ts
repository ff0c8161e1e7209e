/** Bars and lines can be combined: a series may have another `type` than the chart. */
export type ChartKind = 'doughnut' | 'pie' | 'bar' | 'horizontal-bar' | 'line';
/** "digits" are numbers without a mark at the thousands. */
export type ChartFormat = 'number' | 'digits' | 'currency' | 'percentage';

/** "nearest" describes only the nearest point, in bold letters. Otherwise all values at the same place are listed. */
export type ChartTooltips = boolean | 'nearest';

export interface ChartSeries {
  /** A text, not a key. */
  label: string;
  /** One value for each label of the chart; null leaves a gap. */
  data: readonly (number | null)[];
  type?: 'bar' | 'line';
  /**
   * A color or a variable of the theme such as "var(--good)"; a list gives each slice its own. Defaults to the palette.
   */
  color?: string | readonly string[];
  /** Defaults to the chart's format. */
  format?: ChartFormat;
  /** Uses a second axis, such as for amounts beside quantities. */
  secondAxis?: boolean;
  /** For predicted values. */
  dashed?: boolean;
  /** Tints the area below a line. */
  filled?: boolean;
  /** The index of a point that is drawn larger. */
  marked?: number;
}

export interface ChartPoint {
  series: number;
  index: number;
}

export const isRound = (kind: ChartKind): boolean => kind === 'doughnut' || kind === 'pie';

const THEME_COLORS = 8;

/** The theme's colors first, then generated ones whose neighbors differ clearly. */
export function paletteColor(index: number): string {
  return index < THEME_COLORS ? `var(--chart-${index + 1})` : `hsl(${Math.round(index * 137.5) % 360}, 42%, 52%)`;
}

/** The color of a series or, in round charts, of a slice. */
export function colorOf({ color }: ChartSeries, index: number): string {
  return (typeof color === 'string' ? color : color?.[index]) ?? paletteColor(index);
}
