/*
 * Shows a property read-only to people outside its agency. The inputs become a choice for
 * `OpenedProperty`, which takes a given record as it is or reads one by its keys. Its complete
 * record passes through `withoutInside` into `shown`, and the template takes all property data
 * from there, so hidden fields don't reach the cards. Until a record is there, the placeholder
 * stands in its place, with the failure and a way to retry.
 */
import { Component, computed, inject, input } from '@angular/core';
import type { RecordKey } from '#core/navigation/names';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { DetailsCardComponent } from '#widgets/details/details-card.component';
import { DetailsFrameComponent } from '#widgets/details/details-frame.component';
import { DetailsPlaceholderComponent } from '#widgets/details/details-placeholder.component';
import { PropertyDetailsFeaturesComponent } from '../inputs/property-details-features.component';
import type { Property } from '../property';
import { PropertyAddressComponent } from './data/property-address.component';
import { PropertyDescriptionComponent } from './data/property-description.component';
import { hasFeatureCard } from './data/property-facts';
import { PropertyNearbyComponent } from './data/property-nearby.component';
import { PropertySummaryComponent } from './data/property-summary.component';
import { PropertyVisitComponent } from './data/property-visit.component';
import { keysOf, OpenedProperty } from './opened-property';
import { PropertyHeaderComponent } from './head/property-header.component';
import { PropertyToolbarComponent } from './head/property-toolbar.component';

/** A property as shown outside the agency: with the site's description, and without street and owners. */
@Component({
  selector: 'network-property',
  imports: [
    DetailsCardComponent,
    DetailsFrameComponent,
    DetailsPlaceholderComponent,
    PropertyAddressComponent,
    PropertyDescriptionComponent,
    PropertyDetailsFeaturesComponent,
    PropertyHeaderComponent,
    PropertyNearbyComponent,
    PropertySummaryComponent,
    PropertyToolbarComponent,
    PropertyVisitComponent,
  ],
  template: `
    <details-frame #frame barOverHead>
      <property-toolbar
        bar
        [class]="frame.scrolled() || !shown() ? 'withBackground' : 'withoutBackground'"
        [heading]="title()"
        [showMenu]="false"
        [showBackButton]="true"
        (closed)="close()"
      />
      @let property = shown();
      @if (property?.code) {
        <div head class="property-header-{{ property.code }}">
          <property-header
            [coverPhoto]="property.cover_photo"
            [coverPhotoPrivate]="property.cover_photo_private"
            [photos]="property.photos"
            [photosCount]="property.photos_count"
            [multimidias]="property.multimidias"
            [propertyId]="property._id"
            [propertyDbId]="property.db_id"
            [propertyCode]="property.code"
            [database]="property.database"
            [networkProperty]="true"
            [readonly]="true"
          />
        </div>
      }
      @if (property) {
        <div class="cards">
          <property-summary [property]="property" [readonly]="true" />
          <property-address [address]="property" />
          @if (property.nearby.length) {
            <details-card><property-nearby nearbyLimit [listNearby]="property.nearby" /></details-card>
          }
          @if (hasFeatureCard(property)) {
            <details-card>
              <property-details-features
                featureLimit="true"
                [featureList]="property.features"
                [sunPosition]="property.sun_position"
                [built]="property.built"
              />
            </details-card>
          }
          @if (property.site_description) {
            <property-description componentType="component" [siteDescription]="property.site_description" />
          }
          @if (property.visit_only_realtor || property.visit_time) {
            <property-visit [property]="property" />
          }
        </div>
      } @else {
        <details-placeholder [failure]="opened.failure()" (retry)="opened.readAgain()" />
      }
    </details-frame>
  `,
  styles: `
    :host {
      display: block;
      block-size: 100%;
    }
    details-placeholder {
      margin-block-start: 56px;
    }
    .cards {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: 16px;
      max-inline-size: 960px;
      margin-inline: auto;
      padding: 20px 32px 32px;
    }
    @media (max-width: 719px) {
      .cards {
        gap: 0;
        padding: 0;
      }
    }
  `,
})
export class NetworkPropertyPage {
  /**
   * This and the two database inputs share their names with the parameters of the screen's address
   * in `pages.ts`, so a rename has to cover both.
   */
  readonly code = input<RecordKey>();
  readonly database = input('');
  readonly member_database = input('');
  /**
   * When set, it wins over the keys and counts as complete: it isn't requested from the server,
   * nor read again after changes elsewhere.
   */
  readonly property = input<Property>();

  readonly #screen = inject(Screen);
  readonly #navigation = inject(Navigation);
  /**
   * A template reaches only members of its class, so the imported function is exposed as one.
   */
  protected readonly hasFeatureCard = hasFeatureCard;
  /**
   * Has to be created while the component is being constructed, because `OpenedProperty` calls
   * `inject` and ends its subscription with this component. With code 12 and database 'a', the
   * choice is the keys { code: '12', db_id: '', database: 'a', member_database: '' } and `given`
   * is false, so the record is requested by its code.
   */
  protected readonly opened = new OpenedProperty(
    computed(() => ({
      property: this.property() ?? keysOf(this.code(), this.database(), this.member_database()),
      given: !!this.property(),
    })),
  );
  /**
   * Uses `whole`, not `record`, so a partly known property is never displayed. It runs again for
   * each new record, which keeps the hidden fields hidden after a refresh, too.
   */
  protected readonly shown = computed(() => {
    const property = this.opened.whole();
    return property && withoutInside(property);
  });

  /**
   * Takes the place of the address, which `withoutInside` empties: neighborhood 'Centro' and city
   * 'Recife' give 'Centro, Recife'. It is an empty string, not undefined, before the record is
   * there.
   */
  protected readonly title = computed(() => {
    const property = this.shown();
    return property ? `${property.neighborhood}, ${property.city}` : '';
  });

  protected close(): void {
    // Anything but a page can simply close, and so can a page with history behind it. A page
    // without history, such as one opened directly by its address, has nothing to return to, so
    // the property list becomes the root instead.
    if (this.#screen.kind !== 'page' || this.#navigation.canGoBack()) this.#screen.close();
    else void this.#navigation.setRoot('properties-page');
  }
}

/** The record without its exact place, and without prices that the site hides. */
function withoutInside(property: Property): Property {
  // A copy, so the record held by `opened` keeps its values. The replacements have to follow the
  // spread to win over it. Fields not named here pass through unchanged, so a new field that tells
  // the exact place must be added. If `network` and `site_publish_price` are both false, the two
  // prices become null; if either is true, the last spread adds nothing and they stay.
  return {
    ...property,
    address: '',
    address_complement: '',
    property_block: '',
    property_unity: '',
    zipcode: '',
    building_id: null,
    // The agency may hide prices on its site, but partners see them.
    ...(!property.network && !property.site_publish_price && { sale_value: null, rental_value: null }),
  };
}
