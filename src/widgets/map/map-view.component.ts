import {
  booleanAttribute,
  Component,
  computed,
  effect,
  type ElementRef,
  inject,
  input,
  model,
  output,
  resource,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { NoticeService } from '#core/notices/notice.service';
import { Device } from '#platform/device/device';
import { MapLibrary } from '#platform/maps/map-library';
import { type DrawnMap, isPlaced, type MapMarker, type MapRest, type Position } from '#platform/maps/maps';
import { settings } from '#platform/settings';
import { MapSketchComponent, type Point } from './map-sketch.component';

/** What an empty map shows. */
const START = { center: { latitude: -23.434427, longitude: -46.36797 }, zoom: 5 };

const samePlace = (a?: Position | null, b?: Position | null): boolean =>
  a?.latitude === b?.latitude && a?.longitude === b?.longitude;

/**
 * A map that fills the height of its host. It starts at `center`, else at the pin, else at the markers. A screen adds
 * its own controls as icon buttons marked `mapControl`; other content lies over the map.
 */
@Component({
  selector: 'map-view',
  imports: [MapSketchComponent, TranslatePipe],
  templateUrl: './map-view.component.html',
  styleUrl: './map-view.component.css',
})
export class MapViewComponent<Marker extends MapMarker = MapMarker> {
  /** A translation key. */
  readonly label = input('map');
  /** The map moves here whenever the place changes. 0 and 0 mean no place. */
  readonly center = input<Position | null>();
  /** The zoom for `center`, the pin and the device's position. */
  readonly zoom = input(15);
  /** Markers without a place are left out. */
  readonly markers = input<readonly Marker[]>([]);
  /** The key of the highlighted marker. */
  readonly chosen = input<string>();
  /** For a map in a scrolling page: the map reacts only to Ctrl with the wheel, and to two fingers. */
  readonly cooperative = input(false, { transform: booleanAttribute });
  /** Shows a pin that stays in the center while the map moves; `rested` tells where it points. */
  readonly centerPin = input(false, { transform: booleanAttribute });
  /** Adds a button that moves the map to the device's position. */
  readonly locatable = input(false, { transform: booleanAttribute });
  /** A pin that the user sets by a tap and moves by dragging or with the arrow keys; null until it has a place. */
  readonly pin = model<Position | null>();
  /** While true, dragging draws `area` instead of moving the map. */
  readonly drawing = model(false);
  readonly area = model<readonly Position[] | null>(null);
  readonly rested = output<MapRest>();
  /** One marker, or all markers at one place. */
  readonly markersChosen = output<readonly Marker[]>();
  /** The user tapped the map beside the markers. */
  readonly tapped = output<Position>();

  private readonly ground = viewChild.required<ElementRef<HTMLElement>>('ground');
  protected readonly library = resource({ loader: inject(MapLibrary) });
  protected readonly map = signal<DrawnMap | undefined>(undefined);
  protected readonly attribution = settings.mapTilesUrl ? settings.mapAttribution : undefined;
  protected readonly locating = signal(false);
  protected readonly hint = signal('');

  readonly #device = inject(Device);
  readonly #notices = inject(NoticeService);
  readonly #translate = inject(TranslateService);
  readonly #placed = computed(() => this.markers().filter(isPlaced));
  readonly #center = computed(() => placeOf(this.center()), { equal: samePlace });
  readonly #pin = computed(() => placeOf(this.pin()), { equal: samePlace });
  #rest?: MapRest;
  /** The device's position, kept for the case that it is known before the map library has loaded. */
  #here?: Position;
  /** The screen or the user has chosen what the map shows, so new markers don't move it. */
  #aimed = false;
  #hintTimer?: ReturnType<typeof setTimeout>;

  constructor() {
    effect((onCleanup) => {
      if (!this.library.hasValue()) return;
      const map = untracked(() => this.#draw());
      this.map.set(map);
      onCleanup(() => {
        this.map.set(undefined);
        map.remove();
      });
    });
    this.#follow(this.#center, (map, center) => {
      // A form may pass back the center that `rested` reported. The map is already there, and the user's zoom must
      // stay.
      if (center && !samePlace(center, this.#rest?.center)) map.goTo(center, this.zoom());
    });
    this.#follow(this.#pin, (map, pin) => {
      map.showPin(pin);
      if (pin && !(this.#aimed && this.#inView(pin))) map.goTo(pin, this.zoom());
      this.#aimed ||= !!pin;
    });
    this.#follow(this.#placed, (map, markers) => {
      if (!this.#aimed && !this.#center()) this.fit(markers);
      map.showMarkers(markers);
    });
    this.#follow(this.chosen, (map, key) => map.showChosen(key));
    this.#follow(this.area, (map, area) => map.showArea(area));
  }

  /** Shows all given positions; by default all markers. */
  fit(positions: readonly Position[] = this.#placed()): void {
    this.#aimed ||= positions.length > 0;
    this.map()?.fit(positions);
  }

  /**
   * Moves the map to the device's position. Pass false if the user didn't ask for it: then a failure shows no notice.
   */
  async locate(byPerson = true): Promise<Position | undefined> {
    const before = this.#center();
    this.locating.set(true);
    const position = await this.#device.position().catch(() => undefined);
    this.locating.set(false);
    if (!position && byPerson) this.#notices.error('map_position_error');
    // If `center` has changed in the meantime, such as to an address that the user typed, keep it.
    if (!position || (!byPerson && before !== this.#center())) return position;
    this.#aimed = true;
    this.#here = position;
    this.map()?.showDevice(position);
    this.map()?.goTo(position, this.zoom(), byPerson);
    return position;
  }

  protected finishArea(stroke: readonly Point[] | undefined): void {
    if (stroke) this.area.set(stroke.map(({ x, y }) => this.map()!.positionAt(x, y)));
    this.drawing.set(false);
  }

  #tell(hint: string): void {
    this.hint.set(hint);
    clearTimeout(this.#hintTimer);
    this.#hintTimer = setTimeout(() => this.hint.set(''), 1500);
  }

  #draw(): DrawnMap {
    const center = this.#center() ?? this.#pin() ?? this.#here;
    const map = this.library.value()!(this.ground().nativeElement, {
      ...(center ? { center, zoom: this.zoom() } : START),
      cooperative: this.cooperative(),
      zoomsOnCenter: this.centerPin(),
      pinName: this.#translate.instant('map_pin') as string,
      clusterName: (count) => this.#translate.instant('map_cluster', { count }) as string,
      onRest: (rest) => {
        this.#rest = rest;
        this.#aimed ||= rest.byPerson;
        this.rested.emit(rest);
      },
      onTap: (position) => {
        if (this.pin() !== undefined) this.pin.set(position);
        this.tapped.emit(position);
      },
      onChoose: (markers) => this.markersChosen.emit(markers as readonly Marker[]),
      onPageGesture: (by) => this.#tell(by === 'wheel' ? 'map_ctrl_wheel' : 'map_two_fingers'),
      onPinMove: (position) => this.pin.set(position),
    });
    this.#aimed = !!center;
    if (this.#here) map.showDevice(this.#here);
    return map;
  }

  #follow<T>(value: () => T, show: (map: DrawnMap, value: T) => void): void {
    effect(() => {
      const [map, now] = [this.map(), value()];
      if (map) untracked(() => show(map, now));
    });
  }

  #inView({ latitude, longitude }: Position): boolean {
    const { south, west, north, east } = this.#rest!.bounds;
    return latitude >= south && latitude <= north && longitude >= west && longitude <= east;
  }
}

function placeOf(position: Position | null | undefined): Position | null {
  return isPlaced(position) ? { latitude: position.latitude, longitude: position.longitude } : null;
}
