/*
 * Draws a map with Leaflet inside an element and reports to the screen through the callbacks in
 * the options. Markers are grouped into spots for the current zoom, which are drawn again when the
 * markers or the choice change and whenever the map comes to rest. Moves made for the screen go
 * through `#send`, so that the report can tell them from the user's own. A fit requested while the
 * element is hidden waits until it gets a size.
 */
import { Component, createComponent, type EnvironmentInjector, ViewEncapsulation } from '@angular/core';
import L from 'leaflet';
import { settings } from '../settings';
import { Clusters, type Spot } from './clusters';
import { CustomMarker, toLatLng, toPosition } from './custom-marker';
import {
  type Bounds,
  type DrawMap,
  type DrawnMap,
  type MapMarker,
  type MapOptions,
  NEAREST_ZOOM,
  type Position,
} from './maps';

/** Loads the library's styles together with the library. */
@Component({ template: '', styleUrl: './leaflet-map.css', encapsulation: ViewEncapsulation.None })
class LeafletStyles {}

/**
 * Created with the first map and shared by the later ones, so the styles are added once.
 */
let styles: unknown;

export function leafletMaps(environmentInjector: EnvironmentInjector): DrawMap {
  styles ??= createComponent(LeafletStyles, { environmentInjector });
  return (element, options) => new LeafletMap(element, options);
}

/** How near a single marker is shown, so that its neighborhood is in view. */
const FITTING_ZOOM = 16;
const BY_FINGER = '(pointer: coarse)';
/**
 * Pixels by which a key press shifts the pin. Down is positive, as on the screen.
 */
const ARROWS: Record<string, [x: number, y: number]> = {
  ArrowLeft: [-8, 0],
  ArrowRight: [8, 0],
  ArrowUp: [0, -8],
  ArrowDown: [0, 8],
};

class LeafletMap implements DrawnMap {
  readonly #map: L.Map;
  readonly #options: MapOptions;
  /**
   * Watches the element itself, which can change or appear while the window keeps its size.
   * Leaflet's `trackResize` follows only the window and is therefore off.
   */
  readonly #size = new ResizeObserver(() => this.#resize());
  readonly #shown = new Map<string, { spot: Spot; marker: CustomMarker }>();
  #clusters = new Clusters([]);
  #chosen?: string;
  #pin?: CustomMarker;
  #area?: L.Layer;
  #device?: L.Layer;
  /** Positions to fit once the map becomes visible: a hidden map has no size. */
  #toFit: readonly Position[] = [];
  #byPerson = true;

  constructor(element: HTMLElement, options: MapOptions) {
    this.#options = options;
    const zooms = options.zoomsOnCenter ? 'center' : true;
    const moves = !matchMedia('(prefers-reduced-motion: reduce)').matches;
    const map = (this.#map = L.map(element, {
      minZoom: 3,
      maxZoom: NEAREST_ZOOM,
      worldCopyJump: true,
      zoomControl: false,
      attributionControl: false,
      trackResize: false,
      dragging: !(options.cooperative && matchMedia(BY_FINGER).matches),
      scrollWheelZoom: zooms,
      doubleClickZoom: zooms,
      touchZoom: zooms,
      zoomAnimation: moves,
      fadeAnimation: moves,
      inertia: moves,
    }));
    // A plain ground below the tiles. Where there are no tiles it shows that the map moves.
    L.gridLayer({ className: 'plain-ground' }).addTo(map);
    if (settings.mapTilesUrl) L.tileLayer(settings.mapTilesUrl, { maxZoom: NEAREST_ZOOM }).addTo(map);
    L.control.scale({ imperial: false }).addTo(map);
    if (options.cooperative) leaveGesturesToPage(element, options);
    // Registered before the first `goTo`, so that the opening view is reported, too. `onRest` is
    // thus called before the constructor returns.
    map.on('moveend', () => this.#rest());
    map.on('click', ({ latlng }) => options.onTap(toPosition(latlng)));
    this.goTo(options.center, options.zoom);
    this.#size.observe(element);
  }

  goTo(center: Position, zoom: number, byPerson = false): void {
    this.#send(() => this.#map.setView(toLatLng(center), zoom, { animate: false }), byPerson);
  }

  fit(positions: readonly Position[]): void {
    // While the width is zero, the positions wait for `#resize`. A call on a visible map clears
    // them, so that later size changes don't undo the user's moves.
    const hidden = !this.#map.getSize().x;
    this.#toFit = hidden ? positions : [];
    if (hidden || !positions.length) return;
    const bounds = L.latLngBounds(positions.map(toLatLng));
    this.#send(() => this.#map.fitBounds(bounds, { padding: [72, 48], maxZoom: FITTING_ZOOM, animate: false }));
  }

  zoomBy(steps: number): void {
    // Doesn't go through `#send`, so the report counts it as a move by the person.
    this.#map.setZoom(this.#map.getZoom() + steps);
  }

  positionAt(x: number, y: number): Position {
    return toPosition(this.#map.containerPointToLatLng([x, y]));
  }

  showMarkers(markers: readonly MapMarker[]): void {
    this.#clusters = new Clusters(markers);
    this.#drawSpots();
  }

  showChosen(key: string | undefined): void {
    this.#chosen = key;
    this.#drawSpots();
  }

  showPin(position: Position | null): void {
    if (position) {
      // An existing pin is moved, not replaced, so its button keeps the focus between key presses.
      (this.#pin ??= this.#makePin(position)).setLatLng(toLatLng(position));
    } else {
      this.#pin?.remove();
      this.#pin = undefined;
    }
  }

  showArea(path: readonly Position[] | null): void {
    this.#area?.remove();
    this.#area = L.polygon((path ?? []).map(toLatLng), { className: 'drawn-area', interactive: false });
    if (path?.length) this.#area.addTo(this.#map);
  }

  showDevice(position: Position): void {
    this.#device?.remove();
    this.#device = L.circleMarker(toLatLng(position), { className: 'device-position', radius: 8, interactive: false });
    this.#device.addTo(this.#map);
  }

  remove(): void {
    this.#size.disconnect();
    // The library ends a zoom by a timer, which would fail on a removed map.
    Object.assign(this.#map, { _animatingZoom: false });
    // The handler goes first, so that a move cut short by the removal no longer draws or reports.
    this.#map.off('moveend').remove();
  }

  #resize(): void {
    // Nothing to do while hidden: the observer calls again once the element has a width.
    if (!this.#map.getContainer().clientWidth) return;
    this.#send(() => this.#map.invalidateSize());
    // Must follow the update of the size, from which the fit is computed.
    this.fit(this.#toFit);
  }

  /**
   * Moves the map for the screen. Without animation, "moveend" fires before `move` returns, so `#rest` still reads the
   * right `#byPerson`.
   */
  #send(move: () => void, byPerson = false): void {
    this.#byPerson = byPerson;
    move();
    this.#byPerson = true;
  }

  #rest(): void {
    this.#drawSpots();
    this.#options.onRest({
      center: toPosition(this.#map.getCenter()),
      bounds: toBounds(this.#map.getBounds()),
      zoom: this.#map.getZoom(),
      byPerson: this.#byPerson,
    });
  }

  /** Draws only the spots in view and a little around it. Those that stay keep their element and the focus. */
  #drawSpots(): void {
    // Adds 15% of the view on each side. Clusters exist for whole zoom levels, so 14.6 in the
    // middle of a pinch counts as 15.
    const spots = this.#clusters.within(toBounds(this.#map.getBounds().pad(0.15)), Math.round(this.#map.getZoom()));
    const ids = new Set(spots.map((spot) => spot.id));
    for (const [id, { marker }] of this.#shown) {
      if (ids.has(id)) continue;
      // Removing the focused button would lose the keyboard user's place, so the map takes the
      // focus.
      if (marker.button === document.activeElement) this.#map.getContainer().focus({ preventScroll: true });
      marker.remove();
      this.#shown.delete(id);
    }
    for (const spot of spots) {
      const marker = this.#shown.get(spot.id)?.marker ?? this.#makeMarker(spot);
      // A kept marker still gets the new spot, whose `markers` come from the latest data.
      this.#shown.set(spot.id, { spot, marker });
      // A cluster looks chosen when the chosen marker is among its members.
      marker.setChosen(this.#chosen !== undefined && spot.markers().some(({ key }) => key === this.#chosen));
    }
  }

  #makeMarker(spot: Spot): CustomMarker {
    const { name, label } = spot.count === 1 ? spot.markers()[0]! : { name: '', label: '' };
    const marker = new CustomMarker(
      spot,
      spot.count === 1
        ? { kind: label ? 'label' : 'pin', name: [name, label].filter(Boolean).join(' · '), value: label }
        : { kind: 'cluster', name: this.#options.clusterName(spot.count), value: String(spot.count) },
    );
    // Looks up the spot at the time of the click, because `#drawSpots` may have replaced it since
    // the marker was made.
    return marker.on('click', () => this.#open(this.#shown.get(spot.id)!.spot.markers())).addTo(this.#map);
  }

  /**
   * Zooms in until the markers separate. Those at the same place, such as the flats of one building, are chosen
   * together.
   */
  #open(markers: MapMarker[]): void {
    const bounds = L.latLngBounds(markers.map(toLatLng));
    const zoom = this.#map.getZoom();
    // A single marker has equal corners and is chosen at any zoom. At the nearest zoom a cluster
    // can't be separated further, so all its markers are chosen.
    if (zoom >= NEAREST_ZOOM || bounds.getNorthEast().equals(bounds.getSouthWest()))
      return this.#options.onChoose(markers);
    const fitting = this.#map.getBoundsZoom(bounds, false, L.point(96, 96));
    // Goes at least one level nearer, or the click would seem to do nothing: from zoom 12, a
    // fitting level of 11 gives 13, and one of 15 gives 15.
    this.#map.setView(bounds.getCenter(), Math.max(zoom + 1, fitting));
  }

  #makePin(position: Position): CustomMarker {
    const pin = new CustomMarker(position, { kind: 'pin', name: this.#options.pinName, draggable: true });
    // Without a handler the library would treat a click on the pin as a click on the map.
    pin.on('click', () => undefined);
    pin.on('dragend', () => this.#options.onPinMove(pin.getPosition()));
    pin.button.addEventListener('keydown', (event) => {
      const step = ARROWS[event.key];
      if (!step) return;
      event.preventDefault();
      // Keeps the key from the map, which would pan with it.
      event.stopPropagation();
      const { x, y } = this.#map.latLngToContainerPoint(pin.getLatLng()).add(step);
      // Only reports the new place; the pin itself moves when `showPin` is called with it.
      this.#options.onPinMove(this.positionAt(x, y));
    });
    return pin.addTo(this.#map);
  }
}

function toBounds(bounds: L.LatLngBounds): Bounds {
  return { south: bounds.getSouth(), west: bounds.getWest(), north: bounds.getNorth(), east: bounds.getEast() };
}

function leaveGesturesToPage(element: HTMLElement, options: MapOptions): void {
  const wheel = (event: WheelEvent): void => {
    if (event.ctrlKey || event.metaKey) return;
    // The map listens on the same element. Stopping the event in the capture phase keeps it from
    // zooming, while the page still scrolls, since the default action isn't prevented.
    event.stopImmediatePropagation();
    options.onPageGesture('wheel');
  };
  const touch = ({ touches, target }: TouchEvent): void => {
    // Two fingers belong to the map. A touch that began on a button, such as dragging the pin, is
    // no attempt to move the map.
    if (touches.length === 1 && !(target instanceof HTMLButtonElement)) options.onPageGesture('finger');
  };
  element.addEventListener('wheel', wheel, { capture: true, passive: true });
  // The same condition switches off dragging in the constructor; with a mouse, dragging still
  // moves the map.
  if (matchMedia(BY_FINGER).matches) element.addEventListener('touchmove', touch, { passive: true });
}
