import { chooseFiles } from './choose-files';
import type { LibraryPhoto, LibraryPhotoSize, PictureRequest } from './device';
import { drawPicture } from './draw-picture';

/** Browsers have no photo library, so this holds the photos that the user has picked. */
const library = new Map<string, File>();

export async function getPicture({ source, quality, targetWidth, targetHeight }: PictureRequest): Promise<string> {
  const [file] = await chooseFiles({ accept: 'image/*', capture: source === 'camera' });
  if (!file) throw new Error('No picture was taken.');
  return base64Of(
    await drawPicture(file, {
      maxWidth: targetWidth,
      maxHeight: targetHeight,
      type: 'image/jpeg',
      quality: quality / 100,
    }),
  );
}

export async function libraryPhotos(from: number, count: number): Promise<LibraryPhoto[]> {
  if (from === 0) {
    for (const file of await chooseFiles({ accept: 'image/*', multiple: true }))
      library.set(`${file.name}:${file.lastModified}:${file.size}`, file);
  }
  const photos = [...library].sort(([, one], [, other]) => other.lastModified - one.lastModified);
  return photos
    .slice(from, from + count)
    .map(([id, file]) => ({ id, fileName: file.name, thumbnailURL: URL.createObjectURL(file) }));
}

export async function libraryPhoto(id: string, size?: LibraryPhotoSize): Promise<Blob> {
  const file = library.get(id);
  if (!file) throw new Error('The photo is no longer there.');
  return size
    ? drawPicture(file, { maxWidth: size.width, maxHeight: size.height, type: 'image/jpeg', quality: size.quality })
    : file;
}

async function base64Of(blob: Blob): Promise<string> {
  const bytes = new Uint8Array(await blob.arrayBuffer());
  let text = '';
  // In parts: a call takes a limited number of arguments.
  for (let at = 0; at < bytes.length; at += 8192) text += String.fromCharCode(...bytes.subarray(at, at + 8192));
  return btoa(text);
}
