import type { Device } from '#platform/device/device';
import { saveFile } from '#platform/device/save-file';
import { download } from './image-file-utils';

const wait = (milliseconds: number): Promise<void> => new Promise((done) => setTimeout(done, milliseconds));

/**
 * Saves each picture through the browser, named by its key. Browsers stop taking downloads that come
 * all at once, so there is a pause after every ninth. A picture that can't be had makes no file.
 */
export async function downloadImagesInBrowser(images: readonly { url: string; db_id: string }[]): Promise<void> {
  for (const [index, { url, db_id }] of images.entries()) {
    void download(url).then(
      (picture) => saveFile(picture, `${db_id}.jpg`),
      () => undefined,
    );
    if (index % 9 === 8) await wait(1500);
  }
}

/** Saves each picture into the device's "Download" folder, named by the time. */
export async function downloadImagesToDevice(
  images: readonly { url: string }[],
  rootDirectory: string,
  device: Pick<Device, 'writeFile'>,
): Promise<void> {
  for (const { url } of images) {
    // The name is taken before the download, so that two that end together keep names of their own.
    const name = `${Date.now()}.jpg`;
    void download(url)
      .then((picture) => device.writeFile(`${rootDirectory}Download`, name, picture))
      .catch((error: unknown) => console.error('A picture could not be saved.', error));
    await wait(200);
  }
}
