/*
 * Draws a card for each sample chart, with buttons that multiply all the values. A button sets
 * `times`, from which `charts` computes new samples. Their names stay the same, so the list keeps
 * its chart views and they animate to the new values. A click in a chart comes back as a point,
 * whose label is shown beside the buttons.
 */
import { Component, computed, signal } from '@angular/core';
import type { ChartFormat, ChartKind, ChartSeries } from './chart';
import { ChartViewComponent } from './chart-view.component';

/**
 * `name` is the heading, the label for screen readers and the key of the list, so it must be
 * unique.
 */
interface Example {
  name: string;
  kind: ChartKind;
  labels: string[];
  series: ChartSeries[];
  format?: ChartFormat;
}

const MONTHS = ['Jan', 'Fev', 'Mar', 'Abr', 'Mai', 'Jun'];
/**
 * As many as the months, so that `leads` fits both lists. The last one is long enough to be
 * shortened in narrow charts.
 */
const SOURCES = ['Site', 'Portais', 'Indicação', 'Placa', 'Redes sociais', 'Plantão de vendas no estande'];

/**
 * The factor 25 turns 48 into 1200, which needs wider figures. With 0, the doughnut has no value
 * left and becomes a gray disc.
 */
function examples(times: number): Example[] {
  const scaled = (...values: number[]): number[] => values.map((value) => value * times);
  const leads = [{ label: 'Leads', data: scaled(48, 36, 21, 12, 9, 4) }];
  // The remainders below vary the lines without chance, so every call gives the same ones: day 2
  // of the first is 8 + 14 % 11 = 11.
  const days = Array.from({ length: 30 }, (_, day) => day);
  return [
    { name: 'Doughnut', kind: 'doughnut', labels: SOURCES, series: leads },
    { name: 'Columns', kind: 'bar', labels: MONTHS, series: leads },
    { name: 'Bars', kind: 'horizontal-bar', labels: SOURCES, series: leads },
    {
      name: 'Lines',
      kind: 'line',
      labels: days.map((day) => `${day + 1}/06`),
      series: [
        { label: 'Meu site', data: scaled(...days.map((day) => 8 + ((day * 7) % 11))) },
        { label: 'Anúncios', data: scaled(...days.map((day) => 20 + day + ((day * 5) % 9))) },
      ],
    },
    {
      name: 'Two axes',
      kind: 'bar',
      labels: MONTHS,
      series: [
        { label: 'Quantidade', data: scaled(4, 7, 5, 9, 6, 11) },
        {
          label: 'Valor',
          type: 'line',
          format: 'currency',
          secondAxis: true,
          data: scaled(2.1e6, 4.4e6, 2.6e6, 7.2e6, 3.9e6, 8e6),
        },
      ],
    },
    {
      name: 'Cash flow',
      kind: 'bar',
      format: 'currency',
      labels: MONTHS,
      series: [
        { label: 'Resultado', type: 'line', color: 'var(--ink)', data: scaled(12e3, -6e3, 19e3, 22e3, 8e3, 31e3) },
        { label: 'Receitas', color: 'var(--good)', data: scaled(52e3, 41e3, 63e3, 70e3, 58e3, 80e3) },
        { label: 'Despesas', color: 'var(--badge)', data: scaled(40e3, 47e3, 44e3, 48e3, 50e3, 49e3) },
      ],
    },
  ];
}

/**
 * The doughnut also gets `showValues`, but the drawing writes values only at bars.
 */
@Component({
  selector: 'charts-showcase',
  imports: [ChartViewComponent],
  template: `
    <div class="choices">
      @for (number of [1, 25, 0]; track number) {
        <button type="button" class="button" [class.main]="times() === number" (click)="times.set(number)">
          × {{ number }}
        </button>
      }
      <output>{{ picked() }}</output>
    </div>
    @for (chart of charts(); track chart.name) {
      <section class="card">
        <h2>{{ chart.name }}</h2>
        <chart-view
          pickable
          [kind]="chart.kind"
          [label]="chart.name"
          [labels]="chart.labels"
          [series]="chart.series"
          [format]="chart.format ?? 'number'"
          [legend]="chart.kind === 'doughnut' || chart.series.length > 1"
          [showValues]="chart.series.length === 1"
          (picked)="picked.set(chart.labels[$event.index]!)"
        />
      </section>
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(min(100%, 360px), 1fr));
      gap: 16px;
    }
    .choices {
      display: flex;
      grid-column: 1 / -1;
      align-items: center;
      gap: 8px;
    }
    .card {
      padding: 16px;
    }
    h2 {
      margin: 0 0 12px;
      font-size: 15px;
    }
  `,
})
export class ChartsShowcase {
  protected readonly times = signal(1);
  protected readonly charts = computed(() => examples(this.times()));
  /**
   * Empty until the first pick. Keeps the label alone, not the series.
   */
  protected readonly picked = signal('');
}
