/*
 * Shows a property's feature groups in one of two layouts chosen by `featureLimit`: a card section
 * with a shortened list, or a page with a back header and the whole list. Both layouts draw from
 * `groups`, which is derived from the current list and a limit. In the card, the button lifts that
 * limit, and `groups` and `isCut` follow by themselves.
 */
import { Component, computed, input, linkedSignal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { PluralizePipe } from '#core/pipes/pluralize.pipe';
import type { PropertyFeatureGroups } from '#settings/property-feature';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { featureGroups } from './feature-choice';
import { FeatureListComponent } from './feature-list.component';

/**
 * The number of features the card asks for before the user wants more.
 */
const LIMIT = 13;

/** A property's features. With `featureLimit` it is part of a card, with orientation and age; otherwise it is a modal. */
@Component({
  selector: 'property-details-features',
  imports: [FeatureListComponent, PageHeaderComponent, PluralizePipe, TranslatePipe],
  template: `
    @if (featureLimit()) {
      <section>
        <h3>{{ 'features' | translate }}</h3>
        @if (sunPosition(); as position) {
          @let name = 'sun_position' | translate;
          <p>
            <i class="icon" role="img" [title]="name" [attr.aria-label]="name">wb_sunny</i>{{ position | translate }}
          </p>
        }
        @if (built(); as year) {
          @let age = currentYear - year;
          <p>
            <i class="icon" aria-hidden="true">star_rate</i>
            @if (age > 0) {
              {{ 'built_in' | translate }} {{ age }} {{ ('year' | pluralize: age) + '_ago' | translate }}
            } @else if (age < 0) {
              {{ 'year_delivery' | translate }} {{ year }}
            } @else {
              {{ 'built_less_than_year' | translate }}
            }
          </p>
        }
        <feature-list asStored [groups]="groups()" />
        @if (isCut()) {
          <button type="button" class="text-link" (click)="showMore()">{{ 'more_details' | translate }}</button>
        }
      </section>
    } @else {
      <page-header back [title]="'features' | translate" />
      <section><feature-list asStored class="one-column" [groups]="groups()" /></section>
    }
  `,
  styles: `
    :host {
      display: block;
    }
    section {
      display: grid;
      gap: 10px;
      padding: 16px 18px;
    }
    h3 {
      margin: 0;
      font-size: 13px;
    }
    p {
      display: flex;
      gap: 8px;
      margin: 0;
    }
    .icon {
      color: var(--ink-quiet);
    }
    button {
      justify-self: start;
    }
    @media (max-width: 719px) {
      section {
        padding-inline: 16px;
      }
      h3 {
        font-size: 15px;
      }
    }
  `,
})
export class PropertyDetailsFeaturesComponent {
  /**
   * The list for the card; it is used when `features` is null or undefined.
   */
  readonly featureList = input<PropertyFeatureGroups | null>();
  /** The list, when this component is opened as a modal. */
  readonly features = input<PropertyFeatureGroups>();
  /**
   * Counts just as on or off: a text such as "5" turns the card on, but the limit stays `LIMIT`.
   */
  readonly featureLimit = input<boolean | string>(false);
  readonly sunPosition = input<string | null>();
  /** The year of completion. */
  readonly built = input<number | null>();

  /**
   * Read once on creation. If it is 2025, a property built in 2020 has an age of 5 and reads as
   * years ago, while 2027 gives -2 and reads as a year of delivery.
   */
  protected readonly currentYear = new Date().getFullYear();
  readonly #list = computed(() => this.features() ?? this.featureList());
  /** Reset to the short list when the features change. */
  readonly #limit = linkedSignal({ source: this.#list, computation: () => (this.featureLimit() ? LIMIT : Infinity) });
  protected readonly groups = computed(() => featureGroups(this.#list(), this.#limit(), true));
  /**
   * Compares what is shown with the limit: 12 features stay below 13, so there is no button. After
   * `showMore` the limit is Infinity, which no length reaches, so the button goes away.
   */
  protected readonly isCut = computed(() => this.groups().flatMap(({ features }) => features).length >= this.#limit());

  /**
   * Lasts until the list or `featureLimit` changes, since either one makes the linked signal
   * compute its limit again.
   */
  showMore(): void {
    this.#limit.set(Infinity);
  }
}
