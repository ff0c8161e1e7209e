/** A photo, a photo's overlay or tinted background, white, grey text, and highlighted elements. */
type Ink = 'photo' | 'tint' | 'paper' | 'text' | 'brand';
/**
 * The order of the places matters: SiteSketchComponent reads them by index, and uses the ink as
 * the CSS class of the rectangle.
 */
export type SketchShape = readonly [x: number, y: number, width: number, height: number, ink: Ink];

/** A sketch of a part of the site. Its width is `SKETCH_WIDTH`. */
export interface Sketch {
  height: number;
  /**
   * Painted in this order, so a backdrop has to come before the menu or search box that lies on
   * it.
   */
  shapes: readonly SketchShape[];
}

/**
 * The unit is that of the SVG's view box, not pixels, so a sketch scales with its element.
 */
export const SKETCH_WIDTH = 160;

/** Repeats a drawing side by side, within the page's margins. */
function across(
  count: number,
  draw: (x: number, width: number) => SketchShape[],
  [from, to] = [8, 152],
): SketchShape[] {
  // The gap is added once to the span because the last drawing has none after it. Three drawings
  // from 8 to 152 get (144 + 3) / 3 - 3 = 46 each and start at 8, 57 and 106, so the last one ends
  // exactly at 152.
  const gap = 3;
  const width = (to - from + gap) / count - gap;
  return Array.from({ length: count }, (_, i) => draw(from + i * (width + gap), width)).flat();
}

/**
 * A row of equal photos. The span narrows it where something stands beside it, as in mosaic, where
 * the large photo ends at 54 and the rows start at 57.
 */
const photos = (count: number, y: number, height: number, span?: [number, number]): SketchShape[] =>
  across(count, (x, width) => [[x, y, width, height, 'photo']], span);
/**
 * One line of text per width, each 3 high and 6 below the one before, which leaves a space of 3.
 */
const lines = (x: number, y: number, ...widths: number[]): SketchShape[] =>
  widths.map((width, i) => [x, y + i * 6, width, 3, 'text']);
/**
 * A logo on the left and four links on the right. The links are drawn 2 narrower than their share,
 * so a span up to 154 makes the last one end at 152, the page's margin.
 */
const menu = (ink: Ink): SketchShape[] => [
  [8, 5, 24, 6, ink],
  ...across(4, (x, width) => [[x, 7, width - 2, 2, ink]], [92, 154]),
];
/**
 * The button keeps a distance of 2 from the top, right and bottom edges of the field.
 */
const search = (x: number, y: number, width: number): SketchShape[] => [
  [x, y, width, 11, 'paper'],
  [x + width - 20, y + 2, 18, 7, 'brand'],
];
/**
 * Starting at 0 also gives it square corners, because the component rounds only shapes with
 * another x.
 */
const backdrop = (y: number, height: number): SketchShape => [0, y, SKETCH_WIDTH, height, 'photo'];
/**
 * For a whole page or the top of one. Shapes must end by 96, or the view box cuts them off.
 */
const page = (...shapes: SketchShape[]): Sketch => ({ height: 96, shapes });
/**
 * For a single section, half as high as a page.
 */
const band = (...shapes: SketchShape[]): Sketch => ({ height: 48, shapes });
/**
 * Needs a height of 26 below y, set by the tinted box. The lowest call, at 67, ends at 93 and so
 * still fits into a page.
 */
const facts = (y: number): SketchShape[] => [
  [8, y, 70, 5, 'brand'],
  ...lines(8, y + 10, 92, 84, 60),
  [112, y, 40, 26, 'tint'],
  [116, y + 16, 32, 6, 'brand'],
];

/** By the value that each sketch shows. */
const sketches: Record<string, Sketch> = {
  transparent: page(backdrop(0, 96), ...menu('paper'), ...search(30, 72, 100)),
  white: page(backdrop(16, 80), ...menu('brand'), ...search(30, 72, 100)),

  ungrouped_buttons: page(
    backdrop(0, 96),
    [38, 62, 24, 9, 'brand'],
    [68, 62, 24, 9, 'paper'],
    [98, 62, 24, 9, 'paper'],
    ...search(24, 76, 112),
  ),
  grouped_buttons: page(backdrop(0, 96), [44, 64, 72, 14, 'paper'], [46, 66, 23, 8, 'brand'], ...search(24, 76, 112)),
  banner: page(
    backdrop(0, 56),
    ...across(8, (x) => [[x, 50, 3, 3, 'paper']], [58, 102]),
    [0, 56, 160, 21, 'tint'],
    ...search(24, 61, 112),
    ...across(3, (x, width) => [[x, 82, width, 9, 'brand']], [32, 128]),
  ),

  Alameda: page(
    backdrop(0, 66),
    ...menu('paper'),
    [50, 44, 60, 4, 'paper'],
    ...search(35, 51, 90),
    ...photos(3, 72, 20),
  ),
  Avenida: page(backdrop(0, 66), ...menu('paper'), [8, 42, 50, 4, 'paper'], ...search(8, 50, 70), ...photos(4, 72, 20)),
  Largo: page(
    [0, 0, 80, 66, 'tint'],
    [80, 0, 80, 66, 'photo'],
    ...menu('brand'),
    [8, 28, 54, 5, 'brand'],
    ...search(8, 40, 66),
    ...photos(2, 72, 20),
  ),
  Mirante: page(backdrop(0, 96), ...menu('paper'), ...search(24, 78, 112)),
  Praça: page(backdrop(0, 40), ...menu('paper'), ...search(8, 26, 144), ...photos(4, 45, 22), ...photos(4, 70, 22)),

  full: page(backdrop(0, 62), ...menu('paper'), ...facts(67)),
  partial: page([0, 16, 160, 26, 'tint'], ...menu('brand'), [24, 22, 112, 38, 'photo'], ...facts(66)),
  none: page(...menu('brand'), ...photos(3, 22, 34), ...facts(63)),

  mosaic: band([8, 4, 46, 40, 'photo'], ...photos(3, 4, 18.5, [57, 152]), ...photos(4, 25.5, 18.5, [57, 152])),
  main_highlight: band([8, 4, 92, 40, 'photo'], ...lines(106, 10, 44, 36, 26), [106, 33, 28, 7, 'brand']),
  square: band(...photos(3, 3, 20, [46, 114]), ...photos(3, 26, 20, [46, 114])),
  columns: band(...across(4, (x, width) => [[x, 4, width, 27, 'photo'], ...lines(x, 34, width, width / 2)])),
  custom: band([8, 4, 144, 40, 'tint'], [16, 11, 22, 3, 'brand'], ...lines(24, 18, 96, 70), [16, 33, 26, 3, 'brand']),
  search_tags: band(
    ...across(4, (x, width) => [[x, 11, width, 11, 'tint'], ...lines(x + 6, 15, width - 12)]),
    ...across(3, (x, width) => [[x, 26, width, 11, 'tint'], ...lines(x + 6, 30, width - 12)], [26, 134]),
  ),
  neighborhoods: band(
    ...across(3, (x, width) => [
      [x, 4, width, 40, 'photo'],
      [x + 4, 36, 26, 4, 'paper'],
    ]),
  ),
  financing_simulator: band(
    ...lines(8, 12, 52, 44, 48),
    [72, 6, 80, 10, 'tint'],
    [72, 19, 80, 10, 'tint'],
    [112, 33, 40, 9, 'brand'],
  ),
  brokers: band(
    ...across(5, (x, width) => [
      [x, 5, width, 28, 'tint'],
      [x + width / 2 - 4, 11, 8, 9, 'brand'],
      [x + 5, 22, width - 10, 11, 'brand'],
      ...lines(x + 3, 37, width - 6),
    ]),
  ),
};

/** The sketch for a value; undefined if there is none. */
export const sketchOf = (value: string | null | undefined): Sketch | undefined =>
  value && Object.hasOwn(sketches, value) ? sketches[value] : undefined;
