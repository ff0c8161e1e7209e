/*
 * Shows one property as a chip: photo, type, place, code and prices. The parent owns the list of
 * properties; this component only emits that its own one should go. The sale price and the rent
 * are independent, so a property for sale and for rent shows both.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TranslateKnownPipe } from '#core/pipes/translate-known.pipe';
import { askedRent } from '#properties/asked-rent';
import { PropertyPrices } from '#properties/inputs/property-prices.service';
import type { Property } from '#properties/property';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';

/** A property that is presented below the text of an e-mail. */
@Component({
  selector: 'mail-property-item',
  imports: [ProfileImageComponent, TranslateKnownPipe, TranslatePipe],
  template: `
    @let home = property();
    <div class="chip">
      <profile-image [isProperty]="true" [profileImageUrl]="home.cover_photo?.url || home.profile_image_url" />
      <span class="words">
        <b>{{ home.property_type | translateKnown }} · {{ home.neighborhood || home.city }}</b>
        <small>
          {{ home.code }}
          @if (home.sale_value) {
            · {{ prices.whole(home.sale_value) }}
          }
          @if (rent(); as rent) {
            ·
            {{
              (home.vacation_rental ? 'mail_property_daily' : 'mail_property_rent')
                | translate: { value: prices.whole(rent) }
            }}
          }
        </small>
      </span>
      <button
        type="button"
        class="icon-button"
        [attr.aria-label]="('remove' | translate) + ' ' + home.code"
        (click)="removeProperty.emit()"
      >
        <i class="icon" aria-hidden="true">cancel</i>
      </button>
    </div>
  `,
  styleUrl: './chip.css',
  styles: `
    :host {
      display: contents;
      --size: 36px;
    }
  `,
})
export class MailPropertyItemComponent {
  readonly property = input.required<Property>();
  /**
   * Carries no value, because the parent knows which property it bound to this item.
   */
  readonly removeProperty = output<void>();
  protected readonly prices = inject(PropertyPrices);
  /**
   * The template leaves the rent out when this is falsy, zero included. `vacation_rental` only
   * selects the wording, per day or as rent, not the amount. It is computed again when the parent
   * passes another object, not when a field of the same object is changed.
   */
  protected readonly rent = computed(() => askedRent(this.property()));
}
