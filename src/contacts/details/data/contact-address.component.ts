import { Component, computed, inject, input, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { PlatformService } from '#core/environment/platform.service';
import { screenType, ScreenType } from '#core/environment/screen-type';
import type { CustomField } from '#core/fields/custom-field';
import { TextsService } from '#core/language/texts.service';
import { TrustedResourceUrlPipe } from '#core/pipes/trusted-resource-url.pipe';
import { Device } from '#platform/device/device';
import { DetailsCardComponent } from '#widgets/details/details-card.component';
import { mapAddress, placeAddress, routeAddress } from '#core/places/map-addresses';
import { readPosition } from '../outside-pages';

/** Where a contact is found. The map comes when somebody asks for it. */
@Component({
  selector: 'contact-address',
  imports: [DetailsCardComponent, TranslatePipe, TrustedResourceUrlPipe],
  template: `
    <details-card [heading]="'address' | translate">
      @if (map(); as address) {
        @if (showMap()) {
          <iframe
            class="map"
            allowfullscreen
            referrerpolicy="no-referrer"
            [title]="'map' | translate"
            [src]="address | trustedResourceUrl"
          ></iframe>
        } @else {
          <button type="button" class="map" (click)="setMapVisible()">
            <img alt="" [src]="placeholder()" />
            <span class="button"><i class="icon" aria-hidden="true">map</i>{{ 'show_map' | translate }}</span>
          </button>
        }
      }
      @if (lines().length) {
        <address>
          @for (line of lines(); track $index) {
            <div>{{ line }}</div>
          }
        </address>
      }
      @if (position()) {
        <button type="button" class="text-link" (click)="openMaps()">
          <i class="icon" aria-hidden="true">directions</i>{{ 'trace_route' | translate }}
        </button>
      }
    </details-card>
  `,
  styleUrl: './contact-address.component.css',
  // The country that every new contact gets is no address yet.
  host: { '[style.display]': 'lines().length || position() ? null : "none"' },
})
export class ContactAddressComponent {
  readonly contactAddress = input.required<readonly (readonly CustomField[])[]>();
  /** Latitude and longitude, with a comma between them. */
  readonly location = input<string | null>('');

  readonly #device = inject(Device);
  readonly #platform = inject(PlatformService);
  readonly #language = inject(TextsService).language;
  protected readonly showMap = signal(false);
  protected readonly position = computed(() => readPosition(this.location()));
  protected readonly map = computed(() => this.position() && mapAddress(this.position()!, this.#language()));
  protected readonly placeholder = computed(
    () => `assets/images/map-default${screenType() === ScreenType.desktop ? '' : '-mobile'}.jpg`,
  );
  protected readonly lines = computed(() => addressLines(this.contactAddress()));

  protected setMapVisible(): void {
    this.showMap.set(true);
  }

  /** The device's own maps lead the way where the app is installed. */
  protected openMaps(): void {
    const position = this.position()!;
    const route = routeAddress(position, this.#platform.is('ios') ? 'ios' : 'app');
    this.#device.openInSystem(this.#platform.isInstalledApp ? route : placeAddress(position));
  }
}

/** An address as it is written on a letter; nothing without a street. */
export function addressLines(rows: readonly (readonly CustomField[])[]): string[] {
  const values = new Map(
    rows.flat().map(({ field_id, value }) => [field_id.toLowerCase(), String(value ?? '').trim()]),
  );
  const joined = (separator: string, ...keys: string[]): string =>
    keys
      .map((key) => values.get(key))
      .filter(Boolean)
      .join(separator);
  if (!values.get('address')) return [];
  const place = [values.get('neighborhood'), joined(' - ', 'city', 'state')].filter(Boolean).join(', ');
  return [
    joined('', 'address'),
    joined('', 'address_complement'),
    place,
    joined('', 'zipcode'),
    joined('', 'country'),
  ].filter(Boolean);
}
