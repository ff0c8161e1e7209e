/*
 * Turns an area and room counts into a row of numbers with units. `shown` collects pairs of count
 * and unit, area first and then the rooms in the order of `rooms`, and drops the pairs without a
 * count before the template renders them.
 */
import { Component, computed, inject, input } from '@angular/core';
import { TranslateUtils } from '#core/language/translate-utils';
import type { Property } from '../property';
import { PropertyPrices } from './property-prices.service';

/**
 * The default order, and the source of the type of `rooms`, so a room added here must also be a
 * key of `Figures`.
 */
const ROOMS = ['bedroom', 'suite', 'bathroom', 'garage'] as const;
type Figures = Partial<
  Pick<Property, 'area' | 'useful_area' | 'lot_area' | 'measure_type' | 'bedroom' | 'suite' | 'bathroom' | 'garage'>
>;

/** The area and rooms of a property or a search in one line, without empty values. */
@Component({
  selector: 'property-figures',
  template: `
    @for (figure of shown(); track figure.unit) {
      <span
        >{{ figure.number }} <small>{{ figure.unit }}</small></span
      >
    }
  `,
  styles: `
    /* If there are two lines, none has a single figure. */
    :host {
      display: block;
      margin-inline-end: -0.75em;
      font-variant-numeric: tabular-nums;
      text-wrap: balance;
    }
    span {
      display: inline-block;
      margin-inline-end: 0.75em;
      font-weight: 550;
      white-space: nowrap;
    }
    small {
      color: var(--ink-second);
      font-size: 0.92em;
      font-weight: 400;
    }
  `,
})
export class PropertyFiguresComponent {
  /**
   * Any figure may be missing, so that a search can be passed as well as a property.
   */
  readonly figures = input.required<Figures>();
  /** The rooms in the order in which they are shown. */
  readonly rooms = input<readonly (typeof ROOMS)[number][]>(ROOMS);

  readonly #prices = inject(PropertyPrices);
  readonly #texts = inject(TranslateUtils);

  protected readonly shown = computed(() => {
    const figures = this.figures();
    const { area, useful_area, lot_area, measure_type } = figures;
    // One area is shown, the first that is set: with `area` 0 and `useful_area` 80 it is 80, with
    // "m²" if no `measure_type` is given.
    const all: [number, string][] = [
      [Number(area || useful_area || lot_area), (measure_type || 'M²').toLowerCase()],
      ...this.rooms().map((room): [number, string] => [
        Number(figures[room]),
        this.#texts.getTranslationPluralized(Number(figures[room]), room),
      ]),
    ];
    // Zero and NaN are both falsy, and `Number(undefined)` is NaN, so missing rooms vanish just
    // like those with a count of 0.
    return all.flatMap(([count, unit]) => (count ? { number: this.#prices.number(count), unit } : []));
  });
}
