/*
 * Turns the content of a chart into a Chart.js configuration and keeps one chart on a canvas up to
 * date. `show` picks `round` or `onAxes` by the kind; both add their part to the options from
 * `shared`. The first call creates the chart, later ones update it, and another kind replaces it.
 * Colors go through a `theme` function, because a canvas doesn't resolve the variables of a
 * stylesheet. The plugin for the values reads the latest content through a function, so it needn't
 * be created again.
 */
import {
  ArcElement,
  BarController,
  BarElement,
  CategoryScale,
  Chart,
  type ChartConfiguration,
  type ChartDataset,
  type ChartOptions,
  DoughnutController,
  Filler,
  LinearScale,
  LineController,
  LineElement,
  type Plugin,
  PointElement,
  Tooltip,
} from 'chart.js';
import { type ChartKind, type ChartPoint, type ChartSeries, type ChartTooltips, colorOf, isRound } from './chart';

// Chart.js knows only the parts registered here. A new type of chart or scale must be added, or
// creating the chart throws.
Chart.register(
  ArcElement,
  BarController,
  BarElement,
  CategoryScale,
  DoughnutController,
  Filler,
  LinearScale,
  LineController,
  LineElement,
  PointElement,
  Tooltip,
);

export interface ChartContent {
  kind: ChartKind;
  labels: readonly string[];
  series: readonly ChartSeries[];
  /** Indexes of the hidden series; in a round chart, of the hidden slices. */
  off: ReadonlySet<number>;
  showValues: boolean;
  tooltips: ChartTooltips;
  write(value: number, series: ChartSeries, short?: boolean): string;
  pick?(point: ChartPoint): void;
}

type Kinds = 'bar' | 'line' | 'doughnut';
type Theme = (color: string) => string;

/** Each bar's label has room for this many letters, and for more on large charts. */
const LABEL_LENGTH = 18;
const LETTER_WIDTH = 7;
/** The share of the width that the labels of horizontal bars may take. */
const LABEL_SHARE = 0.35;
/** Lines with more points than this have no dots. */
const MOST_DOTS = 31;
const MARKED_DOT = 6;

/** Draws a chart on a canvas. Later calls of `show` animate the change. */
export class ChartDrawing {
  readonly #canvas: HTMLCanvasElement;
  #chart?: Chart<Kinds>;
  #content?: ChartContent;

  constructor(canvas: HTMLCanvasElement) {
    this.#canvas = canvas;
  }

  show(content: ChartContent): void {
    // Compares the kind, not the type of Chart.js: a change from "pie" to "doughnut" also starts a
    // new chart, although both are drawn as "doughnut".
    if (content.kind !== this.#content?.kind) this.remove();
    this.#content = content;
    const style = getComputedStyle(this.#canvas);
    // Puts the computed value in the place of a variable such as "var(--good)". A color without a
    // variable passes unchanged.
    const theme: Theme = (color) =>
      color.replace(/var\((--[\w-]+)\)/, (_, name: string) => style.getPropertyValue(name));
    Chart.defaults.font.family = style.fontFamily;
    const { type, data, options } = (isRound(content.kind) ? round : onAxes)(content, theme);
    if (!this.#chart) {
      // A function instead of the content itself, so that the plugin sees what the latest `show`
      // received.
      const plugins = [valuesAtBars(() => this.#content!, theme)];
      this.#chart = new Chart<Kinds>(this.#canvas, { type, data, options, plugins });
      return;
    }
    // The library animates from the old values only if the dataset stays the same object.
    const before = this.#chart.data.datasets;
    const datasets = data.datasets.map((dataset, index) =>
      before[index] && before[index].type === dataset.type ? Object.assign(before[index], dataset) : dataset,
    );
    // Bars keep the width of the first drawing.
    const bars = this.#chart.config.options?.datasets;
    Object.assign(this.#chart, { data: { ...data, datasets }, options: { ...options, datasets: bars } }).update();
  }

  /**
   * Does nothing without a chart. Chart.js refuses a second chart on a canvas in use, so the old
   * one must be destroyed before `show` can create another.
   */
  remove(): void {
    this.#chart?.destroy();
    this.#chart = undefined;
  }
}

function shared({ series, tooltips, write, pick }: ChartContent, theme: Theme): ChartOptions<Kinds> {
  return {
    maintainAspectRatio: false,
    animation: matchMedia('(prefers-reduced-motion: reduce)').matches ? false : { duration: 220 },
    // Looks for the hit again, because the elements that Chart.js passes follow the `interaction`
    // mode and may include every series at that place. A click beside the shapes picks nothing.
    onClick: (event, _, chart) => {
      const [hit] = chart.getElementsAtEventForMode(event.native!, 'nearest', { intersect: true }, true);
      if (hit) pick?.({ series: hit.datasetIndex, index: hit.index });
    },
    onHover: (_, hits, { canvas }) => (canvas.style.cursor = pick && hits.length ? 'pointer' : ''),
    plugins: {
      tooltip: {
        enabled: !!tooltips,
        backgroundColor: theme('var(--menu)'),
        padding: 10,
        boxPadding: 4,
        displayColors: series.length > 1 && tooltips !== 'nearest',
        ...(tooltips === 'nearest' && { bodyFont: { weight: 'bold' } }),
        callbacks: {
          // The empty list for a gap adds no line to the tooltip. The name of the series stands
          // before the value only if there are several.
          label: ({ datasetIndex, dataIndex }) => {
            const one = series[datasetIndex]!;
            const value = one.data[dataIndex];
            return typeof value === 'number' ? (series.length > 1 ? `${one.label}: ` : '') + write(value, one) : [];
          },
        },
      },
    },
  };
}

function round(content: ChartContent, theme: Theme): ChartConfiguration<Kinds> {
  const [series = { label: '', data: [] }] = content.series;
  // A hidden slice becomes 0 instead of being left out, so that the indexes of the others still
  // fit the labels, the colors and `pick`.
  const values = series.data.map((value, index) => (content.off.has(index) ? 0 : (value ?? 0)));
  // Without any value, show one gray disc.
  const empty = !values.some(Boolean);
  const colors = empty ? [theme('var(--line)')] : values.map((_, index) => theme(colorOf(series, index)));
  const border = theme('var(--card)');
  // The gray disc stands for no value, so it gets no tooltip and can't be picked.
  const options = {
    ...shared(empty ? { ...content, tooltips: false, pick: undefined } : content, theme),
    cutout: content.kind === 'pie' ? 0 : '62%',
    layout: { padding: 3 },
  };
  // The border separates slices. The values 5, 3, 0 get one; 5, 0, 0 don't, since it would only
  // cut a line into the full ring.
  const dataset = {
    data: empty ? [1] : values,
    backgroundColor: colors,
    borderColor: border,
    hoverBorderColor: border,
    borderWidth: values.filter(Boolean).length > 1 ? 1 : 0,
  };
  return { type: 'doughnut', data: { labels: [...content.labels], datasets: [dataset] }, options };
}

function onAxes(content: ChartContent, theme: Theme): ChartConfiguration<Kinds> {
  const { kind, labels, series, off, showValues, tooltips, write } = content;
  const lying = kind === 'horizontal-bar';
  // Labels run along the first axis and values along the second; horizontal bars swap the two.
  const [along, across] = lying ? (['y', 'x'] as const) : (['x', 'y'] as const);
  const color = theme('var(--ink-second)');
  // Hidden series stay in the list, so that the index of a dataset is also that of its series in
  // tooltips and `pick`.
  const datasets = series.map((one, index) => {
    const ink = theme(colorOf(one, index));
    const type = one.type ?? (kind === 'line' ? 'line' : 'bar');
    const dots = labels.length > MOST_DOTS ? 0 : 2.5;
    // Chart.js draws a lower `order` on top, so lines stay in front of bars wherever they stand in
    // the list.
    return {
      type,
      data: [...one.data],
      hidden: off.has(index),
      [`${across}AxisID`]: one.secondAxis ? 'second' : across,
      backgroundColor: ink,
      borderColor: ink,
      ...(type === 'line'
        ? {
            order: 0,
            borderWidth: 2,
            pointRadius: one.data.map((_, at) => (at === one.marked ? MARKED_DOT : dots)),
            pointHitRadius: 12,
            borderDash: one.dashed ? [5, 4] : [],
            ...(one.filled && {
              fill: true,
              cubicInterpolationMode: 'monotone',
              pointBackgroundColor: ink,
              backgroundColor: `color-mix(in srgb, ${ink} 12%, transparent)`,
              hoverBackgroundColor: ink,
            }),
          }
        : { order: 1, borderRadius: 3 }),
    } as ChartDataset<Kinds>;
  });
  // Index 0 is the first axis and 1 the second. Hidden series don't count, so the scale fits what
  // is visible.
  const bounds = ZERO_SIDES.map((second) =>
    boundsOf(series.filter((one, index) => !off.has(index) && !!one.secondAxis === second)),
  );
  // Both axes get the same share below zero, so that their zeros are at the same height.
  const below = Math.max(...bounds.map(({ low, high }) => (high > low ? -low / (high - low) : 0)));
  const valueAxis = (second: boolean): object => {
    const { low, high } = bounds[Number(second)]!;
    // The length of the axis at which both its low and its high fit. With -20 to 80 on one axis
    // and 0 to 50 on the other, `below` is 0.2: the first spans 100, the other 50 / 0.8 = 62.5,
    // from -12.5 to 50. If `below` is 1, nothing lies above zero and the division by 0 is skipped.
    const span = below ? Math.max(-low / below, below < 1 ? high / (1 - below) : 0) : 0;
    // If only one axis has a range, there are no zeros to line up and Chart.js chooses the bounds.
    const sameZero = span && bounds.every((one) => one.high > one.low);
    // With two axes, the figures of both stand at the lines of the first.
    const step = !below && bounds.every((one) => one.high) ? stepFor(high) : 0;
    // The first visible series decides the format of the figures and whether the axis appears.
    // With all series hidden, the first axis stays, without figures.
    const measured = series.find((one, index) => !off.has(index) && !!one.secondAxis === second);
    return {
      type: 'linear',
      axis: across,
      display: !!measured || (!second && off.size === series.length),
      position: lying ? (second ? 'top' : 'bottom') : second ? 'right' : 'left',
      beginAtZero: true,
      ...(sameZero && { min: -span * below, max: span * (1 - below) }),
      ...(step && { min: 0, max: step * STEPS }),
      grace: showValues ? '10%' : 0,
      border: { display: false },
      grid: { display: !second, color: theme('var(--line)'), drawTicks: false },
      ticks: {
        color,
        padding: 8,
        precision: 0,
        maxTicksLimit: STEPS + 1,
        ...(step && { stepSize: step }),
        // The bounds that `sameZero` computes are odd figures, such as a quantity of -2.609.
        includeBounds: false,
        callback: (value: number) => (measured ? write(value, measured, true) : ''),
      },
    };
  };
  const options: ChartOptions<Kinds> = {
    ...shared(content, theme),
    indexAxis: along,
    datasets: { bar: { maxBarThickness: labels.length > 1 ? 60 : 80 } },
    interaction:
      kind === 'line' && tooltips === 'nearest'
        ? { mode: 'nearest', intersect: false }
        : { mode: 'index', axis: along, intersect: false },
    scales: {
      [along]: {
        grid: { display: false },
        border: { color: theme('var(--brand-third)') },
        // Every bar needs its label; a line may skip some.
        ticks: {
          color,
          font: { weight: 550 },
          autoSkipPadding: kind === 'line' ? 16 : 0,
          maxRotation: kind === 'line' ? 0 : 50,
          // Not an arrow function, because Chart.js passes the scale as `this`. Six columns on 600
          // pixels have 100 each, room for 14 letters, so the minimum of 18 applies; on 1200
          // pixels it is 28.
          callback(index: number | string) {
            const room = lying ? this.chart.width * LABEL_SHARE : this.chart.width / labels.length;
            return shorten(labels[Number(index)] ?? '', Math.max(LABEL_LENGTH, Math.floor(room / LETTER_WIDTH)));
          },
        },
      },
      [across]: valueAxis(false),
      second: valueAxis(true),
    },
  };
  return { type: kind === 'line' ? 'line' : 'bar', data: { labels: [...labels], datasets }, options };
}

/**
 * The values of `secondAxis` in the order of `bounds`, which `valueAxis` indexes with
 * `Number(second)`.
 */
const ZERO_SIDES = [false, true];
/**
 * Counts the spaces between figures; there is one figure more.
 */
const STEPS = 5;

/** The smallest round step with which `STEPS` of them reach the value. */
function stepFor(high: number): number {
  // For 1200, a fifth is 240, so the power is 100. Steps of 200 reach only 1000, so the step is
  // 300 and the axis ends at 1500. The power is at least 1, which keeps steps whole, and the
  // figure 10 suffices if no smaller one does.
  const power = 10 ** Math.max(0, Math.floor(Math.log10(high / STEPS)));
  return power * [1, 2, 3, 4, 5, 6, 8, 10].find((figure) => figure * power * STEPS >= high)!;
}

/**
 * Zero is always included, so a list without numbers gives 0 and 0.
 */
function boundsOf(series: ChartContent['series']): { low: number; high: number } {
  const values = series.flatMap(({ data }) => data.flatMap((value) => (typeof value === 'number' ? [value] : [])));
  return { low: Math.min(0, ...values), high: Math.max(0, ...values) };
}

/**
 * The ellipsis counts toward the length: at 18, "Plantão de vendas no estande" becomes "Plantão de
 * vendas…".
 */
function shorten(label: string, length: number): string {
  return label.length > length ? `${label.slice(0, length - 1).trimEnd()}…` : label;
}

/** Writes each bar's value at its end, where it fits, once the first animation has ended. */
function valuesAtBars(content: () => ChartContent, theme: Theme): Plugin<Kinds> {
  // Belongs to one chart, so a new chart waits for its own first animation.
  let opened = false;
  return {
    id: 'values',
    // Runs when an animation has ended. The frames so far had no values, so the chart is drawn
    // once more; `opened` must be set before that, since the drawing of the values checks it.
    afterRender(chart) {
      if (opened) return;
      opened = true;
      if (content().showValues) chart.draw();
    },
    afterDatasetDraw({ ctx, chartArea }, { index, meta }) {
      const { showValues, series, kind, labels, write } = content();
      const one = series[index];
      if (!opened || !showValues || meta.type !== 'bar' || !one) return;
      // Together with `restore`, keeps the font and alignment from affecting what Chart.js draws
      // next.
      ctx.save();
      ctx.font = `600 12px ${Chart.defaults.font.family}`;
      ctx.fillStyle = theme(typeof one.color === 'string' ? one.color : 'var(--ink)');
      ctx.textAlign = 'center';
      ctx.textBaseline = 'middle';
      meta.data.forEach(({ x, y }, at) => {
        const value = one.data[at];
        if (typeof value !== 'number') return;
        // Negative bars end on the other side of zero, so their text goes there too.
        const side = value < 0 ? -1 : 1;
        if (kind === 'horizontal-bar') {
          // The text is centered on its position, hence half its width besides the gap: 30 pixels
          // of text move it by 21.
          const text = write(value, one, true);
          return ctx.fillText(text, x + side * (6 + ctx.measureText(text).width / 2), y);
        }
        // With 480 pixels, 6 labels and 2 series, each column has 40. The full form is tried
        // first, then the short one; if neither fits, the column gets no value.
        const room = chartArea.width / labels.length / series.length;
        const text = [write(value, one), write(value, one, true)].find((it) => ctx.measureText(it).width < room);
        if (text) ctx.fillText(text, x, y - side * 9);
      });
      ctx.restore();
    },
  };
}
