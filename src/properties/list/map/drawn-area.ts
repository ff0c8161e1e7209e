import type { Bounds, Position } from '#platform/maps/maps';

/** Moves a point that is level with a corner, because both edges of the corner would count. */
const NUDGE = 1e-8;

/** Whether the point is inside. Then a ray to the east crosses the outline an odd number of times. */
export function polygonContainsPoint(polygon: readonly Position[], point: Position): boolean {
  return polygon.filter((corner, i) => crosses(point, corner, polygon[(i + 1) % polygon.length]!)).length % 2 === 1;
}

function crosses(point: Position, one: Position, other: Position): boolean {
  const [a, b] = one.latitude > other.latitude ? [other, one] : [one, other];
  const [x, ax, bx] = [eastward(point), eastward(a), eastward(b)];
  const y = point.latitude + (point.latitude === a.latitude || point.latitude === b.latitude ? NUDGE : 0);
  if (y > b.latitude || y < a.latitude) return false;
  return x <= ax + ((bx - ax) * (y - a.latitude)) / (b.latitude - a.latitude);
}

const eastward = ({ longitude }: Position): number => (longitude < 0 ? longitude + 360 : longitude);

export function boundsAround(polygon: readonly Position[]): Bounds {
  const latitudes = polygon.map(({ latitude }) => latitude);
  const longitudes = polygon.map(({ longitude }) => longitude);
  return {
    south: Math.min(...latitudes),
    west: Math.min(...longitudes),
    north: Math.max(...latitudes),
    east: Math.max(...longitudes),
  };
}
