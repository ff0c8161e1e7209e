import L from 'leaflet';
import type { Position } from './maps';

export interface MarkerLook {
  kind: 'pin' | 'label' | 'cluster';
  /** For screen readers and the tooltip. */
  name: string;
  /** Shown as text. */
  value?: string;
  draggable?: boolean;
}

/** A button on the map that the theme dresses: a pin, a label or the number of a cluster. */
export class CustomMarker extends L.Marker {
  constructor({ latitude, longitude }: Position, { kind, name, value = '', draggable = false }: MarkerLook) {
    const html = document.createElement('button');
    html.type = 'button';
    html.className = `custom_marker ${kind}`;
    html.textContent = value;
    html.title = html.ariaLabel = name;
    // The button takes the focus itself, and so answers to Enter and the space bar.
    super([latitude, longitude], {
      icon: L.divIcon({ html, className: '', iconSize: [0, 0] }),
      keyboard: false,
      riseOnHover: true,
      autoPan: draggable,
      draggable,
    });
  }

  get button(): HTMLElement {
    return (this.options.icon as L.DivIcon).options.html as HTMLElement;
  }

  getPosition(): Position {
    return toPosition(this.getLatLng());
  }

  setChosen(chosen: boolean): void {
    this.button.ariaCurrent = chosen ? 'true' : null;
    this.setZIndexOffset(chosen ? 1000 : 0);
  }
}

/** Six decimals tell places a hand's width apart. */
export function toPosition(place: L.LatLng): Position {
  const { lat, lng } = place.wrap();
  return { latitude: Number(lat.toFixed(6)), longitude: Number(lng.toFixed(6)) };
}

export const toLatLng = ({ latitude, longitude }: Position): L.LatLng => L.latLng(latitude, longitude);
