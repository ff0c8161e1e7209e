/*
 * Checks `polygonContainsPoint` with drawn shapes, including points on an edge, western longitudes
 * and an empty outline.
 */
import { polygonContainsPoint } from './drawn-area';

const at = ([latitude, longitude]: readonly number[]): { latitude: number; longitude: number } => ({
  latitude: latitude!,
  longitude: longitude!,
});
/**
 * Corners are pairs of latitude and longitude, in drawing order.
 */
const shapes = {
  square: [
    [0, 0],
    [0, 10],
    [10, 10],
    [10, 0],
  ],
  southwest: [
    [-30, -50],
    [-30, -40],
    [-20, -40],
    [-20, -50],
  ],
  notched: [
    [0, 0],
    [0, 10],
    [10, 10],
    [2, 5],
    [10, 0],
  ],
  nothing: [],
};

// At latitude 6 the notch spans longitudes 2.5 to 7.5, so 5 is outside, while 1 and 9 are inside.
it.each([
  ['square', [5, 5], true],
  ['square', [5, 15], false],
  ['square', [15, 5], false],
  ['square', [0, 5], true],
  ['square', [10, 5], false],
  ['southwest', [-25, -45], true],
  ['southwest', [-25, -55], false],
  ['notched', [6, 5], false],
  ['notched', [6, 1], true],
  ['notched', [6, 9], true],
  ['nothing', [0, 0], false],
] as const)('a drawn %s holds %j: %s', (shape, point, inside) => {
  expect(polygonContainsPoint(shapes[shape].map(at), at(point))).toBe(inside);
});
