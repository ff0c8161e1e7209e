import { type DrawOptions, drawPicture } from './draw-picture';

/** Milliseconds that a thread waits for the next picture. */
const PATIENCE = 5000;
/** The start of a thread holds the page for longer than all else about a picture, so those of a batch share a few. */
const waiting: Worker[] = [];
let leaving: ReturnType<typeof setTimeout> | undefined;

/**
 * Draws a picture anew in a thread of its own: a camera's photo would hold the page for a tenth of a second. What
 * can't be read there, such as a drawing, is tried on the page.
 */
export async function drawAside(file: Blob, options: DrawOptions): Promise<Blob> {
  if (typeof Worker === 'undefined') return drawPicture(file, options);
  const worker = waiting.pop() ?? new Worker(new URL('./draw-aside.worker', import.meta.url), { type: 'module' });
  const drawn = await new Promise<Blob | null>((resolve) => {
    worker.onmessage = ({ data }: MessageEvent<Blob | null>) => {
      keep(worker);
      resolve(data);
    };
    worker.onerror = () => {
      worker.terminate();
      resolve(null);
    };
    worker.postMessage([file, options]);
  });
  return drawn ?? drawPicture(file, options);
}

function keep(worker: Worker): void {
  waiting.push(worker);
  clearTimeout(leaving);
  leaving = setTimeout(() => waiting.splice(0).forEach((idle) => idle.terminate()), PATIENCE);
}
