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
import { type ChartFormat, type ChartKind, type ChartPoint, type ChartSeries, colorOf, isRound } from './chart';
import type { ChartDrawing } from './chart-drawing';

/** Pixels that each lying bar needs for its name. */
const BAR_ROOM = 26;

/**
 * A chart in the theme's colors, as high as its host is made. Screen readers get its figures as a table.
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
  /** What it shows, for screen readers. */
  readonly label = input.required<string>();
  /** Texts, one for each slice, bar or point. */
  readonly labels = input.required<readonly string[]>();
  /** A round chart shows the first. */
  readonly series = input.required<readonly ChartSeries[]>();
  readonly format = input<ChartFormat>('number');
  /** Names the series, or the slices; a click on a name switches it off and on. */
  readonly legend = input(false, { transform: booleanAttribute });
  /** Writes each bar's value at its end. */
  readonly showValues = input(false, { transform: booleanAttribute });
  readonly tooltips = input(true, { transform: booleanAttribute });
  /** Slices, bars and points can be clicked. Give keyboards another way to the same place. */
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
  /** What is switched off stays so while only the figures change. */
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

  /** Writes a figure; the short form is for axes: "R$ 1,2 mi". */
  protected readonly write = computed(() => {
    const [locale, usual] = [this.#locale(), this.format()];
    return (value: number, { format = usual }: ChartSeries, short = false): string => {
      const options: Intl.NumberFormatOptions = {
        ...(format === 'currency' && {
          style: 'currency',
          currency: this.#parameters.getCurrencyCode(),
          currencyDisplay: 'narrowSymbol',
        }),
        ...(short && { maximumSignificantDigits: Math.abs(value) < 10_000 ? 4 : 3 }),
        ...(short && Math.abs(value) >= 10_000 && { notation: 'compact' }),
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
