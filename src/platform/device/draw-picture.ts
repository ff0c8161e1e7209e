export interface DrawOptions {
  /** The picture is scaled down to fit into this size; a smaller one keeps its own. */
  maxWidth: number;
  maxHeight: number;
  type: 'image/jpeg' | 'image/png';
  /** From 0 to 1; only for JPEG. */
  quality?: number;
}

/** Decodes a picture and turns it upright by its EXIF data; rejects files that aren't pictures. */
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

/** Scales a size down to fit into the bounds, in whole pixels. */
export function fitInto(
  width: number,
  height: number,
  maxWidth: number,
  maxHeight: number,
): { width: number; height: number } {
  const scale = Math.min(1, maxWidth / width, maxHeight / height);
  // The division may yield 799.9999 for the longer side, which must stay 800.
  const whole = (side: number): number => Math.max(1, Math.floor(side * scale + 1e-6));
  return { width: whole(width), height: whole(height) };
}

/** A canvas of the given size; white for JPEG, which has no transparency. */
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

/** Redraws a picture upright, in the given size and format. */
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
