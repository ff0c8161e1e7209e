/*
 * Covers the path of a picture from its size label and scaling to its conversion, upload form and
 * download. The conversions work on real blobs and files. The download test replaces the clock,
 * `fetch` and the click on links, and puts them back at its end.
 */
import { ImageOutput } from '#core/utils/enumerations';
import { fitInto } from '#platform/device/draw-picture';
import { downloadImagesInBrowser } from './download-images';
import {
  base64ToBlob,
  blobToDataUrl,
  blobToFile,
  buildPhotoUploadForm,
  dataUrlToBlob,
  formatFileSize,
  mimeTypeOfDataUrl,
  resizeImage,
} from './image-file-utils';

describe('files and pictures', () => {
  // The size is divided by 1024 until it is below that, then rounded: 1536 gives 1.5, shown as 2
  // KB. 1024 ** 5 is still 1024 at TB, so no unit is left.
  it.each([
    [0, '0 bytes'],
    [1023, '1023 bytes'],
    [1536, '2 KB'],
    [1024 ** 2, '1 MB'],
    [5.4 * 1024 ** 4, '5 TB'],
    [1024 ** 5, ''],
  ])('%d bytes are "%s"', (bytes, text) => expect(formatFileSize(bytes)).toBe(text));

  // The longer side sets the scale: 1920 / 3000 is 0.64, which makes 1000 wide into 640. Small
  // pictures aren't enlarged, and a side never shrinks to 0.
  it.each([
    [4000, 3000, 1920, 1440],
    [1000, 3000, 640, 1920],
    [800, 600, 800, 600],
    [5000, 1, 1920, 1],
  ])('%d × %d is sent as %d × %d', (width, height, fitWidth, fitHeight) =>
    expect(fitInto(width, height, 1920, 1920)).toEqual({ width: fitWidth, height: fitHeight }),
  );

  it('turns data addresses into files and back', async () => {
    const address = 'data:text/plain;base64,T2zDoQ==';
    expect(mimeTypeOfDataUrl(address)).toBe('text/plain');
    const file = blobToFile(dataUrlToBlob(address), 'oi.txt');
    expect([file.name, file.type, await blobToDataUrl(file)]).toEqual(['oi.txt', 'text/plain', address]);
    expect(base64ToBlob('AAAA').type).toBe('image/png');
  });

  it('sends a data address as it is, under the photo’s name', async () => {
    const form = buildPhotoUploadForm('data:image/png;base64,AAAA', {
      image_name: 'sala.jpg',
      position: 3,
      description: '',
      category: 'photos',
    });
    const [[, picture], ...others] = [...form] as [[string, File], ...[string, string][]];
    // 26 is the length of the whole address as text, which shows that it wasn't decoded before
    // sending.
    expect([picture.name, picture.type, picture.size]).toEqual(['sala.jpg', 'application/image', 26]);
    expect(others).toEqual([
      ['position', '3'],
      ['description', ''],
      ['category', 'photos'],
    ]);
  });

  it('emits nothing for a file that is not a picture', () => {
    const seen: string[] = [];
    resizeImage(new File(['%PDF'], 'a.pdf', { type: 'application/pdf' }), ImageOutput.Blob).subscribe({
      next: () => seen.push('picture'),
      complete: () => seen.push('end'),
    });
    // No waiting is needed, since a file of another type is turned away before any asynchronous
    // work starts.
    expect(seen).toEqual(['end']);
  });

  it('pauses after every ninth download and skips missing pictures', async () => {
    vi.useFakeTimers();
    const saved: string[] = [];
    const click = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (this: HTMLAnchorElement) {
      saved.push(this.download);
    });
    const asked = vi
      .spyOn(globalThis, 'fetch')
      .mockImplementation(async (address) => new Response('x', { status: String(address).endsWith('/3') ? 404 : 200 }));
    const images = Array.from({ length: 20 }, (_, i) => ({ url: `https://x.com/${i}`, db_id: `${i}` }));
    const all = downloadImagesInBrowser(images);
    // The first nine requests start before the loop first waits, so they are counted without
    // moving the clock.
    expect(asked).toHaveBeenCalledTimes(9);
    await vi.advanceTimersByTimeAsync(1500);
    expect(asked).toHaveBeenCalledTimes(18);
    await vi.advanceTimersByTimeAsync(1500);
    await all;
    // The failed picture doesn't stop those after it.
    expect(saved).toEqual(images.filter(({ db_id }) => db_id !== '3').map(({ db_id }) => `${db_id}.jpg`));
    vi.useRealTimers();
    asked.mockRestore();
    click.mockRestore();
  });
});
