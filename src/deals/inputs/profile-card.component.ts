/*
 * Turns a search profile or a property into a small card of text, with a picture or an icon beside
 * it. The template reads computed values, so the card follows its inputs without further calls. A
 * given property goes before the profile in the text, and only a property yields a picture or
 * prices. Both kinds share one way of building the size text, and parts without a value are
 * dropped before the rest is joined.
 */
import { Component, computed, inject, input } from '@angular/core';
import { TranslateUtils } from '#core/language/translate-utils';
import { PropertyPrices } from '#properties/inputs/property-prices.service';
import type { Property, PropertyPhoto } from '#properties/property';
import { type DealSearchProfile, fillDealSearchProfile } from '../deal-search-profile';

const ICONS: Record<string, string> = { commercial: 'store_mall_directory', rural: 'filter_hdr' };

/** Posts and list rows have a flat list of photos, whole records have albums. */
export type CardProperty = Omit<Property, 'photos' | 'measure_type'> & {
  photos?: Property['photos'] | PropertyPhoto[];
  measure_type?: string;
};

/** The card of a search profile or a property: type, size, location and price. */
@Component({
  selector: 'profile-card',
  template: `
    @if (propertyImage(); as picture) {
      <img [src]="picture" alt="" loading="lazy" />
    } @else if (!property()) {
      <span class="kind"
        ><i class="icon" aria-hidden="true">{{ icon() }}</i></span
      >
    }
    <span class="lines">
      <b>{{ type() }}</b>
      @for (line of lines(); track $index) {
        <small>{{ line }}</small>
      }
      @if (prices(); as prices) {
        <b>{{ prices }}</b>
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
    img {
      flex: none;
      inline-size: 80px;
      block-size: 80px;
      border-radius: var(--corner);
      object-fit: cover;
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
  readonly profile = input<DealSearchProfile | null>();
  /** If set, the card shows this property instead of a profile. */
  readonly property = input<CardProperty | null>();
  readonly showImage = input(true);

  readonly #texts = inject(TranslateUtils);
  readonly #numbers = inject(PropertyPrices);
  /**
   * Null and undefined pass through unfilled, which lets the lines tell a missing profile from an
   * empty one.
   */
  readonly #filled = computed(() => {
    const profile = this.profile();
    return profile && fillDealSearchProfile(profile);
  });
  /**
   * A finality without an entry, or no profile at all, gets the house.
   */
  protected readonly icon = computed(() => ICONS[this.profile()?.finality ?? ''] ?? 'home');
  protected readonly type = computed(() =>
    this.#texts.translateKnown(this.property()?.property_type ?? this.profile()?.type ?? ''),
  );
  /**
   * Stays undefined when images are switched off or the property has none. The template then shows
   * no icon either as long as a property is set, because the icon stands for profiles.
   */
  protected readonly propertyImage = computed(() => {
    const { cover_photo, photos = [] } = (this.showImage() && this.property()) || {};
    // The cover goes first. Otherwise `flat()` makes both shapes alike: albums become one list of
    // their photos, while a list that is already flat stays as it is.
    return cover_photo?.url ?? Object.values(photos).flat()[0]?.url;
  });
  protected readonly lines = computed(() => {
    const [property, profile] = [this.property(), this.#filled()];
    // Filtering drops a line whose parts are all missing, so that no empty row is rendered.
    if (property)
      return [this.#size(property, property.area), joined([property.neighborhood, property.city])].filter(Boolean);
    if (!profile) return [];
    const { minimum_area, stage, neighborhoods, cities } = profile;
    return [
      joined([stage !== 'none' && this.#texts.getTranslation(stage), this.#size(profile, minimum_area)]),
      joined([...neighborhoods.map((place) => place.split(', ')[0]), ...cities]),
    ].filter(Boolean);
  });
  protected readonly prices = computed(() => {
    // A price of 0 counts as no price, just like null. If both prices are missing, the joined text
    // is empty and the template leaves out the row.
    const price = (value: number | null | undefined, key: string): string =>
      value ? `${this.#numbers.whole(value)} ${this.#texts.getTranslation(key)}` : '';
    const { sale_value, rental_value, vacation_rental } = this.property() ?? {};
    return joined([price(sale_value, 'sale'), price(rental_value, vacation_rental ? 'price_by_night' : 'leasing')]);
  });

  /**
   * The area comes separately because a property has `area` where a profile has `minimum_area`.
   */
  #size(
    { measure_type, bedroom, suite, bathroom, garage }: CardProperty | DealSearchProfile,
    area: number | null,
  ): string {
    // The keys serve as translation keys, hence `bed` instead of `bedroom`; their order is the
    // order on the card. A count of 0 stays 0 and is filtered out later: 2 bedrooms and 0 suites
    // give only the part for the bedrooms.
    const rooms = Object.entries({ bed: bedroom, suite, bathroom, garage }).map(
      ([key, count]) => count && `${count} ${this.#texts.getTranslationPluralized(count, key)}`,
    );
    // `||` rather than `??` makes an empty unit fall back to m² too.
    return joined([area && `${this.#numbers.number(area)} ${measure_type?.toLowerCase() || 'm²'}`, ...rooms]);
  }
}

const joined = (words: unknown[]): string => words.filter(Boolean).join(' · ');
