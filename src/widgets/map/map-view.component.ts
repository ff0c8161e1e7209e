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

/** Where a map stands that has nothing to show yet. */
const START = { center: { latitude: -23.434427, longitude: -46.36797 }, zoom: 5 };

const samePlace = (a?: Position | null, b?: Position | null): boolean =>
  a?.latitude === b?.latitude && a?.longitude === b?.longitude;

/**
 * A map, as high as its host is made. It opens on `center`, else on the pin, else on its first markers. A screen's own
 * controls go inside, as icon buttons with the attribute `mapControl`; any other content lies over the map.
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
  /** The map goes there whenever this names another place; 0 and 0 name none. */
  readonly center = input<Position | null>();
  /** How near `center`, the pin and the device's position are shown. */
  readonly zoom = input(15);
  /** Those without a place are left out. */
  readonly markers = input<readonly Marker[]>([]);
  /** The key of the marker that stands out. */
  readonly chosen = input<string>();
  /** For a map in a page that scrolls: it takes the wheel only with Ctrl, and two fingers instead of one. */
  readonly cooperative = input(false, { transform: booleanAttribute });
  /** A pin that stays in the middle while the map moves under it; `rested` tells where it points. */
  readonly centerPin = input(false, { transform: booleanAttribute });
  /** Offers to go to the device's position. */
  readonly locatable = input(false, { transform: booleanAttribute });
  /** A pin that is dragged, moved by the arrow keys or set by a tap; null while it has no place yet. */
  readonly pin = model<Position | null>();
  /** While true, a stroke draws `area` instead of moving the map. */
  readonly drawing = model(false);
  readonly area = model<readonly Position[] | null>(null);
  readonly rested = output<MapRest>();
  /** One marker, or all that share its place. */
  readonly markersChosen = output<readonly Marker[]>();
  /** A tap beside the markers. */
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
  /** The device may answer before the library has come. */
  #here?: Position;
  /** The screen or the person has chosen what the map shows, so arriving markers leave it there. */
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
      // A form hands back the centre that it was told; the zoom is then the person's.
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

  /** Shows all of these places; without any, all markers. */
  fit(positions: readonly Position[] = this.#placed()): void {
    this.#aimed ||= positions.length > 0;
    this.map()?.fit(positions);
  }

  /** Goes to the device's position. Where nobody pressed a button for it, pass false: a refusal then says nothing. */
  async locate(byPerson = true): Promise<Position | undefined> {
    const before = this.#center();
    this.locating.set(true);
    const position = await this.#device.position().catch(() => undefined);
    this.locating.set(false);
    if (!position && byPerson) this.#notices.error('map_position_error');
    // An address that was found while the device looked for itself is worth more.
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
