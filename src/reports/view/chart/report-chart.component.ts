import { Component, computed, input, linkedSignal, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { ScreenType, screenType } from '#core/environment/screen-type';
import type { ChartPoint } from '#widgets/charts/chart';
import { ChartViewComponent } from '#widgets/charts/chart-view.component';
import type { ReportChart } from './report-chart';

/** The chart of a result. If the groups don't fit side by side, it shows some of them at a time. */
@Component({
  selector: 'report-chart',
  imports: [ChartViewComponent, TranslatePipe],
  template: `
    @let view = shown();
    <chart-view
      canvasId="chart"
      [kind]="view.kind"
      [label]="label()"
      [labels]="view.labels"
      [series]="view.series"
      [legend]="view.kind === 'doughnut' || view.kind === 'line' || view.series.length > 1"
      [showValues]="view.series.length === 1"
      [pickable]="pickable()"
      (picked)="pick($event)"
    />
    @if (size() < chart().labels.length) {
      <nav>
        <button
          type="button"
          class="icon-button"
          [disabled]="!first()"
          [attr.aria-label]="'previous' | translate"
          (click)="turn(-1)"
        >
          <i class="icon" aria-hidden="true">chevron_left</i>
        </button>
        {{ first() + 1 }}–{{ first() + view.labels.length }} {{ 'of' | translate }} {{ chart().labels.length }}
        <button
          type="button"
          class="icon-button"
          [disabled]="first() + size() >= chart().labels.length"
          [attr.aria-label]="'next' | translate"
          (click)="turn(1)"
        >
          <i class="icon" aria-hidden="true">chevron_right</i>
        </button>
      </nav>
    }
  `,
  styles: `
    :host {
      display: block;
      min-inline-size: 0;
    }
    nav {
      display: flex;
      align-items: center;
      justify-content: center;
      gap: 8px;
      color: var(--ink-second);
      font-variant-numeric: tabular-nums;
    }
    :disabled {
      opacity: 0.35;
    }
  `,
})
export class ReportChartComponent {
  readonly chart = input.required<ReportChart>();
  readonly label = input.required<string>();
  readonly pickable = input(false);
  /** The name of the group that was clicked. */
  readonly picked = output<string>();

  protected readonly size = computed(() => {
    const { kind, groups, labels } = this.chart();
    if (!groups || kind === 'doughnut') return labels.length;
    return screenType() === ScreenType.phone && kind === 'bar' ? 6 : 14;
  });
  protected readonly first = linkedSignal({ source: this.chart, computation: () => 0 });
  protected readonly shown = computed((): ReportChart => {
    const chart = this.chart();
    const some = <T>(list: readonly T[]): T[] => list.slice(this.first(), this.first() + this.size());
    return {
      ...chart,
      labels: some(chart.labels),
      series: chart.series.map((one) => ({ ...one, data: some(one.data) })),
    };
  });

  protected turn(step: 1 | -1): void {
    this.first.update((first) => Math.max(0, first + step * this.size()));
  }

  protected pick({ series, index }: ChartPoint): void {
    const chart = this.chart();
    const group = chart.groups ? chart.groups[this.first() + index] : chart.series[series]?.label;
    if (group !== undefined) this.picked.emit(group);
  }
}
