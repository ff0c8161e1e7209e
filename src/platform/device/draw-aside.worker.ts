import { type DrawOptions, redraw } from './draw-picture';

addEventListener('message', ({ data: [file, options] }: MessageEvent<[Blob, DrawOptions]>) => {
  void draw(file, options)
    .catch(() => null)
    .then((drawn) => postMessage(drawn));
});

async function draw(file: Blob, options: DrawOptions): Promise<Blob> {
  const picture = await createImageBitmap(file);
  try {
    return await redraw(picture, picture.width, picture.height, options);
  } finally {
    // A camera's photo takes 50 MB of memory, and the worker goes on with the next one.
    picture.close();
  }
}
