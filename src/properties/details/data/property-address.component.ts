/*
 * Renders an address card whose map is built on demand. The inputs drive everything: the position
 * decides whether the map area and the route button exist, and the address fills the text lines
 * and the marker's name. A press on the placeholder sets one writable signal, which both triggers
 * the deferred block and swaps the placeholder for the map. The route button bypasses that state
 * and hands the position to the device.
 */
import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { PlatformService } from '#core/environment/platform.service';
import { routeAddress } from '#core/places/map-addresses';
import { Device } from '#platform/device/device';
import type { Position } from '#platform/maps/maps';
import { DetailsCardComponent } from '#widgets/details/details-card.component';
import { MapPlaceholderComponent } from '#widgets/map/map-placeholder.component';
import { MapViewComponent } from '#widgets/map/map-view.component';
import type { Property } from '../../property';

type Address = Partial<
  Pick<Property, 'address' | 'address_complement' | 'neighborhood' | 'city' | 'state' | 'zipcode'>
>;

/** A property's address. The map loads when the user opens it. Without a position there is no map and no route. */
@Component({
  selector: 'property-address',
  imports: [DetailsCardComponent, MapPlaceholderComponent, MapViewComponent, TranslatePipe],
  template: `
    @let known = address();
    <details-card [heading]="'property_location' | translate">
      @if (location(); as position) {
        @defer (when showMap()) {
          @if (showMap()) {
            <map-view id="map" cooperative [center]="position" [zoom]="15" [markers]="markers()" />
          }
        }
        @if (!showMap()) {
          <map-placeholder (opened)="showMap.set(true)" />
        }
      }
      <div class="body">
        <address>
          @if (known.address) {
            <div>
              <b>{{ known.address }}</b>
              @if (known.address_complement) {
                <span class="complement">{{ known.address_complement }}</span>
              }
            </div>
          }
          <div>{{ place() }}</div>
          @if (known.zipcode) {
            <div>{{ known.zipcode }}</div>
          }
        </address>
        @if (location(); as position) {
          <button type="button" class="text-link" (click)="openMaps(position)">
            <i class="icon" aria-hidden="true">directions</i>{{ 'trace_route' | translate }}
          </button>
        }
      </div>
    </details-card>
  `,
  styleUrl: './card-body.css',
  styles: `
    map-view,
    map-placeholder {
      margin-block: 12px 4px;
    }
    map-view {
      block-size: 300px;
    }
    details-card .body {
      display: flex;
      flex-wrap: wrap;
      align-items: start;
      justify-content: space-between;
    }
    address {
      font-style: normal;
    }
    b {
      font-weight: 600;
    }
    .complement {
      display: block;
    }
    @media (min-width: 1024px) {
      .complement {
        display: inline;
      }
      .complement::before {
        content: ' - ';
      }
    }
  `,
})
export class PropertyAddressComponent {
  readonly address = input.required<Address>();
  /**
   * In PropertyDataComponent this is undefined while an address lookup runs and null after a
   * failed one. The template treats both alike, so the card can render first and gain its map area
   * later.
   */
  readonly location = input<Position | null>();

  readonly #device = inject(Device);
  readonly #platform = inject(PlatformService);

  /**
   * Writable, but falls back to false whenever a different position arrives, so a map opened for
   * one place doesn't stay open for the next. The template tests it again inside the deferred
   * block, because a block that has loaded doesn't return to its unloaded state when its condition
   * turns false.
   */
  protected readonly showMap = linkedSignal({ source: this.location, computation: () => false });
  /**
   * The assertion holds because the template reads this only inside the branch where a position
   * exists, and a computed value runs only when read. The list has one marker, so a constant key
   * is enough.
   */
  protected readonly markers = computed(() => [
    { ...this.location()!, key: 'property', name: this.address().address ?? '' },
  ]);
  /**
   * Puts the three parts on one line: 'Centro', 'Recife' and 'PE' give "Centro, Recife - PE".
   */
  protected readonly place = computed(() => {
    const { neighborhood, city, state } = this.address();
    return `${neighborhood ?? ''}, ${city ?? ''} - ${state ?? ''}`;
  });

  protected openMaps(position: Position): void {
    // The form of the route address depends on whether the platform reports an installed app; the
    // device then opens it outside this page.
    this.#device.openInSystem(routeAddress(position, this.#platform.isInstalledApp ? 'app' : 'browser'));
  }
}
