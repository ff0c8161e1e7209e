import Supercluster, { type PointFeature } from 'supercluster';
import type { Bounds, MapMarker, Position } from './maps';

/** One marker, or several that would overlap. */
export interface Spot extends Position {
  /** Stays the same while the spot looks the same. */
  id: string;
  count: number;
  markers(): MapMarker[];
}

/** In pixels; wide enough for a price. */
const RADIUS = 64;

/**
 * Groups markers into spots. Computes each zoom level when it is first shown, because all at once would block the page.
 */
export class Clusters {
  readonly #points: PointFeature<{ marker: MapMarker }>[];
  readonly #zooms = new Map<number, Supercluster<{ marker: MapMarker }>>();

  constructor(markers: readonly MapMarker[]) {
    this.#points = markers.map((marker) => ({
      type: 'Feature',
      properties: { marker },
      geometry: { type: 'Point', coordinates: [marker.longitude, marker.latitude] },
    }));
  }

  within({ west, south, east, north }: Bounds, zoom: number): Spot[] {
    if (!this.#points.length) return [];
    const index = this.#at(zoom);
    return index.getClusters([west, south, east, north], zoom).map(({ properties, geometry }) => {
      if ('marker' in properties && !('cluster' in properties)) return alone(properties.marker);
      const [longitude = 0, latitude = 0] = geometry.coordinates;
      const { cluster_id, point_count: count } = properties;
      const markers = (): MapMarker[] => index.getLeaves(cluster_id, Infinity).map((leaf) => leaf.properties.marker);
      return { id: `${count} at ${latitude},${longitude}`, latitude, longitude, count, markers };
    });
  }

  #at(zoom: number): Supercluster<{ marker: MapMarker }> {
    let index = this.#zooms.get(zoom);
    if (!index) {
      index = new Supercluster({ minZoom: zoom, maxZoom: zoom, radius: RADIUS, extent: 256 });
      this.#zooms.set(zoom, index.load(this.#points));
    }
    return index;
  }
}

function alone(marker: MapMarker): Spot {
  const { key, name, label, latitude, longitude } = marker;
  const id = JSON.stringify([key, name, label, latitude, longitude]);
  return { id, latitude, longitude, count: 1, markers: () => [marker] };
}
