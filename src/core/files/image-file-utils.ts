import { catchError, defer, EMPTY, type Observable } from 'rxjs';
import { prepareSafeUrl } from '#core/utils/app-utils';
import { ImageOutput } from '#core/utils/enumerations';

export interface ResizedBlob {
  file_data: Blob;
  /** The given file's name, whatever the new format. */
  file_name: string;
}

export interface ResizedText {
  /** A data address. */
  file_base64: string;
  file_name: string;
}

/** The longer side of a picture that is sent. */
const LONGEST = 1920;

/**
 * A picture upright and no larger than is useful, as PNG. The stream ends without a value when the
 * file isn't a picture or can't be read as one.
 */
export function resizeImage(file: File, output: typeof ImageOutput.Blob): Observable<ResizedBlob>;
export function resizeImage(file: File, output: typeof ImageOutput.Base64): Observable<ResizedText>;
export function resizeImage(file: File, output: ImageOutput): Observable<ResizedBlob | ResizedText> {
  if (!file.type.includes('image')) return EMPTY;
  return silently(async () => {
    const { drawAside } = await import('#platform/device/draw-aside');
    const picture = await drawAside(file, { maxWidth: LONGEST, maxHeight: LONGEST, type: 'image/png' });
    const file_name = file.name;
    return output === ImageOutput.Blob
      ? { file_data: picture, file_name }
      : { file_base64: await blobToDataUrl(picture), file_name };
  });
}

/** What an address holds, as a data address; the stream ends without a value when it can't be had. */
export function urlToDataUrl(address: string): Observable<string> {
  return silently(async () => blobToDataUrl(await download(address)));
}

export async function download(address: string): Promise<Blob> {
  const reply = await fetch(prepareSafeUrl(address));
  // An error page is no picture.
  if (!reply.ok) throw new Error(String(reply.status));
  return reply.blob();
}

export function blobToDataUrl(blob: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(reader.result as string);
    reader.onerror = () => reject(reader.error ?? new Error('The file could not be read.'));
    reader.readAsDataURL(blob);
  });
}

export function mimeTypeOfDataUrl(dataUrl: string): string {
  return /^[^:;]*:([^;]*)/.exec(dataUrl.split(',')[0] ?? '')?.[1] ?? '';
}

export function dataUrlToBlob(dataUrl: string): Blob {
  return base64ToBlob(dataUrl.slice(dataUrl.indexOf(',') + 1), mimeTypeOfDataUrl(dataUrl));
}

export function base64ToBlob(base64: string, type = 'image/png'): Blob {
  return new Blob([Uint8Array.from(atob(base64), (sign) => sign.charCodeAt(0))], { type });
}

export function blobToFile(blob: Blob, name: string): File {
  return new File([blob], name, { type: blob.type, lastModified: Date.now() });
}

export interface PhotoUpload {
  image_name: string;
  position: number;
  description: string;
  category: string;
  /** The server takes no two photos with the same. */
  upload_id?: string;
}

/** The form that uploads a property's photo. A text is a data address; the server decodes it. */
export function buildPhotoUploadForm(picture: Blob | string, photo: PhotoUpload): FormData {
  const form = new FormData();
  form.append(
    'uploadFile',
    typeof picture === 'string' ? new Blob([picture], { type: 'application/image' }) : picture,
    photo.image_name,
  );
  form.append('position', String(photo.position));
  form.append('description', photo.description);
  form.append('category', photo.category);
  if (photo.upload_id) form.append('upload_id', photo.upload_id);
  return form;
}

/** "2 MB"; an empty text for what no file can be. */
export function formatFileSize(bytes: number): string {
  let size = bytes;
  for (const unit of ['bytes', 'KB', 'MB', 'GB', 'TB']) {
    if (size < 1024) return `${Math.round(size)} ${unit}`;
    size /= 1024;
  }
  return '';
}

function silently<T>(work: () => Promise<T>): Observable<T> {
  return defer(work).pipe(catchError(() => EMPTY));
}
