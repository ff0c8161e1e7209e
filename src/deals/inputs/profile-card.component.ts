import { Component, computed, inject, input } from '@angular/core';
import { TranslateUtils } from '#core/language/translate-utils';
import { MasksService } from '#core/masks/masks.service';
import type { DealSearchProfile } from '../deal-search-profile';

const ICONS: Record<string, string> = { commercial: 'store_mall_directory', rural: 'filter_hdr' };

/** A search profile at a glance: what is wanted, how large, and where. */
@Component({
  selector: 'profile-card',
  template: `
    <span class="kind"
      ><i class="icon" aria-hidden="true">{{ icon() }}</i></span
    >
    <span class="lines">
      <b>{{ type() }}</b>
      @for (line of lines(); track $index) {
        <small>{{ line }}</small>
      }
    </span>
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: 12px;
      min-inline-size: 0;
      text-align: start;
    }
    .kind {
      display: grid;
      place-items: center;
      flex: none;
      inline-size: 40px;
      block-size: 40px;
      border-radius: var(--corner);
      background: var(--chip);
      color: var(--brand);
    }
    .lines {
      display: grid;
      min-inline-size: 0;
    }
    b {
      font-weight: 550;
    }
    small {
      color: var(--ink-second);
      font-size: 13px;
      line-height: 18px;
    }
  `,
})
export class ProfileCardComponent {
  readonly profile = input.required<DealSearchProfile>();

  readonly #texts = inject(TranslateUtils);
  readonly #masks = inject(MasksService);
  protected readonly icon = computed(() => ICONS[this.profile().finality] ?? 'home');
  protected readonly type = computed(() => this.#texts.translateKnown(this.profile().type));
  protected readonly lines = computed(() => {
    const { minimum_area: area, measure_type, bedroom, suite, garage, neighborhoods, cities } = this.profile();
    const count = (least: number, key: string): string =>
      least ? `${least} ${this.#texts.getTranslationPluralized(least, key).toLowerCase()}` : '';
    const size = area ? `${String(area).replace('.', this.#masks.floatDecimal())} ${measure_type.toLowerCase()}` : '';
    return [
      [size, count(bedroom, 'bed'), count(suite, 'suite'), count(garage, 'garage')],
      [...neighborhoods.map((place) => place.split(', ')[0]), ...cities],
    ]
      .map((words) => words.filter(Boolean).join(' · '))
      .filter(Boolean);
  });
}
