import { cleanMarkup } from '#core/markup/clean-markup';

interface MapPoint {
  x: number;
  y: number;
}

/** What the map service's library offers to things drawn upon a map. */
export interface MapOverlay<Position> {
  setMap(map: object | null): void;
  getPanes(): { overlayImage: HTMLElement } | null | undefined;
  getProjection(): { fromLatLngToDivPixel(position: Position): MapPoint | null } | null | undefined;
}

export interface MapLibrary<Position> {
  OverlayView: new () => MapOverlay<Position>;
  event: { trigger(target: object, name: string): void };
}

export interface CustomMarker<Position> extends MapOverlay<Position> {
  draw(): void;
  remove(): void;
  getPosition(): Position;
}

export type CustomMarkerType<Position> = new (
  position: Position,
  map: object | null,
  args?: { value?: string },
) => CustomMarker<Position>;

/** How far the label stands above its place. */
const LIFT = 15;

/**
 * The label on a map. It builds on the map library, which comes with the first map, so the class is
 * made when the library is there.
 */
export function customMarkerOf<Position>(library: MapLibrary<Position>): CustomMarkerType<Position> {
  return class extends library.OverlayView implements CustomMarker<Position> {
    readonly #position: Position;
    readonly #value: string | undefined;
    #label?: HTMLElement;

    constructor(position: Position, map: object | null, args: { value?: string } = {}) {
      super();
      this.#position = position;
      this.#value = args.value;
      this.setMap(map);
    }

    /** The library calls it whenever the map has moved. */
    draw(): void {
      this.#label ??= this.#make();
      const point = this.getProjection()?.fromLatLngToDivPixel(this.#position);
      if (!point) return;
      this.#label.style.left = `${point.x}px`;
      this.#label.style.top = `${point.y - LIFT}px`;
    }

    remove(): void {
      this.#label?.remove();
      this.#label = undefined;
    }

    /** What the library calls when the marker leaves its map. */
    onRemove(): void {
      this.remove();
    }

    getPosition(): Position {
      return this.#position;
    }

    #make(): HTMLElement {
      const label = document.createElement('div');
      label.className = 'custom_marker';
      label.style.position = 'absolute';
      if (this.#value) label.innerHTML = cleanMarkup(this.#value);
      // Who listens to the marker hears the label.
      label.addEventListener('click', () => library.event.trigger(this, 'click'));
      this.getPanes()?.overlayImage.append(label);
      return label;
    }
  };
}
