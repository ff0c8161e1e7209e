import L from 'leaflet';
import type { Position } from './maps';

export interface MarkerLook {
  kind: 'pin' | 'label' | 'cluster';
  /** For screen readers and the tooltip. */
  name: string;
  value?: string;
  draggable?: boolean;
}

/** A marker drawn as a button: a pin, a label, or the number of markers in a cluster. The theme styles it. */
export class CustomMarker extends L.Marker {
  constructor({ latitude, longitude }: Position, { kind, name, value = '', draggable = false }: MarkerLook) {
    const html = document.createElement('button');
    html.type = 'button';
    html.className = `custom_marker ${kind}`;
    html.textContent = value;
    html.title = html.ariaLabel = name;
    // The button inside takes the focus, so that Enter and the space bar work.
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

/** Six decimals are exact to about 10 cm. */
export function toPosition(place: L.LatLng): Position {
  const { lat, lng } = place.wrap();
  return { latitude: Number(lat.toFixed(6)), longitude: Number(lng.toFixed(6)) };
}

export const toLatLng = ({ latitude, longitude }: Position): L.LatLng => L.latLng(latitude, longitude);
