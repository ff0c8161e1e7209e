/*
 * Derives what a property's card shows from its `property`: a title line, prices, a status and a
 * cover. These are computed signals, apart from the cover, which is a method that extends the one
 * of the base class. In the installed app the cover can also come from a lookup on the device,
 * which runs just when the base class finds none and the host asked for it.
 */
import { booleanAttribute, Component, computed, inject, input } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { PlatformService } from '#core/environment/platform.service';
import { NO_PICTURE } from '#core/files/picture-size';
import { TranslateUtils } from '#core/language/translate-utils';
import { isValidDbId } from '../property';
import { PropertiesService } from '../properties.service';
import { PropertyCard } from './property-card';
import { PropertyFiguresComponent } from './property-figures.component';
import { PropertyPrices } from './property-prices.service';

/** The card of a property in lists. The host handles clicks. */
@Component({
  selector: 'property-item',
  imports: [PropertyFiguresComponent, TranslatePipe],
  templateUrl: './property-item.component.html',
  styleUrl: './property-card.css',
})
export class PropertyItemComponent extends PropertyCard {
  /** Whether the user can't select several. */
  readonly notAllowMultiple = input(false, { transform: booleanAttribute });
  /** Shows the listing broker. */
  readonly showRealtor = input(false, { transform: booleanAttribute });
  readonly isNew = input(false);
  /** Without a cover, shows a queued photo from the device. */
  readonly getPhotoLocal = input(false, { transform: booleanAttribute });
  /** Shows an icon for properties with a deed. */
  readonly showIconMoney = input(false, { transform: booleanAttribute });

  readonly #prices = inject(PropertyPrices);
  readonly #properties = inject(PropertiesService);
  readonly #texts = inject(TranslateUtils);
  /**
   * Undefined outside the installed app, which is why later reads use `?.`.
   */
  readonly #onDevice = inject(PlatformService).isInstalledApp
    ? rxResource({
        // Undefined params keep the resource idle, so nothing is read from the device. It asks
        // `super.cover()` because this class's own `cover` reads the resource, which would then
        // depend on itself.
        params: () => (this.getPhotoLocal() && !super.cover() && this.hasCode() ? this.property().db_id : undefined),
        stream: ({ params }) => this.#properties.getLocalPropertyByDbId(params),
      })
    : undefined;

  /**
   * Lets the template tell a photo that is still being looked up from one that is missing.
   */
  protected readonly looksUpPhoto = (): boolean => !!this.#onDevice?.isLoading();
  protected readonly noPhoto = NO_PICTURE;
  protected readonly noAvatar = './assets/images/default_avatar.svg';
  protected readonly hasCode = computed(() => isValidDbId(this.property().code));
  /**
   * A building goes by its name, and by its type if it has none. The filter drops empty parts, so
   * without a neighborhood no separator is left over: "House · Centro" becomes "House".
   */
  protected readonly kind = computed(() => {
    const { building, building_name, property_type, neighborhood } = this.property();
    return [(building && building_name) || this.#texts.translateKnown(property_type), neighborhood]
      .filter(Boolean)
      .join(' · ');
  });
  /**
   * A property for sale and for rent gets two entries, sale first. Zero, null and undefined values
   * give none. `vacation_rental` changes just the label of the rental value, not the amount.
   */
  protected readonly prices = computed(() => {
    const { sale_value, rental_value, vacation_rental } = this.property();
    const all = [
      { kind: 'sale', value: sale_value },
      { kind: vacation_rental ? 'price_by_night' : 'leasing', value: rental_value },
    ];
    return all.flatMap(({ kind, value }) => (Number(value) ? { kind, text: this.#prices.whole(Number(value)) } : []));
  });
  /** The state to show; empty for an available property. */
  protected readonly status = computed(() => {
    // The order decides: a property with the code "0" shows as not sent even if it is also
    // inactive. `active` must be exactly false, so an undefined value doesn't count as inactive.
    const { active, status, code } = this.property();
    if (code === '0') return 'property_not_sent';
    if (active === false) return 'inactive';
    return status === 'pending' ? 'property_is_pending' : status === 'available' ? '' : status;
  });

  protected override cover(): string {
    // `hasValue()` has to come first, because `value()` throws when the lookup has failed. The
    // empty text at the end keeps the result a string.
    return super.cover() || (this.#onDevice?.hasValue() && this.#onDevice.value().cover_photo?.url) || '';
  }
}
