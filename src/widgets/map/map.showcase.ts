/*
 * Draws a demo page with three maps whose state lives in signals of one component. The number
 * buttons set a count, from which the markers of the large map are computed; that map writes the
 * area and the drawing mode back through two-way bindings and reports chosen markers by event. The
 * second map shares a pin with an address lookup, so both dragging and searching change the same
 * signal. The third is created only after its placeholder is opened, and its center is stored when
 * a person has moved it.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { AddressService } from '#core/places/address.service';
import type { MapMarker, MapRest, Position } from '#platform/maps/maps';
import { MapPlaceholderComponent } from './map-placeholder.component';
import { MapViewComponent } from './map-view.component';

/** Spreads the markers in a spiral. The first three share a building. */
function homes(count: number): MapMarker[] {
  return Array.from({ length: count }, (_, i) => {
    // The first three markers get a distance of 0 and so exactly the same coordinates. For the
    // others the square root makes the distance grow more slowly outwards, which keeps the spiral
    // about evenly dense. With a count of 30, marker 3 lies at sqrt(9 / 36) * 0.055 = 0.0275
    // degrees, and no marker reaches 0.055.
    const [far, angle] = [i < 3 ? 0 : Math.sqrt((i + 6) / (count + 6)) * 0.055, i * 2.39996];
    return {
      key: String(i),
      name: `Home ${i}`,
      label: `R$ ${300 + ((i * 37) % 690)} mil`,
      latitude: -23.56 + far * Math.sin(angle),
      longitude: -46.66 + 3 * far * Math.cos(angle),
    };
  });
}

@Component({
  selector: 'map-showcase',
  imports: [MapPlaceholderComponent, MapViewComponent],
  template: `
    <div class="choices">
      @for (number of [0, 30, 10000]; track number) {
        <button type="button" class="button" [class.main]="count() === number" (click)="count.set(number)">
          {{ number }} markers
        </button>
      }
      <output aria-label="Chosen">{{ names() }}</output>
      <output aria-label="Area">{{ area() ? area()!.length + ' corners' : '' }}</output>
    </div>
    <map-view
      class="card large"
      locatable
      [markers]="markers()"
      [chosen]="chosen()[0]?.key"
      [(area)]="area"
      [(drawing)]="drawing"
      (markersChosen)="chosen.set($event)"
      (tapped)="chosen.set([])"
    >
      <button type="button" mapControl class="icon-button" aria-label="Draw" (click)="drawing.set(true)">
        <i class="icon" aria-hidden="true">gesture</i>
      </button>
      <button type="button" mapControl class="icon-button" aria-label="Clear" (click)="area.set(null)">
        <i class="icon" aria-hidden="true">clear</i>
      </button>
    </map-view>

    <div class="pair">
      <section aria-label="Dragged pin">
        <h2>A pin to drag</h2>
        <map-view class="card" cooperative [(pin)]="pin" />
        <div class="choices">
          <button type="button" class="button" (click)="find('05433-000')">Find 05433-000</button>
          {{ street() }} <output>{{ pin()?.latitude }} {{ pin()?.longitude }}</output>
        </div>
      </section>
      <section aria-label="Fixed pin">
        <h2>A pin that the map moves under</h2>
        @if (shown()) {
          <map-view
            class="card"
            cooperative
            centerPin
            locatable
            [center]="middle()"
            [zoom]="18"
            (rested)="rest($event)"
          />
        } @else {
          <map-placeholder class="card" (opened)="shown.set(true)" />
        }
        <div class="choices">
          <output>{{ middle()?.latitude }} {{ middle()?.longitude }}</output>
        </div>
      </section>
    </div>
  `,
  styles: `
    .choices {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: 8px;
      margin-block: 12px;
    }
    .large {
      block-size: 440px;
    }
    .pair {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(300px, 1fr));
      gap: 0 24px;
    }
    .pair .card {
      block-size: 220px;
    }
    h2 {
      font-size: 15px;
    }
  `,
})
export class MapShowcase {
  readonly #addresses = inject(AddressService);
  /**
   * Starts at one of the numbers in the template, so that its button is highlighted from the
   * beginning.
   */
  protected readonly count = signal(30);
  protected readonly markers = computed(() => homes(this.count()));
  protected readonly chosen = signal<readonly MapMarker[]>([]);
  /**
   * Sorting in place is fine here, because map() has already made a new array and the signal's own
   * value stays untouched.
   */
  protected readonly names = computed(() =>
    this.chosen()
      .map(({ name }) => name)
      .sort()
      .join(', '),
  );
  /**
   * Null means that no area is drawn; the Clear button sets it again.
   */
  protected readonly area = signal<readonly Position[] | null>(null);
  protected readonly drawing = signal(false);
  protected readonly pin = signal<Position | null | undefined>(null);
  protected readonly street = signal('');
  /**
   * Goes from false to true once and isn't reset, so the map stays after it was opened.
   */
  protected readonly shown = signal(false);
  protected readonly middle = signal<Position | null>(null);

  /**
   * The second request needs the street and city from the first, so they run one after the other.
   * When the first fails, street and pin keep their values.
   */
  protected async find(zipcode: string): Promise<void> {
    const { logradouro, localidade } = await firstValueFrom(this.#addresses.getAddressByZipcode(zipcode));
    this.street.set(logradouro);
    this.pin.set(await firstValueFrom(this.#addresses.getGeolocation({ address: logradouro, city: localidade })));
  }

  /**
   * Takes over only the moves made by a person. The stored center is also bound to the map's
   * center input, so it stays null until the first such move.
   */
  protected rest({ center, byPerson }: MapRest): void {
    if (byPerson) this.middle.set(center);
  }
}
