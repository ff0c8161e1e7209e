/*
 * Draws one chart for several graph types and reports which group was clicked. The type selects
 * the look from two tables. A combined chart is cut into pages, and the signal for the first
 * visible position drives the buttons, the slice that is drawn and the translation of a click back
 * to the full list.
 */
import { Component, computed, input, linkedSignal, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { ScreenType, screenType } from '#core/environment/screen-type';
import type { ChartKind, ChartPoint, ChartTooltips } from '#widgets/charts/chart';
import { ChartViewComponent } from '#widgets/charts/chart-view.component';
import type { GraphType } from '../../report';
import type { ReportChart } from './report-chart';

/**
 * The record covers each graph type, so a new type doesn't compile until it has a kind here.
 */
const KINDS: Record<GraphType, ChartKind> = {
  pizza: 'doughnut',
  bar: 'horizontal-bar',
  column: 'bar',
  line: 'line',
  combined: 'bar',
  bar_and_line: 'bar',
};

/**
 * Types that are absent get true in the template. The false of a column chart survives there,
 * because ?? replaces only null and undefined.
 */
const TOOLTIPS: Partial<Record<GraphType, ChartTooltips>> = { column: false, bar: 'nearest', line: 'nearest' };

/** The chart of a result. A combined chart has two bars for each group, so it shows some of the groups at a time. */
@Component({
  selector:
    'reports-graphic-pizza, reports-graphic-horizontal, reports-graphic-vertical, reports-graphic-line, reports-graphic-mixed',
  imports: [ChartViewComponent, TranslatePipe],
  template: `
    @let view = shown();
    <chart-view
      canvasId="chart"
      [kind]="kinds[view.type]"
      [label]="view.title"
      [labels]="view.labels"
      [series]="view.series"
      [legend]="view.type === 'pizza' || view.type === 'combined'"
      [showValues]="view.type === 'column'"
      [tooltips]="tooltips[view.type] ?? true"
      [pickable]="pickable()"
      (picked)="pick($event)"
    />
    @if (buttonPrevVisible()) {
      <button type="button" class="icon-button prev" [attr.aria-label]="'previous' | translate" (click)="turn(-1)">
        <i class="icon" aria-hidden="true">arrow_drop_up</i>
      </button>
    }
    @if (buttonNextVisible()) {
      <button type="button" class="icon-button next" [attr.aria-label]="'next' | translate" (click)="turn(1)">
        <i class="icon" aria-hidden="true">arrow_drop_down</i>
      </button>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      justify-content: center;
      min-inline-size: 0;
    }
    chart-view {
      flex: 0 0 100%;
    }
  `,
})
export class ReportChartComponent {
  readonly chart = input.required<ReportChart>();
  readonly pickable = input(false);
  /** The name of the group that was clicked. */
  readonly picked = output<string>();

  protected readonly kinds = KINDS;
  protected readonly tooltips = TOOLTIPS;
  /**
   * The number of groups on a page. Types other than combined fit on one page, so their buttons
   * stay hidden.
   */
  readonly #size = computed(() => {
    const { type, labels } = this.chart();
    return type !== 'combined' ? labels.length : screenType() === ScreenType.phone ? 6 : 14;
  });
  /**
   * Returns to the first page when a new chart arrives; an old position could lie beyond its end.
   */
  readonly #first = linkedSignal({ source: this.chart, computation: () => 0 });
  protected readonly buttonPrevVisible = computed(() => this.#first() > 0);
  /**
   * With 20 groups and 14 on a page, 14 < 20 shows the button at first; after one turn 28 < 20 is
   * false and it disappears.
   */
  protected readonly buttonNextVisible = computed(() => this.#first() + this.#size() < this.chart().labels.length);
  protected readonly shown = computed((): ReportChart => {
    const chart = this.chart();
    // Labels and data have to be cut by the same range, or the bars would stand under the wrong
    // names. A slice past the end is just shorter: the second page of 20 has 6.
    const some = <T>(list: readonly T[]): T[] => list.slice(this.#first(), this.#first() + this.#size());
    return {
      ...chart,
      labels: some(chart.labels),
      series: chart.series.map((one) => ({ ...one, data: some(one.data) })),
    };
  });

  protected turn(step: 1 | -1): void {
    this.#first.update((first) => first + step * this.#size());
  }

  protected pick({ series, index }: ChartPoint): void {
    // On a line chart the clicked series is the group. Elsewhere the index counts within the page,
    // so index 2 on the second page of 14 is group 16 of the full list. A chart without groups
    // emits nothing.
    const { type, groups } = this.chart();
    const group = type === 'line' ? this.chart().series[series]?.label : groups?.[this.#first() + index];
    if (group !== undefined) this.picked.emit(group);
  }
}
