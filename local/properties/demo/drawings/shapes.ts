/** Returns numbers between 0 and 1, in the same order at each first start. */
export type Random = () => number;

/**
 * Rounds to one decimal to keep the markup short: 75.64 becomes "75.6" and 160 stays "160".
 */
const n = (value: number): string => String(Math.round(value * 10) / 10);

/**
 * A radius of 0 leaves out `rx`. An empty `more` adds nothing, not even a space, because `more &&
 * ...` then gives the empty string itself.
 */
export const rect = (
  x: number,
  y: number,
  width: number,
  height: number,
  fill: string,
  radius = 0,
  more = '',
): string =>
  `<rect x="${n(x)}" y="${n(y)}" width="${n(width)}" height="${n(height)}"${radius ? ` rx="${n(radius)}"` : ''} fill="${fill}"${more && ` ${more}`}/>`;

export const circle = (x: number, y: number, radius: number, fill: string, more = ''): string =>
  `<circle cx="${n(x)}" cy="${n(y)}" r="${n(radius)}" fill="${fill}"${more && ` ${more}`}/>`;

export const ellipse = (x: number, y: number, across: number, up: number, fill: string, more = ''): string =>
  `<ellipse cx="${n(x)}" cy="${n(y)}" rx="${n(across)}" ry="${n(up)}" fill="${fill}"${more && ` ${more}`}/>`;

export const shape = (points: readonly (readonly [number, number])[], fill: string, more = ''): string =>
  `<polygon points="${points.map(([x, y]) => `${n(x)},${n(y)}`).join(' ')}" fill="${fill}"${more && ` ${more}`}/>`;

/**
 * Unlike the coordinates of the other shapes, `d` goes in as it is, without rounding.
 */
export const path = (d: string, fill: string, more = ''): string =>
  `<path d="${d}" fill="${fill}"${more && ` ${more}`}/>`;

/**
 * A line has no area, so the colour goes into the stroke and there is no fill.
 */
export const line = (x1: number, y1: number, x2: number, y2: number, color: string, width = 1, more = ''): string =>
  `<line x1="${n(x1)}" y1="${n(y1)}" x2="${n(x2)}" y2="${n(y2)}" stroke="${color}" stroke-width="${n(width)}"${more && ` ${more}`}/>`;

/** Draws `count` shapes; `draw` gets the index of each. */
export const repeat = (count: number, draw: (index: number) => string): string =>
  Array.from({ length: count }, (_, i) => draw(i)).join('');

/**
 * Takes one number from `random`. An empty list gives undefined despite the return type, so
 * callers must pass at least one item.
 */
export const one = <T>(random: Random, list: readonly T[]): T => list[Math.floor(random() * list.length)]!;
/**
 * The result is not rounded: 0.25 between 10 and 30 gives 15.
 */
export const between = (random: Random, from: number, to: number): number => from + random() * (to - from);

/** A vertical gradient. */
export const fade = (id: string, ...colors: string[]): string =>
  `<linearGradient id="${id}" x1="0" y1="0" x2="0" y2="1">${colors
    .map((color, i) => `<stop offset="${n((i / (colors.length - 1)) * 100)}%" stop-color="${color}"/>`)
    .join('')}</linearGradient>`;

/**
 * Drawings use these units for their coordinates, whatever the size of the final picture.
 */
export const WIDTH = 600;
export const HEIGHT = 400;

/** A picture in the format 3:2. */
export function picture(definitions: string, content: string): string {
  // The view box scales each unit to 1500 / 600 = 2.5 pixels. Gradients from `fade` belong in
  // `definitions`, where shapes can refer to them by id.
  return (
    `<svg xmlns="http://www.w3.org/2000/svg" width="1500" height="1000" viewBox="0 0 ${WIDTH} ${HEIGHT}">` +
    `<defs>${definitions}</defs>${content}</svg>`
  );
}
