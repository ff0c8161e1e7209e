import type { Device } from '#platform/device/device';
import { saveFile } from '#platform/device/save-file';
import { download } from './image-file-utils';

const wait = (milliseconds: number): Promise<void> => new Promise((done) => setTimeout(done, milliseconds));
const succeeds = (work: Promise<unknown>): Promise<boolean> =>
  work.then(
    () => true,
    () => false,
  );

/**
 * Downloads each picture in the browser, named by its key. Resolves to whether all of them could be read. Browsers
 * block many downloads at once, so there is a pause after every ninth.
 */
export async function downloadImagesInBrowser(images: readonly { url: string; db_id: string }[]): Promise<boolean> {
  const saves: Promise<boolean>[] = [];
  for (const [index, { url, db_id }] of images.entries()) {
    saves.push(succeeds(download(url).then((picture) => saveFile(picture, `${db_id}.jpg`))));
    if (index % 9 === 8) await wait(1500);
  }
  return (await Promise.all(saves)).every(Boolean);
}

/** Downloads each picture to the device's "Download" folder, named by the time. Resolves to whether all were saved. */
export async function downloadImagesToDevice(
  images: readonly { url: string }[],
  rootDirectory: string,
  device: Pick<Device, 'writeFile'>,
): Promise<boolean> {
  const saves: Promise<boolean>[] = [];
  for (const { url } of images) {
    // Choose the name before the download: two downloads that end together would get the same one.
    const name = `${Date.now()}.jpg`;
    saves.push(succeeds(download(url).then((picture) => device.writeFile(`${rootDirectory}Download`, name, picture))));
    await wait(200);
  }
  return (await Promise.all(saves)).every(Boolean);
}
