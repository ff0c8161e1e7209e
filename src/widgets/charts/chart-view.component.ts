import {
  afterRenderEffect,
  booleanAttribute,
  Component,
  computed,
  DestroyRef,
  type ElementRef,
  inject,
  input,
  linkedSignal,
  output,
  resource,
  untracked,
  viewChild,
} from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { ParametersService } from '#core/agency/parameters.service';
import { TextsService } from '#core/language/texts.service';
import {
  type ChartFormat,
  type ChartKind,
  type ChartPoint,
  type ChartSeries,
  type ChartTooltips,
  colorOf,
  isRound,
} from './chart';
import type { ChartDrawing } from './chart-drawing';

/** Height in pixels that a horizontal bar needs for its label. */
const BAR_ROOM = 26;

/**
 * A chart in the theme's colors that fills the height of its host. Screen readers get a table of the values.
 *
 *     <chart-view kind="bar" format="currency" legend [label]="…" [labels]="months()" [series]="series()" />
 */
@Component({
  selector: 'chart-view',
  imports: [TranslatePipe],
  templateUrl: './chart-view.component.html',
  styleUrl: './chart-view.component.css',
  host: { role: 'figure', '[attr.aria-label]': 'label()', '[class.round]': 'round()' },
})
export class ChartViewComponent {
  readonly kind = input.required<ChartKind>();
  /** Describes the chart to screen readers. */
  readonly label = input.required<string>();
  /** Texts, not keys; one for each slice, bar or point. */
  readonly labels = input.required<readonly string[]>();
  /** Round charts show only the first one. */
  readonly series = input.required<readonly ChartSeries[]>();
  readonly format = input<ChartFormat>('number');
  /** Shows the names of the series or slices. A click on a name hides or shows its values. */
  readonly legend = input(false, { transform: booleanAttribute });
  readonly showValues = input(false, { transform: booleanAttribute });
  readonly tooltips = input<ChartTooltips>(true);
  /** Slices, bars and points can be clicked. The screen must offer keyboard users another way. */
  readonly pickable = input(false, { transform: booleanAttribute });
  readonly canvasId = input<string>();
  readonly picked = output<ChartPoint>();

  private readonly canvas = viewChild.required<ElementRef<HTMLCanvasElement>>('canvas');
  readonly #locale = inject(TextsService).locale;
  readonly #parameters = inject(ParametersService);
  readonly #formats = new Map<string, Intl.NumberFormat>();
  #drawing?: ChartDrawing;

  protected readonly library = resource({ loader: () => import('./chart-drawing') });
  protected readonly round = computed(() => isRound(this.kind()));
  protected readonly least = computed(() =>
    this.kind() === 'horizontal-bar' ? (this.labels().length + 1) * BAR_ROOM : null,
  );
  protected readonly entries = computed(() => {
    const [first] = this.series();
    return this.round() && first
      ? this.labels().map((label, index) => ({ label, color: colorOf(first, index), line: false }))
      : this.series().map((one, index) => ({
          label: one.label,
          color: colorOf(one, index),
          line: (one.type ?? this.kind()) === 'line',
        }));
  });
  readonly #names = computed(() => JSON.stringify(this.entries().map(({ label }) => label)));
  /** Keeps hidden series hidden while only the values change. */
  protected readonly off = linkedSignal<string, ReadonlySet<number>>({
    source: this.#names,
    computation: () => new Set(),
  });

  constructor() {
    afterRenderEffect(() => {
      if (!this.library.hasValue()) return;
      const content = {
        kind: this.kind(),
        labels: this.labels(),
        series: this.series(),
        off: this.off(),
        showValues: this.showValues(),
        tooltips: this.tooltips(),
        write: this.write(),
        ...(this.pickable() && { pick: (point: ChartPoint) => this.picked.emit(point) }),
      };
      this.#drawing ??= new (this.library.value().ChartDrawing)(this.canvas().nativeElement);
      untracked(() => this.#drawing!.show(content));
    });
    inject(DestroyRef).onDestroy(() => this.#drawing?.remove());
  }

  /** Formats a value. The short form is for axes: "R$ 1,2 mi". */
  protected readonly write = computed(() => {
    const [locale, usual] = [this.#locale(), this.format()];
    return (value: number, { format = usual }: ChartSeries, short = false): string => {
      const options: Intl.NumberFormatOptions = {
        ...(format === 'currency' && {
          style: 'currency',
          currency: this.#parameters.getCurrencyCode(),
          currencyDisplay: 'narrowSymbol',
        }),
        ...(format === 'digits' && !short && { useGrouping: false }),
        ...(short && format === 'currency' && { maximumSignificantDigits: Math.abs(value) < 10_000 ? 4 : 3 }),
        ...(short && format === 'currency' && Math.abs(value) >= 10_000 && { notation: 'compact' }),
      };
      const key = JSON.stringify([locale, options]);
      if (!this.#formats.has(key)) this.#formats.set(key, new Intl.NumberFormat(locale, options));
      return this.#formats.get(key)!.format(value) + (format === 'percentage' ? '%' : '');
    };
  });

  protected toggle(index: number): void {
    const off = new Set(this.off());
    if (!off.delete(index)) off.add(index);
    this.off.set(off);
  }
}
