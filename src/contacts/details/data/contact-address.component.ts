/*
 * Shows a contact's address in a card, with a map that is loaded on demand and a button for
 * directions. The location text is parsed into a position, which supplies the map's centre and
 * marker and decides whether the placeholder and the button can be used. The custom fields are
 * turned into a lookup by field id, from which the template takes the address lines. The non-null
 * assertions on the position rely on both controls being blocked while it is undefined.
 */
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
      @defer (when showMap()) {
        @if (showMap()) {
          <map-view cooperative [center]="position()!" [zoom]="15" [markers]="markers()" />
        }
      }
      @if (!showMap()) {
        <map-placeholder [inert]="!position()" (opened)="setMapVisible()" />
      }
      @let known = values();
      @if (known['address']) {
        <address>
          <div>{{ known['address'] }}</div>
          <div>{{ known['address_complement'] }}</div>
          <div>{{ known['neighborhood'] }}, {{ known['city'] }} - {{ known['state'] }}</div>
          <div>{{ known['zipcode'] }}</div>
          <div>{{ known['country'] }}</div>
        </address>
      }
      <button type="button" class="text-link" [disabled]="!position()" (click)="openMaps()">
        <i class="icon" aria-hidden="true">directions</i>{{ 'trace_route' | translate }}
      </button>
    </details-card>
  `,
  styleUrl: './contact-address.component.css',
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
  /**
   * Evaluated only while the map is on screen, so a position exists by then. A contact without an
   * address field gets a marker with an empty name.
   */
  protected readonly markers = computed(() => [
    { ...this.position()!, key: 'contact', name: String(this.values()['address'] ?? '') },
  ]);
  /**
   * The ids are lowercased because the template looks them up in lower case: a field "CITY" with
   * the value "Recife" becomes known['city']. If two fields end up with the same key, the later
   * one wins.
   */
  protected readonly values = computed((): Partial<Record<string, unknown>> =>
    Object.fromEntries(
      this.contactAddress()
        .flat()
        .map(({ field_id, value }) => [field_id.toLowerCase(), value]),
    ),
  );

  /**
   * A defer block stays loaded once its condition has been true, so the inner check of the same
   * signal in the template is what removes the map after a reset.
   */
  protected setMapVisible(): void {
    this.showMap.set(true);
  }

  /** The installed app opens the device's own maps app. */
  protected openMaps(): void {
    const position = this.position()!;
    // Every platform other than iOS gets the 'app' form of the route. In a browser the place
    // address is opened instead.
    const route = routeAddress(position, this.#platform.is('ios') ? 'ios' : 'app');
    this.#device.openInSystem(this.#platform.isInstalledApp ? route : placeAddress(position));
  }
}
