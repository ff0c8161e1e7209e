import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { PlatformService } from '#core/environment/platform.service';
import type { CustomField } from '#core/fields/custom-field';
import { placeAddress, routeAddress } from '#core/places/map-addresses';
import { Device } from '#platform/device/device';
import { DetailsCardComponent } from '#widgets/details/details-card.component';
import { MapPlaceholderComponent } from '#widgets/map/map-placeholder.component';
import { MapViewComponent } from '#widgets/map/map-view.component';
import { readPosition } from '../outside-pages';

/** The address of a contact. The map loads only when the user asks for it. */
@Component({
  selector: 'contact-address',
  imports: [DetailsCardComponent, MapPlaceholderComponent, MapViewComponent, TranslatePipe],
  template: `
    <details-card [heading]="'address' | translate">
      @if (position(); as center) {
        @defer (when showMap()) {
          @if (showMap()) {
            <map-view cooperative [center]="center" [zoom]="15" [markers]="markers()" />
          }
        }
        @if (!showMap()) {
          <map-placeholder (opened)="setMapVisible()" />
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
  // Hide the card if only the country is filled, as in every new contact.
  host: { '[style.display]': 'lines().length || position() ? null : "none"' },
})
export class ContactAddressComponent {
  readonly contactAddress = input.required<readonly (readonly CustomField[])[]>();
  /** "latitude,longitude" */
  readonly location = input<string | null>('');

  readonly #device = inject(Device);
  readonly #platform = inject(PlatformService);
  /** Hide the map again when another contact is shown. */
  protected readonly showMap = linkedSignal({ source: this.location, computation: () => false });
  protected readonly position = computed(() => readPosition(this.location()));
  protected readonly markers = computed(() => [{ ...this.position()!, key: 'contact', name: this.lines()[0] ?? '' }]);
  protected readonly lines = computed(() => addressLines(this.contactAddress()));

  protected setMapVisible(): void {
    this.showMap.set(true);
  }

  /** The installed app opens the device's own maps app. */
  protected openMaps(): void {
    const position = this.position()!;
    const route = routeAddress(position, this.#platform.is('ios') ? 'ios' : 'app');
    this.#device.openInSystem(this.#platform.isInstalledApp ? route : placeAddress(position));
  }
}

/** The address as lines of a letter; empty without a street. */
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
