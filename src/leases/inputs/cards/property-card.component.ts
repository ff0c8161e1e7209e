/*
 * Shows a property's picture, address and codes in a card, and pushes the page with its details
 * when the card is clicked. The click is handled on the card rather than on the button inside it:
 * a click on the button, by mouse or keyboard, bubbles up to that one handler. If the property is
 * null, the card keeps its heading but has no button, and a click does nothing.
 */
import { Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Navigation } from '#core/navigation/navigation.service';
import type { Property } from '#properties/property';
import { DetailsCardComponent } from '#widgets/details/details-card.component';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import { placeOf, streetOf } from '../property-lines';

/**
 * A partial record is enough here, so the template and the handler have to cope with missing
 * fields, as `cover_photo?.url` does.
 */
type ShownProperty = Partial<Omit<Property, 'owners'>>;

/** The property of a lease or contract. A tap opens its details. */
@Component({
  selector: 'lease-details-property, contract-details-property',
  imports: [DetailsCardComponent, ProfileImageComponent, TranslatePipe],
  template: `
    <details-card [heading]="'property' | translate" (click)="openPropertyDetails()">
      @if (property(); as shown) {
        <button type="button">
          <profile-image aria-hidden="true" [isProperty]="true" [profileImageUrl]="shown.cover_photo?.url" />
          <span>
            <b id="property-address">{{ streetOf(shown) }}</b>
            <small>{{ placeOf(shown) }}</small>
            <small>
              @if (shown.code) {
                {{ 'code' | translate }}: {{ shown.code }}
              }
              @if (shown.alternative_code) {
                | {{ 'alternative_code' | translate }}: {{ shown.alternative_code }}
              }
            </small>
          </span>
          <i class="icon" aria-hidden="true">chevron_right</i>
        </button>
      }
    </details-card>
  `,
  styleUrl: './cards.css',
  styles: `
    details-card:has(button) {
      cursor: pointer;
    }
    button {
      --size: 56px;
      display: flex;
      align-items: center;
      gap: 12px;
      inline-size: 100%;
      margin-block-start: 4px;
      padding: 8px 12px 14px 16px;
      text-align: start;
      outline-offset: -3px;
    }
    details-card:hover b {
      text-decoration: underline;
    }
    span {
      flex: 1;
    }
    .icon {
      color: var(--ink-quiet);
    }
  `,
})
export class PropertyCardComponent {
  readonly property = input.required<ShownProperty | null>();

  readonly #navigation = inject(Navigation);
  /**
   * A template can only reach members of its class, so the imported functions are repeated as
   * fields.
   */
  protected readonly streetOf = streetOf;
  protected readonly placeOf = placeOf;

  /**
   * Reads the property before it waits, so the page that opens belongs to the property that was
   * clicked, even if the input changes meanwhile. Nothing is pushed unless `makeRoom` resolves to
   * a truthy value.
   */
  protected async openPropertyDetails(): Promise<void> {
    const property = this.property();
    if (!property) return;
    const { db_id, code, database } = property;
    if (await this.#navigation.makeRoom())
      await this.#navigation.push('properties-page', { propertyDbId: db_id, code, database });
  }
}
