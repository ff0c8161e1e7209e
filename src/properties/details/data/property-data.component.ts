/*
 * Splits one property record into the parts that its cards need. Several parts are compared by
 * content, so a record that was read again passes on the old object where nothing changed. The
 * position comes from the record if it has a usable one; otherwise the address is looked up
 * through a service that is loaded on first need. Changes leave through an output, so this class
 * saves nothing itself.
 */
import { Component, computed, inject, injectAsync, input, output } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, from, of, switchMap } from 'rxjs';
import { ParametersService } from '#core/agency/parameters.service';
import { isSame } from '#core/offline/changed-parts';
import { LocalizedDatePipe } from '#core/pipes/localized-date.pipe';
import { TranslateKnownPipe } from '#core/pipes/translate-known.pipe';
import { isPlaced } from '#platform/maps/maps';
import { DetailsCardComponent } from '#widgets/details/details-card.component';
import { FieldValueComponent } from '#widgets/details/field-value.component';
import { LabelledValueComponent } from '#widgets/details/labelled-value.component';
import { ValueListComponent } from '#widgets/details/value-list.component';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import { PropertyDetailsFeaturesComponent } from '../../inputs/property-details-features.component';
import type { Property } from '../../property';
import type { QuickUpdate } from '../opened-property';
import { AvailabilityCalendarComponent } from './availability-calendar.component';
import { PropertyAddressComponent } from './property-address.component';
import { PropertyDescriptionComponent } from './property-description.component';
import { hasFeatureCard, markOf, otherInformationDetails } from './property-facts';
import { PropertyNearbyComponent } from './property-nearby.component';
import { PropertyLinksComponent, PropertyOwnerComponent } from './property-people.component';
import { PropertySiteDetailComponent } from './site/property-site-detail.component';
import { PropertySummaryComponent } from './property-summary.component';
import { PropertyVisitComponent } from './property-visit.component';

/** The record is read again after each save. Equal parts must not change, or their cards would fold again. */
const bySameContent = { equal: isSame };

/** All data of a property, with switches that save single values. */
@Component({
  selector: 'property-data',
  imports: [
    AvailabilityCalendarComponent,
    DetailsCardComponent,
    FieldValueComponent,
    LabelledValueComponent,
    LocalizedDatePipe,
    PropertyAddressComponent,
    PropertyDescriptionComponent,
    PropertyDetailsFeaturesComponent,
    PropertyLinksComponent,
    PropertyNearbyComponent,
    PropertyOwnerComponent,
    PropertySiteDetailComponent,
    PropertySummaryComponent,
    PropertyVisitComponent,
    SwitchFieldComponent,
    TranslateKnownPipe,
    TranslatePipe,
    ValueListComponent,
  ],
  templateUrl: './property-data.component.html',
  styleUrls: ['./card-body.css', './property-data.component.css'],
})
export class PropertyDataComponent {
  readonly property = input.required<Property>();
  readonly readonly = input(false);
  readonly updateProperty = output<QuickUpdate>();

  /**
   * The import runs at the first call, which happens only for a record without a usable position.
   * Other records never load the address service through this component.
   */
  readonly #addresses = injectAsync(() => import('#core/places/address.service').then((m) => m.AddressService));
  protected readonly currencyCode = inject(ParametersService).getCurrencyCode();

  /**
   * Picks the address fields out of the record so that a change elsewhere, such as a new price,
   * doesn't produce a new address. That matters twice: the address card keeps its input, and the
   * lookup below isn't repeated. The country isn't displayed by the address card but goes into the
   * lookup.
   */
  protected readonly address = computed(() => {
    const { address, address_complement, neighborhood, city, state, zipcode, country } = this.property();
    return { address, address_complement, neighborhood, city, state, zipcode, country };
  }, bySameContent);
  /**
   * Undefined stands for a position that isPlaced rejects, and that is what starts the lookup.
   * Content equality keeps the same object after a save, which matters because
   * PropertyAddressComponent closes its map whenever its position input changes.
   */
  readonly #stored = computed(() => {
    const { latitude, longitude } = this.property();
    return isPlaced({ latitude, longitude }) ? { latitude, longitude } : undefined;
  }, bySameContent);
  readonly #found = rxResource({
    // Undefined parameters keep a resource idle, so a stored position means no request. If the
    // position is removed later, the address becomes the parameter and the lookup starts.
    params: () => (this.#stored() ? undefined : this.address()),
    // The catch covers both a failed import and a failed request, since both run inside this
    // stream. It's needed because reading the value of a resource in an error state throws, which
    // would break the location and everything that reads it. With null, the card just has no map.
    stream: ({ params }) =>
      from(this.#addresses()).pipe(
        switchMap((addresses) => addresses.getGeolocation(params)),
        catchError(() => of(null)),
      ),
  }).value;
  /**
   * The stored position wins. While a lookup runs, the result is undefined, so readers must accept
   * undefined, null and a position.
   */
  protected readonly location = computed(() => this.#stored() ?? this.#found());

  /**
   * Without content equality each save would hand the features card a new object, even if only a
   * switch was changed.
   */
  protected readonly features = computed(() => this.property().features, bySameContent);
  /**
   * Needs no custom equality: the result is a boolean, and equal booleans don't notify readers.
   */
  protected readonly hasFeatures = computed(() => hasFeatureCard(this.property()));
  protected readonly otherInformationDetails = computed(() => otherInformationDetails(this.property()));
  /** A switch is disabled when the agency has no such field: the value couldn't be stored. */
  protected readonly marks = computed(() =>
    [
      { label: 'property with plaque', field: markOf(this.property(), 'with_plaque') },
      { label: 'exclusivity', field: markOf(this.property(), 'exclusivity') },
    ].map(({ label, field }) => ({ label, id: field?.field_id ?? '', on: !!field?.value })),
  );
}
