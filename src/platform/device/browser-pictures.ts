import { chooseFiles } from './choose-files';
import type { LibraryPhoto, LibraryPhotoSize, PictureRequest } from './device';
import { drawPicture } from './draw-picture';

/** A browser has no photo library of its own: it knows the photos that the person has picked. */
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
  // A call takes only so many arguments.
  for (let at = 0; at < bytes.length; at += 8192) text += String.fromCharCode(...bytes.subarray(at, at + 8192));
  return btoa(text);
}
