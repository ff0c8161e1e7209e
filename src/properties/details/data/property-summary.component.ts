/*
 * Shows a property's label, key figures, prices, further values and accepted guarantees in one
 * card, all derived from the property input. The functions of property-facts pick the data, and
 * the component adds price formatting and translation. The region's averages come by a request of
 * their own: #compared decides whether there is anything to compare, #region loads it, and
 * neighborhoodValues joins both for the price boxes. The card therefore renders before the answer
 * arrives, and a failed request leaves the averages at zero.
 */
import { Component, computed, inject, input } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, of } from 'rxjs';
import { TranslateUtils } from '#core/language/translate-utils';
import { isSame } from '#core/offline/changed-parts';
import { TranslateKnownPipe } from '#core/pipes/translate-known.pipe';
import { DetailsCardComponent } from '#widgets/details/details-card.component';
import { PropertyPrices } from '../../inputs/property-prices.service';
import { isValidDbId, type Property } from '../../property';
import { PropertiesService } from '../../properties.service';
import { additionalValues, complementValues, guarantees, initPropertyValues } from './property-facts';
import { PropertyLabelComponent } from './property-label.component';
import { PropertyValuesComponent } from './property-values.component';
import { SlideItemComponent } from './slide-item.component';

/**
 * Stands for averages that are still loading or could not be read. As an object it is truthy, so
 * the price boxes already show their region row with zeros and don't grow when the answer comes.
 */
const UNKNOWN = { sale: 0, rental: 0 };

/** The main facts of a property: type, size and prices. */
@Component({
  selector: 'property-summary',
  imports: [
    DetailsCardComponent,
    PropertyLabelComponent,
    PropertyValuesComponent,
    SlideItemComponent,
    TranslateKnownPipe,
    TranslatePipe,
  ],
  template: `
    @let record = property();
    <details-card>
      <div class="body">
        <property-label [property]="record" [readonly]="readonly()" />
        <slide-item [property]="record" />
        @if (record.sale_value || record.rental_value) {
          <property-values [propertyValues]="propertyValues()" [neighborhoodValues]="neighborhoodValues()" />
        }
        @if (values().length) {
          <dl>
            @for (entry of values(); track entry.name) {
              <div>
                <dt>{{ entry.name | translateKnown }}</dt>
                <dd>{{ entry.value }}</dd>
              </div>
            }
          </dl>
        }
        @if (record.property_situation || guaranteeLabel()) {
          <p class="line">
            <i class="icon" aria-hidden="true">info</i>
            <span>
              @if (record.property_situation; as situation) {
                <span>{{ situation | translateKnown }}</span>
              }
              @if (guaranteeLabel(); as accepted) {
                <span>{{ 'leasing_require' | translate }} {{ accepted }}</span>
              }
            </span>
          </p>
        }
      </div>
    </details-card>
  `,
  styleUrl: './card-body.css',
  styles: `
    details-card .body {
      gap: 16px;
      padding-block: 18px;
    }
    dl {
      display: flex;
      flex-wrap: wrap;
      gap: 12px 32px;
      margin: 0;
    }
    dt {
      color: var(--ink-quiet);
      font-size: 12px;
      line-height: 18px;
    }
    dd {
      margin: 0;
      font-weight: 550;
      font-variant-numeric: tabular-nums;
    }
    .line > span {
      display: flex;
      flex-wrap: wrap;
      column-gap: 24px;
      color: var(--ink-second);
    }
  `,
})
export class PropertySummaryComponent {
  readonly property = input.required<Property>();
  readonly readonly = input(false);

  readonly #prices = inject(PropertyPrices);
  readonly #properties = inject(PropertiesService);
  readonly #texts = inject(TranslateUtils);

  /**
   * Feeds the price boxes and also #compared, which needs the area found here.
   */
  protected readonly propertyValues = computed(() => initPropertyValues(this.property()));
  /** What the region's averages depend on. Undefined for partners' properties: the averages are of the agency's own. */
  readonly #compared = computed(
    () => {
      const { db_id, network, neighborhood, sale_value, rental_value } = this.property();
      // An average per area needs an area above 0 and at least one price, so a property with area
      // 0 or without both prices causes no request.
      const compares = isValidDbId(db_id) && !network && this.propertyValues().area && (sale_value || rental_value);
      // The neighborhood isn't sent, but as part of the params its change loads the averages
      // again. With the equality below, a new property object with the same two values keeps the
      // old params and causes no second request.
      return compares ? { db_id, neighborhood } : undefined;
    },
    { equal: isSame },
  );
  readonly #region = rxResource({
    params: this.#compared,
    // Caught inside the stream, so that a failure ends as a normal value and not in the resource's
    // error state.
    stream: ({ params }) => this.#properties.getRegionValues(params.db_id).pipe(catchError(() => of(UNKNOWN))),
    defaultValue: UNKNOWN,
  }).value;
  /**
   * Undefined if nothing is compared, which hides the region row. Reading #region alone would give
   * UNKNOWN in that case too.
   */
  protected readonly neighborhoodValues = computed(() => this.#compared() && this.#region());

  /**
   * The additional values are amounts and get the price format; the complement values are shown as
   * they come. The template tracks the rows by name.
   */
  protected readonly values = computed(() => [
    ...additionalValues(this.property()).map(({ name, value }) => ({ name, value: this.#prices.exact(value) })),
    ...complementValues(this.property()),
  ]);
  /**
   * Without guarantees the joined text is empty, and the template leaves the line out unless there
   * is a property_situation.
   */
  protected readonly guaranteeLabel = computed(() =>
    guarantees(this.property())
      .map((name) => this.#texts.translateKnown(name))
      .join(', '),
  );
}
