/*
 * Shows one box for the sale price and one for the rent, each with the price per unit of area and,
 * if there are averages, the region's price and an arrow for the trend. The computed boxes hold
 * what the template needs for this, so the markup mostly chooses what to show. The sale box also
 * leads to the financing simulator, while the other may name the charge for additional guests.
 */
import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { toCents } from '#core/money/money';
import { LARGE } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { PropertyPrices } from '../../inputs/property-prices.service';
import type { RegionValues } from '../../property-answers';
import { type PropertyValues, verifyValuesChange } from './property-facts';

/**
 * The keys are the results of verifyValuesChange. The template uses the same word as CSS class
 * and, behind 'property_', as translation key, so a new trend needs all three.
 */
const MARKERS = { upValue: 'trending_up', downValue: 'trending_down', neutralValue: 'trending_flat' };

/** The prices of a property, compared with the region's average price per area. */
@Component({
  selector: 'property-values',
  imports: [TranslatePipe],
  template: `
    @for (box of boxes(); track box.caption) {
      <section>
        <div>
          <h3>{{ box.caption | translate }}</h3>
          <strong>{{ prices.exact(box.value) }}</strong>
          @if (box.caption === 'sale') {
            <button type="button" class="text-link capitals" (click)="openSimulator()">
              {{ 'simulate_financing' | translate }}
            </button>
          } @else if (guestCharge(); as charge) {
            <small>{{ 'charge_additional_guests' | translate: charge }}</small>
          }
        </div>
        @if (box.perArea) {
          <div class="compared">
            @if (neighborhoodValues()) {
              @let name = 'property_' + box.trend | translate;
              <i class="icon" role="img" [class]="box.trend" [title]="name" [attr.aria-label]="name">{{
                markers[box.trend]
              }}</i>
            }
            <dl>
              <dt>{{ propertyValues().unit }}</dt>
              <dd>{{ prices.exact(box.perArea) }}</dd>
              @if (neighborhoodValues()) {
                <dt>{{ 'region' | translate }}</dt>
                <dd>{{ prices.exact(box.region) }}</dd>
              }
            </dl>
          </div>
        }
      </section>
    }
  `,
  styleUrl: './property-values.component.css',
})
export class PropertyValuesComponent {
  readonly propertyValues = input.required<PropertyValues>();
  /** The region's average prices per unit of area: 0 until they are known, undefined if there is nothing to compare. */
  readonly neighborhoodValues = input<RegionValues>();

  readonly #navigation = inject(Navigation);
  protected readonly prices = inject(PropertyPrices);
  protected readonly markers = MARKERS;

  /**
   * For example, a sale price of 300,000 with an area of 80 gives a perArea of 3,750. With area 0
   * perArea is 0, and the template drops the whole comparison.
   */
  protected readonly boxes = computed(() => {
    const { sale_value, rental_value, vacation_rental, area } = this.propertyValues();
    // The zeros merely keep box.region a number; the template checks neighborhoodValues itself
    // before it shows the region.
    const { sale, rental } = this.neighborhoodValues() ?? { sale: 0, rental: 0 };
    // A missing price becomes 0 and its box is filtered out. The trend is found from the full
    // price and the area, not from the rounded perArea, so that rounding to cents can't tip the
    // comparison.
    return [
      { caption: 'sale', value: sale_value ?? 0, region: sale },
      { caption: vacation_rental ? 'vacation_rental' : 'leasing', value: rental_value ?? 0, region: rental },
    ]
      .filter(({ value }) => value)
      .map((box) => ({
        ...box,
        perArea: area > 0 ? toCents(box.value / area) : 0,
        trend: verifyValuesChange(box.value, box.region, area),
      }));
  });
  protected readonly guestCharge = computed(() => {
    const {
      vacation_rental,
      vacation_additional_value_guest: amount,
      vacation_charge_additional_guests,
    } = this.propertyValues();
    // The text needs both the amount and the guests' field, so if either is empty or 0 there is no
    // charge to show.
    if (!vacation_rental || !amount || !vacation_charge_additional_guests) return undefined;
    // The keys are the placeholders of the translated text; renaming them would leave gaps in it.
    return { vacation_additional_value_guest: this.prices.exact(amount), vacation_charge_additional_guests };
  });

  protected openSimulator(): void {
    // The button is part of the sale box, which exists just for a sale price other than 0, so the
    // assertion holds.
    const params = { saleValue: this.propertyValues().sale_value! };
    void this.#navigation.openModal('FinancingSimulatorComponent', params, LARGE);
  }
}
