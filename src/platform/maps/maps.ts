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
  /** What screen readers and the tooltip call it. */
  name: string;
  /** A short text, such as a price, shown in place of the pin. */
  label?: string;
}

/** What a map shows once it has stopped moving. */
export interface MapRest {
  center: Position;
  bounds: Bounds;
  zoom: number;
  /** False when the map opened, changed its size or was sent somewhere by the screen. */
  byPerson: boolean;
}

export interface MapOptions {
  center: Position;
  zoom: number;
  /** Leaves the wheel and one finger to the page around; the map takes Ctrl with the wheel, and two fingers. */
  cooperative: boolean;
  /** Zooming keeps the middle where it is, instead of the place under the pointer. */
  zoomsOnCenter: boolean;
  pinName: string;
  clusterName(count: number): string;
  onRest(rest: MapRest): void;
  onTap(position: Position): void;
  /** One marker, or all that stand too close to be told apart. */
  onChoose(markers: readonly MapMarker[]): void;
  onPinMove(position: Position): void;
  /** A gesture on a cooperative map went to the page. */
  onPageGesture(by: 'wheel' | 'finger'): void;
}

/** A map that is drawn into an element. */
export interface DrawnMap {
  goTo(center: Position, zoom: number, byPerson?: boolean): void;
  /** Shows all of them, as near as they allow. */
  fit(positions: readonly Position[]): void;
  zoomBy(steps: number): void;
  /** The place under a point of the element, in pixels from its upper left corner. */
  positionAt(x: number, y: number): Position;
  /** Markers that would cover each other are shown as one, with their number. */
  showMarkers(markers: readonly MapMarker[]): void;
  showChosen(key: string | undefined): void;
  /** The marker that a person drags. */
  showPin(position: Position | null): void;
  showArea(path: readonly Position[] | null): void;
  showDevice(position: Position): void;
  remove(): void;
}

export type DrawMap = (element: HTMLElement, options: MapOptions) => DrawnMap;

export const NEAREST_ZOOM = 19;

/** Records without a place hold nothing, or 0 and 0. */
export function isPlaced<T extends { latitude?: number | null; longitude?: number | null }>(
  record: T | null | undefined,
): record is T & Position {
  const { latitude, longitude } = record ?? {};
  return Number.isFinite(latitude) && Number.isFinite(longitude) && (latitude !== 0 || longitude !== 0);
}
