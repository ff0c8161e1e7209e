import { type DrawOptions, redraw } from './draw-picture';

addEventListener('message', ({ data: [file, options] }: MessageEvent<[Blob, DrawOptions]>) => {
  void createImageBitmap(file)
    .then((picture) => redraw(picture, picture.width, picture.height, options))
    .catch(() => null)
    .then((drawn) => postMessage(drawn));
});
