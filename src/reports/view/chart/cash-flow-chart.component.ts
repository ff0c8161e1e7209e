/*
 * Draws a cash flow chart below a legend whose buttons hide and show single series. The legend
 * reads its rows from the chart, while the chart view gets a copy of the series in which hidden
 * ones have no amounts. Both depend on one set of hidden labels, so a click updates the button and
 * the drawing together.
 */
import { Component, computed, input, signal } from '@angular/core';
import type { ChartSeries } from '#widgets/charts/chart';
import { ChartViewComponent } from '#widgets/charts/chart-view.component';
import type { ReportChart } from './report-chart';

/** The marks of the realized and the predicted balance. */
const LINES = ['assets/images/report-final-balance.png', 'assets/images/report-predicted-final-balance.png'];

/** The cash flow: income and expenses as bars, and the balance as a line. */
@Component({
  selector: 'reports-graphic-bar-and-line',
  imports: [ChartViewComponent],
  template: `
    <div class="legend" [class.wide]="rows().length > 1">
      @for (row of rows(); track $index; let side = $index) {
        <div>
          @for (series of row; track series.label) {
            <button
              type="button"
              [class.inactive]="hidden().has(series.label)"
              [attr.aria-pressed]="!hidden().has(series.label)"
              (click)="updateDataset(series)"
            >
              @if (series.type === 'line') {
                <img alt="" [src]="lines[side]" />
              } @else {
                <span class="mark" [style.background]="series.color"></span>
              }
              {{ series.label }}
            </button>
          }
        </div>
      }
    </div>
    <chart-view canvasId="chart" kind="bar" [label]="chart().title" [labels]="chart().labels" [series]="shown()" />
  `,
  styles: `
    :host {
      display: block;
      min-inline-size: 0;
    }
    .legend > div {
      display: flex;
      flex-wrap: wrap;
      justify-content: center;
    }
    .wide > div {
      display: grid;
      grid-template-columns: repeat(3, minmax(0, 200px));
    }
    button {
      display: flex;
      align-items: center;
      gap: 6px;
      min-block-size: var(--button);
      padding: 0 8px;
      border-radius: var(--corner);
      color: var(--ink-second);
      font-size: 13px;
      text-align: start;
    }
    button:hover {
      background: var(--field);
    }
    img {
      flex: none;
      inline-size: 20px;
      block-size: 10px;
    }
    .mark {
      flex: none;
      inline-size: 10px;
      block-size: 10px;
      border-radius: 3px;
    }
    .inactive {
      text-decoration: line-through;
    }
    .inactive :is(img, .mark) {
      opacity: 0.25;
    }
  `,
})
export class CashFlowChartComponent {
  readonly chart = input.required<ReportChart>();

  /**
   * The template picks the image by the number of the row: the first for realized, the second for
   * predicted.
   */
  protected readonly lines = LINES;
  /**
   * Holds labels, not positions, so each series needs a label of its own. The choice outlives a
   * new chart if the labels stay the same.
   */
  protected readonly hidden = signal<ReadonlySet<string>>(new Set());
  /** With predictions, realized and predicted amounts have a row each. */
  protected readonly rows = computed(() => {
    const { series } = this.chart();
    // Three series mean that there are no predictions, and one row holds them all. Otherwise
    // realized and predicted series alternate: of six, positions 0, 2 and 4 form the first row and
    // 1, 3 and 5 the second.
    return series.length === 3 ? [series] : [0, 1].map((side) => series.filter((_, at) => at % 2 === side));
  });
  /**
   * A hidden series keeps its place and length and only loses its amounts: [10, 20] becomes [null,
   * null]. The others are passed on unchanged.
   */
  protected readonly shown = computed(() =>
    this.chart().series.map((one) => (this.hidden().has(one.label) ? { ...one, data: one.data.map(() => null) } : one)),
  );

  protected updateDataset({ label }: ChartSeries): void {
    // A signal compares by identity, so changing the present set in place would notify nobody.
    // Hence the copy.
    const hidden = new Set(this.hidden());
    // The delete method returns true if the label was in the set, which already shows the series
    // again; otherwise the label is added.
    if (!hidden.delete(label)) hidden.add(label);
    this.hidden.set(hidden);
  }
}
