import { type DrawOptions, drawPicture } from './draw-picture';

/** How long an idle worker is kept, in milliseconds. */
const IDLE_TIME = 5000;
/** Starting a worker blocks the page longer than any other step, so the pictures of a batch reuse them. */
const idle: Worker[] = [];
let idleTimer: ReturnType<typeof setTimeout> | undefined;

/**
 * Redraws a picture in a worker, because a camera's photo would block the page for 100 ms. What a worker can't decode,
 * such as an SVG, is drawn on the page.
 */
export async function drawAside(file: Blob, options: DrawOptions): Promise<Blob> {
  if (typeof Worker === 'undefined') return drawPicture(file, options);
  const worker = idle.pop() ?? new Worker(new URL('./draw-aside.worker', import.meta.url), { type: 'module' });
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
  idle.push(worker);
  clearTimeout(idleTimer);
  idleTimer = setTimeout(() => idle.splice(0).forEach((worker) => worker.terminate()), IDLE_TIME);
}
