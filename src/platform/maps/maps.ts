/** In degrees. */
export interface Position {
  latitude: number;
  longitude: number;
}

export interface Bounds {
  south: number;
  west: number;
  north: number;
  east: number;
}

export interface MapMarker extends Position {
  key: string;
  /** For screen readers and the tooltip. */
  name: string;
  /** A short text, such as a price, shown in place of the pin. */
  label?: string;
}

/** The map's state after it has stopped moving. */
export interface MapRest {
  center: Position;
  bounds: Bounds;
  zoom: number;
  /** False when the screen moved the map, or it opened or changed its size. */
  byPerson: boolean;
}

export interface MapOptions {
  center: Position;
  zoom: number;
  /**
   * Scrolling with the wheel or one finger moves the page; the map reacts to Ctrl with the wheel, and to two fingers.
   */
  cooperative: boolean;
  /** Zooms around the center of the map, not around the pointer. */
  zoomsOnCenter: boolean;
  pinName: string;
  clusterName(count: number): string;
  onRest(rest: MapRest): void;
  onTap(position: Position): void;
  /** One marker, or all markers of a cluster. */
  onChoose(markers: readonly MapMarker[]): void;
  onPinMove(position: Position): void;
  /** The user tried to move a cooperative map, and the page scrolled instead. */
  onPageGesture(by: 'wheel' | 'finger'): void;
}

/** A map inside an element of the page. */
export interface DrawnMap {
  goTo(center: Position, zoom: number, byPerson?: boolean): void;
  /** Zooms as near as possible with all positions in view. */
  fit(positions: readonly Position[]): void;
  zoomBy(steps: number): void;
  /** The place at a point of the element, in pixels from its upper left corner. */
  positionAt(x: number, y: number): Position;
  /** Markers that would overlap are shown as one, with their number. */
  showMarkers(markers: readonly MapMarker[]): void;
  showChosen(key: string | undefined): void;
  /** The marker that the user can drag. */
  showPin(position: Position | null): void;
  showArea(path: readonly Position[] | null): void;
  showDevice(position: Position): void;
  remove(): void;
}

export type DrawMap = (element: HTMLElement, options: MapOptions) => DrawnMap;

export const NEAREST_ZOOM = 19;

/** Whether a record has a location. Those without one hold null, or 0 and 0. */
export function isPlaced<T extends { latitude?: number | null; longitude?: number | null }>(
  record: T | null | undefined,
): record is T & Position {
  const { latitude, longitude } = record ?? {};
  return Number.isFinite(latitude) && Number.isFinite(longitude) && (latitude !== 0 || longitude !== 0);
}
