import { canvasFor, type DrawOptions } from '#platform/device/draw-picture';

export interface Size {
  width: number;
  height: number;
}

/** The part of a picture to keep: the center and the side of a square, in pixels of the turned picture. */
export interface Crop {
  x: number;
  y: number;
  side: number;
}

/** The maximum zoom, and the maximum side of the resulting picture in pixels. */
const DEEPEST = 8;
const SENT = 1000;

/** The picture's size after a number of quarter turns clockwise. */
export function turnedSize({ width, height }: Size, turns: number): Size {
  return turns % 2 ? { width: height, height: width } : { width, height };
}

/** The largest square in the middle of the picture. */
export function middleCrop({ width, height }: Size): Crop {
  return { x: width / 2, y: height / 2, side: Math.min(width, height) };
}

/** The shortest and longest side of the square. With `margins` it may hold the whole picture, as a wide logo needs. */
export function sideLimits({ width, height }: Size, margins: boolean): [shortest: number, longest: number] {
  const short = Math.min(width, height);
  return [short / DEEPEST, margins ? Math.max(width, height) : short];
}

/** Moves the square into the picture. A square longer than the picture is centered on it. */
export function keepInside({ x, y, side }: Crop, size: Size, margins: boolean): Crop {
  const [shortest, longest] = sideLimits(size, margins);
  const kept = Math.min(longest, Math.max(shortest, side));
  const along = (middle: number, length: number): number =>
    kept >= length ? length / 2 : Math.min(length - kept / 2, Math.max(kept / 2, middle));
  return { x: along(x, size.width), y: along(y, size.height), side: kept };
}

/** Zooms around a point of the square. `atX` and `atY` are its distance from the center, as a share of the side. */
export function zoom({ x, y, side }: Crop, factor: number, atX = 0, atY = 0): Crop {
  const next = side / factor;
  return { x: x + atX * (side - next), y: y + atY * (side - next), side: next };
}

/** The square after one more quarter turn clockwise. `height` is that of the picture before the turn. */
export function turn({ x, y, side }: Crop, { height }: Size): Crop {
  return { x: height - y, y: x, side };
}

/** Draws the square, turned as chosen. */
export function drawCrop(
  picture: HTMLImageElement,
  crop: Crop,
  turns: number,
  type: DrawOptions['type'],
): Promise<Blob> {
  const { naturalWidth, naturalHeight } = picture;
  const size = turnedSize({ width: naturalWidth, height: naturalHeight }, turns);
  const side = Math.max(1, Math.round(Math.min(SENT, crop.side)));
  const [canvas, context] = canvasFor(side, side, type);
  context.scale(side / crop.side, side / crop.side);
  context.translate(crop.side / 2 + size.width / 2 - crop.x, crop.side / 2 + size.height / 2 - crop.y);
  context.rotate((turns * Math.PI) / 2);
  context.drawImage(picture, -naturalWidth / 2, -naturalHeight / 2);
  return canvas.convertToBlob({ type, quality: 0.9 });
}
