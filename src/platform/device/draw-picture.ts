export interface DrawOptions {
  /** The picture is made to fit into this; a smaller one keeps its size. */
  maxWidth: number;
  maxHeight: number;
  type: 'image/jpeg' | 'image/png';
  /** From 0 to 1; only for JPEG. */
  quality?: number;
}

/** Decodes a picture, upright by its own notes of how the camera was held; rejects what isn't one. */
async function readPicture(file: Blob): Promise<HTMLImageElement> {
  const picture = new Image();
  picture.src = URL.createObjectURL(file);
  try {
    await picture.decode();
    return picture;
  } finally {
    URL.revokeObjectURL(picture.src);
  }
}

/** The size that fits into the bounds with the same proportions, in whole pixels. */
export function fitInto(
  width: number,
  height: number,
  maxWidth: number,
  maxHeight: number,
): { width: number; height: number } {
  const scale = Math.min(1, maxWidth / width, maxHeight / height);
  // The longer side must not lose a pixel to the rounding of the division.
  const whole = (side: number): number => Math.max(1, Math.floor(side * scale + 1e-6));
  return { width: whole(width), height: whole(height) };
}

/** A canvas in the given size, white below pictures for a format that has no transparency. */
export function canvasFor(
  width: number,
  height: number,
  type: DrawOptions['type'],
): [OffscreenCanvas, OffscreenCanvasRenderingContext2D] {
  const canvas = new OffscreenCanvas(width, height);
  const context = canvas.getContext('2d');
  if (!context) throw new Error('The browser has no room for the picture.');
  context.imageSmoothingQuality = 'high';
  if (type === 'image/jpeg') {
    context.fillStyle = '#fff';
    context.fillRect(0, 0, width, height);
  }
  return [canvas, context];
}

/** Reads a picture and writes it anew: upright, in a size and format that travel well. */
export async function drawPicture(file: Blob, options: DrawOptions): Promise<Blob> {
  const picture = await readPicture(file);
  return redraw(picture, picture.naturalWidth, picture.naturalHeight, options);
}

export function redraw(picture: CanvasImageSource, across: number, down: number, options: DrawOptions): Promise<Blob> {
  const { maxWidth, maxHeight, type, quality = 0.9 } = options;
  const { width, height } = fitInto(across, down, maxWidth, maxHeight);
  const [canvas, context] = canvasFor(width, height, type);
  context.drawImage(picture, 0, 0, width, height);
  return canvas.convertToBlob({ type, quality });
}
