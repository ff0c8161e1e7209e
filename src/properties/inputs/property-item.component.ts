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

/** A property in any list: its photo, its prices, where it is and how large. The host decides what a tap means. */
@Component({
  selector: 'property-item',
  imports: [PropertyFiguresComponent, TranslatePipe],
  templateUrl: './property-item.component.html',
  styleUrl: './property-card.css',
})
export class PropertyItemComponent extends PropertyCard {
  /** The host offers no way to select several. */
  readonly notAllowMultiple = input(false, { transform: booleanAttribute });
  /** Shows who has listed it. */
  readonly showRealtor = input(false, { transform: booleanAttribute });
  readonly isNew = input(false);
  /** Without a cover, the installed app looks for one that hasn't gone up yet. */
  readonly getPhotoLocal = input(false, { transform: booleanAttribute });
  /** Marks a property that has its deed. */
  readonly showIconMoney = input(false, { transform: booleanAttribute });

  readonly #prices = inject(PropertyPrices);
  readonly #properties = inject(PropertiesService);
  readonly #texts = inject(TranslateUtils);
  readonly #onDevice = inject(PlatformService).isInstalledApp
    ? rxResource({
        params: () => (this.getPhotoLocal() && !super.cover() && this.hasCode() ? this.property().db_id : undefined),
        stream: ({ params }) => this.#properties.getLocalPropertyByDbId(params),
      })
    : undefined;

  protected readonly noPhoto = NO_PICTURE;
  protected readonly noAvatar = './assets/images/default_avatar.svg';
  protected readonly hasCode = computed(() => isValidDbId(this.property().code));
  protected readonly kind = computed(() => {
    const { building, building_name, property_type, neighborhood } = this.property();
    return [(building && building_name) || this.#texts.translateKnown(property_type), neighborhood]
      .filter(Boolean)
      .join(' · ');
  });
  protected readonly prices = computed(() => {
    const { sale_value, rental_value, vacation_rental } = this.property();
    const all = [
      { kind: 'sale', value: sale_value },
      { kind: vacation_rental ? 'price_by_night' : 'leasing', value: rental_value },
    ];
    return all.flatMap(({ kind, value }) => (Number(value) ? { kind, text: this.#prices.whole(Number(value)) } : []));
  });
  /** What sets it apart from one that is simply there to be had. */
  protected readonly status = computed(() => {
    const { active, status, code } = this.property();
    if (code === '0') return 'property_not_sent';
    if (active === false) return 'inactive';
    return status === 'pending' ? 'property_is_pending' : status === 'available' ? '' : status;
  });

  protected override cover(): string {
    return super.cover() || (this.#onDevice?.hasValue() && this.#onDevice.value().cover_photo?.url) || '';
  }
}
