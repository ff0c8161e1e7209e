import { type DrawOptions, drawPicture } from './draw-picture';

/**
 * Draws a picture anew in a thread of its own: a camera's photo would hold the page for a tenth of a second. What
 * can't be read there, such as a drawing, is tried on the page.
 */
export async function drawAside(file: Blob, options: DrawOptions): Promise<Blob> {
  if (typeof Worker === 'undefined') return drawPicture(file, options);
  const worker = new Worker(new URL('./draw-aside.worker', import.meta.url), { type: 'module' });
  const drawn = await new Promise<Blob | null>((resolve) => {
    worker.onmessage = ({ data }: MessageEvent<Blob | null>) => resolve(data);
    worker.onerror = () => resolve(null);
    worker.postMessage([file, options]);
  });
  worker.terminate();
  return drawn ?? drawPicture(file, options);
}
